#include "support/PlayOrders.h"

#include "app/RunFigures.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "combat/items/ItemTable.h"
#include "engine/Display.h"
#include "engine/drawing/GlDisplay.h"
#include "engine/ScreenCapture.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/PlayerRecord.h"
#include "foundation/RandomNumbers.h"
#include "game/flow/GameFlowController.h"
#include "game/SaveNames.h"
#include "hud/UiTexts.h"
#include "objects/creatures/SmallCreature.h"
#include "player/CommandWords.h"
#include "player/PlayerEntity.h"
#include "story/objectives/KeepsakeTracker.h"
#include "story/objectives/Objective.h"
#include "story/objectives/ObjectiveTracker.h"
#include "support/player/PlayersBody.h"
#include "support/player/PlayersFights.h"
#include "support/player/PlayersHands.h"
#include "support/player/PlayersWays.h"
#include "support/ShippedGame.h"
#include "world/CharacterRelations.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <sstream>
#include <stdexcept>

#include <fmt/format.h>
#include <fmt/ranges.h>

namespace {

constexpr float Patience = 90; // seconds for a way or a fight

constexpr struct TalkWord {
    std::string_view name, command;
} Tones[] = {
    {"kindly", CommandWord::TalkFirst}, {"rudely", CommandWord::TalkSecond}, {"orders", CommandWord::TalkThird}};

using Words = std::istringstream;

void Require(bool holds, const char* what) {
    if (!holds) throw std::runtime_error(what);
}

// What no second try mends.
void RequireWritten(bool holds, const char* what) {
    if (!holds) throw std::invalid_argument(what);
}

template <class T> T Take(Words& words) {
    T value{};
    RequireWritten(static_cast<bool>(words >> value), "a word is missing or no number");
    return value;
}

Vector3 TakePlace(Words& words) {
    const float x = Take<float>(words), y = Take<float>(words), z = Take<float>(words);
    return {x, y, z};
}

std::string TakeRest(Words& words) {
    std::string rest;
    std::getline(words >> std::ws, rest);
    return rest;
}

const ItemDef& FindItem(std::string_view name) {
    const ItemDef* item = ItemTable::Find(name);
    RequireWritten(item, "there is no such item");
    return *item;
}

const ItemDef& TakeItem(Words& words) {
    return FindItem(Take<std::string>(words));
}

bool Has(int32_t item) {
    return PlayersBody().Record().carried.Has(item);
}

} // namespace

const PlayOrders::Order PlayOrders::Orders[] = {
    {"skill", &PlayOrders::BeginAnew},
    {"go", &PlayOrders::Go},
    {"walk", &PlayOrders::Walk, Needs::Place},
    {"leap", &PlayOrders::Leap, Needs::Place},
    {"swim", &PlayOrders::Swim, Needs::Place},
    {"crawl", &PlayOrders::Crawl, Needs::Peace},
    {"travel", &PlayOrders::Travel},
    {"use", &PlayOrders::Use, Needs::Peace},
    {"strike", &PlayOrders::Strike, Needs::Peace},
    {"talk", &PlayOrders::Talk, Needs::Peace},
    {"fight", &PlayOrders::Fight},
    {"attack", &PlayOrders::Attack},
    {"watch", &PlayOrders::Watch},
    {"skip", &PlayOrders::Skip},
    {"wait", &PlayOrders::Wait},
    {"look", &PlayOrders::Look, Needs::Place},
    {"shoot", &PlayOrders::Shoot, Needs::Place},
    {"do", &PlayOrders::Say},
    {"save", &PlayOrders::Save},
    {"load", &PlayOrders::Load},
    {"completed", &PlayOrders::Completed},
    {"achieved", &PlayOrders::Achieved},
    {"careful", &PlayOrders::BeCareful},
    {"fall", &PlayOrders::Fall},
    {"peaceful", &PlayOrders::Peaceful},
    {"ready", &PlayOrders::Ready},
    {"quiet", &PlayOrders::BeQuiet},
    {"average", &PlayOrders::BeAverageShot},
    {"disarm", &PlayOrders::Disarm},
    {"invulnerable", &PlayOrders::Invulnerable},
    {"alone", &PlayOrders::BeAlone},
    {"at", &PlayOrders::PutAt},
    {"fire", &PlayOrders::Fire},
    {"buy", &PlayOrders::Buy},
    {"leave", &PlayOrders::LeaveShop},
    {"take", &PlayOrders::TakeThing},
    {"gather", &PlayOrders::Gather},
    {"give", &PlayOrders::Give},
    {"carries", &PlayOrders::Carries},
    {"tasks", &PlayOrders::Tasks},
    {"tell", &PlayOrders::Tell},
    {"people", &PlayOrders::TellPeople},
    {"eye", &PlayOrders::Picture},
};

void PlayOrders::Do(const std::string& line) {
    std::istringstream words(line);
    std::string word;
    words >> word;
    const Order* order = std::ranges::find(Orders, word, &Order::word);
    RequireWritten(order != std::end(Orders), "there is no such order");
    const std::string map = Flow().GetCurrentMapName();
    if (order->needs == Needs::Peace) Defend();
    if (order->needs != Needs::Nothing) player.ComeBack();
    (this->*order->run)(words);
    if (Flow().GetCurrentMapName() != map) player.fights.Forget();
}

PlayOrders::PlayOrders(const std::string& map, uint32_t seed) : game(map), player(game, seed) {
    Require(game.WaitFor(map.substr(0, map.find('$'))), "this level doesn't load");
    Random() = RandomNumbers(seed);
    news.Listen();
}

bool PlayOrders::TakeCare(bool hasArrived) {
    constexpr float near = 60, patience = 30;
    const Vector3 place = PlayersBody().position;
    player.supplies.Gather();
    if (!hasArrived && IsHardGame()) player.supplies.Loot();
    if (!hasArrived) player.supplies.HealUp(); // or he walks out again
    if (!IsInPlay()) return false;
    const bool isBack = Distance(place, PlayersBody().position) <= near || player.ways.GoTo(place, patience);
    if (IsArmedPlayer(PlayersBody())) player.hands.Order(CommandWord::Reload);
    return isBack;
}

// On the harder skills he has to make do with any health.
bool PlayOrders::IsWorthSaving() {
    constexpr float hurt = 35;
    if (!IsInPlay()) return false;
    const PlayerEntity& body = PlayersBody();
    const bool swims = body.liquid.level >= LiquidLevel::Waist; // he may find no ladder out of there
    const bool isWell = IsHardGame() ? body.IsAlive() && body.standingOn : body.health >= hurt;
    return isWell && !swims;
}

bool PlayOrders::LeadsBack(const std::string& line) {
    std::istringstream words(line);
    std::string word;
    return words >> word && word == "go" && IsInPlay() && PlayersWays::HasWayTo(TakePlace(words));
}

void PlayOrders::AfterFights(std::function<void()> act) {
    player.fights.afterFight = std::move(act);
}

bool PlayOrders::StartOver(const std::string& save) {
    return player.StartOver(save);
}

void PlayOrders::SaveAndLoad() {
    const std::string name = "after_order";
    if (IsInPlay() && Flow().SaveToSlot(name)) Require(StartOver(name), "the save doesn't load");
}

void PlayOrders::BeginAnew(Words& words) {
    const std::string map = Flow().GetCurrentMapName();
    Game().saveSlot = 1;
    Game().SetSkill(Take<int>(words));
    Require(Flow().StartNewGame(map), "no new game begins");
    game.Frames(2);
    Require(game.WaitFor(map), "this level doesn't load");
}

void PlayOrders::Defend() {
    for (int second = 0; second < Patience && player.fights.IsAttacked(); ++second)
        player.fights.HoldOut(1);
}

void PlayOrders::Go(Words& words) {
    Require(player.ways.GoTo(TakePlace(words), Patience), "he doesn't get there");
}

void PlayOrders::Walk(Words& words) {
    constexpr float patience = 15;
    const float x = Take<float>(words), y = Take<float>(words);
    Require(player.ways.WalkStraight({x, y}, patience), "something is in his way");
}

void PlayOrders::Leap(Words& words) {
    Require(player.ways.LeapTo(TakePlace(words), 20), "he falls short");
}

void PlayOrders::Swim(Words& words) {
    Require(player.ways.SwimTo(TakePlace(words), 20), "he doesn't get there");
}

void PlayOrders::Crawl(Words& words) {
    Require(player.ways.CrawlTo(TakePlace(words), 20), "he doesn't get through");
}

void PlayOrders::Travel(Words& words) {
    Require(player.ways.TravelTo(Take<std::string>(words), Patience), "he doesn't get to that map");
}

void PlayOrders::Use(Words& words) {
    Require(player.ways.Use(TakePlace(words)), "he doesn't get there");
}

void PlayOrders::Strike(Words& words) {
    player.Strike(TakePlace(words));
}

void PlayOrders::Talk(Words& words) {
    const auto tone = Take<std::string>(words);
    const auto word = std::ranges::find(Tones, tone, &TalkWord::name);
    RequireWritten(word != std::end(Tones), "one talks kindly, rudely or gives orders");
    Require(player.Talk(TakeRest(words), word->command), "he can't get to that person");
}

void PlayOrders::Fight(Words&) {
    Require(player.fights.FightOn(Patience), "he doesn't live through this fight");
}

void PlayOrders::Attack(Words& words) {
    Require(player.Attack(TakeRest(words), Patience), "that person lives on");
}

void PlayOrders::Watch(Words& words) {
    constexpr float pause = 2;
    if (std::string name; words >> name) {
        OpenDisplay();
        for (int number = 1; !IsInPlay() && IsPlaying(); ++number) {
            player.hands.Wait(pause);
            engine::ScreenCapture::CaptureScreenshot(fmt::format("{}_{:02}.png", name, number));
            game.Frames(1);
        }
    }
    Require(player.SitThroughFilms(Patience, false), "the film doesn't end");
}

void PlayOrders::Skip(Words&) {
    Require(player.SitThroughFilms(Patience, true), "the film can't be skipped");
}

void PlayOrders::Wait(Words& words) {
    player.fights.HoldOut(Take<float>(words));
}

void PlayOrders::Look(Words& words) {
    const float pitch = Take<float>(words);
    player.hands.Look(pitch, Take<float>(words));
}

void PlayOrders::Shoot(Words& words) {
    player.fights.Shoot(Take<float>(words));
}

void PlayOrders::Say(Words& words) {
    player.hands.Order(TakeRest(words));
    player.hands.Wait(0.2f);
}

void PlayOrders::Save(Words&) {
    Require(Flow().SaveToSlot(SaveNames::Quick), "the game isn't saved");
}

void PlayOrders::Load(Words&) {
    Require(Flow().LoadFromSlot(SaveNames::Quick), "there is no save");
    player.hands.Wait(0.5f);
    Require(player.SitThroughFilms(Patience, false), "the game isn't loaded");
}

void PlayOrders::Completed(Words& words) {
    const std::string name = TakeRest(words);
    int objective = 0;
    uint64_t id = 1;
    while (id & Objective::All && TextOf("ObjectiveTexts", fmt::format("objective_{}", objective)) != name) {
        id <<= 1;
        ++objective;
    }
    Require(id & Objective::All, "no objective is called that");
    Require(Objectives().masks.completedMask & id, "he hasn't done that");
}

void PlayOrders::Achieved(Words& words) {
    Require(game.log.Contains("achievement: " + Take<std::string>(words)), "he hasn't achieved that");
}

void PlayOrders::BeCareful(Words&) {
    isCareful = true;
}

void PlayOrders::Fall(Words&) {
    player.fights.defendsHimself = false;
    for (int second = 0; second < Patience && PlayersBody().IsAlive(); ++second)
        player.hands.Wait(1);
    player.fights.defendsHimself = true;
    Require(!PlayersBody().IsAlive(), "nobody kills him");
    player.hands.Wait(1);
    Require(player.StartOver(std::string(SaveNames::Quick)), "there is no save");
}

void PlayOrders::Peaceful(Words&) {
    player.fights.defendsHimself = false;
}

void PlayOrders::Ready(Words&) {
    player.fights.defendsHimself = true;
    player.fights.isQuiet = false;
}

void PlayOrders::BeQuiet(Words&) {
    player.fights.isQuiet = true;
}

void PlayOrders::BeAverageShot(Words&) {
    player.fights.isAverageShot = true;
}

void PlayOrders::Disarm(Words&) {
    if (IsArmedPlayer(PlayersBody())) player.hands.Order(CommandWord::Holster);
    player.hands.Wait(1);
}

void PlayOrders::Invulnerable(Words&) {
    player.hands.isInvulnerable = true;
}

void PlayOrders::BeAlone(Words&) {
    for (Entity* entity : ActiveEntities())
        if (entity->IsActor() || dynamic_cast<const SmallCreature*>(entity)) World().Free(*entity);
}

void PlayOrders::PutAt(Words& words) {
    player.hands.PutAt(TakePlace(words));
}

void PlayOrders::Fire(Words& words) {
    const auto label = Take<std::string>(words);
    for (Entity* entity : ActiveEntities())
        if (entity->label == label) entity->BeUsed(&PlayersBody(), &PlayersBody());
}

void PlayOrders::Give(Words& words) {
    const ItemDef& item = TakeItem(words);
    int32_t count = 0;
    words >> count;
    item.GiveTo(PlayersBody(), count);
}

void PlayOrders::Buy(Words& words) {
    if (IsHardGame()) player.supplies.StockUp();
    const int category = Take<int>(words);
    player.supplies.Buy(category, Take<int>(words));
}

void PlayOrders::LeaveShop(Words&) {
    Require(player.supplies.LeaveShop(), "the trader doesn't let him go");
}

void PlayOrders::TakeThing(Words& words) {
    const int32_t item = FindItem(TakeRest(words)).index;
    Require(player.Take(item) || Has(item), "he can't take that");
}

void PlayOrders::Gather(Words&) {
    player.supplies.Gather();
}

void PlayOrders::Carries(Words& words) {
    Require(Has(FindItem(TakeRest(words)).index), "he doesn't carry that");
}

void PlayOrders::Tasks(Words& words) {
    const std::set<std::string> expected(std::istream_iterator<std::string>(words), {});
    const std::string open = PlayNews::Tasks();
    RequireWritten(open == fmt::format("{}", fmt::join(expected, " ")), ("his tasks are: " + open).c_str());
}

void PlayOrders::Tell(Words&) {
    const PlayerBelongings& has = PlayersBody().Record().carried;
    const ItemDef* held = has.holsteredWeapon ? nullptr : has.weapon;
    fmt::print("carries {}, {} in his hand, {} coins, {} companions\n", GetRunFigures().carried,
               held ? held->name : "nothing", has.money, CountCompanions());
    fmt::print("story {:08x}, keepsakes {:06x}\n", static_cast<uint32_t>(PlayersBody().storyFlags),
               Keepsakes().foundMask);
    for (uint64_t id = 1, i = 0; id & Objective::All; id <<= 1, ++i) {
        const ObjectiveMasks& masks = Objectives().masks;
        const char* state = masks.activeMask & id      ? "open"
                            : masks.completedMask & id ? "completed"
                            : masks.failedMask & id    ? "failed"
                                                       : nullptr;
        if (state) fmt::print("{}: {}\n", state, TextOf("ObjectiveTexts", fmt::format("objective_{}", i)));
    }
}

void PlayOrders::TellPeople(Words& words) {
    float radius = 1000;
    words >> radius;
    for (Entity* each : ActiveEntities()) {
        const Character* entity = each->AsActor();
        if (!entity || Distance(entity->position, PlayersBody().position) > radius) continue;
        const Vector3 at = entity->position;
        fmt::print("{:4} {:18} side {} at {:.0f} {:.0f} {:.0f}, health {:.0f}{}{}\n", entity->slotIndex,
                   entity->givenName, entity->side, at.x, at.y, at.z, entity->health,
                   entity->worldFlags & WorldFlag::Hidden ? ", hidden" : "",
                   entity->enemy ? fmt::format(", against {}", entity->enemy->slotIndex) : "");
    }
}

void PlayOrders::OpenDisplay() {
    if (!hasDisplay) game.host.SetDisplay(engine::OpenDisplay(nullptr));
    hasDisplay = true;
}

void PlayOrders::Picture(Words& words) {
    const Vector3 eye = TakePlace(words);
    const float pitch = Take<float>(words), yaw = Take<float>(words);
    OpenDisplay();
    const Vector3 before = PlayersBody().position;
    const Vector3 body = eye - (EyesOf(PlayersBody()) - before);
    player.hands.PutAt(body);
    player.hands.Look(pitch, yaw);
    game.Frames(2);
    player.hands.PutAt(body);
    engine::ScreenCapture::CaptureScreenshot(Take<std::string>(words) + ".png");
    game.Frames(1);
    player.hands.PutAt(before);
}
