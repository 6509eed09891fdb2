#include "characters/decisions/Talk.h"
#include "characters/base/Actor.h"
#include "characters/quarrels/Blame.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "entities/Storyteller.h"
#include "world/CharacterRelations.h"
#include "world/EntitySearch.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

#include <cmath>

// Whose turn it is to say something, and what.

namespace {

constexpr float Silence = 9;     // after which a character speaks up of itself
constexpr float LineTime = 1.6f; // for which nobody interrupts
constexpr float AnswerTime = 2.4f;
constexpr float AnswerTimeForPlayer = 5; // he may be in the middle of a gesture

class Conversation {
public:
    Conversation(Character& speaker, Character& partner) : speaker(speaker), partner(partner), now(Level().levelTime) {}

    bool IsLost() const;
    bool IsOwnTurn() const;
    void Speak();
    void Gesture();

private:
    bool IsInterrupting() const;
    bool SeesWeapon() const;
    bool HasSentAway() const;
    bool IsBodyNear() const;
    bool IsInAlarm() const;
    bool IsSomebodyHeard() const;
    bool IsMeantForAnother() const;
    bool IsPlayerTalking() const;
    bool IsOffended() const;
    bool IsSpokenTo() const;
    bool HasBeenSilent() const;
    bool IsAnswering() const;
    void Say(const VoicedLines& occasion) { VoiceLines().Say(speaker, &partner, occasion); }
    void SpeakToPlayer();
    void AskForEmptyHands();
    void Greet();
    bool HasChallenged() const;
    void AnswerStranger();

    Character& speaker;
    Character& partner;
    const float now;
};

bool Conversation::IsLost() const {
    constexpr float outOfEarshot = 600;
    return Distance(speaker.position, partner.position) > outOfEarshot || !partner.IsAlive() ||
           (!partner.isPlayer && !IsFacingTarget(partner, speaker)) || !HasClearLineBetweenEyes(speaker, partner);
}

// Nobody speaks up in a fight, or chats over a body or while the player talks, but who is asked answers.
bool Conversation::IsOwnTurn() const {
    constexpr float shooting = 8;
    if (IsInterrupting() || IsMeantForAnother() || !(HasBeenSilent() || IsAnswering())) return false;
    const bool isAsked = partner.isPlayer && IsSpokenTo();
    if (isAsked) return true;
    if (HasSentAway() || IsSomebodyHeard() || WasWeaponSpokenOf()) return false;
    if (WasHeardShooting(*Player(), shooting) || PlayerDefendsHimself(speaker) || IsOffended()) return false;
    return partner.isPlayer || (!IsPlayerTalking() && !IsBodyNear() && !SeesWeapon());
}

// He has told the player to go, and leaves it at that.
bool Conversation::HasSentAway() const {
    return partner.isPlayer && Relations().HasFlag(speaker, partner, RelationFlag::SentAway);
}

bool Conversation::IsBodyNear() const {
    constexpr float inSight = 400;
    for (const Entity* other : ActiveEntities()) {
        const Character* body = other->AsActor();
        if (body && !body->IsAlive() && body->voice.set != VoiceSet::None &&
            Distance(body->position, speaker.position) < inSight)
            return true;
    }
    return false;
}

// He has come for the player, or his side has just fought him.
bool Conversation::IsInAlarm() const {
    constexpr float alarm = 60;
    return (speaker.spawnOptions & CharacterOption::ComesForPlayer) || WasHuntedBy(speaker.side, alarm);
}

bool Conversation::IsInterrupting() const {
    return VoiceLineBank::IsSpeaking(speaker) || partner.voice.spokeUntil >= now - LineTime;
}

// In the hand of the player, whom he has just noticed.
bool Conversation::SeesWeapon() const {
    constexpr float justNow = 5;
    const Relation* relation = Relations().FindRelation(speaker, *Player());
    return relation && relation->stateTime > now - justNow && IsArmedPlayer(*Player());
}

// People who stand side by side take turns too, and after a remark and its answer they are quiet for a while.
bool Conversation::IsSomebodyHeard() const {
    constexpr float sideBySide = 400, quiet = 9;
    const float pause = partner.isPlayer || IsAnswering() ? LineTime : quiet;
    return Relations().HasParticipant([&](const Character& other) {
        const bool speaks = &other != &speaker && other.voice.spokeUntil > 0 && other.voice.spokeUntil >= now - pause;
        return speaks && Distance(other.position, speaker.position) < sideBySide;
    });
}

// The player has just addressed somebody else.
bool Conversation::IsMeantForAnother() const {
    constexpr float addressed = 10;
    return partner.isPlayer && partner.voice.spokeUntil > now - addressed && partner.dialogue.partner &&
           partner.dialogue.partner != &speaker;
}

bool Conversation::IsPlayerTalking() const {
    constexpr float pause = 8, besideHim = 400;
    const float last = VoiceLines().exchangeTime; // another level's may be later
    const bool isTalking = last > 0 && std::abs(now - last) < pause;
    return isTalking && Distance(speaker.position, Player()->position) < besideHim;
}

// By the player: he has answered him and waits for another word.
bool Conversation::IsOffended() const {
    return partner.isPlayer && speaker.side == Side::None &&
           Relations().HasFlag(speaker, partner, RelationFlag::Confronted);
}

// And it isn't too late for an answer.
bool Conversation::IsSpokenTo() const {
    const float patience = partner.isPlayer ? AnswerTimeForPlayer : AnswerTime;
    return partner.dialogue.partner == &speaker && partner.voice.spokeUntil > now - patience;
}

// Among themselves people pause for longer, and not all alike, or a street would speak at once.
bool Conversation::HasBeenSilent() const {
    const Relation* relation = Relations().FindRelation(speaker, partner);
    const bool chats = !partner.isPlayer && relation && relation->state != RelationState::Hostile;
    const float rest = chats ? 14 + static_cast<float>(speaker.slotIndex * 5 % 13) : Silence;
    return speaker.voice.spokeUntil < now - rest;
}

// Who spoke lately waits for somebody's words first. Every other line among people needs no answer.
bool Conversation::IsAnswering() const {
    const bool needsAnswer =
        partner.isPlayer || (partner.voice.lastLine.index % 2 == 0 && partner.voice.spokeUntil != 0);
    return needsAnswer && IsSpokenTo() && partner.voice.spokeUntil > speaker.voice.spokeUntil &&
           speaker.voice.spokeUntil < now - LineTime;
}

void Conversation::Speak() {
    Chapter& story = Story().Now(); // may have something better to say
    if (!partner.isPlayer) {
        if (!story.Greet(speaker, partner) && !IsInAlarm()) Say(Occasion::Chat);
    } else if (speaker.side == Side::None && IsHunted(partner, Character::ArmsLength)) {
        Say(Occasion::SeesFight);
    } else if (speaker.side == Side::None) {
        SpeakToPlayer();
    } else if (speaker.side != partner.side && !story.FaceOffender(speaker, partner)) {
        constexpr float answerPause = 3;
        AnswerStranger();
        if (Relation* relation = Relations().FindRelation(speaker, partner)) relation->flags |= RelationFlag::SentAway;
        VoiceLines().exchangeTime = now + answerPause;
    }
}

// As one who is on nobody's side.
void Conversation::SpeakToPlayer() {
    constexpr float untilItIsQuiet = 6;
    Chapter& story = Story().Now();
    if (SpeakOfDeeds(speaker)) return;
    if (SeesWeapon() && !PlayerDefendsHimself(speaker, untilItIsQuiet)) return AskForEmptyHands();
    if (IsOffended()) {
        if (story.FaceOffender(speaker, partner)) return;
        const bool isSorry = Player()->Record().WordAt(now) == TalkSign::Friendly;
        if (!isSorry) return Say(Occasion::SecondGreeting);
        Relations().FindRelation(speaker, partner)->flags &= ~RelationFlag::Confronted;
    }
    if (!story.Greet(speaker, partner)) Greet();
}

// Nobody chats, or goes on with his tale, with a weapon before his eyes.
void Conversation::AskForEmptyHands() {
    if (!IsSpokenTo()) return;
    SpeakOfWeapon(speaker, LinesOf(speaker, IsHarmless(speaker) ? Occasion::Plea : Occasion::WeaponInHand));
    ShowInHud(WeaponLesson);
}

// Whoever stays beside somebody is greeted twice, and from then on only when he speaks himself.
void Conversation::Greet() {
    Relation* relation = Relations().FindRelation(speaker, partner);
    if ((relation->flags & RelationFlag::GreetedTwice) && !IsSpokenTo()) return;
    const bool isFirst = !(relation->flags & RelationFlag::Greeted);
    relation->flags |= isFirst ? RelationFlag::Greeted : RelationFlag::GreetedTwice;
    Say(Occasion::Greeting);
}

bool Conversation::HasChallenged() const {
    constexpr float never = 0.1f;
    return VoiceLines().GetLastPlayed(LinesOf(speaker, Occasion::Challenge)) >= never;
}

void Conversation::AnswerStranger() {
    if (const auto own = OwnLinesOf(speaker, &OwnWords::challenge)) return VoiceLines().Say(speaker, &partner, *own);
    if (!HasChallenged()) return Say(Occasion::Challenge);
    if (partner.dialogue.warnings < 2) return Say(Occasion::ToStranger);
    if (partner.dialogue.warnings == 2) return Say(Occasion::ToPest);
    Say(Occasion::LastWarning);
    MakeHostile(speaker, partner);
}

// With the words, when some have just begun.
void Conversation::Gesture() {
    if (speaker.voice.spokeUntil < now) return;
    if (!IsFacingTarget(speaker, partner)) speaker.TurnTo(&partner);
    else if (PlaysRole(speaker, MoveRole::Stand)) speaker.PickIdleMove();
}

// A wounded companion has other things to say, once in a while. True when it is close enough to its leader for nothing
// else.
bool CallLeader(Character& character) {
    constexpr float callingDistance = 384;
    constexpr float pause = 90;
    Character* leader = character.leader;
    if (!leader || Distance(character.position, leader->position) >= callingDistance) return false;
    bool isWounded = character.health < character.maxHealth / 2;
    bool hasBeenSilent = Level().levelTime - Silence > character.voice.spokeUntil;
    const float lastCall = VoiceLines().GetLastPlayed(LinesOf(character, Occasion::IsWounded));
    const bool isKnown = lastCall != 0 && Level().levelTime - lastCall < pause;
    if (isWounded && hasBeenSilent && !isKnown) VoiceLines().Say(character, leader, Occasion::IsWounded);
    return true;
}

} // namespace

void Talk(Character& character) {
    Character* partner = character.dialogue.partner;
    if (!partner || character.enemy || !character.dialogue.isOpen || IsFilmRunning()) return;
    float now = Level().levelTime;
    bool waitsForPlayer = partner->isPlayer && partner->voice.spokeUntil < now - AnswerTimeForPlayer &&
                          character.voice.spokeUntil > now - Silence;
    if (waitsForPlayer) return;
    Conversation talk(character, *partner);
    if (talk.IsLost()) {
        character.dialogue.partner = nullptr;
        return;
    }
    if (CallLeader(character)) return;
    const Relation* relation = Relations().FindRelation(character, *partner);
    if (!relation || (relation->flags & RelationFlag::Silent) || !talk.IsOwnTurn()) return;
    talk.Speak();
    if (CanGoOn(character)) talk.Gesture();
}
