/*
 * Plays written plays and counts, level by level, what looks wrong about the fighters. A routine
 * started with the play looks at the visible characters about twenty times a second; a Watched for
 * each remembers enough of earlier looks to tell a lasting fault from a passing one, and
 * FightersConduct adds columns of its own. What they find goes through one report function into
 * the counts of the level. The printed rows can be read back and compared, which works by the
 * position of the columns alone.
 */
#include "assets/map/MapFormat.h"
#include "engine/Routine.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MoveActions.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "support/FightersConduct.h"
#include "support/player/PlayersBody.h"
#include "support/RunFolder.h"
#include "support/WrittenPlay.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <fstream>
#include <functional>
#include <map>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

// Counts what looks wrong in the fights of written plays, from the project's folder:
//   fight_watch PLAY...       plays them and prints a line for each level, and where each fault was behind a `#`
//   fight_watch BEFORE NOW    shows two files of such lines side by side

namespace {

// The order is that of Names and of the numbers in a printed row. A fault put in between shifts
// the meaning of rows written earlier, and FaultCount has to stay last.
enum Fault : size_t { Stop, UnloadedShot, TurnBack, Idle, InTheAir, Swim, Askew, Spare, StayAway, FaultCount };
constexpr std::array<std::string_view, FaultCount> Names{
    "stops", "unloaded", "to and fro", "idle", "in the air", "in water", "askew", "spares him", "stays away"};
constexpr size_t FirstOfConduct = FaultCount;
constexpr size_t ColumnCount = FirstOfConduct + FightersConduct::CountCount;
using Counts = std::array<int, ColumnCount>;

std::string_view NameOfColumn(size_t column) {
    return column < FaultCount ? Names[column] : FightersConduct::Names[column - FirstOfConduct];
}

// Under its middle, no deeper than a stair.
bool HasFloor(const Character& character) {
    // boundsMin.z is counted from the position, so the line ends 28 below the feet; with feet at
    // -36 it is 64 long. As no box is traced, an edge of the body on a ledge isn't enough.
    const Vector3 below = character.position + Vector3{0, 0, character.boundsMin.z - 28};
    return Collision().Trace(character.position, below, &character, ContentMask::Walker).fraction < 1;
}

// It could make a step that way, also up a stair.
bool IsWayFree(const Character& character, float yaw) {
    // The whole box is lifted by 20 and moved 24 ahead, so an edge 16 high doesn't stop it and a
    // wall does. Only the yaw gives the direction.
    constexpr Vector3 stair{0, 0, 20};
    const Vector3 ahead = GameMath::AnglesToAxes({0, yaw, 0}).forward * 24;
    return Collision()
               .Trace(character.position + stair, character.boundsMin, character.boundsMax,
                      character.position + stair + ahead, &character, ContentMask::Walker)
               .fraction == 1;
}

// The floor under the middle of a body and at both ends is one level.
bool LiesOnLevelFloor(const Entity& body) {
    constexpr float reach = 32, flat = 2;
    float lowest = 99999, highest = -99999;
    // Tries both axes because the body's own direction isn't asked for. Floors at 0, 0, 0, 0 and
    // 16 differ by 16, which is a step or a slope and not level.
    for (const Vector3 place : {Vector3{}, {reach, 0, 0}, {-reach, 0, 0}, {0, reach, 0}, {0, -reach, 0}}) {
        const Vector3 above = body.position + place + Vector3{0, 0, 8};
        const float floor =
            Collision().Trace(above, above - Vector3{0, 0, 128}, &body, ContentMask::Solid).endPosition.z;
        lowest = std::min(lowest, floor);
        highest = std::max(highest, floor);
    }
    return highest - lowest < flat;
}

using Report = std::function<void(size_t column)>;

// Something that is a fault only when it goes on for too long.
class Stretch {
public:
    // True when it has gone on for so many seconds by now; the next time it does so at the earliest after a pause.
    bool IsTooLong(bool goesOn, float longest, float pause = 0) {
        // since is the last moment at which it didn't go on, so this has to be called at every
        // look. With longest 1 and pause 4, what begins at 10 is told at 11, moves since to 15 and
        // is told again at 16 if it never stops. A break sets since anew and drops the rest of the
        // pause.
        const float now = Level().levelTime;
        if (!goesOn) since = now;
        if (now - since < longest) return false;
        since = now + pause;
        return true;
    }

private:
    float since = 0;
};

// Looks at one character twenty times a second, and reports each fault as it begins.
class Watched {
public:
    void Look(Character& character, const Report& report) {
        if (!character.IsAlive()) return LookAtBody(character, report);
        LookAtPlace(character, report);
        LookAtRun(character, report);
        LookAtShots(character, report);
        LookForIdleness(character, report);
        LookForMercy(character, report);
        LookForAbsence(character, report);
    }

private:
    static constexpr float Patience = 4;

    void LookAtBody(const Entity& body, const Report& report) {
        constexpr float slant = 8;
        const bool isAskew = std::fabs(body.eulerAngles.x) > slant || std::fabs(body.eulerAngles.z) > slant;
        // Waits until the dead one is marked as a body and its box reaches at least 32 to the
        // side. liesThere is then set whatever the verdict, so a body is judged only once.
        if (liesThere || !(body.worldFlags & WorldFlag::Body) || body.boundsMin.x > -32) return;
        liesThere = true;
        if (isAskew && LiesOnLevelFloor(body)) report(Askew);
    }

    void LookAtPlace(const Character& character, const Report& report) {
        constexpr float leap = 1;
        const bool hangs =
            character.liquid.level == 0 && Distance(character.position, place) < 1 && !HasFloor(character);
        place = character.position;
        if (hanging.IsTooLong(hangs, leap, Patience)) report(InTheAir);
        const bool swims = character.enemy && character.liquid.level > 1;
        if (swims && !swam) report(Swim);
        swam = swims;
    }

    // It stops although the way is free, or runs to and fro.
    void LookAtRun(const Character& character, const Report& report) {
        const float now = Level().levelTime;
        const float pause = character.gait.pauseUntil - now; // half a second behind a comrade is none
        // Counts only with 0.7 to 1.1 seconds left. A pause of 1.5 seconds gets there after 0.4,
        // when the last run is more than 0.2 ago, so it isn't reported. The way is tried in the
        // direction of that run, as the character may have turned since.
        const bool isPaused = character.enemy && IsStanding(character) && pause > 0.7f && pause < 1.1f;
        if (isPaused && !wasPaused && now - lastRun < 0.2f && !character.travel.awaitedMover &&
            character.travel.noRouteCount == 0 && IsWayFree(character, runYaw))
            report(Stop);
        wasPaused = isPaused;

        // The path holds one unbroken run. Losing the enemy, the ground or the running role
        // empties it, so places from two runs are never compared.
        if (!character.enemy || !character.standingOn || !PlaysRole(character, MoveRole::Run)) return path.clear();
        lastRun = now;
        runYaw = character.eulerAngles.y;
        path.push_back(character.position);
        if (!TurnsBack()) return;
        // A single turn is allowed. Turns at 10 and 13 give one report, at 10 and 15 none.
        // Emptying the path keeps the same turn from being found again at the next look.
        if (now - lastTurn < Patience) report(TurnBack);
        lastTurn = now;
        path.clear();
    }

    // Where it was half a second ago lies behind it, and where it was before that ahead of it again.
    bool TurnsBack() const {
        constexpr size_t half = 12;
        constexpr float farEnough = 50;
        // Needs 25 places. A run from 0 to 60 and back to 0 has opposite directions, a product of
        // -1; the limit of -0.7 takes in turns of about 135 degrees and more.
        if (path.size() <= 2 * half) return false;
        const Vector3 now = path.back(), turn = path[path.size() - 1 - half], before = path[path.size() - 1 - 2 * half];
        return Distance(now, turn) > farEnough && Distance(turn, before) > farEnough &&
               Dot(Normalized(now - turn), Normalized(turn - before)) < -0.7f;
    }

    // Of those with a pistol, which holds no more than their magazine.
    void LookAtShots(const Character& character, const Report& report) {
        constexpr float loadingTime = 1;
        constexpr int plenty = 24; // shots from a side step aren't counted by the character
        const bool hasPistol =
            !HasBlade(character) &&
            (character.kindId == Kinds::Thug || character.kindId == Kinds::Bruiser || character.kindId == Kinds::Scout);
        // A new value of noise.until is taken for a shot, and several between two looks count as
        // one. A gap of more than a second passes for loading and starts the count again, so the
        // 24th shot without such a gap is reported, then the 48th.
        if (!hasPistol || character.noise.until == lastShot) return;
        if (character.noise.until - lastShot > loadingTime) shots = 0;
        lastShot = character.noise.until;
        if (++shots % plenty == 0) report(UnloadedShot);
    }

    void LookForIdleness(Character& character, const Report& report) {
        Entity* enemy = character.enemy;
        const bool isIdle =
            enemy && enemy->IsAlive() && IsStanding(character) && Level().levelTime - character.noise.until > 1 &&
            Distance(character.position, enemy->position) < character.attack.range && HasClearShot(character, *enemy);
        if (idling.IsTooLong(isIdle, Patience)) report(Idle);
    }

    // Right before its gun, unless it strikes with it.
    void LookForMercy(const Character& character, const Report& report) {
        constexpr float armsLength = 200, loadingTime = 3;
        const Entity* enemy = character.enemy;
        const bool fights = character.noise.until > lastNoise || character.CurrentFrame().action == FrameAction::Strike;
        const bool isClose =
            enemy && enemy->IsAlive() && !HasBlade(character) && character.kindId != Kinds::Bystander &&
            Distance(character.position, enemy->position) < armsLength && HasClearShot(character, *enemy);
        lastNoise = character.noise.until;
        if (sparing.IsTooLong(isClose && !fights, loadingTime, Patience)) report(Spare);
    }

    // It has an enemy, and neither looks for him nor sees him for a long time.
    void LookForAbsence(const Character& character, const Report& report) {
        constexpr float closeBy = 100, longTime = 15;
        const Entity* enemy = character.enemy;
        const bool waits = enemy && enemy->IsAlive() && !character.post && !character.leader &&
                           !IsHarmless(character) && Distance(character.position, waitingPlace) < closeBy &&
                           !CanSee(character, *enemy);
        // The place stays where the wait began, so slow steps add up: once the character is 100
        // away, the wait starts afresh, as it does when it sees its enemy.
        if (!waits) waitingPlace = character.position;
        if (waiting.IsTooLong(waits, longTime)) report(StayAway);
    }

    Stretch hanging, idling, sparing, waiting;
    Vector3 place, waitingPlace;
    std::vector<Vector3> path; // of its run
    // lastTurn begins 4 seconds before time 0, so the first turn in a level isn't taken for a
    // second one.
    float lastRun = 0, runYaw = 0, lastTurn = -Patience;
    // Two fields for the same value, because LookAtShots runs first and may already have taken
    // over the new one when LookForMercy asks whether there was a shot.
    float lastShot = 0, lastNoise = 0;
    int shots = 0;
    bool wasPaused = false, swam = false, liesThere = false;
};

class Watch {
public:
    explicit Watch(std::map<std::string, Counts>& counts) : counts(counts) {}

    engine::Routine LookInEachFrame() {
        for (;; co_await engine::NextFrame{})
            Look();
    }

private:
    void Look() {
        // A little under 0.05, so that at 60 frames a second every third frame is looked at and
        // rounding doesn't put it off to the fourth.
        constexpr float pause = 0.045f;
        if (!IsInPlay() || IsFilmRunning()) return;
        const float now = Level().levelTime;
        if (Level().mapName != map || now < lastLook) { // he has travelled, or goes on from a save
            // What is remembered hangs on the addresses of entities and on level times, and
            // neither can be compared across such a change.
            watched.clear();
            conduct = {};
        } else if (now - lastLook < pause) return;
        map = Level().mapName;
        lastLook = now;
        Counts& ofLevel = counts[map];
        const RandomNumbers random = Random(); // nobody fights otherwise because he is watched
        for (Entity* each : ActiveEntities()) {
            Character* entity = each->AsActor();
            if (!entity || (entity->worldFlags & WorldFlag::Hidden)) continue;
            const auto report = [&](size_t column) {
                ++ofLevel[column];
                if (column == FirstOfConduct + FightersConduct::InSight) return;
                const Vector3 place = entity->position;
                fmt::print("# {} {:.1f} s, {:.0f} {:.0f} {:.0f}, kind {}: {}\n", map, now, place.x, place.y, place.z,
                           entity->kindId, NameOfColumn(column));
            };
            watched[entity].Look(*entity, report);
            for (const size_t count : conduct.Look(*entity))
                report(FirstOfConduct + count);
        }
        // Takes back whatever numbers the looks have drawn. A return between the copy above and
        // this line would leave them drawn and change the fight.
        Random() = random;
    }

    std::map<std::string, Counts>& counts;
    std::map<const Entity*, Watched> watched;
    FightersConduct conduct;
    std::string map;
    float lastLook = 0;
};

void WatchPlay(const char* path) {
    std::map<std::string, Counts> counts;
    Watch watch(counts);
    const std::string mistake =
        RunWrittenPlay(path, {.begins = [&] { engine::Routines().Start(watch.LookInEachFrame()); }});
    for (const auto& [map, ofLevel] : counts)
        fmt::print("{} {}\n", map, fmt::join(ofLevel, " "));
    if (!mistake.empty()) fmt::print("# {}\n", mistake);
    std::fflush(stdout);
}

std::map<std::string, Counts> ReadLines(const char* path) {
    std::map<std::string, Counts> counts;
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        std::istringstream words(line);
        std::string map;
        if (!(words >> map) || map.starts_with('#')) continue;
        // Adds up, so a level that occurs in several plays gets one total. In a row with fewer
        // numbers than columns the rest count as 0, since a failed read leaves more at 0.
        for (int& count : counts[map]) {
            int more = 0;
            words >> more;
            count += more;
        }
    }
    return counts;
}

void Compare(const char* beforePath, const char* nowPath) {
    auto before = ReadLines(beforePath), now = ReadLines(nowPath);
    fmt::print("{:12}", "");
    for (size_t column = 0; column < ColumnCount; ++column)
        fmt::print("{:>14}", NameOfColumn(column));
    Counts allBefore{}, allNow{};
    const auto print = [](std::string_view map, const Counts& first, const Counts& second) {
        fmt::print("\n{:12}", map);
        for (size_t column = 0; column < ColumnCount; ++column)
            fmt::print("{:>14}", first[column] + second[column] == 0
                                     ? ""
                                     : fmt::format("{} -> {}", first[column], second[column]));
    };
    // Goes by the levels of the second file. One that only the first has is left out, also of the
    // totals, so both sides of the last row cover the same levels; a new one is set against zeros.
    for (const auto& [map, counts] : now) {
        print(map, before[map], counts);
        for (size_t column = 0; column < ColumnCount; ++column) {
            allBefore[column] += before[map][column];
            allNow[column] += counts[column];
        }
    }
    print("all", allBefore, allNow);
    fmt::print("\n");
}

} // namespace

int main(int count, char** arguments) {
    // The first argument decides alone: if it ends in .play, it and all that follow are played,
    // otherwise there must be exactly two files to compare.
    const bool plays = count > 1 && std::string_view(arguments[1]).ends_with(".play");
    if (!plays && count != 3) return std::fputs("fight_watch PLAY..., or fight_watch BEFORE NOW\n", stderr), 2;
    if (!plays) return Compare(arguments[1], arguments[2]), 0;
    const RunFolder folder;
    for (int play = 1; play < count; ++play)
        WatchPlay(arguments[play]);
    return 0;
}
