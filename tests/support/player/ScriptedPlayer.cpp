/*
 * Joins hands, ways, fights and supplies into whole errands: saving and loading, striking a place,
 * talking, hunting somebody down, fetching an item. An errand either steps the game frame by frame
 * through the hands or hands over to the ways, the fights and the supplies, and looks again at the
 * world after each round. The place that he left for cover lives in fights.post; Save notes it
 * under the name of the save, StartOver puts it back, and ComeBack walks there and clears it.
 */
#include "support/player/ScriptedPlayer.h"

#include "assets/map/MapFormat.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "game/flow/GameFlowController.h"
#include "player/PlayerEntity.h"
#include "support/player/PlayersBody.h"
#include "support/player/Surroundings.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/Pose.h"

#include <algorithm>

bool ScriptedPlayer::Save(const std::string& name) {
    posts[name] = fights.post;
    return hands.Save(name);
}

bool ScriptedPlayer::StartOver(const std::string& save) {
    constexpr float patience = 60;
    hands.LetGo();
    if (!hands.Load(save)) return false;
    fights.Forget();
    supplies.TryAgain();
    // A save that this player never wrote gets an empty entry here, and then ComeBack has nowhere
    // to go.
    fights.post = posts[save];
    hands.Wait(0.1f);
    return SitThroughFilms(patience, false);
}

void ScriptedPlayer::Strike(Vector3 place) {
    constexpr float reach = 45, atHand = 120;
    constexpr int duration = 2 * PlayersHands::FramesPerSecond;
    // Judged once, before he walks, and without regard to height. With a gun he changes to the
    // pipe only within 120 units; from farther off he keeps the gun.
    const bool isAtHand = Length(Vector2(place - PlayersBody().position)) < atHand;
    const auto takePipe = [&] {
        hands.LetGo();
        hands.Wield("pipe");
        hands.Wait(1);
    };
    if (IsPlayerWithGun(PlayersBody()) && isAtHand) takePipe();
    // Counts frames, so the second that takePipe waits comes on top of the two.
    for (int i = 0; i < duration; ++i) {
        if (HoldsLauncher()) takePipe(); // also when his gun has run empty, and the launcher comes to hand
        hands.LookAt(place);
        hands.HoldMouse(true);
        hands.Hold("w", Length(Vector2(place - PlayersBody().position)) > reach);
        hands.NextFrame();
    }
    hands.LetGo();
}

// Takes the first living one in the order of the active entities, not the nearest, and hidden ones
// count as well.
static Character* FindPerson(std::string_view name) {
    const int32_t number = CharacterNames::Find(name);
    return FindActor([&](const Character& actor) { return actor.person == number && actor.IsAlive(); });
}

bool ScriptedPlayer::Talk(std::string_view name, std::string_view word) {
    constexpr float patience = 60, arrival = 10;
    constexpr float distances[] = {140, 140, 110, 80, 70, 50}; // nearer when something is between them
    const CharacterRef partner(FindPerson(name));
    if (!partner) return false;
    // Near isn't enough: the line from eye to eye must also end at the partner, so a pillar or a
    // bystander in between makes this false.
    const auto isReached = [&](float distance) {
        const TraceResult ahead =
            Collision().Trace(EyesOf(PlayersBody()), EyesOf(*partner), &PlayersBody(), ContentMask::Shot);
        return Distance(partner->position, PlayersBody().position) < distance && ahead.entity == partner;
    };
    // A failed walk doesn't end the attempt while the game is in play. He aims ten units inside
    // each distance: 130 twice, then 100, 70, 60 and 40.
    for (const float distance : distances) {
        if (!isReached(distance) && !ways.GoTo(partner->position, patience, distance - arrival) && !IsInPlay())
            return false;
        if (isReached(distance)) break;
    }
    if (!isReached(distances[0])) return false;
    // Running out of time isn't reported, so Talk goes on regardless. Its true means that the word
    // was said, not that it was answered.
    const auto waitFor = [&](float seconds, auto isReady) {
        for (const int end = hands.In(seconds); IsInPlay() && hands.Now() < end && !isReady(); hands.NextFrame()) {
        }
    };
    constexpr float pause = 2.2f, longestSpeech = 10, longestThought = 6;
    // Lets both finish: if one speaks until 50 and the other until 51, he goes on after 53.2.
    waitFor(longestSpeech, [&] {
        return Level().levelTime > std::max(partner->voice.spokeUntil + pause, PlayersBody().voice.spokeUntil);
    });
    waitFor(longestSpeech, [&] {
        if (!hands.MayTalkTo(*partner) && !isReached(distances[0])) // he walks on
            ways.GoTo(partner->position, 1, distances[0] - arrival);
        hands.LookAt(EyesOf(*partner));
        return hands.MayTalkTo(*partner);
    });
    hands.Wait(0.05f);
    // Taken before the order, so that speech which had already ended doesn't pass for the answer.
    const float asked = Level().levelTime;
    hands.Order(word);
    waitFor(longestThought, [&] { return partner->voice.spokeUntil > asked; });
    hands.Wait(1);
    return true;
}

bool ScriptedPlayer::SitThroughFilms(float seconds, bool skips) {
    for (const int end = hands.In(seconds); hands.Now() < end; hands.NextFrame()) {
        if (IsInPlay()) return hands.LetGo(), true;
        hands.Hold("space", skips && IsPlaying());
    }
    return false;
}

bool ScriptedPlayer::Attack(std::string_view name, float seconds) {
    // Looks the name up anew after each death, and each successor gets the full time. When the
    // fight fails, he was still alive and active at its end, so his flags can be read.
    while (Character* person = FindPerson(name)) // the level may put another in his place
        if (!Attack(*person, seconds)) return (person->worldFlags & WorldFlag::Hidden) != 0; // or may not
    return true;
}

// Goes in rounds of a second, because the victim moves. In sight of him 300 units are near enough;
// otherwise he closes in to 60, to get round whatever hides him.
bool ScriptedPlayer::Attack(Character& somebody, float seconds) {
    constexpr float near = 300, nearer = 60, pause = 1;
    const CharacterRef victim(&somebody);
    fights.victim = &somebody;
    const auto lives = [&] { return victim && victim->isActive && victim->IsAlive(); };
    for (const int end = hands.In(seconds); hands.Now() < end && IsInPlay() && PlayersBody().IsAlive() && lives();) {
        const bool isSeen = CanSee(EyesOf(PlayersBody()), victim->position, victim);
        ways.GoTo(victim->position, pause, isSeen ? near : nearer);
        fights.FightOn(pause);
    }
    fights.victim = nullptr;
    return !lives();
}

void ScriptedPlayer::ComeBack() {
    constexpr float patience = 40, near = 16;
    if (!fights.post) return;
    const Vector3 place = *fights.post;
    if (Distance(place, PlayersBody().position) > near) ways.GoTo(place, patience, near);
    fights.post.reset();
}

bool ScriptedPlayer::Take(int32_t item) {
    constexpr float patience = 60;
    const ItemDef& wanted = *ItemTable::Find(item);
    const auto bearsIt = [&](const Character& actor) {
        return actor.IsAlive() && actor.side > Side::Player && actor.dropItemName == wanted.name;
    };
    // Nobody is attacked while the thing lies about or is already carried. The search afterwards
    // finds what the bearer dropped.
    const bool isMissing = !PlayersSupplies::Find(wanted) && !PlayersBody().Record().carried.Has(item);
    if (Character* bearer = isMissing ? FindActor(bearsIt) : nullptr) Attack(*bearer, patience);
    Entity* nearest = PlayersSupplies::Find(wanted);
    return nearest && supplies.Take(*nearest, patience);
}
