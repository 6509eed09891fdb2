/*
 * Carries out a written play one line at a time: Do reads the first word and offers it to groups
 * of orders until one knows it, and that group takes its arguments from the same word stream and
 * drives the scripted player. The groups' bool results say no more than whether the order was
 * known; failures leave as exceptions. The constructor has to load the level and seed the random
 * numbers before the first order. TakeCare, IsWorthSaving, LeadsBack and SaveAndLoad serve the
 * caller between orders, and they read the same world and player that the orders change.
 */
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
#include <span>
#include <stdexcept>

#include <fmt/format.h>
#include <fmt/ranges.h>

namespace {

using Words = std::istringstream;

// Also bounds films and the second-by-second loops of Defend and Fall, so that a play that gets
// stuck comes to an end.
constexpr float Patience = 90; // seconds for a way or a fight

struct TalkTone {
    std::string_view name, command;
};
constexpr TalkTone Tones[] = {
    {"kindly", CommandWord::TalkFirst}, {"rudely", CommandWord::TalkSecond}, {"orders", CommandWord::TalkThird}};

// Before these orders he goes back to where he stood before he took cover, and before some he first gets rid of whoever
// shoots at him.
constexpr std::string_view NeedHisPlace[] = {"walk", "leap", "swim", "look", "shoot"};
// Do sends him back for this list too, so an order named here needs no entry in the list above.
constexpr std::string_view NeedPeace[] = {"crawl", "use", "strike", "talk"};

bool IsAmong(std::span<const std::string_view> orders, std::string_view order) {
    return std::ranges::find(orders, order) != orders.end();
}

// For what can go wrong from one run to the next although the play is written well.
void Require(bool holds, const char* what) {
    if (!holds) throw std::runtime_error(what);
}

// What no second try mends.
void RequireWritten(bool holds, const char* what) {
    // The exception copies the text, so RequireTasks may pass the c_str of a temporary string.
    if (!holds) throw std::invalid_argument(what);
}

// Reads the next word as a T and throws when the words have run out or don't parse. An int stops
// at the first character that doesn't fit: from "2.5" it takes 2 and leaves ".5" for the next
// call.
template <class T> T Take(Words& words) {
    T value{};
    RequireWritten(static_cast<bool>(words >> value), "a word is missing or no number");
    return value;
}

std::string TakeWord(Words& words) {
    return Take<std::string>(words);
}

float TakeNumber(Words& words) {
    return Take<float>(words);
}

// For a last, optional argument: "people" alone looks 1000 units around, "people 300" looks 300. A
// word that is no number gives the standard as well, and leaves the stream failed for later reads.
float TakeNumberOr(float standard, Words& words) {
    float number = 0;
    return words >> number ? number : standard;
}

Vector2 TakePoint(Words& words) {
    const float x = TakeNumber(words);
    return {x, TakeNumber(words)};
}

// "10 20 30" becomes x 10, y 20 and z 30; each number missing from the end throws.
Vector3 TakePlace(Words& words) {
    const Vector2 point = TakePoint(words);
    return {point.x, point.y, TakeNumber(words)};
}

// For names of several words, so it has to be the last thing an order reads. Leading blanks are
// dropped and trailing ones stay part of the name; the result is empty when nothing is left.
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

bool Has(int32_t item) {
    return PlayersBody().Record().carried.Has(item);
}

// The number is the position of the objective's bit in the masks: bit 3 has its name under
// "objective_3".
std::string NameOfObjective(int number) {
    return TextOf("ObjectiveTexts", fmt::format("objective_{}", number));
}

// Moves the bit and its number on together until the name fits, so bit 1 << 5 is compared with the
// name of objective 5. A bit outside Objective::All ends the search and means that no name fitted,
// which holds as long as All has no gaps from bit 0 upwards.
void RequireCompleted(const std::string& name) {
    int objective = 0;
    uint64_t id = 1;
    while (id & Objective::All && NameOfObjective(objective) != name) {
        id <<= 1;
        ++objective;
    }
    Require(id & Objective::All, "no objective is called that");
    Require(Objectives().masks.completedMask & id, "he hasn't done that");
}

// The set sorts the names and drops doubles, so a play may list them in any order. "tasks" with
// nothing after it demands that no task is open. A difference counts as a mistake in the play, and
// the message shows the tasks he really has.
void RequireTasks(const std::set<std::string>& expected) {
    const std::string open = PlayNews::Tasks();
    RequireWritten(open == fmt::format("{}", fmt::join(expected, " ")), ("his tasks are: " + open).c_str());
}

// Several entities may share a label, and all active ones are used, with the player passed for
// both arguments.
void UseAll(std::string_view label) {
    for (Entity* entity : ActiveEntities())
        if (entity->label == label) entity->BeUsed(&PlayersBody(), &PlayersBody());
}

void FreeAllActors() {
    for (Entity* entity : ActiveEntities())
        if (entity->IsActor() || dynamic_cast<const SmallCreature*>(entity)) World().Free(*entity);
}

void TellDeeds() {
    const PlayerBelongings& has = PlayersBody().Record().carried;
    // While a weapon is holstered his hand counts as empty, even if carried.weapon is still set.
    const ItemDef* held = has.holsteredWeapon ? nullptr : has.weapon;
    fmt::print("carries {}, {} in his hand, {} coins, {} companions\n", GetRunFigures().carried,
               held ? held->name : "nothing", has.money, CountCompanions());
    fmt::print("story {:08x}, keepsakes {:06x}\n", static_cast<uint32_t>(PlayersBody().storyFlags),
               Keepsakes().foundMask);
    const ObjectiveMasks& masks = Objectives().masks;
    int number = 0;
    for (uint64_t id = 1; id & Objective::All; id <<= 1, ++number) {
        // The first mask that fits decides, open before completed before failed. An objective in
        // none of them isn't printed.
        const char* state = masks.activeMask & id      ? "open"
                            : masks.completedMask & id ? "completed"
                            : masks.failedMask & id    ? "failed"
                                                       : nullptr;
        if (state) fmt::print("{}: {}\n", state, NameOfObjective(number));
    }
}

// The slot number comes first in each line because "against" names an enemy by his slot, which
// lets one find him in the same list.
void TellPeople(float radius) {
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

} // namespace

// The map's name is kept from before the order, so that a change of level can be noticed
// afterwards and the fights forget what belonged to the old one. Defend comes before ComeBack,
// since he may leave his place in that defence. An empty line has no order in it and throws like
// an unknown one.
void PlayOrders::Do(const std::string& line) {
    Words words(line);
    std::string order;
    words >> order;
    const std::string map = Flow().GetCurrentMapName();
    if (IsAmong(NeedPeace, order)) Defend();
    if (IsAmong(NeedPeace, order) || IsAmong(NeedHisPlace, order)) player.ComeBack();
    // The chain stops at the first group that answers true. A group that answers false must not
    // have read from words, or the next one would miss its arguments.
    const bool isKnown = Go(order, words) || Meet(order, words) || Behave(order) || Acquire(order, words) ||
                         UseMenu(order, words) || Check(order, words) || Try(order, words);
    RequireWritten(isKnown, "there is no such order");
    if (Flow().GetCurrentMapName() != map) player.fights.Forget();
}

// Reads arguments just for the order that fits. Most branches turn a false from the player into an
// exception, while "wait" and "look" have no result to check.
bool PlayOrders::Go(std::string_view order, Words& words) {
    PlayersWays& ways = player.ways;
    if (order == "go") Require(ways.GoTo(TakePlace(words), Patience), "he doesn't get there");
    else if (order == "walk") Require(ways.WalkStraight(TakePoint(words), 15), "something is in his way");
    else if (order == "leap") Require(ways.LeapTo(TakePlace(words), 20), "he falls short");
    else if (order == "swim") Require(ways.SwimTo(TakePlace(words), 20), "he doesn't get there");
    else if (order == "crawl") Require(ways.CrawlTo(TakePlace(words), 20), "he doesn't get through");
    else if (order == "travel") Require(ways.TravelTo(TakeWord(words), Patience), "he doesn't get to that map");
    else if (order == "use") Require(ways.Use(TakePlace(words)), "he doesn't get there");
    else if (order == "wait") player.fights.HoldOut(TakeNumber(words));
    else if (order == "look") {
        // A third number decides what the first two mean. "look 0 90" is pitch 0 and yaw 90, while
        // "look 100 200 50" turns him to the point at x 100, y 200 and height 50.
        const Vector2 first = TakePoint(words);
        if (float height = 0; words >> height) player.hands.LookAt({first.x, first.y, height});
        else player.hands.Look(first.x, first.y);
        player.hands.FinishTurn();
    } else return false;
    return true;
}

bool PlayOrders::Meet(std::string_view order, Words& words) {
    if (order == "fight") Require(player.fights.FightOn(Patience), "he doesn't live through this fight");
    else if (order == "attack") Require(player.Attack(TakeRest(words), Patience), "that person lives on");
    else if (order == "shoot") player.fights.Shoot(TakeNumber(words));
    else if (order == "strike") player.Strike(TakePlace(words));
    else if (order == "fall") Fall();
    else if (order == "talk") {
        // The tone is one word and comes first, so that the name after it can take the rest of the
        // line, blanks included.
        const auto tone = std::ranges::find(Tones, TakeWord(words), &TalkTone::name);
        RequireWritten(tone != std::end(Tones), "one talks kindly, rudely or gives orders");
        Require(player.Talk(TakeRest(words), tone->command), "he can't get to that person");
    } else if (order == "disarm") {
        // The same command puts a weapon away and draws it again, so it may be given only while he
        // is armed; otherwise "disarm" would arm him.
        if (IsArmedPlayer(PlayersBody())) player.hands.Order(CommandWord::Holster);
        player.hands.Wait(1);
    } else return false;
    return true;
}

// From now on.
bool PlayOrders::Behave(std::string_view order) {
    // These settings outlast the order. "ready" takes back both "peaceful" and "quiet"; the other
    // ones have no order here that undoes them.
    PlayersFights& fights = player.fights;
    if (order == "careful") isCareful = true;
    else if (order == "peaceful") fights.defendsHimself = false;
    else if (order == "ready") fights.defendsHimself = true, fights.isQuiet = false;
    else if (order == "quiet") fights.isQuiet = true;
    else if (order == "average") fights.isAverageShot = true;
    else if (order == "gamepad") player.hands.TakeGamepad();
    else if (order == "invulnerable") player.hands.isInvulnerable = true;
    else return false;
    return true;
}

bool PlayOrders::Acquire(std::string_view order, Words& words) {
    if (order == "gather") player.supplies.Gather();
    else if (order == "leave") Require(player.supplies.LeaveShop(), "the trader doesn't let him go");
    else if (order == "take") {
        // Take also fails when no such thing is left in the level. He may have picked it up
        // earlier without an order, so already carrying it is enough.
        const int32_t item = FindItem(TakeRest(words)).index;
        Require(player.Take(item) || Has(item), "he can't take that");
    } else if (order == "buy") {
        // On the harder skills he first buys what he needs himself, and the written purchase is
        // made with what remains.
        if (IsHardGame()) player.supplies.StockUp();
        // The category needs a statement of its own, because C++ doesn't fix the order in which
        // call arguments are evaluated: "buy 2 3" could otherwise be read as category 3, place 2.
        const int category = Take<int>(words);
        player.supplies.Buy(category, Take<int>(words));
    } else return false;
    return true;
}

bool PlayOrders::UseMenu(std::string_view order, Words& words) {
    if (order == "skill") BeginAnew(Take<int>(words));
    else if (order == "skip") Require(player.SitThroughFilms(Patience, true), "the film can't be skipped");
    else if (order == "save") {
        if (player.hands.HasGamepad()) player.SitThroughFilms(Patience, false); // its button waits for their end
        Require(player.hands.Save(SaveNames::Quick), "the game isn't saved");
    } else if (order == "load") {
        Require(player.hands.Load(SaveNames::Quick), "there is no save");
        // Gives the load some frames to take effect before the films are waited for.
        player.hands.Wait(0.5f);
        Require(player.SitThroughFilms(Patience, false), "the game isn't loaded");
    } else if (order == "watch") {
        // The name is optional: "watch" just waits for the end, while "watch intro" also writes
        // intro_01.png, intro_02.png and so on.
        if (std::string name; words >> name) TakePictures(name);
        Require(player.SitThroughFilms(Patience, false), "the film doesn't end");
    } else if (order == "do") {
        player.hands.Order(TakeRest(words));
        player.hands.Wait(0.2f);
    } else return false;
    return true;
}

// Ends the play unless something is so by now.
bool PlayOrders::Check(std::string_view order, Words& words) const {
    if (order == "carries") Require(Has(FindItem(TakeRest(words)).index), "he doesn't carry that");
    else if (order == "completed") RequireCompleted(TakeRest(words));
    else if (order == "achieved")
        Require(game.log.Contains("achievement: " + TakeWord(words)), "he hasn't achieved that");
    else if (order == "tasks") RequireTasks({std::istream_iterator<std::string>(words), {}});
    else return false;
    return true;
}

// For whoever writes a play.
bool PlayOrders::Try(std::string_view order, Words& words) {
    if (order == "at") player.hands.PutAt(TakePlace(words));
    else if (order == "fire") UseAll(TakeWord(words));
    else if (order == "alone") FreeAllActors();
    else if (order == "tell") TellDeeds();
    else if (order == "people") TellPeople(TakeNumberOr(1000, words));
    else if (order == "give") {
        // Here the item's name must be a single word, because an amount may follow it; "take" and
        // "carries" read the whole rest of the line.
        const ItemDef& item = FindItem(TakeWord(words));
        item.GiveTo(PlayersBody(), static_cast<int32_t>(TakeNumberOr(0, words)));
    } else if (order == "eye") {
        // "eye 10 20 30 0 90 gate" writes gate.png, seen from 10 20 30 with pitch 0 and yaw 90.
        const Vector3 eye = TakePlace(words);
        const Vector2 angles = TakePoint(words);
        TakePicture(eye, angles, TakeWord(words));
    } else return false;
    return true;
}

// The level to wait for is the part before a '$', so "a$b" waits for "a", and a name without one
// is used whole. The random numbers are seeded after loading, so the play starts from the same
// ones however many the loading has drawn. The game is declared before news and player because
// both are built from it.
PlayOrders::PlayOrders(const std::string& map, uint32_t seed) : game(map), player(game, seed) {
    Require(game.WaitFor(map.substr(0, map.find('$'))), "this level doesn't load");
    Random() = RandomNumbers(seed);
    news.Listen();
}

bool PlayOrders::TakeCare(bool hasArrived) {
    constexpr float near = 60, patience = 30;
    // Remembered before he goes collecting, since this is where the next order expects him.
    const Vector3 place = PlayersBody().position;
    player.supplies.Gather();
    if (!hasArrived && IsHardGame()) player.supplies.Loot();
    if (!hasArrived) player.supplies.HealUp(); // or he walks out again
    // Out of play, in a film for example, he can't be led back to the remembered place.
    if (!IsInPlay()) return false;
    // Within 60 units he counts as back without walking: 45 is near enough, 80 sends him on his
    // way. The reload below happens even when he doesn't get back.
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
    // On the harder skills 10 health will do if he stands on something, so that no save catches
    // him in a fall. Otherwise 35 is enough and 34 is not.
    const bool isWell = IsHardGame() ? body.IsAlive() && body.standingOn : body.health >= hurt;
    return isWell && !swims;
}

// Parses a copy of the line and moves nobody, so Do can still carry it out afterwards. The place
// is read just for "go" while he is in play, and a "go" with a number missing throws here already.
bool PlayOrders::LeadsBack(const std::string& line) {
    Words words(line);
    std::string word;
    return words >> word && word == "go" && IsInPlay() && PlayersWays::HasWayTo(TakePlace(words));
}

// Takes the place of an act that was set before.
void PlayOrders::AfterFights(std::function<void()> act) {
    player.fights.afterFight = std::move(act);
}

bool PlayOrders::StartOver(const std::string& save) {
    return player.StartOver(save);
}

void PlayOrders::SaveAndLoad() {
    // IsInPlay is asked first, so that his belongings aren't looked at during a film or a change
    // of level.
    const auto stillDraws = [] { return IsInPlay() && PlayersBody().Record().carried.requestedWeapon; };
    for (int tries = 0; tries < 30 && stillDraws(); ++tries) // a load gives back what was in his hand
        player.hands.Wait(0.1f);
    // A name of its own keeps the quick save untouched, to which "load" and Fall return.
    const std::string name = "after_order";
    // When he is out of play or the save is refused, nothing happens; a save that was written but
    // doesn't load ends the play.
    if (IsInPlay() && player.hands.Save(name)) Require(StartOver(name), "the save doesn't load");
}

// Slot and skill have to be set before the new game starts. It begins on the map he is on, so the
// name alone doesn't tell the new level from the old one, and two frames pass before it is waited
// for.
void PlayOrders::BeginAnew(int skill) {
    const std::string map = Flow().GetCurrentMapName();
    Game().saveSlot = 1;
    Game().SetSkill(skill);
    Require(Flow().StartNewGame(map), "no new game begins");
    game.Frames(2);
    Require(game.WaitFor(map), "this level doesn't load");
}

// Fights in steps of one second so that he stops soon after the attack does. After 90 seconds the
// order goes ahead even if somebody still attacks.
void PlayOrders::Defend() {
    for (int second = 0; second < Patience && player.fights.IsAttacked(); ++second)
        player.fights.HoldOut(1);
}

void PlayOrders::Fall() {
    // Otherwise he'd shoot back and might win. It is set to true again before the result is
    // checked, which also ends an earlier "peaceful".
    player.fights.defendsHimself = false;
    for (int second = 0; second < Patience && PlayersBody().IsAlive(); ++second)
        player.hands.Wait(1);
    player.fights.defendsHimself = true;
    Require(!PlayersBody().IsAlive(), "nobody kills him");
    player.hands.Wait(1);
    // He goes on from the quick save, so the play needs a "save" before its "fall".
    Require(player.StartOver(std::string(SaveNames::Quick)), "there is no save");
}

// A play without pictures never gets here and runs without this display; the first picture opens
// it and later ones use it again.
void PlayOrders::OpenDisplay() {
    if (!hasDisplay) game.host.SetDisplay(engine::OpenDisplay(nullptr));
    hasDisplay = true;
}

void PlayOrders::TakePictures(const std::string& name) {
    constexpr float pause = 2;
    OpenDisplay();
    // Runs while the game plays but he isn't in control. The wait comes first, so picture 01 shows
    // the film after about two seconds, and a film that is already over gives none.
    for (int number = 1; !IsInPlay() && IsPlaying(); ++number) {
        player.hands.Wait(pause);
        engine::ScreenCapture::CaptureScreenshot(fmt::format("{}_{:02}.png", name, number));
        game.Frames(1);
    }
}

void PlayOrders::TakePicture(Vector3 eye, Vector2 angles, const std::string& name) {
    OpenDisplay();
    const Vector3 before = PlayersBody().position;
    // Puts his body as far below the wanted eye as it is below his own eyes: if they are 22 units
    // above his position, an eye at height 100 needs the body at 78.
    const Vector3 body = eye - (EyesOf(PlayersBody()) - before);
    player.hands.PutAt(body);
    player.hands.Look(angles.x, angles.y);
    game.Frames(2);
    // He may have dropped or been pushed during the two frames that the turn needed, so he is put
    // there once more.
    player.hands.PutAt(body);
    engine::ScreenCapture::CaptureScreenshot(name + ".png");
    game.Frames(1);
    // Gives back his place but not his view: he keeps looking along the picture's angles.
    player.hands.PutAt(before);
}
