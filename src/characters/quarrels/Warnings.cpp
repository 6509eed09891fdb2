#include "characters/quarrels/PairEvaluation.h"

#include "characters/decisions/NavigationGoals.h"
#include "characters/markers/TerritoryBorder.h"
#include "characters/quarrels/Blame.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "world/CharacterRelations.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/speech/VoiceLineBank.h"

#include <cmath>

// Whoever comes armed, or where he has no business, is told first if he is still far enough away. Empty hands end what
// was only about a weapon.

static constexpr float GraceAfterWarning = 4;

// The other stands on its side's ground.
const TerritoryBorder* PairEvaluation::CrossedBorder() const {
    const auto* border = TerritoryBorder::Around(other);
    return border && border->side == self.side && border->IsDefended() ? border : nullptr;
}

// Far behind the border everybody is fought. Near it empty hands are only told to go, and the player answers for those
// who follow him.
void PairEvaluation::DefendTerritory(const TerritoryBorder& territory) {
    if (!other.IsAlive() || (other.leader && other.leader->isPlayer)) return;
    const bool isThreat = distance < Character::ThreatDistance && !ComesInPeace();
    if (isThreat || territory.IsFarBehind(other.position) || WasHeardShooting(other, 1)) Provoke();
    else if (distance < WarningReach) WarnOff(territory);
}

// Empty hands are told twice, and again whenever they come farther.
void PairEvaluation::WarnOff(const TerritoryBorder& territory) {
    const bool isContent = ComesInPeace() && (relation.flags & RelationFlag::SentAway) && !ComesFarther(territory);
    if (JoinsComrades() || (GraceIsOver() && !ComesInPeace())) TurnAgainst();
    else if (now > relation.graceUntil && !isContent) WarnOfTerritory();
    else if (IsArmedPlayer(other)) RepeatWarning();
    TurnIfStanding();
}

bool PairEvaluation::ComesFarther(const TerritoryBorder& territory) const {
    constexpr float standing = 20;
    return Length(other.velocity) > standing && Dot(other.velocity, territory.Inward()) > 0;
}

// Nobody has been warned by somebody who doesn't see him.
void PairEvaluation::WarnOfTerritory() {
    constexpr float graceAfterSendingAway = 8;
    if (!HasClearLineBetweenEyes(self, other) || !IsInFront(self, other)) return;
    const bool isFirst = !GraceIsOver();
    const Lines lines =
        isFirst ? LinesOf(self, Occasion::Trespass, &OwnWords::challenge) : LinesOf(self, Occasion::SendsAway);
    if (IsArmedPlayer(other)) SpeakOfWeapon(self, WordsAtWeapon());
    else VoiceLines().Say(self, lines.count == 0 ? self.dialogue.partner.Get() : &other, lines);
    if (isFirst) relation.flags &= ~RelationFlag::SentAway;
    else relation.flags |= RelationFlag::SentAway;
    relation.graceUntil = now + (isFirst ? GraceAfterWarning : graceAfterSendingAway);
    if (!IsStanding(self) || !CanTurnAround()) return;
    WantToFace(self, other.position);
    StartRole(self, IsCrouched(self) ? MoveRole::GoalCrouchWalk : MoveRole::GoalWalk);
}

// The player comes along with a weapon in his hand.
void PairEvaluation::FaceWeapon() {
    constexpr float warningDistance = 384;
    if (distance < Character::ThreatDistance) return Provoke();
    if (distance >= warningDistance) {
        if (distance < WarningReach && IsRunning(other)) TurnIfStanding();
        return;
    }
    if (GraceIsOver() || JoinsComrades()) Provoke();
    else if (now > relation.graceUntil) WarnOfWeapon();
    else RepeatWarning();
    TurnIfStanding();
    if (!CanGoOn(self) || !IsStanding(self) || !HasRole(self, MoveRole::Rest) || self.IsBold()) return;
    StartRole(self, MoveRole::Rest);
    self.lastActivityTime = now;
}

void PairEvaluation::WarnOfWeapon() {
    if (!IsInFront(self, other) || !HasClearLineBetweenEyes(self, other)) return;
    if (IsHarmless(self)) Plead();
    else SpeakOfWeapon(self, WordsAtWeapon());
    relation.graceUntil = now + GraceAfterWarning;
    ShowInHud(WeaponLesson);
    if (IsOnRound(self)) self.gait.pauseUntil = relation.graceUntil;
    if (IsStanding(self) && CanTurnAround()) self.TurnTo(&other);
}

// One of those who won't fight speaks for all.
void PairEvaluation::Plead() {
    constexpr float pause = 4;
    const Lines lines = WordsAtWeapon();
    const float last = VoiceLines().GetLastPlayed(lines); // another level's may be later
    if (last == 0 || std::abs(now - last) > pause) SpeakOfWeapon(self, lines);
}

// The story keeps him at his place, but not from speaking.
void PairEvaluation::RemarkWeapon() {
    constexpr float pause = 20;
    const bool isNear = IsArmedPlayer(other) && distance < Character::ThreatDistance;
    if (!isNear || !IsHarmless(self) || UnderstandsWeapon() || now <= relation.graceUntil) return;
    if (!IsInFront(self, other) || !HasClearLineBetweenEyes(self, other)) return;
    relation.graceUntil = now + pause;
    Plead();
}

// One of them says it again before the grace ends.
void PairEvaluation::RepeatWarning() {
    constexpr float beforeEndOfGrace = 1.5f;
    if (IsHarmless(self)) return;
    const Lines lines = LinesOf(self, Occasion::WeaponStillInHand, &OwnWords::atWeapon);
    const float due = relation.graceUntil - beforeEndOfGrace;
    if (now >= due && VoiceLines().GetLastPlayed(lines) < due) SpeakOfWeapon(self, lines);
}

Lines PairEvaluation::WordsAtWeapon() const {
    return LinesOf(self, IsHarmless(self) ? Occasion::Plea : Occasion::WeaponInHand, &OwnWords::atWeapon);
}

// The other was told not long ago, and had time enough.
bool PairEvaluation::GraceIsOver() const {
    constexpr float patience = 5; // he may have gone, and come back later
    return relation.graceUntil != 0 && now > relation.graceUntil && now < relation.graceUntil + patience;
}

// Whom empty hands can still help hears it.
void PairEvaluation::Provoke() {
    TurnAgainst();
    if (IsHarmless(self)) return Plead();
    const bool mayObey = (relation.flags & RelationFlag::OnlyForWeapon) && !JoinsComrades();
    const VoicedLines& attack = IsArmedPlayer(other) ? Occasion::ArmedIntruder : Occasion::Intruder;
    if (mayObey) SpeakOfWeapon(self, WordsAtWeapon());
    else VoiceLines().Say(self, &other, LinesOf(self, attack, &OwnWords::attack));
}

void PairEvaluation::TurnAgainst() {
    const bool hasBetterReason = self.side != Side::None && IsFightAboutMore();
    if (IsArmedPlayer(other) && !hasBetterReason) FightWeapon(self, other);
    else MakeHostile(self, other);
}

// He is far behind their border, or a comrade is after him, and not because of his weapon: one who has just been here
// has told of it.
bool PairEvaluation::IsFightAboutMore() const {
    constexpr float justNow = 3;
    const TerritoryBorder* territory = CrossedBorder();
    if (territory && territory->IsFarBehind(other.position)) return true;
    return Relations().HasParticipant([&](const Character& comrade) {
        if (comrade.side != self.side || !comrade.IsAlive()) return false;
        if (Relations().HasFlag(comrade, other, RelationFlag::OnlyForWeapon)) return false;
        if (comrade.enemy == &other) return true;
        const Relation* bond = Relations().FindRelation(comrade, self);
        const bool wasHere = bond && bond->state == RelationState::Allied && now - bond->stateTime < justNow;
        return wasHere && Relations().HasFlag(comrade, other, RelationFlag::MadeHostile);
    });
}

// Once one of them fights him, or others of his side, nobody waits until he puts his weapon away or goes.
bool PairEvaluation::JoinsComrades() const {
    if (self.side == Side::None || ComesInPeace()) return false;
    const auto isOneOfThem = [&](const Character* enemy) {
        return enemy && (enemy == &other || (enemy->side == other.side && other.side != Side::None));
    };
    return Relations().HasParticipant([&](const Character& hunter) {
        return hunter.side == self.side && isOneOfThem(hunter.enemy) && hunter.IsAlive();
    });
}

// People of the town see, or have just seen, who is after the player.
bool PairEvaluation::UnderstandsWeapon() const {
    constexpr float untilItIsQuiet = 6;
    return other.isPlayer && self.side == Side::None && PlayerDefendsHimself(self, untilItIsQuiet);
}

// Whatever was said about it before.
void PairEvaluation::AcceptWeapon() {
    const bool isQuarrel = relation.flags & RelationFlag::OnlyForWeapon;
    if (!isQuarrel && now > relation.graceUntil) return;
    if (isQuarrel) MakePeace(self, other);
    relation.graceUntil = 0;
    ShowInHud(News::HintOver{WeaponLesson.text});
}

// With empty hands.
bool PairEvaluation::ComesInPeace() const {
    return other.isPlayer && !IsArmedPlayer(other);
}

// The player has put away what the quarrel was about, his last shot is over, and nobody has a better reason for it.
bool PairEvaluation::SeesEmptyHands() const {
    return (relation.flags & RelationFlag::OnlyForWeapon) && ComesInPeace() && !WasHeardShooting(other, 0) &&
           !IsFightAboutMore();
}

// All at once, or they would take over each other's quarrel again. Whoever is where he shouldn't be is told so next.
void PairEvaluation::CalmComrades() {
    Relations().ForEachParticipant([&](Character& comrade) {
        Relation* quarrel = Relations().FindRelation(comrade, other);
        if (!quarrel || !(quarrel->flags & RelationFlag::OnlyForWeapon)) return;
        MakePeace(comrade, other);
    });
    VoiceLines().Say(self, &other, Occasion::SeesEmptyHands); // no longer as his enemy
}

bool PairEvaluation::CanTurnAround() const {
    return HasRole(self, MoveRole::GoalWalk) && HasRole(self, MoveRole::GoalCrouchWalk);
}

void PairEvaluation::TurnIfStanding() {
    if (CanGoOn(self) && IsStanding(self)) TurnToward(self, other.position);
}
