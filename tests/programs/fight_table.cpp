#include "assets/DataFolderFiles.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "engine/Routine.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "game/flow/GameFlowController.h"
#include "player/CommandWords.h"
#include "player/PlayerEntity.h"
#include "support/player/PlayersBody.h"
#include "support/player/ScriptedPlayer.h"
#include "support/player/Surroundings.h"
#include "support/RunFolder.h"
#include "support/ShippedGame.h"
#include "support/Wounds.h"
#include "support/WrittenPlay.h"
#include "world/CharacterRelations.h"
#include "world/EntitySearch.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fmt/format.h>
#include <map>
#include <numeric>
#include <set>
#include <span>
#include <string>
#include <vector>

// What the fights of written plays cost somebody without armour, from the project's folder:
//   fight_table [--seeds N] [--skill N] [--who] PLAY...
// Each is played with five seeds on Normal, and has a line for each level in which somebody attacks:
//   lost      from the first order to the last: the median of the seeds, the least and the most
//   dearest   the most in one fight, which ends with eight seconds without a hit: the median and the most
//   sudden    the most within two seconds of a fight's first hit, before one can do anything: the same
//   standing  where he meets new men he stands still for twenty seconds, too: what a second of that costs, and in how
//             many of these meetings he hardly feels them
// `--who` adds who has hurt him and from where, the worst fight and start of each seed, and each meeting, with what it
// costs whoever soon puts his weapon away, and whether the quarrel is only about that.

namespace fs = std::filesystem;

namespace {

constexpr float StandingTime = 20;

struct Settings {
    uint32_t seeds = 5;
    int32_t skill = 2;
    bool tellsWho = false;
    std::vector<std::string> plays;
};

float Sum(std::span<const Wound> wounds) {
    return std::accumulate(wounds.begin(), wounds.end(), 0.0f,
                           [](float sum, const Wound& wound) { return sum + wound.health; });
}

// --- Who stands still

// A moment at which he sees an attacker whom he hasn't met before.
struct Meeting {
    std::string map, save;
    Vector3 place;
    bool isOnlyForWeapon;
    std::vector<Wound> wounds = {}; // of who stands still from then on
    float disarmed = 0;             // lost by who also puts his weapon away
};

fs::path SaveFolder() {
    return fmt::format("{}/slot{}", DataFolder().GetSaveFolder(), Game().saveSlot);
}

// Each game begins with a new folder for its saves.
void CopySave(const std::string& name, const fs::path& from, const fs::path& to) {
    fs::create_directories(to);
    for (const char* ending : {".save", ".json"})
        fs::copy_file(from / (name + ending), to / (name + ending), fs::copy_options::overwrite_existing);
}

bool AttacksInSight(const Character& character) {
    const PlayerEntity& body = PlayersBody();
    return character.IsAlive() && !(character.worldFlags & WorldFlag::Hidden) && character.enemy == &body &&
           !IsHarmless(character) && CanSee(EyesOf(body), EyesOf(character), &character);
}

// Nobody who is after him has another reason than the weapon in his hand.
bool IsOnlyForWeapon() {
    return !FindActor([](const Character& actor) {
        return actor.IsAlive() && actor.enemy == &PlayersBody() && !IsHarmless(actor) &&
               !Relations().HasFlag(actor, PlayersBody(), RelationFlag::OnlyForWeapon);
    });
}

// Whoever joins a fight within the time that is played on belongs to its meeting.
engine::Routine KeepMeetings(std::vector<Meeting>& meetings) {
    std::map<std::string, std::set<int32_t>> met; // slots by level
    std::map<std::string, float> lastsUntil;
    for (int count = 0;; co_await engine::NextFrame{}) {
        if (!IsInPlay() || !PlayersBody().IsAlive()) continue;
        const std::string& map = Level().mapName;
        const Character* stranger = FindActor(
            [&](const Character& actor) { return !met[map].contains(actor.slotIndex) && AttacksInSight(actor); });
        if (!stranger) continue;
        met[map].insert(stranger->slotIndex);
        if (Level().levelTime < lastsUntil[map]) continue;
        lastsUntil[map] = Level().levelTime + StandingTime;
        const Meeting meeting{map, fmt::format("meeting{}", count++), PlayersBody().position, IsOnlyForWeapon()};
        Flow().SaveToSlot(meeting.save, [&meetings, meeting] {
            CopySave(meeting.save, SaveFolder(), testing::TempDir());
            meetings.push_back(meeting);
        });
    }
}

void StandThrough(std::vector<Meeting>& meetings) {
    constexpr float timeToObey = 1.5f, timeToCalm = 6;
    if (meetings.empty()) return;
    WoundCounter counter;
    ShippedGame game(meetings.front().map);
    if (!game.WaitFor(meetings.front().map)) return;
    counter.Start();
    ScriptedPlayer player(game);
    for (Meeting& meeting : meetings) {
        CopySave(meeting.save, testing::TempDir(), SaveFolder());
        if (!player.StartOver(meeting.save)) continue;
        counter.TakeWounds();
        player.hands.Wait(StandingTime);
        meeting.wounds = counter.TakeWounds();
        if (!player.StartOver(meeting.save)) continue;
        player.hands.Wait(timeToObey);
        if (IsArmedPlayer(PlayersBody())) player.hands.Order(CommandWord::Holster);
        player.hands.Wait(timeToCalm);
        meeting.disarmed = Sum(counter.TakeWounds());
    }
}

// --- Who fights back

struct Cost {
    float health = 0;
    Wound first;
};

// One level, played with one seed.
struct Visit {
    std::vector<Wound> wounds;

    // The most that he has lost within so long a time of a fight's first hit.
    Cost Worst(float seconds) const {
        constexpr float peace = 8;
        Cost worst, fight;
        const Wound* last = nullptr;
        for (const Wound& wound : wounds) {
            if (!last || wound.time - last->time > peace) fight = {0, wound};
            last = &wound;
            if (wound.time - fight.first.time <= seconds) fight.health += wound.health;
            if (fight.health > worst.health) worst = fight;
        }
        return worst;
    }
    Cost Dearest() const { return Worst(Anywhere); }
    Cost Sudden() const { return Worst(2); }
};

struct LevelCosts {
    std::vector<Visit> visits; // by seed
    std::vector<Meeting> meetings;
};

std::map<std::string, LevelCosts> Measure(const std::string& play, const Settings& settings) {
    std::map<std::string, LevelCosts> levels;
    std::vector<Meeting> meetings;
    for (uint32_t seed = 1; seed <= settings.seeds; ++seed) {
        WoundCounter counter;
        const auto begin = [&] {
            Game().SetSkill(settings.skill);
            counter.Start();
            if (seed == 1) engine::Routines().Start(KeepMeetings(meetings));
        };
        const std::string mistake = RunWrittenPlay(play, {.seed = seed, .begins = begin});
        if (!mistake.empty()) fmt::print("# seed {} ends early: {}\n", seed, mistake);
        for (const Wound& wound : counter.TakeWounds()) {
            levels[wound.map].visits.resize(settings.seeds);
            levels[wound.map].visits[seed - 1].wounds.push_back(wound);
        }
    }
    StandThrough(meetings);
    for (const Meeting& meeting : meetings) {
        levels[meeting.map].visits.resize(settings.seeds);
        levels[meeting.map].meetings.push_back(meeting);
    }
    return levels;
}

// --- The table

struct Scatter {
    float least, median, most;
};

template <class Figure> Scatter OverSeeds(const LevelCosts& level, Figure figure) {
    std::vector<float> figures;
    for (const Visit& visit : level.visits)
        figures.push_back(figure(visit));
    std::ranges::sort(figures);
    return {figures.front(), std::midpoint(figures[(figures.size() - 1) / 2], figures[figures.size() / 2]),
            figures.back()};
}

// Answers the median of what is lost.
float TellLevel(const std::string& map, const LevelCosts& level) {
    constexpr float hardlyFelt = 10;
    const Scatter lost = OverSeeds(level, [](const Visit& visit) { return Sum(visit.wounds); });
    const Scatter dearest = OverSeeds(level, [](const Visit& visit) { return visit.Dearest().health; });
    const Scatter sudden = OverSeeds(level, [](const Visit& visit) { return visit.Sudden().health; });
    float standing = 0;
    int empty = 0;
    for (const Meeting& meeting : level.meetings) {
        standing += Sum(meeting.wounds) / StandingTime / static_cast<float>(level.meetings.size());
        empty += Sum(meeting.wounds) < hardlyFelt;
    }
    fmt::print("{:10} lost {:3.0f} ({:3.0f} to {:3.0f})   dearest {:3.0f} ({:3.0f})   sudden {:2.0f} ({:3.0f})   "
               "standing {:4.1f} a second, {} of {} empty\n",
               map, lost.median, lost.least, lost.most, dearest.median, dearest.most, sudden.median, sudden.most,
               standing, empty, level.meetings.size());
    return lost.median;
}

// The dearest first, each with the place of his first hit.
void TellAttackers(const LevelCosts& level) {
    constexpr float worthALine = 2;
    std::vector<Cost> attackers;
    for (const Visit& visit : level.visits)
        for (const Wound& wound : visit.wounds) {
            auto known = std::ranges::find(attackers, wound.slot, [](const Cost& cost) { return cost.first.slot; });
            if (known == attackers.end()) known = attackers.insert(known, {0, wound});
            known->health += wound.health / static_cast<float>(level.visits.size());
        }
    std::ranges::sort(attackers, std::greater(), &Cost::health);
    for (const Cost& cost : attackers)
        if (cost.health >= worthALine) fmt::print("    {:3.0f} on average by {}\n", cost.health, Describe(cost.first));
}

void TellWho(const LevelCosts& level) {
    TellAttackers(level);
    for (int seed = 0; const Visit& visit : level.visits) {
        ++seed;
        if (visit.wounds.empty()) continue;
        const Cost dearest = visit.Dearest(), sudden = visit.Sudden();
        fmt::print("    seed {}: dearest {:.0f} at {}, from {:.0f} s on; sudden {:.0f}, begun by {}\n", seed,
                   dearest.health, Describe(dearest.first.place), dearest.first.time, sudden.health,
                   Describe(sudden.first));
    }
    for (const Meeting& meeting : level.meetings)
        fmt::print("    standing at {}: {:.0f} lost, {:.0f} of it suddenly; disarmed {:.0f}{}\n",
                   Describe(meeting.place), Sum(meeting.wounds), Visit{meeting.wounds}.Sudden().health,
                   meeting.disarmed, meeting.isOnlyForWeapon ? ", and it was only about the weapon" : "");
}

Settings ReadSettings(std::span<char*> words) {
    Settings settings;
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string word = words[i];
        const bool isLast = i + 1 == words.size();
        if (word == "--seeds" && !isLast) settings.seeds = static_cast<uint32_t>(std::max(std::atoi(words[++i]), 1));
        else if (word == "--skill" && !isLast) settings.skill = std::atoi(words[++i]);
        else if (word == "--who") settings.tellsWho = true;
        else settings.plays.push_back(word);
    }
    return settings;
}

} // namespace

int main(int count, char** arguments) {
    const Settings settings = ReadSettings({arguments + 1, arguments + count});
    if (settings.plays.empty()) return std::fputs("fight_table [--seeds N] [--skill N] [--who] PLAY...\n", stderr), 2;
    const RunFolder folder;
    std::map<std::string, float> chapters;
    for (const std::string& play : settings.plays)
        for (const auto& [map, level] : Measure(play, settings)) {
            chapters[map.substr(0, map.find('_'))] += TellLevel(map, level);
            if (settings.tellsWho) TellWho(level);
            std::fflush(stdout);
        }
    if (settings.plays.size() > 1)
        for (const auto& [chapter, lost] : chapters)
            fmt::print("{:10} lost {:3.0f}\n", chapter, lost);
}
