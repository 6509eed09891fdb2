#include "support/WrittenPlay.h"

#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "game/flow/GameFlowController.h"
#include "game/SaveNames.h"
#include "player/PlayerEntity.h"
#include "support/PlayLines.h"
#include "support/PlayOrders.h"
#include "support/ScriptedPlayer.h"
#include "world/EntityWorld.h"

#include <iostream>
#include <map>
#include <optional>
#include <span>
#include <stdexcept>
#include <vector>

#include <fmt/format.h>

namespace {

std::string TellPlayer() {
    if (!ScriptedPlayer::IsPlaying()) return "not playing";
    const PlayerEntity& body = ScriptedPlayer::Body();
    return fmt::format("{} ({:.0f}, {:.0f}, {:.0f}), health {:.0f}", Flow().GetCurrentMapName(), body.position.x,
                       body.position.y, body.position.z, body.health);
}

bool IsDead() {
    return IsPlaying() && !ScriptedPlayer::Body().IsAlive();
}

// Where he can go on from.
class Saves {
public:
    explicit Saves(PlayOrders& play) : play(play) {}

    void Add(size_t nextLine) {
        const int32_t slot = Game().saveSlot;
        std::erase_if(saves, [&](const Save& save) { return save.slot != slot; }); // they belong to another game
        saves.push_back({nextLine, fmt::format("line{}", nextLine), slot, ScriptedPlayer::Body().health});
        ScriptedPlayer::KeepSave(saves.back().name);
    }
    // On the harder skills he fights some times more for a better end.
    bool WasCostly(size_t line) {
        constexpr float much = 25;
        constexpr int patience = 4;
        return Game().skill >= GameState::HardSkill && HasCost(much) && regrets[line]++ < patience;
    }
    bool HasCost(float health) const {
        return ScriptedPlayer::IsPlaying() && !saves.empty() &&
               saves.back().health - ScriptedPlayer::Body().health > health;
    }
    // The more often he fails at a line, the farther back he begins, until he trusts his last save again. Answers the
    // line that comes next.
    std::optional<size_t> Load(size_t failedLine) {
        constexpr int patience = 4;
        constexpr int steps[] = {0, 1, 0, 2, 0, 4, 0, 12};
        for (int back = steps[failures[failedLine]++ / patience % std::size(steps)]; back > 0 && saves.size() > 1;
             --back)
            saves.pop_back();
        if (saves.empty() || !play.StartOver(saves.back().name)) return {};
        return saves.back().nextLine;
    }

private:
    struct Save {
        size_t nextLine = 0;
        std::string name;
        int32_t slot = 0;
        float health = 0;
    };
    PlayOrders& play;
    std::vector<Save> saves;
    std::map<size_t, int> failures, regrets; // by line
};

// What went wrong with an order, and whether there is a save of the time after it.
struct Outcome {
    std::string mistake;
    bool isSaved = false, isInPlay = false; // the play itself is wrong
};

Outcome Obey(PlayOrders& play, const std::string& order) {
    const std::string map = Flow().GetCurrentMapName();
    const bool isSave = order == "save";
    try {
        if (!isSave || !play.isCareful) play.Do(order);
        const bool hasArrived = Flow().GetCurrentMapName() != map;
        bool isSaved = hasArrived || (isSave && !play.isCareful); // the game saves whenever it has changed maps
        if (play.isCareful && (isSave || order == "fight" || hasArrived)) isSaved |= play.TakeCare(hasArrived);
        return {"", isSaved};
    } catch (const std::runtime_error& error) {
        return {error.what()};
    } catch (const std::invalid_argument& error) {
        return {error.what(), false, true};
    }
}

// With the line where he gives up, if any.
std::string Run(PlayOrders& play, std::span<const PlayLine> lines, int reloads, bool tells, bool loadsOften = false);

// For whoever writes a play: orders from the terminal, one after another, whatever comes of them.
void TakeOrders(PlayOrders& play) {
    for (std::string order; std::getline(std::cin, order);) {
        const bool isPlay = order.starts_with("play ");
        const std::vector<PlayLine> lines =
            isPlay ? ReadPart({}, order.substr(5)) : std::vector<PlayLine>{{"", 0, order}};
        const std::string mistake = Run(play, lines, isPlay ? 30 : 0, true);
        if (!mistake.empty()) fmt::print("{}\n", mistake);
        std::fflush(stdout);
    }
}

std::string Run(PlayOrders& play, std::span<const PlayLine> lines, int reloads, bool tells, bool loadsOften) {
    Saves kept(play);
    if (reloads > 0 && Flow().SaveToSlot(SaveNames::Quick)) kept.Add(0);
    bool triesAgain = false;
    size_t i = 0;
    play.AfterFights([&] { // in the middle of a line, which he begins anew after a load
        constexpr float little = 12;
        if (reloads > 0 && play.isCareful && !kept.HasCost(little) && Flow().SaveToSlot(SaveNames::Quick))
            kept.Add(i - 1);
    });
    while (i < lines.size()) {
        const PlayLine& line = lines[i++];
        if (line.text == "console") {
            TakeOrders(play);
            continue;
        }
        if (line.text == "one life") {
            reloads = 0;
            continue;
        }
        auto [mistake, isSaved, isInPlay] = Obey(play, line.text);
        if (isInPlay) return fmt::format("{}:{}: {}: {}", line.file, line.number, line.text, mistake);
        if (tells) play.TellNews();
        if (tells) fmt::print("{:6.1f}  {}: {}\n", engine::Time::Now(), line.text, TellPlayer());
        if (IsDead()) mistake = "he is dead";
        const bool isRegretted = mistake.empty() && reloads > 0 && play.isCareful && isSaved && kept.WasCostly(i);
        if (isRegretted) mistake = "it has cost him too much";
        if (mistake.empty()) {
            triesAgain = false;
            if (reloads > 0 && isSaved) kept.Add(i);
            if (loadsOften) play.SaveAndLoad();
            continue;
        }
        if (!IsDead() && !isRegretted && (triesAgain = !triesAgain)) {
            if (tells) fmt::print("once more: {}\n", mistake);
            --i;
            continue;
        }
        const std::optional<size_t> next = reloads-- > 0 ? kept.Load(i) : std::nullopt;
        if (!next) return fmt::format("{}:{}: {}: {} ({})", line.file, line.number, line.text, mistake, TellPlayer());
        if (tells) fmt::print("back to line {}: {}\n", *next, mistake);
        i = *next;
    }
    return {};
}

} // namespace

std::string RunWrittenPlay(const std::string& path, uint32_t seed, int reloads, bool tells,
                           const std::function<void()>& begins, bool loadsOften) {
    std::vector<PlayLine> lines;
    try {
        lines = ReadPlay(path);
    } catch (const std::runtime_error& error) {
        return path + ": " + error.what();
    }
    if (lines.empty() || !lines.front().text.starts_with("map "))
        return path + ": a play begins with `map` and a level's name";
    PlayOrders play(lines.front().text.substr(4), seed);
    if (begins) begins();
    return Run(play, std::span(lines).subspan(1), reloads, tells, loadsOften);
}
