#include "assets/DataFolderFiles.h"
#include "characters/decisions/CharacterQuarrels.h"
#include "engine/Routine.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "game/flow/GameFlowController.h"
#include "player/PlayerEntity.h"
#include "support/RunFolder.h"
#include "support/ScriptedPlayer.h"
#include "support/ShippedGame.h"
#include "support/Surroundings.h"
#include "support/WrittenPlay.h"
#include "world/EntitySearch.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fmt/format.h>
#include <map>
#include <set>
#include <string>
#include <vector>

// What the fights of the shipped levels cost, from the project's folder:
//   fight_table record FOLDER PLAY...        keeps a save of each moment at which somebody attacks in a written play
//   fight_table FOLDER [SKILL] [SAVE...]     plays these on, or only those whose names begin so, once for somebody who
//                                            stands still and once for somebody who fights back, both without armour
// A save is called after its level: `amber_8.2` is the third fight of amber_8.

namespace fs = std::filesystem;

namespace {

constexpr const char* SaveEndings[] = {".save", ".json"};

fs::path SaveFolder() {
    return fmt::format("{}/slot{}", DataFolder().GetSaveFolder(), Game().saveSlot);
}

void CopySave(const fs::path& from, const fs::path& to) {
    for (const char* ending : SaveEndings)
        fs::copy_file(from.string() + ending, to.string() + ending, fs::copy_options::overwrite_existing);
}

bool Attacks(Entity& entity) {
    const Character* character = entity.AsActor();
    return character && character->IsAlive() && !(character->worldFlags & WorldFlag::Hidden) &&
           character->enemy == &ScriptedPlayer::Body() && !IsHarmless(*character);
}

class Recorder {
public:
    explicit Recorder(fs::path folder) : folder(std::move(folder)) {}

    engine::Routine Watch() {
        for (;; co_await engine::NextFrame{})
            if (ScriptedPlayer::IsPlaying() && ScriptedPlayer::Body().IsAlive() && IsNewFight()) Keep();
    }

private:
    bool IsNewFight() const {
        constexpr float inSight = 1500, elsewhere = 250;
        const Vector3 here = ScriptedPlayer::Body().position, eyes = EyesOf(ScriptedPlayer::Body());
        const auto places = found.find(std::string(Level().mapName));
        if (places != found.end() &&
            std::ranges::any_of(places->second, [&](Vector3 place) { return Distance(place, here) < elsewhere; }))
            return false;
        return FindEntity([&](Entity& entity) {
            return Attacks(entity) && Distance(entity.position, here) < inSight &&
                   CanSee(eyes, entity.position, &entity);
        });
    }
    void Keep() {
        auto& places = found[std::string(Level().mapName)];
        const std::string name = fmt::format("{}.{}", Level().mapName, places.size());
        if (Flow().SaveToSlot(name, [this, name] { CopySave(SaveFolder() / name, folder / name); }))
            places.push_back(ScriptedPlayer::Body().position);
    }

    const fs::path folder;
    std::map<std::string, std::vector<Vector3>> found; // by level
};

struct Outcome {
    float lost = 0, seconds = 0;
    float firstHit = -1, end = -1; // after so many seconds; the end is that of somebody with full health
    std::set<const Entity*> attackers, hitters;
    int felled = 0;
};

// Looks on for one fight. The player can't die, so that each costs what it costs.
class Observer {
public:
    engine::Routine Watch() {
        for (;; co_await engine::NextFrame{})
            if (outcome && ScriptedPlayer::IsPlaying()) Look();
    }
    void Begin(Outcome& fight) {
        outcome = &fight;
        start = Level().levelTime;
        Look();
    }
    void End() {
        outcome->felled = static_cast<int>(std::ranges::count_if(
            outcome->attackers, [](const Entity* entity) { return entity->isActive && !entity->IsAlive(); }));
        outcome = nullptr;
    }
    // What he walks into doesn't count: he is clumsier than people are.
    void Note(const HudEvent& event) {
        if (!outcome || event.kind != HudEventKind::Hurt || !event.attacker || !event.attacker->AsActor()) return;
        const float now = Level().levelTime - start;
        outcome->hitters.insert(event.attacker);
        outcome->lost += static_cast<float>(event.number);
        if (outcome->firstHit < 0) outcome->firstHit = now;
        if (outcome->lost >= Full && outcome->end < 0) outcome->end = now;
    }

private:
    static constexpr float Endless = 10000, Full = 100;

    void Look() {
        ScriptedPlayer::Body().health = Endless;
        outcome->seconds = Level().levelTime - start;
        for (Entity* entity : ActiveEntities())
            if (Attacks(*entity)) outcome->attackers.insert(entity);
    }

    Outcome* outcome = nullptr;
    float start = 0;
};

void TakeOffArmour(PlayerRecord& record) {
    for (int32_t item : {ItemIndex::LeatherCap, ItemIndex::SteelHelmet, ItemIndex::PaddedVest, ItemIndex::SteelVest,
                         ItemIndex::PaddedGreaves, ItemIndex::SteelGreaves})
        record.SetArmour(item, 0);
}

Outcome PlayOn(ScriptedPlayer& player, Observer& observer, const std::string& save, int32_t skill, bool fightsBack) {
    constexpr float duration = 20;
    Outcome outcome;
    if (!player.StartOver(save)) return outcome;
    Game().SetSkill(skill);
    Random() = GameMath(1);
    TakeOffArmour(ScriptedPlayer::Body().Record());
    const std::string map(Level().mapName);
    const float end = Level().levelTime + duration;
    player.fights = fightsBack;
    observer.Begin(outcome);
    while (ScriptedPlayer::IsPlaying() && Level().mapName == map && Level().levelTime < end) {
        if (fightsBack) player.FightOn(end - Level().levelTime);
        player.Wait(0.1f);
    }
    observer.End();
    return outcome;
}

struct Sum {
    int fights = 0, empty = 0;
    float lost = 0, seconds = 0, lostFightingBack = 0;
};

void Measure(const fs::path& folder, int32_t skill, const std::vector<std::string>& beginnings) {
    std::map<std::string, Sum> levels;
    std::set<std::string> saves;
    for (const auto& file : fs::directory_iterator(folder)) {
        const std::string name = file.path().stem();
        const auto isMeant = [&](const std::string& beginning) { return name.starts_with(beginning); };
        if (beginnings.empty() || std::ranges::any_of(beginnings, isMeant)) saves.insert(name);
    }
    if (saves.empty()) return;
    const auto levelOf = [](const std::string& save) { return save.substr(0, save.find('.')); };
    const std::string first = levelOf(*saves.begin());
    ShippedGame game(first);
    if (!game.WaitFor(first)) return;
    fs::create_directories(SaveFolder());
    Observer observer;
    Game().hudEvents.Add([&](const HudEvent& event) { observer.Note(event); });
    engine::Routines().Start(observer.Watch());
    ScriptedPlayer player(game);
    for (const std::string& save : saves) {
        CopySave(folder / save, SaveFolder() / save);
        const Outcome still = PlayOn(player, observer, save, skill, false);
        const Outcome back = PlayOn(player, observer, save, skill, true);
        const auto after = [](float seconds) {
            return seconds < 0 ? std::string("never") : fmt::format("{:.0f} s", seconds);
        };
        fmt::print("{:12} standing still: {} attack, {} hit him, first {}, {:.0f} health lost, dead {}; fighting back: "
                   "{:.0f} lost, {} of {} felled\n",
                   save, still.attackers.size(), still.hitters.size(), after(still.firstHit), still.lost,
                   after(still.end), back.lost, back.felled, back.attackers.size());
        std::fflush(stdout);
        constexpr float hardlyFelt = 10;
        Sum& sum = levels[levelOf(save)];
        ++sum.fights;
        sum.empty += still.lost < hardlyFelt;
        sum.lost += still.lost;
        sum.seconds += still.seconds;
        sum.lostFightingBack += back.lost;
    }
    for (const auto& [level, sum] : levels)
        fmt::print(
            "{:10} {} fights, {} of them empty; standing still costs {:.1f} a second, fighting back {:.0f} in all\n",
            level, sum.fights, sum.empty, sum.lost / std::max(sum.seconds, 1.0f), sum.lostFightingBack);
}

} // namespace

int main(int count, char** arguments) {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    if (words.empty()) return std::fputs("fight_table record FOLDER PLAY... | FOLDER [SKILL] [SAVE...]\n", stderr), 2;
    const RunFolder folder;
    if (words[0] == "record" && count > 3) {
        fs::create_directories(words[1]);
        Recorder recorder(words[1]);
        for (size_t play = 2; play < words.size(); ++play) {
            const std::string mistake =
                RunWrittenPlay(words[play], 1, 20, false, [&] { engine::Routines().Start(recorder.Watch()); });
            if (!mistake.empty()) fmt::print("{}\n", mistake);
        }
        return 0;
    }
    constexpr int32_t usualSkill = 2;
    Measure(words[0], count > 2 ? std::atoi(words[1].c_str()) : usualSkill,
            {words.begin() + std::min(words.size(), size_t{2}), words.end()});
}
