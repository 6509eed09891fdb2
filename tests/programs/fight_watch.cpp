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
#include <map>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

// Counts what looks wrong in the fights of written plays, from the project's folder:
//   fight_watch PLAY...       plays them and prints a line for each level, and where each fault was behind a `#`
//   fight_watch BEFORE NOW    shows two files of such lines side by side

namespace {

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
    const Vector3 below = character.position + Vector3{0, 0, character.boundsMin.z - 28};
    return Collision().Trace(character.position, below, &character, ContentMask::Walker).fraction < 1;
}

// It could make a step that way, also up a stair.
bool IsWayFree(const Character& character, float yaw) {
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
    for (const Vector3 place : {Vector3{}, {reach, 0, 0}, {-reach, 0, 0}, {0, reach, 0}, {0, -reach, 0}}) {
        const Vector3 above = body.position + place + Vector3{0, 0, 8};
        const float floor =
            Collision().Trace(above, above - Vector3{0, 0, 128}, &body, ContentMask::Solid).endPosition.z;
        lowest = std::min(lowest, floor);
        highest = std::max(highest, floor);
    }
    return highest - lowest < flat;
}

// Looks at one character twenty times a second.
class Watched {
public:
    // Calls `report` with a fault for each that begins now.
    template <class Report> void Look(Character& character, const Report& report) {
        const float now = Level().levelTime;
        if (!character.IsAlive()) return LookAtBody(character, report);
        LookAtPlace(character, now, report);
        const bool swims = character.enemy && character.liquid.level > 1;
        if (swims && !swam) report(Swim);
        swam = swims;
        const Entity* enemy = character.enemy;
        const bool stands = IsStanding(character);
        const bool runs = enemy && character.standingOn && PlaysRole(character, MoveRole::Run);
        const float pause = character.gait.pauseUntil - now; // half a second behind a comrade is none
        const bool isPaused = enemy && stands && pause > 0.7f && pause < 1.1f;
        if (isPaused && !wasPaused && now - lastRun < 0.2f && !character.travel.awaitedMover &&
            character.travel.noRouteCount == 0 && IsWayFree(character, runYaw))
            report(Stop);
        wasPaused = isPaused;
        if (runs) {
            lastRun = now;
            runYaw = character.eulerAngles.y;
        }
        LookAtPath(character, runs, now, report);
        LookAtShots(character, report);
        LookForIdleness(character, stands, now, report);
        LookForMercy(character, now, report);
        LookForAbsence(character, now, report);
    }

private:
    static constexpr float Patience = 4;

    template <class Report> void LookAtBody(const Entity& body, const Report& report) {
        constexpr float slant = 8;
        const bool isAskew = std::fabs(body.eulerAngles.x) > slant || std::fabs(body.eulerAngles.z) > slant;
        if (liesThere || !(body.worldFlags & WorldFlag::Body) || body.boundsMin.x > -32) return;
        liesThere = true;
        if (isAskew && LiesOnLevelFloor(body)) report(Askew);
    }
    template <class Report> void LookAtPlace(const Character& character, float now, const Report& report) {
        constexpr float pause = 1;
        const bool hangs =
            character.liquid.level == 0 && Distance(character.position, place) < 1 && !HasFloor(character);
        place = character.position;
        if (!hangs) hangsSince = now;
        if (now - hangsSince < pause) return;
        report(InTheAir);
        hangsSince = now + Patience;
    }
    // Turns back twice within a few seconds.
    template <class Report> void LookAtPath(const Character& character, bool runs, float now, const Report& report) {
        if (!runs) return path.clear();
        path.push_back(character.position);
        if (!TurnsBack()) return;
        if (now - lastTurn < Patience) report(TurnBack);
        lastTurn = now;
        path.clear();
    }
    // Where it was half a second ago lies behind it, and where it was before that ahead of it again.
    bool TurnsBack() const {
        constexpr size_t half = 12;
        constexpr float farEnough = 50;
        if (path.size() <= 2 * half) return false;
        const Vector3 now = path.back(), turn = path[path.size() - 1 - half], before = path[path.size() - 1 - 2 * half];
        return Distance(now, turn) > farEnough && Distance(turn, before) > farEnough &&
               Dot(Normalized(now - turn), Normalized(turn - before)) < -0.7f;
    }
    // Of those with a pistol, which holds no more than their magazine.
    template <class Report> void LookAtShots(const Character& character, const Report& report) {
        constexpr float loadingTime = 1;
        constexpr int plenty = 24; // shots from a side step aren't counted by the character
        const bool hasPistol =
            !HasBlade(character) &&
            (character.kindId == Kinds::Thug || character.kindId == Kinds::Bruiser || character.kindId == Kinds::Scout);
        if (!hasPistol || character.noise.until == lastShot) return;
        if (character.noise.until - lastShot > loadingTime) shots = 0;
        lastShot = character.noise.until;
        if (++shots % plenty == 0) report(UnloadedShot);
    }
    template <class Report> void LookForIdleness(Character& character, bool stands, float now, const Report& report) {
        Entity* enemy = character.enemy;
        const bool isIdle = enemy && enemy->IsAlive() && stands && now - character.noise.until > 1 &&
                            Distance(character.position, enemy->position) < character.attack.range &&
                            HasClearShot(character, *enemy);
        if (!isIdle) lastDeed = std::max(lastDeed, now);
        if (now - lastDeed < Patience) return;
        report(Idle);
        lastDeed = now;
    }

    // Right before its gun, unless it strikes with it.
    template <class Report> void LookForMercy(const Character& character, float now, const Report& report) {
        constexpr float armsLength = 200, loadingTime = 3;
        const Entity* enemy = character.enemy;
        const bool fights = character.noise.until > lastNoise || character.CurrentFrame().action == FrameAction::Strike;
        const bool isClose =
            enemy && enemy->IsAlive() && !HasBlade(character) && character.kindId != Kinds::Bystander &&
            Distance(character.position, enemy->position) < armsLength && HasClearShot(character, *enemy);
        if (!isClose || fights) closeSince = now;
        lastNoise = character.noise.until;
        if (now - closeSince < loadingTime) return;
        report(Spare);
        closeSince = now + Patience;
    }

    // It has an enemy, and neither looks for him nor sees him for a long time.
    template <class Report> void LookForAbsence(const Character& character, float now, const Report& report) {
        constexpr float closeBy = 100, longTime = 15;
        const Entity* enemy = character.enemy;
        const bool waits = enemy && enemy->IsAlive() && !character.post && !character.leader &&
                           !IsHarmless(character) && Distance(character.position, waitingPlace) < closeBy &&
                           !CanSee(character, *enemy);
        if (!waits) {
            waitingPlace = character.position;
            waitsSince = now;
        }
        if (now - waitsSince < longTime) return;
        report(StayAway);
        waitsSince = now;
    }

    std::vector<Vector3> path; // of its run
    Vector3 place;
    float hangsSince = 0, lastShot = 0, lastDeed = 0, lastRun = 0, runYaw = 0, lastTurn = -Patience;
    float closeSince = 0, lastNoise = 0;
    Vector3 waitingPlace;
    float waitsSince = 0;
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
        constexpr float pause = 0.045f;
        if (!IsInPlay() || IsFilmRunning()) return;
        const float now = Level().levelTime;
        if (Level().mapName != map || now < lastLook) { // he has travelled, or goes on from a save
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
            conduct.Look(*entity, [&](size_t count) { report(FirstOfConduct + count); });
        }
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
        RunWrittenPlay(path, 1, 20, false, [&] { engine::Routines().Start(watch.LookInEachFrame()); });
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
    const bool plays = count > 1 && std::string_view(arguments[1]).ends_with(".play");
    if (!plays && count != 3) return std::fputs("fight_watch PLAY..., or fight_watch BEFORE NOW\n", stderr), 2;
    if (!plays) return Compare(arguments[1], arguments[2]), 0;
    const RunFolder folder;
    for (int play = 1; play < count; ++play)
        WatchPlay(arguments[play]);
    return 0;
}
