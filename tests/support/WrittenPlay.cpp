#include "support/WrittenPlay.h"

#include "app/Scenes.h"
#include "characters/decisions/PlayerWeapon.h"
#include "combat/items/ItemTable.h"
#include "engine/Display.h"
#include "engine/drawing/GlDisplay.h"
#include "engine/ScreenCapture.h"
#include "engine/Time.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "foundation/GameMath.h"
#include "game/flow/GameFlowController.h"
#include "game/SaveNames.h"
#include "hud/UiTexts.h"
#include "player/CommandWords.h"
#include "player/PlayerEntity.h"
#include "story/objectives/CollectibleMask.h"
#include "story/objectives/Objective.h"
#include "story/objectives/ObjectiveTracker.h"
#include "support/ActiveEntities.h"
#include "support/ScriptedPlayer.h"
#include "support/ShippedGame.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <iostream>
#include <map>
#include <optional>
#include <span>
#include <sstream>
#include <stdexcept>
#include <utility>
#include <vector>

namespace {

constexpr float Patience = 90; // seconds for a way or a fight

constexpr struct Tone {
    std::string_view name, command;
} Tones[] = {
    {"kindly", CommandWord::TalkFirst}, {"rudely", CommandWord::TalkSecond}, {"orders", CommandWord::TalkThird}};

class WrittenPlay {
public:
    WrittenPlay(const std::string& map, uint32_t seed) : game(map), player(game, seed) {
        Require(game.WaitFor(map.substr(0, map.find('$'))), "this level doesn't load");
        Random() = GameMath(seed);
        Game().hudEvents.Add([this](const HudEvent& event) {
            if (event.kind == HudEventKind::Subtitle)
                heard.push_back(fmt::format("{}: {}", event.speaker, TextOf(event.table, event.text)));
        });
    }

    void Do(const std::string& line);
    // After a fight and in a new map: takes what lies about, comes back, loads, and saves the game unless he is hurt.
    bool TakeCare(bool hasArrived) {
        constexpr float near = 60, patience = 30, hurt = 35;
        const Vector3 place = ScriptedPlayer::Body().position;
        player.Gather();
        if (!hasArrived) player.HealUp(); // or he walks out again
        if (ScriptedPlayer::IsPlaying() && Distance(place, ScriptedPlayer::Body().position) > near)
            player.GoTo(place, patience);
        if (IsArmedPlayer(ScriptedPlayer::Body())) player.Order(CommandWord::Reload);
        return ScriptedPlayer::IsPlaying() && ScriptedPlayer::Body().health >= hurt &&
               Flow().SaveToSlot(SaveNames::Quick);
    }
    static void KeepSave(const std::string& name) { ScriptedPlayer::KeepSave(name); }
    void AfterFights(std::function<void()> act) { player.afterFight = std::move(act); }
    bool StartOver(const std::string& save) { return player.StartOver(save); }
    bool isCareful = false;
    // What was said, and what the game has written into its log, since the last time.
    void TellNews() {
        for (const std::string& line : std::exchange(heard, {}))
            fmt::print("        {}\n", line);
        for (; toldLines < game.log.Lines().size(); ++toldLines)
            fmt::print("        {}\n", game.log.Lines()[toldLines].text);
    }

private:
    using Words = std::istringstream;
    struct Order {
        std::string_view word;
        void (WrittenPlay::*run)(Words&);
        bool isForPeace = false; // first he gets rid of whoever shoots at him
    };
    static const Order Orders[];

    static void Require(bool holds, const char* what) {
        if (!holds) throw std::runtime_error(what);
    }
    // What no second try mends.
    static void RequireWritten(bool holds, const char* what) {
        if (!holds) throw std::invalid_argument(what);
    }
    template <class T> static T Take(Words& words) {
        T value{};
        RequireWritten(static_cast<bool>(words >> value), "a word is missing or no number");
        return value;
    }
    static Vector3 TakePlace(Words& words) {
        const float x = Take<float>(words), y = Take<float>(words), z = Take<float>(words);
        return {x, y, z};
    }
    static std::string TakeRest(Words& words) {
        std::string rest;
        std::getline(words >> std::ws, rest);
        return rest;
    }

    // As the menu begins a game: in the first save slot, where nobody has died yet.
    void BeginAnew(Words& words) {
        const std::string map = Flow().GetCurrentMapName();
        Game().saveSlot = 1;
        Game().SetSkill(Take<int>(words));
        Require(Flow().StartNewGame(map), "no new game begins");
        game.Frames(2);
        Require(game.WaitFor(map), "this level doesn't load");
    }
    void Defend() {
        for (int second = 0; second < Patience && player.IsAttacked(); ++second)
            player.HoldOut(1);
    }
    void Go(Words& words) { Require(player.GoTo(TakePlace(words), Patience), "he doesn't get there"); }
    void Walk(Words& words) {
        constexpr float patience = 15;
        const float x = Take<float>(words), y = Take<float>(words);
        Require(player.WalkStraight({x, y}, patience), "something is in his way");
    }
    void Leap(Words& words) { Require(player.LeapTo(TakePlace(words), 20), "he falls short"); }
    void Swim(Words& words) { Require(player.SwimTo(TakePlace(words), 20), "he doesn't get there"); }
    void Crawl(Words& words) { Require(player.CrawlTo(TakePlace(words), 20), "he doesn't get through"); }
    void Travel(Words& words) {
        Require(player.TravelTo(Take<std::string>(words), Patience), "he doesn't get to that map");
    }
    void Use(Words& words) { Require(player.Use(TakePlace(words)), "he doesn't get there"); }
    void Strike(Words& words) { player.Strike(TakePlace(words)); }
    void Talk(Words& words) {
        const auto tone = Take<std::string>(words);
        const auto word = std::ranges::find(Tones, tone, &Tone::name);
        RequireWritten(word != std::end(Tones), "one talks kindly, rudely or gives orders");
        Require(player.Talk(TakeRest(words), word->command), "he can't get to that person");
    }
    void Fight(Words&) { Require(player.FightOn(Patience), "he doesn't live through this fight"); }
    void Attack(Words& words) { Require(player.Attack(TakeRest(words), Patience), "that person lives on"); }
    void Watch(Words& words) {
        constexpr float pause = 2;
        if (std::string name; words >> name) {
            OpenDisplay();
            for (int number = 1; !ScriptedPlayer::IsPlaying() && IsPlaying(); ++number) {
                player.Wait(pause);
                engine::ScreenCapture::CaptureScreenshot(fmt::format("{}_{:02}.png", name, number));
                game.Frames(1);
            }
        }
        Require(player.SitThroughFilms(Patience, false), "the film doesn't end");
    }
    void Skip(Words&) { Require(player.SitThroughFilms(Patience, true), "the film can't be skipped"); }
    void Wait(Words& words) { player.HoldOut(Take<float>(words)); }
    void Look(Words& words) {
        const float pitch = Take<float>(words);
        player.Look(pitch, Take<float>(words));
    }
    void Shoot(Words& words) { player.Shoot(Take<float>(words)); }
    void Say(Words& words) {
        player.Order(TakeRest(words));
        player.Wait(0.2f);
    }
    void Save(Words&) { Require(Flow().SaveToSlot(SaveNames::Quick), "the game isn't saved"); }
    void Load(Words&) {
        Require(Flow().LoadFromSlot(SaveNames::Quick), "there is no save");
        player.Wait(0.5f);
        Require(player.SitThroughFilms(Patience, false), "the game isn't loaded");
    }
    void Completed(Words& words) {
        const std::string name = TakeRest(words);
        int objective = 0;
        while ((1u << objective) & Objective::All &&
               TextOf("ObjectiveTexts", fmt::format("objective_{}", objective)) != name)
            ++objective;
        Require(Objectives().masks.completedMask & Objective::All & (uint64_t{1} << objective), "he hasn't done that");
    }
    void Achieved(Words& words) {
        Require(game.log.Contains("achievement: " + Take<std::string>(words)), "he hasn't achieved that");
    }
    void BeCareful(Words&) { isCareful = true; }
    // Whom he has provoked kills him, and he goes on from his last save.
    void Fall(Words&) {
        player.fights = false;
        for (int second = 0; second < Patience && ScriptedPlayer::Body().health >= 1; ++second)
            player.Wait(1);
        player.fights = true;
        Require(ScriptedPlayer::Body().health < 1, "nobody kills him");
        player.Wait(1);
        Require(player.StartOver(std::string(SaveNames::Quick)), "there is no save");
    }
    void Peaceful(Words&) { player.fights = false; }
    void Ready(Words&) {
        player.fights = true;
        player.isQuiet = false;
    }
    void BeQuiet(Words&) { player.isQuiet = true; }
    // Puts his weapon away, whatever he holds.
    void Disarm(Words&) {
        if (IsArmedPlayer(ScriptedPlayer::Body())) player.Order(CommandWord::Holster);
        player.Wait(1);
    }
    void Invulnerable(Words&) { player.isInvulnerable = true; }
    void PutAt(Words& words) { player.PutAt(TakePlace(words)); }
    void Fire(Words& words) {
        const auto label = Take<std::string>(words);
        for (Entity* entity : ActiveEntities())
            if (entity->label == label) entity->DispatchUse(&ScriptedPlayer::Body(), &ScriptedPlayer::Body());
    }
    static const ItemDef& TakeItem(Words& words) { return FindItem(Take<std::string>(words)); }
    static const ItemDef& FindItem(std::string name) {
        std::ranges::replace(name, '_', ' ');
        const ItemDef* item = ItemTable::FindByPickupName(name);
        RequireWritten(item, "there is no such item");
        return *item;
    }
    void Give(Words& words) {
        const ItemDef& item = TakeItem(words);
        int32_t count = 0;
        words >> count;
        item.Pickup(ScriptedPlayer::Body(), false, count);
    }
    void Buy(Words& words) {
        const int category = Take<int>(words);
        player.Buy(category, Take<int>(words));
    }
    void LeaveShop(Words&) { Require(player.LeaveShop(), "the trader doesn't let him go"); }
    static bool Has(int32_t item) { return ScriptedPlayer::Body().Client().persistent.inventory[item] > 0; }
    void TakeThing(Words& words) {
        const int32_t item = FindItem(TakeRest(words)).index;
        Require(player.Take(item) || Has(item), "he can't take that");
    }
    void Gather(Words&) { player.Gather(); }
    void Carries(Words& words) { Require(Has(FindItem(TakeRest(words)).index), "he doesn't carry that"); }
    // For whoever writes a play.
    void Tell(Words&) {
        const PlayerPersistent& has = ScriptedPlayer::Body().Client().persistent;
        const ItemDef* held = has.holsteredWeapon ? nullptr : has.weapon;
        fmt::print("carries {}, {} in his hand, {} coins, {} companions\n", GetRunFigures().carried,
                   held ? held->pickupName : "nothing", has.money, has.followerCount);
        fmt::print("story {:08x}, keepsakes {:06x}\n", static_cast<uint32_t>(has.storyFlags), Collectibles().foundMask);
        for (uint64_t id = 1, i = 0; id & Objective::All; id <<= 1, ++i) {
            const ObjectiveMasks& masks = Objectives().masks;
            const char* state = masks.activeMask & id      ? "open"
                                : masks.completedMask & id ? "completed"
                                : masks.failedMask & id    ? "failed"
                                                           : nullptr;
            if (state) fmt::print("{}: {}\n", state, TextOf("ObjectiveTexts", fmt::format("objective_{}", i)));
        }
    }
    void TellPeople(Words& words) {
        float radius = 1000;
        words >> radius;
        for (const Entity* entity : ActiveEntities()) {
            if (!entity->IsActor()) continue;
            if (Distance(entity->position, ScriptedPlayer::Body().position) > radius) continue;
            const Vector3 at = entity->position;
            fmt::print("{:4} {:18} side {} at {:.0f} {:.0f} {:.0f}, health {:.0f}{}{}\n", entity->slotIndex,
                       entity->scriptName, entity->team, at.x, at.y, at.z, entity->health,
                       entity->worldFlags & WorldFlag::Hidden ? ", hidden" : "",
                       entity->enemy ? fmt::format(", against {}", entity->enemy->slotIndex) : "");
        }
    }
    void OpenDisplay() {
        if (!hasDisplay) game.host.SetDisplay(engine::OpenDisplay(nullptr));
        hasDisplay = true;
    }
    // The eye is on a pole of its own: whoever looks on doesn't move the player.
    void Picture(Words& words) {
        const Vector3 eye = TakePlace(words);
        const float pitch = Take<float>(words), yaw = Take<float>(words);
        OpenDisplay();
        const Vector3 before = ScriptedPlayer::Body().position;
        const Vector3 body = eye - (EyesOf(ScriptedPlayer::Body()) - before);
        player.PutAt(body);
        player.Look(pitch, yaw);
        game.Frames(2);
        player.PutAt(body);
        engine::ScreenCapture::CaptureScreenshot(Take<std::string>(words) + ".png");
        game.Frames(1);
        player.PutAt(before);
    }

    ShippedGame game;
    ScriptedPlayer player;
    bool hasDisplay = false;
    std::vector<std::string> heard;
    size_t toldLines = 0;
};

const WrittenPlay::Order WrittenPlay::Orders[] = {
    {"skill", &WrittenPlay::BeginAnew},
    {"go", &WrittenPlay::Go},
    {"walk", &WrittenPlay::Walk},
    {"leap", &WrittenPlay::Leap},
    {"swim", &WrittenPlay::Swim},
    {"crawl", &WrittenPlay::Crawl, true},
    {"travel", &WrittenPlay::Travel},
    {"use", &WrittenPlay::Use, true},
    {"strike", &WrittenPlay::Strike, true},
    {"talk", &WrittenPlay::Talk, true},
    {"fight", &WrittenPlay::Fight},
    {"attack", &WrittenPlay::Attack},
    {"watch", &WrittenPlay::Watch},
    {"skip", &WrittenPlay::Skip},
    {"wait", &WrittenPlay::Wait},
    {"look", &WrittenPlay::Look},
    {"shoot", &WrittenPlay::Shoot},
    {"do", &WrittenPlay::Say},
    {"save", &WrittenPlay::Save},
    {"load", &WrittenPlay::Load},
    {"completed", &WrittenPlay::Completed},
    {"achieved", &WrittenPlay::Achieved},
    {"careful", &WrittenPlay::BeCareful},
    {"fall", &WrittenPlay::Fall},
    {"peaceful", &WrittenPlay::Peaceful},
    {"ready", &WrittenPlay::Ready},
    {"quiet", &WrittenPlay::BeQuiet},
    {"disarm", &WrittenPlay::Disarm},
    {"invulnerable", &WrittenPlay::Invulnerable},
    {"at", &WrittenPlay::PutAt},
    {"fire", &WrittenPlay::Fire},
    {"buy", &WrittenPlay::Buy},
    {"leave", &WrittenPlay::LeaveShop},
    {"take", &WrittenPlay::TakeThing},
    {"gather", &WrittenPlay::Gather},
    {"give", &WrittenPlay::Give},
    {"carries", &WrittenPlay::Carries},
    {"tell", &WrittenPlay::Tell},
    {"people", &WrittenPlay::TellPeople},
    {"eye", &WrittenPlay::Picture},
};

void WrittenPlay::Do(const std::string& line) {
    std::istringstream words(line);
    std::string word;
    words >> word;
    for (const Order& order : Orders) {
        if (order.word != word) continue;
        if (order.isForPeace) Defend();
        return (this->*order.run)(words);
    }
    throw std::invalid_argument("there is no such order");
}

struct Line {
    std::string file;
    int number = 0;
    std::string text;
};

// What only somebody needs who begins in the middle of the game.
bool IsHelp(std::string_view order) {
    constexpr std::string_view helps[] = {"map ", "skill ", "give ", "do grant ", "invulnerable"};
    return std::ranges::any_of(helps, [&](std::string_view help) { return order.starts_with(help); });
}

std::vector<Line> ReadPlay(const std::string& path, bool isPart = false);

// `FILE`, `FILE until ORDER` or `FILE after ORDER`.
std::vector<Line> ReadPart(const std::filesystem::path& folder, const std::string& text) {
    std::istringstream words(text);
    std::string file, how, order;
    std::getline(words >> file >> how >> std::ws, order);
    std::vector<Line> lines = ReadPlay((folder / file).lexically_normal(), true);
    if (how.empty()) return lines;
    const auto found = std::ranges::find(lines, order, &Line::text);
    if (found == lines.end()) throw std::runtime_error(file + " has no line " + order);
    if (how == "until") lines.erase(found + 1, lines.end());
    else lines.erase(lines.begin(), found + 1);
    return lines;
}

// With those of the plays that it plays, where he comes with what he has.
std::vector<Line> ReadPlay(const std::string& path, bool isPart) {
    std::vector<Line> lines;
    std::ifstream file(path);
    int number = 0;
    for (std::string text; std::getline(file, text);) {
        ++number;
        if (text.find_first_not_of(' ') == std::string::npos || text.starts_with('#')) continue;
        if (isPart && IsHelp(text)) continue;
        if (!text.starts_with("play ")) {
            lines.push_back({path, number, text});
            continue;
        }
        const std::vector<Line> ofPart = ReadPart(std::filesystem::path(path).parent_path(), text.substr(5));
        lines.insert(lines.end(), ofPart.begin(), ofPart.end());
    }
    return lines;
}

std::string TellPlayer() {
    if (!ScriptedPlayer::IsPlaying()) return "not playing";
    const PlayerEntity& body = ScriptedPlayer::Body();
    return fmt::format("{} ({:.0f}, {:.0f}, {:.0f}), health {:.0f}", Flow().GetCurrentMapName(), body.position.x,
                       body.position.y, body.position.z, body.health);
}

bool IsDead() {
    return IsPlaying() && ScriptedPlayer::Body().health < 1;
}

} // namespace

// With the line where he gives up, if any.
static std::string Run(WrittenPlay& play, std::span<const Line> lines, int reloads, bool tells);

// For whoever writes a play: orders from the terminal, one after another, whatever comes of them.
static void TakeOrders(WrittenPlay& play) {
    for (std::string order; std::getline(std::cin, order);) {
        const bool isPlay = order.starts_with("play ");
        const std::vector<Line> lines = isPlay ? ReadPart({}, order.substr(5)) : std::vector<Line>{{"", 0, order}};
        const std::string mistake = Run(play, lines, isPlay ? 30 : 0, true);
        if (!mistake.empty()) fmt::print("{}\n", mistake);
        std::fflush(stdout);
    }
}

namespace {

// Where he can go on from.
class Saves {
public:
    explicit Saves(WrittenPlay& play) : play(play) {}

    void Add(size_t nextLine) {
        const int32_t slot = Game().saveSlot;
        std::erase_if(saves, [&](const Save& save) { return save.slot != slot; }); // they belong to another game
        saves.push_back({nextLine, fmt::format("line{}", nextLine), slot, ScriptedPlayer::Body().health});
        play.KeepSave(saves.back().name);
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
    WrittenPlay& play;
    std::vector<Save> saves;
    std::map<size_t, int> failures, regrets; // by line
};

// What went wrong with an order, and whether there is a save of the time after it.
struct Outcome {
    std::string mistake;
    bool isSaved = false, isInPlay = false; // the play itself is wrong
};

Outcome Obey(WrittenPlay& play, const std::string& order) {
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

} // namespace

std::string Run(WrittenPlay& play, std::span<const Line> lines, int reloads, bool tells) {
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
        const Line& line = lines[i++];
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

std::string RunWrittenPlay(const std::string& path, uint32_t seed, int reloads, bool tells,
                           const std::function<void()>& begins) {
    std::vector<Line> lines;
    try {
        lines = ReadPlay(path);
    } catch (const std::runtime_error& error) {
        return path + ": " + error.what();
    }
    if (lines.empty() || !lines.front().text.starts_with("map "))
        return path + ": a play begins with `map` and a level's name";
    WrittenPlay play(lines.front().text.substr(4), seed);
    if (begins) begins();
    return Run(play, std::span(lines).subspan(1), reloads, tells);
}
