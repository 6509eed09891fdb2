#include "story/ErrandSpots.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/ThingSounds.h"
#include "entities/CharacterNames.h"
#include "entities/SavedFields.h"
#include "entities/Storyteller.h"
#include "story/Encounters.h"
#include "story/objectives/ObjectiveTracker.h"
#include "world/physics/Pose.h"
#include "world/sound/SoundSystem.h"

ErrandSpot::ErrandSpot(int32_t kind, const MapKeys& keys) : FloorPoint(kind, keys) {
    count = 0;
}

void ErrandSpot::Expect(Entity& visitor) {
    actorState.flags |= ActorFlag::TakenAsGoal | ActorFlag::KeptGoal; // also for somebody who stands close by
    visitor.walkTarget = this;
    visitor.actorState.flags &= ~ActorFlag::Talks;
}

void ErrandSpot::ListSaved(SavedFields& saved) {
    saved.Record(kindId, count, actorState.flags, think, thinkDueTime);
}

// --- The bell spot

void BellSpot::Expect(Entity& visitor) {
    ErrandSpot::Expect(visitor);
    ScheduleThink<&BellSpot::Think>(2);
}

void BellSpot::Think() {
    constexpr float beginningDistance = 128;
    constexpr int32_t speech = ThingSound::FoundWord;
    enum Step { Waiting, Speaking, FirstComes, AllCome };
    Entity* speaker = Story().FindCharacter(Person::Aldous);
    if (!speaker || count == AllCome) return;
    if (count == Waiting) {
        count = Speaking;
        Sound().StartSoundAtEntity(SoundEventCatalogue::Entry(speech), speaker);
        Objectives().ShowDebtPromise();
    }
    if (Distance(speaker->position, position) >= beginningDistance) return ScheduleThink<&BellSpot::Think>(0.1f);

    Entity* first = Story().FindCharacter(Person::Maud);
    Entity* second = Story().FindCharacter(Person::Odo);
    if (count == Speaking) {
        StartRole(*speaker, MoveRole::StoryWalk);
        speaker->actorState.flags &= ~ActorFlag::Talks;
        if (!first) return;
        SendHere(*first, *this);
        count = FirstComes;
        ScheduleThink<&BellSpot::Think>(2);
    } else if (second) {
        SendHere(*second, first ? *first : *speaker);
        count = AllCome;
    }
}

void BellSpot::SendHere(Entity& character, Entity& target) const {
    character.walkTarget = &target;
    character.actorState.flags &= ~ActorFlag::Talks;
    character.actorState.talkPartner = nullptr;
    StartRole(character, MoveRole::Run);
}

// --- The foreman's spot

void ForemanSpot::Expect(Entity& visitor) {
    ErrandSpot::Expect(visitor);
    ScheduleThink<&ForemanSpot::Think>(0.1f);
}

void ForemanSpot::Think() {
    constexpr float beginningDistance = 256;
    Entity* victim = Story().FindCharacter(Person::Brandt);
    if (!victim) return;
    if (Distance(victim->position, position) >= beginningDistance) return ScheduleThink<&ForemanSpot::Think>(0.1f);
    StartRole(*victim, MoveRole::StoryCrouch);
    victim->actorState.flags &= ~ActorFlag::Talks;
    SendHelpersAgainst(*victim);
}
