/*
 * Plays a written list of orders against the shipped game and recovers when one goes wrong.
 * RunWrittenPlay reads the file, starts the level named in its first line and gives the rest to a
 * Run. Run::Play takes the lines in turn, Obey carries one out and sorts the result into an
 * Outcome, and that decides what follows: go on, try again, walk back or load. They share `next`,
 * the index after the current line, so going back means setting it to a smaller one.
 */
#include "support/WrittenPlay.h"

#include "combat/items/ItemTable.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/PlayerRecord.h"
#include "game/flow/GameFlowController.h"
#include "player/PlayerEntity.h"
#include "support/KeptSaves.h"
#include "support/player/PlayersBody.h"
#include "support/PlayLines.h"
#include "support/PlayOrders.h"

#include <iostream>
#include <map>
#include <optional>
#include <span>
#include <stdexcept>
#include <vector>

#include <fmt/format.h>

namespace {

// What the harder skills are won with.
std::string TellSupplies() {
    const auto rounds = [&](int32_t gun) { return RoundsFor(*ItemTable::Find(gun)); };
    return fmt::format(" [armour {}, bullets {}, shells {}, cartridges {}, coins {}]", PlayersArmour(),
                       rounds(ItemIndex::Pistol), rounds(ItemIndex::Shotgun), rounds(ItemIndex::Rifle),
                       PlayersBody().Record().carried.money);
}

std::string TellPlayer() {
    if (!IsInPlay()) return "not playing";
    const PlayerEntity& body = PlayersBody();
    return fmt::format("{} ({:.0f}, {:.0f}, {:.0f}), health {:.0f}{}", Flow().GetCurrentMapName(), body.position.x,
                       body.position.y, body.position.z, body.health, IsHardGame() ? TellSupplies() : "");
}

bool IsDead() {
    // Outside the world he doesn't count as dead, whatever his body says.
    return IsPlaying() && !PlayersBody().IsAlive();
}

// What went wrong with an order, and whether he saves the game after it.
struct Outcome {
    enum class Kind { Done, Saved, Failed, Died, Regretted, Miswritten };
    Kind kind = Kind::Done;
    std::string mistake = {};
};

// Ends an order in the middle.
struct Regret {};

// The lines of a play, one after another, and again from a save where he fails.
class Run {
public:
    Run(PlayOrders& play, std::span<const PlayLine> lines, const PlaySettings& settings)
        : play(play), lines(lines), reloads(settings.reloads), tells(settings.tells), loadsOften(settings.loadsOften),
          kept(play) {}

    // Answers the line where he gives up, if any.
    std::string Play();
    void TellLoads() const;

private:
    struct Loads {
        int deaths = 0, others = 0;
    };

    void TakeOrders();
    Outcome Obey(const std::string& order);
    void SaveAfterFight();
    // With no loads left there is nothing to regret with, so he goes on with what he has.
    bool IsRegretted() const { return reloads > 0 && play.isCareful && kept.IsRegretted(); }
    bool Load(const Outcome& outcome);
    bool WalkBack();

    PlayOrders& play;
    const std::span<const PlayLine> lines;
    // `reloads` runs down over the whole play, while `patience` is compared with the deaths on one
    // level.
    int reloads, patience = 999; // in all, and with one level
    const bool tells, loadsOften;
    KeptSaves kept;
    size_t next = 0;
    bool hasFought = false;             // in this line, on a harder skill
    std::map<std::string, Loads> loads; // by level
    // The key is `next` at the time of the failure, so one more than the index of the failed line.
    std::map<size_t, int> walksBack;    // by line where he got nowhere
};

// For whoever writes a play: orders from the terminal, one after another, whatever comes of them.
void Run::TakeOrders() {
    for (std::string order; std::getline(std::cin, order);) {
        const bool isPlay = order.starts_with("play ");
        // A single order becomes a play of one line, with no file and the number 0. `typed` has to
        // outlive the Run, which holds just a span of it.
        const std::vector<PlayLine> typed =
            isPlay ? ReadPart({}, order.substr(5)) : std::vector<PlayLine>(1, {"", 0, order});
        // Without reloads a single order that fails is tried once more and then reported, for
        // there is no line before it to walk back to. The inner Run has its own saves and counts
        // but moves the same player.
        const std::string mistake = Run(play, typed, {.reloads = isPlay ? 30 : 0, .tells = true}).Play();
        if (!mistake.empty()) fmt::print("{}\n", mistake);
        std::fflush(stdout);
    }
}

Outcome Run::Obey(const std::string& order) {
    using enum Outcome::Kind;
    // Kept from before the order, to tell afterwards whether it has led to another level.
    const std::string map = Flow().GetCurrentMapName();
    const bool isSave = order == "save";
    hasFought = false;
    // Set anew for each order, because an order that throws skips the line that takes it away
    // again.
    play.AfterFights([this] { SaveAfterFight(); });
    try {
        play.Do(order);
        play.AfterFights({});
        const bool hasArrived = Flow().GetCurrentMapName() != map;
        // Moments fit for a save: he was told to save or fight, a `go` had a fight in it, or he
        // has come to a new level.
        const bool isPause = isSave || order == "fight" || (hasFought && order.starts_with("go ")) || hasArrived;
        // The order of the tests matters: TakeCare is called just at a pause, and IsWorthSaving
        // after it. A player who isn't careful saves on `save` alone.
        const bool maySave =
            play.isCareful ? isPause && play.TakeCare(hasArrived) && PlayOrders::IsWorthSaving() : isSave;
        // A new level counts as saved even when `maySave` is false.
        const bool isSaved = maySave || hasArrived;
        // An order may end without an error and yet leave him dead; then this falls through to
        // Died, as an error does when he is dead.
        if (!IsDead()) return isSaved && IsRegretted() ? Outcome{Regretted} : Outcome{isSaved ? Saved : Done};
    } catch (const Regret&) {
        return {Regretted};
    } catch (const std::runtime_error& error) {
        if (!IsDead()) return {Failed, error.what()};
    } catch (const std::invalid_argument& error) {
        return {Miswritten, error.what()};
    }
    return {Died, "he is dead, " + play.News().LastHit()};
}

// In the middle of a line, which he begins anew after a load.
void Run::SaveAfterFight() {
    hasFought = true;
    if (reloads <= 0 || !play.isCareful || IsDead()) return;
    // Regret is no std::exception, so handlers for those let it pass, up to the one in Obey.
    if (IsRegretted()) throw Regret{};
    // `next` is already past the current line, so this save belongs to the line itself, and a load
    // begins it again.
    if (PlayOrders::IsWorthSaving()) kept.Add(next - 1);
}

bool Run::Load(const Outcome& outcome) {
    const bool isRegretted = outcome.kind == Outcome::Kind::Regretted;
    const std::string why = isRegretted ? "it has cost him too much, " + play.News().LastHit() : outcome.mistake;
    Loads& ofLevel = loads[Flow().GetCurrentMapName()];
    // Counted before the checks below, so the failure that ends the play is in the tally too.
    ++(outcome.kind == Outcome::Kind::Died ? ofLevel.deaths : ofLevel.others);
    // With 20 reloads the twenty-first call gives up. A patience of 2 bears two deaths on a level
    // and ends at the third.
    if (reloads-- <= 0 || ofLevel.deaths > patience) return false;
    const std::optional<size_t> line =
        isRegretted ? kept.TryAgain() : kept.GoBack(next, outcome.kind == Outcome::Kind::Failed);
    if (!line) return false;
    if (tells) fmt::print("back to line {}: {}\n", *line, why);
    next = *line;
    return true;
}

// Whoever has fallen off his way goes back to the last place of it that he can walk to, and on from there; the next
// time to one before that.
bool Run::WalkBack() {
    constexpr int patience = 3;
    int& walks = walksBack[next];
    if (walks >= patience) return false;
    int further = walks++;
    // Begins at the line before the failed one, since `line` is lowered before it is used. A
    // `travel` ends the search, because what stands before it belongs to another level.
    for (size_t line = next - 1; line-- > 0 && !lines[line].text.starts_with("travel ");) {
        if (!PlayOrders::LeadsBack(lines[line].text) || further-- > 0) continue;
        // An index into `lines`, counted from 0, not the line's number in its file.
        if (tells) fmt::print("walks back to line {}\n", line);
        next = line;
        return true;
    }
    return false;
}

std::string Run::Play() {
    using enum Outcome::Kind;
    // So that a failure before the first save of the play can go back to its beginning.
    if (reloads > 0) kept.Add(0);
    for (bool triesAgain = false; next < lines.size();) {
        const PlayLine& line = lines[next++];
        if (line.text == "console") {
            TakeOrders();
            continue;
        }
        if (line.text == "one life") {
            // From here on he neither keeps saves nor regrets, and a death ends the play.
            reloads = 0;
            continue;
        }
        if (line.text.starts_with("patience ")) {
            patience = std::stoi(line.text.substr(9));
            continue;
        }
        const Outcome outcome = Obey(line.text);
        const std::string mistake = fmt::format("{}:{}: {}: {}", line.file, line.number, line.text, outcome.mistake);
        // No load mends a badly written line, so this ends the play at once.
        if (outcome.kind == Miswritten) return mistake;
        if (tells) play.News().Print();
        if (tells) fmt::print("{:6.1f}  {}: {}\n", engine::Time::Now(), line.text, TellPlayer());
        // True for the first failure of a line and false for the second in a row, so it is
        // repeated just once before anything costlier. A death is not repeated.
        triesAgain = outcome.kind == Failed && !triesAgain;
        if (outcome.kind == Done || outcome.kind == Saved) {
            // `next` is the line after this one, so a load doesn't repeat what was done before the
            // save.
            if (reloads > 0 && outcome.kind == Saved) kept.Add(next);
            if (loadsOften) play.SaveAndLoad();
        } else if (triesAgain) {
            if (tells) fmt::print("once more: {}\n", outcome.mistake);
            if (tells && IsInPlay()) play.Do("people 400");
            // A failed line gets here first; on its second failure he walks back, and if he can't,
            // he loads. Death and regret go straight to the load.
            --next;
        } else if (!(outcome.kind == Failed && WalkBack()) && !Load(outcome)) {
            return fmt::format("{} ({})", mistake, TellPlayer());
        }
    }
    return {};
}

void Run::TellLoads() const {
    Loads all;
    // The map is sorted, so levels come in the order of their names, not of the play.
    for (const auto& [map, ofLevel] : loads) {
        fmt::print("{:16} {:3} deaths, {:3} other loads\n", map, ofLevel.deaths, ofLevel.others);
        all = {all.deaths + ofLevel.deaths, all.others + ofLevel.others};
    }
    fmt::print("{:16} {:3} deaths, {:3} other loads\n", "in all", all.deaths, all.others);
}

} // namespace

std::string RunWrittenPlay(const std::string& path, const PlaySettings& settings) {
    std::vector<PlayLine> lines;
    try {
        lines = ReadPlay(path);
    } catch (const std::runtime_error& error) {
        return path + ": " + error.what();
    }
    if (lines.empty() || !lines.front().text.starts_with("map "))
        return path + ": a play begins with `map` and a level's name";
    PlayOrders play(lines.front().text.substr(4), settings.seed);
    // Before the first order, so whatever this sets up is there for the whole play.
    if (settings.begins) settings.begins();
    // Leaves out the `map` line, so index 0 is the first order after it.
    Run run(play, std::span(lines).subspan(1), settings);
    const std::string mistake = run.Play();
    if (play.isCareful) run.TellLoads();
    return mistake;
}
