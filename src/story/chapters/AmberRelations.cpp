/*
 * Decides how a character of the first chapter behaves when he meets somebody. AmberChapter::Meet
 * lets the guide's rules go first, then picks by person: some get a small helper built for this
 * one call, which keeps what must last in the Relation or the character. Cases that break go on to
 * MeetLane if the character belongs to the Court, while those that return skip it. TouchVolume is
 * a separate way in, which ends the watch of Lodd and Dace.
 */
#include "assets/map/MapFormat.h"
#include "characters/decisions/TakingCover.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/Fighting.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "foundation/RandomNumbers.h"
#include "story/chapters/Chapters.h"
#include "story/Encounters.h"
#include "story/MeetingPoint.h"
#include "story/StoryTalk.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>

using namespace Saying;

// How people of the first chapter take each other, and the player with a weapon in his hand.

namespace {

float Now() {
    return Level().levelTime;
}

// Warden Krell lets nobody pass with the signet, and doesn't pursue anybody.
void StopCourier(Character& character, PlayerCharacter& player) {
    // The flag set below also marks that this has happened, so he speaks and takes his stand only
    // once.
    if (character.travel.ignoresWays || !player.Record().carried.Has(ItemIndex::Signet)) return;
    character.travel.ignoresWays = true;
    character.hunt.takesCover = false;
    VoiceLines().Say(character, &player, KrellSeesSignet);
    character.hunt.place = nullptr;
    character.hunt.holdsOutUntil = HoldsOutUntilAttack;
}

// Kolb wanders about and mutters. Who comes too near too often is attacked.
class Wanderer {
public:
    // Built anew for each meeting; the distance is measured here once and holds for the whole run.
    Wanderer(Character& character, Character& other, Relation& relation)
        : character(character), other(other), relation(relation),
          distance(Distance(character.position, other.position)) {}

    void Run() {
        constexpr float pause = 3;
        character.playsFast = true;
        // With the player near, Kolb pays no heed to others, so they can't draw his words or his
        // turning away from the player.
        if (!other.isPlayer && Distance(character.position, Player()->position) < Character::ThreatDistance) return;
        // Has to come before the early return below and before Mutter: an approach counts even
        // while the player talks with somebody else, and Mutter relies on the new count.
        if (other.isPlayer) CountApproaches();
        if (other.isPlayer && IsMeantForAnother()) return;
        if (character.voice.spokeUntil < Now() - pause) {
            if (IsStanding(character) || (other.isPlayer && distance < Character::ThreatDistance / 2)) Mutter();
            // He may turn to his idle moves once the other is far enough away or he already faces
            // him; otherwise he turns first.
            bool isDone = distance >= Character::ThreatDistance || IsFacingTarget(character, other);
            if (isDone) character.PickIdleMove();
            else character.TurnTo(&other);
            WanderOn();
        }
        // A waiting time of 0 means that none has been set for this place yet.
        if (character.walk.target && character.walk.target->waitTime == 0) Rest();
    }

private:
    // Added while the player is near, so that one stay counts once. The first approach makes 0
    // into 11, leaving makes it 1, the second makes 12. After the fourth it goes between 14 and 4,
    // and nothing here lets Kolb forget.
    static constexpr uint8_t isNear = 10; // in the talk's step, beside the number of approaches

    void CountApproaches() {
        constexpr uint8_t most = 4;
        if (distance < Character::ThreatDistance && relation.talkStep < isNear)
            relation.talkStep = static_cast<uint8_t>(std::min<int>(relation.talkStep + 1, most) + isNear);
        else if (distance >= Character::ThreatDistance && relation.talkStep >= isNear) relation.talkStep -= isNear;
    }

    // Who is spoken to shall answer.
    bool IsMeantForAnother() const {
        // The partner alone isn't enough: the player must also have spoken within the last five
        // seconds, or an old talk would keep Kolb quiet for good.
        constexpr float answerTime = 5;
        return other.dialogue.partner && other.dialogue.partner != &character &&
               other.voice.spokeUntil > Now() - answerTime;
    }

    void Mutter() {
        constexpr int32_t lastApproach = 4;
        constexpr float shooting = 8, repeatPause = 10;
        if (WasHeardShooting(*Player(), shooting)) return;
        if (distance < Character::ThreatDistance / 2) character.gait.pauseUntil = Now() + 2;
        // From here on it is the player, and near: CountApproaches has run, so the step is 11 to
        // 14 and the approach 1 to 4.
        if (!other.isPlayer || distance >= Character::ThreatDistance)
            return VoiceLines().Say(character, &other, other.isPlayer ? KolbMuttersAtPlayer : KolbMutters);
        const int32_t approach = relation.talkStep % isNear;
        if (approach >= lastApproach) {
            MakeHostile(character, other);
            StartChase(character, other); // though he is no bold man
        }
        const Lines warning = KolbWarns.Line(approach);
        // The same warning isn't repeated within the pause while the player stays near; Kolb shows
        // his annoyance instead.
        VoiceLines().Say(character, &other, StoryTalk::WasSaidWithin(warning, repeatPause) ? KolbIsAnnoyed : warning);
    }

    void WanderOn() {
        if (!character.walk.target || character.walk.target->labels.target.empty()) return;
        // Hops along the chain of places without walking to those between, so his next goal may
        // lie several places on. With no hops he keeps the old one and just rests again.
        for (int32_t steps = Random().RandomInt(4); steps > 0; --steps)
            if (Entity* next = World().PickRandomByLabel(character.walk.target->labels.target))
                character.walk.target = next;
        Rest();
    }

    // The time is kept by the place and not by Kolb. The 1 keeps it above zero, which Run would
    // take for unset. Callers make sure that there is a target.
    void Rest() { character.walk.target->waitTime = static_cast<float>(1 + Random().RandomInt(4)); }

    Character& character;
    Character& other;
    Relation& relation;
    float distance;
};

// Crake is afraid of weapons: he asks to put them away, and runs from who comes near with one.
class Timid {
public:
    Timid(Character& character, Character& player, Relation& relation)
        : character(character), player(player), relation(relation),
          distance(Distance(character.position, player.position)) {}

    bool Run() {
        constexpr float notice = 384;
        if (!IsArmedPlayer(player)) {
            // Putting the weapon away ends the silence that Complain imposes, so a weapon drawn
            // later is complained of again.
            character.voice.isSilent = false;
            return false;
        }
        if (character.enemy == &player) return true;
        bool isHostile = relation.flags & RelationFlag::MadeHostile;
        // If he is hostile already he doesn't run, but goes on to Watch, even at close range, and
        // there he no longer complains.
        if (distance < Character::ThreatDistance && !isHostile) RunToShelter(character, player, Kinds::Shelter);
        else if (distance < notice) Watch(isHostile);
        return true;
    }

private:
    void Watch(bool isHostile) {
        // Taken before Complain, which may turn him round.
        bool stands = IsStanding(character);
        if (!isHostile) Complain();
        if (stands) TurnToward(character, player.position);
        if (!stands || !HasRole(character, MoveRole::Rest) || character.IsBold()) return;
        StartRole(character, MoveRole::Rest);
        character.lastActivityTime = Now();
    }

    void Complain() {
        constexpr float pause = 5;
        // With a first protest at 100 seconds, graceUntil becomes 105 and he says nothing until
        // then. Between 105 and 110 comes the second one, after which he is silent while the
        // weapon stays out. From 110 on, if the second never came, he starts over with the first.
        if (Now() <= relation.graceUntil || character.voice.isSilent) return;
        if (relation.graceUntil != 0 && Now() < relation.graceUntil + pause) { // once more, and no word afterwards
            VoiceLines().Say(character, &player, Random().RandomInt(3) == 0 ? LeaveMeAlone : CrakeDespisesPlayer);
            character.voice.isSilent = true;
            return;
        }
        SpeakOfWeapon(character, CrakeSeesWeapon);
        relation.graceUntil = Now() + pause;
        if (IsStanding(character)) character.TurnTo(&player);
    }

    Character& character;
    Character& player;
    Relation& relation;
    float distance;
};

// Hale says once what he thinks of it.
void WarnArmedPlayer(Character& character, Character& player, Relation& relation) {
    constexpr float earshot = 384;
    bool isNews = !(relation.flags & RelationFlag::Warned) && character.voice.spokeUntil < Now() - 3;
    // The mark is set only after all tests have passed, so a weapon seen from too far away or
    // while he speaks doesn't use up the warning.
    if (!isNews || !IsArmedPlayer(player) || Distance(character.position, player.position) >= earshot) return;
    relation.flags |= RelationFlag::Warned;
    SpeakOfWeapon(character, HaleSeesWeapon);
}

// The customs house's watch doesn't wait for empty hands of somebody who has broken out of its cell.
void SeizePrisoner(Character& watchman, Character& player, const Relation& relation) {
    if (relation.flags & RelationFlag::MadeHostile) return;
    if (!IsInFront(watchman, player) || !HasClearLineBetweenEyes(watchman, player)) return;
    MakeHostile(watchman, player);
    // Looks again, because MakeHostile may change the relation behind this const reference; the
    // words are said only if he has really become hostile.
    if (relation.flags & RelationFlag::MadeHostile) VoiceLines().Say(watchman, &player, WatchSeesPrisoner);
}

void MeetLane(Character& character, Character& other, Relation& relation) {
    if (other.isPlayer) Story().SetStoryFlag(AmberFlag::MetLane);
    // A reference, because the time belongs to the voices and not to this character: setting it
    // below puts off the exchange for others too.
    float& exchangeTime = VoiceLines().exchangeTime;
    // Only who has given up, and only while the next exchange is still to come. The mark is
    // cleared, so he loses patience once for each time he gives up.
    if (!(relation.flags & RelationFlag::GivenUp) || exchangeTime <= Now()) return;
    relation.flags &= ~RelationFlag::GivenUp;
    VoiceLines().Say(character, &other, LosesPatience);
    exchangeTime = Now() + 3 + static_cast<float>(Random().RandomInt(10));
    StartRole(character, MoveRole::Stand);
}

bool IsAtMeetingPoint(const Character& character) {
    // Known by what the place is about to run, not by a label or a kind.
    return character.walk.target && character.walk.target->WillRun<&MeetingPoint::CallCharacters>();
}

// Lodd and Dace let everybody go when the player crosses the line between them, and go home.
void SendBackHome(Character& character) {
    // Who has no relation with the player hasn't taken notice of him and stays where he is.
    if (!Relations().FindRelation(character, *Player())) return;
    Relations().ForgetEnemies(character);
    character.enemy = nullptr;
    character.walk.target = character.home;
    StartRole(character, MoveRole::Stand);
    if (!character.home) return;
    // He isn't put into somebody who stands in his place. Then home only gets its flag and remains
    // his goal.
    bool isFree =
        IsBoxFree(character.home->position, character.boundsMin, character.boundsMax, &character, ContentMask::Player);
    if (!isFree) {
        character.home->stateFlags |= StateFlag::DrawsRunners;
        return;
    }
    character.position = character.home->position;
    // Needed after a position is set directly, or the collision world would still look for him at
    // the old place.
    Collision().LinkEntity(character);
}

} // namespace

bool AmberChapter::Meet(Character& character, Character& other, Relation& relation) {
    if (ChapterWithGuide::Meet(character, other, relation)) return true;
    switch (character.person) {
    case Person::FirstClerk:
    case Person::SecondClerk: // whatever he holds in his cell
        // Answers only if the player has spoken since his own last words, so one question gets one
        // answer.
        if (other.isPlayer && character.voice.spokeUntil < other.voice.spokeUntil)
            if (const StoryTalk talk(character, other); talk.IsAsked()) talk.Say(LeaveMeAlone);
        return other.isPlayer;
    case Person::Ansel:
        // Renewed at each meeting, so the grace doesn't run out while they keep seeing each other.
        relation.graceUntil = Level().levelTime + 1; // she has nothing against his pipe: she lets him out
        return other.isPlayer;
    case Person::Hale:
        if (other.isPlayer) WarnArmedPlayer(character, other, relation);
        break;
    case Person::CustomsMan:
        if (other.isPlayer) SeizePrisoner(character, other, relation);
        break;
    case Person::Crake:
        if (other.isPlayer) return Timid(character, other, relation).Run();
        break;
    case Person::Lodd:
    case Person::Dace:
        // Away from the meeting point they are treated like others of their side.
        if (other.isPlayer && IsAtMeetingPoint(character)) return GuardPlace(character, other);
        break;
    case Person::Kolb:
        // Silent only while he has an enemy; the wandering and the count of approaches rest during
        // that time.
        character.voice.isSilent = false;
        if (character.enemy) character.voice.isSilent = true;
        else Wanderer(character, other, relation).Run();
        return false;
    case Person::Thane: character.voice.isSilent = true; break;
    case Person::Tom:
    case Person::Ivo:
    case Person::Orr: StoryTalk(character, other).CalmDownIfUnarmed(); return true;
    case Person::Krell:
        if (PlayerCharacter* player = other.AsPlayer()) StopCourier(character, *player);
        return false;
    default: break;
    }
    // Reached only by cases that break, so Kolb, Krell or the clerks never set the flag for having
    // met the Lane, whatever their side.
    if (character.side == Side::Court) MeetLane(character, other, relation);
    return false;
}

// Whoever gets in the way is looked at.
void AmberChapter::FindInLineOfFire(Character& character, Character& other) {
    // Kolb is left out, and so is a character whose enemy this already is.
    if (character.person != Person::Kolb && character.enemy != &other)
        EvaluatePair(character, other, Distance(character.position, other.position));
}

void AmberChapter::TouchVolume(Entity& /*volume*/, const Character& toucher) {
    Character* first = Story().FindCharacter(Person::Lodd);
    Character* second = Story().FindCharacter(Person::Dace);
    // Both must be found, or neither is sent home. Once the ledger is found, crossing the line
    // changes nothing; until then each crossing sends them back again.
    if (!toucher.isPlayer || (toucher.storyFlags & AmberFlag::FoundLedger) || !first || !second) return;
    SendBackHome(*first);
    SendBackHome(*second);
}
