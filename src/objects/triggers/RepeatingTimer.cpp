/*
 * Fires its targets at intervals, with thinkDueTime as both the clock and the switch: 0 means
 * stopped. Use stops a running timer; a stopped one it starts, firing at once or, if there is a
 * delay, after it. Think fires the targets and then sets the next time.
 */
#include "objects/triggers/RepeatingTimer.h"

#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "foundation/RandomNumbers.h"
#include "world/EntityWorld.h"

RepeatingTimer::RepeatingTimer(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    if (waitTime == 0) waitTime = 1;
    answersUse = true;
    SetThink<&RepeatingTimer::Think>();
    randomExtra = keys.Float("random");
    // Keeps the shortest interval above 0: with a wait of 2 and a random of 5, the random part
    // becomes 2 less one step.
    if (randomExtra >= waitTime) randomExtra = waitTime - StepSeconds;
    if (spawnOptions & TimerOption::RunsAtOnce) {
        // With a wait of 3 and no pause, delay or random part, the first firing comes 1 + 3 = 4
        // seconds after the timer is made.
        thinkDueTime = Level().levelTime + 1 + keys.Float("pause") + delay + NextInterval();
        firedBy = this;
    }
    worldFlags = WorldFlag::Hidden;
}

float RepeatingTimer::NextInterval() const {
    return randomExtra == 0 ? waitTime : waitTime + Random().RandomSigned() * randomExtra;
}

void RepeatingTimer::Think() {
    thinkDueTime = Level().levelTime; // it runs: a target that uses it again stops it
    World().UseTargets(*this, firedBy);
    if (thinkDueTime != 0) thinkDueTime = Level().levelTime + NextInterval();
}

void RepeatingTimer::Use(Entity*, Entity* activator) {
    firedBy = activator;
    if (thinkDueTime != 0) thinkDueTime = 0;
    else if (delay == 0) Think();
    else thinkDueTime = Level().levelTime + delay;
}

void RepeatingTimer::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::RepeatingTimer, firedBy, thinkDueTime);
}
