#include "characters/decisions/CharacterDecisions.h"
#include "characters/markers/TerritoryBorder.h"
#include "characters/quarrels/Blame.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/MoveActions.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "entities/Storyteller.h"
#include "world/CharacterRelations.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

// What characters make of each other, and of the player.

namespace {

constexpr float WarningReach = 800;
constexpr float ThreatDistance = 200;
constexpr float FrightTime = 4;
constexpr float GraceAfterWarning = 4;
constexpr float GraceAfterSendingAway = 8;
constexpr float PatienceAfterGrace = 5;

bool HuntsPlayer(const Character& person) {
    return person.side > Side::Player && person.enemy && person.enemy->isPlayer && person.IsAlive();
}

// One character makes up its mind about another.
class PairEvaluation {
public:
    PairEvaluation(Character& self, Character& other, Relation& relation, float distance)
        : self(self), other(other), relation(relation), distance(distance), now(Level().levelTime) {}

    void Run();

private:
    void GoToAlarm();
    void Remember();
    bool SharesQuarrels() const;
    bool SeesEmptyHands() const;
    bool IsFightOn() const;
    // In a fight nobody waits until the weapon is put away.
    bool JoinsComrades() const { return self.side != Side::None && IsArmedPlayer(other) && IsFightOn(); }
    void CalmComrades();
    bool UnderstandsWeapon() const;
    void AcceptWeapon();
    Lines WordsAtWeapon() const { return LinesOf(self, Occasion::WeaponInHand, &OwnWords::atWeapon); }
    void RepeatWarning();
    void KeepUpQuarrel();
    void DefendTerritory(const TerritoryBorder& territory);
    void WarnOff(const TerritoryBorder& territory);
    void WarnOfTerritory();
    bool Heeds(const TerritoryBorder& territory) const;
    void Provoke();
    void TurnAgainst();
    bool DefendsAlly() const;
    bool IsEmployerToBlame() const;
    void GiveNotice();
    bool Hides() const { return (self.actorFlags & ActorFlag::TakesCover) && self.hunted == &other; }
    bool HearsShot() const;
    void LookForShooter();
    bool IsShotAt();
    bool IsFrightened() const;
    void TakeFright();
    void FaceWeapon();
    void WarnOfWeapon();

    // The other had its warning and time enough.
    bool GraceIsOver() const {
        return relation.graceUntil != 0 && now > relation.graceUntil && now < relation.graceUntil + PatienceAfterGrace;
    }
    bool CanTurnAround() const { return HasRole(self, MoveRole::GoalWalk) && HasRole(self, MoveRole::GoalCrouchWalk); }
    void TurnIfStanding() {
        if (CanGoOn(self) && IsStanding(self)) TurnToward(self, other.position);
    }

    Character& self;
    Character& other;
    Relation& relation;
    const float distance;
    const float now;
};

void PairEvaluation::Run() {
    GoToAlarm();
    bool isForStory = Story().Now().Meet(self, other, relation);
    Remember();
    if (relation.state == RelationState::Allied && SharesQuarrels()) return Quarrels().ShareQuarrels(self, other);
    if (isForStory) return;
    if (IsEmployerToBlame()) return GiveNotice();
    if (UnderstandsWeapon()) AcceptWeapon();
    if (relation.flags & RelationFlag::MadeHostile) return KeepUpQuarrel();
    if (other.isPlayer && (self.actorFlags & ActorFlag::ReactionPending)) return;
    const auto* territory = TerritoryBorder::Around(other);
    if (territory && territory->side == self.side && territory->IsDefended()) return DefendTerritory(*territory);
    if (DefendsAlly()) return Quarrels().MakeHostile(self, other);
    if (HearsShot()) return LookForShooter();
    if (IsFrightened()) TakeFright();
    if (other.isPlayer && PlayerDefendsHimself(self)) return;
    if (IsShotAt()) return Quarrels().MakeHostile(self, other);
    if (IsArmedPlayer(other) && relation.state != RelationState::Allied && !UnderstandsWeapon()) FaceWeapon();
}

// Some run to a certain place when they meet an enemy they haven't seen for a while.
void PairEvaluation::GoToAlarm() {
    constexpr float forgottenAfter = 10;
    if (relation.state != RelationState::Hostile || self.plan.alarmLabel.empty() || self.walkTarget) return;
    const bool isStranger = relation.stateTime < 0;
    if (isStranger || now - forgottenAfter > relation.stateTime) Decisions().SendToAlarm(self);
}

void PairEvaluation::Remember() {
    constexpr float away = 10, outOfEarshot = 600;
    const bool comesBack = now - relation.stateTime > away || distance > outOfEarshot;
    if (comesBack) relation.flags &= ~(RelationFlag::Greeted | RelationFlag::GreetedTwice);
    relation.Notice(other.position, now);
    relation.distance = distance;
    relation.otherNode = other.routeState.node;
}

// The player's companions share theirs only among themselves.
bool PairEvaluation::SharesQuarrels() const {
    return self.side != Side::Player || (!other.isPlayer && other.leader) ||
           (relation.flags & RelationFlag::FollowsPlayer);
}

// The player has put away what the quarrel was about, his last shot is over, and no comrade has a better reason for it.
bool PairEvaluation::SeesEmptyHands() const {
    return (relation.flags & RelationFlag::OnlyForWeapon) && !IsArmedPlayer(other) && !WasHeardShooting(other, 0) &&
           !IsFightOn();
}

// A comrade fights him, and not because of his weapon.
bool PairEvaluation::IsFightOn() const {
    return Relations().HasParticipant([&](const Character& hunter) {
        const Relation* quarrel = Relations().FindRelation(hunter, other);
        const bool isAboutWeapon = quarrel && (quarrel->flags & RelationFlag::OnlyForWeapon);
        return hunter.side == self.side && hunter.enemy == &other && hunter.IsAlive() && !isAboutWeapon;
    });
}

// All at once, or they would take over each other's quarrel again. Whoever is where he shouldn't be is told so next.
void PairEvaluation::CalmComrades() {
    Relations().ForEachParticipant([&](Character& comrade) {
        Relation* quarrel = Relations().FindRelation(comrade, other);
        if (!quarrel || !(quarrel->flags & RelationFlag::OnlyForWeapon)) return;
        Quarrels().MakePeace(comrade, other);
        quarrel->graceUntil = 0;
    });
    VoiceLines().Say(self, &other, Occasion::SeesEmptyHands); // no longer as his enemy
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
    if (isQuarrel) Quarrels().MakePeace(self, other);
    relation.graceUntil = 0;
    ShowInHud({.kind = HudEventKind::HintObeyed, .text = WeaponLesson});
}

// One of them says it again before the first shot.
void PairEvaluation::RepeatWarning() {
    constexpr float timeToObey = 1.3f;
    const Lines lines = WordsAtWeapon();
    const float due = relation.aimsUntil - timeToObey;
    if (now >= due && VoiceLines().GetLastPlayed(lines) < due) VoiceLines().Say(self, &other, lines);
}

// Whoever comes much closer than the enemy it fights takes his place.
void PairEvaluation::KeepUpQuarrel() {
    if (SeesEmptyHands()) return CalmComrades();
    if (IsStillAiming(self) && !IsFightOn()) RepeatWarning();
    constexpr int32_t waitsWithBlade = ActorFlag::WaitOrder | ActorFlag::CloseCombat;
    const bool isCloser = self.enemy && self.enemy != &other && distance < ThreatDistance &&
                          2 * distance < Distance(self.position, self.enemy->position);
    if (isCloser && !IsHarmless(other) && CanSee(self, other)) self.enemy = &other;
    int32_t& flags = self.actorFlags;
    if (flags & ActorFlag::TakesCover) {
        const bool isFound = self.hunted != &other && distance < ThreatDistance;
        if (isFound) flags &= ~(ActorFlag::TakesCover | ActorFlag::StaysInCover);
    } else if ((flags & waitsWithBlade) == waitsWithBlade) {
        Decisions().StayHiddenFrom(self, &other);
    }
}

// Whoever comes with empty hands may err. He is always told first, and answers for those who follow him.
void PairEvaluation::DefendTerritory(const TerritoryBorder& territory) {
    if (!other.IsAlive() || (other.leader && other.leader->isPlayer)) return;
    bool isPeaceful = other.isPlayer && !IsArmedPlayer(other);
    bool isDeepInside = territory.IsFarBehind(other.position);
    bool isThreat = !isPeaceful && (isDeepInside || distance < ThreatDistance);
    if (isThreat || WasHeardShooting(other, 1)) Provoke();
    else if (distance < WarningReach) WarnOff(territory);
}

// Whoever has been told twice and stays near the border, or goes, is told no more.
void PairEvaluation::WarnOff(const TerritoryBorder& territory) {
    const bool heeds = Heeds(territory);
    const bool isContent = heeds && (relation.flags & RelationFlag::SentAway);
    if ((GraceIsOver() && !heeds) || JoinsComrades()) TurnAgainst();
    else if (now > relation.graceUntil && !isContent) WarnOfTerritory();
    TurnIfStanding();
}

// Who has put his weapon away, or stops with empty hands, or goes back, is sent away and has time to go. Far behind the
// border nobody may stay.
bool PairEvaluation::Heeds(const TerritoryBorder& territory) const {
    constexpr float standing = 20;
    if (!other.isPlayer || IsArmedPlayer(other)) return false;
    const float speedInward = Dot(other.velocity, territory.Inward());
    const bool wasSentAway = relation.flags & RelationFlag::SentAway;
    if (wasSentAway && territory.IsFarBehind(other.position)) return speedInward < -standing;
    const bool wasToldOfWeapon = relation.flags & RelationFlag::OnlyForWeapon;
    return wasToldOfWeapon || Length(other.velocity) <= standing || speedInward <= 0;
}

// Nobody has been warned by somebody who doesn't see him.
void PairEvaluation::WarnOfTerritory() {
    if (!HasClearLineBetweenEyes(self, other) || !IsInFront(self, other)) return;
    const bool isFirst = !GraceIsOver(), isArmed = IsArmedPlayer(other);
    const Lines lines = isArmed   ? WordsAtWeapon()
                        : isFirst ? LinesOf(self, Occasion::Trespass, &OwnWords::challenge)
                                  : LinesOf(self, Occasion::SendsAway);
    VoiceLines().Say(self, lines.count == 0 ? self.talkPartner.Get() : &other, lines);
    if (isArmed) relation.flags |= RelationFlag::OnlyForWeapon;
    else relation.flags &= ~RelationFlag::OnlyForWeapon;
    if (isFirst || isArmed) relation.flags &= ~RelationFlag::SentAway;
    else relation.flags |= RelationFlag::SentAway;
    relation.graceUntil = now + (isFirst ? GraceAfterWarning : GraceAfterSendingAway);
    if (!IsStanding(self) || !CanTurnAround()) return;
    WantToFace(self, other.position);
    StartRole(self, IsCrouched(self) ? MoveRole::GoalCrouchWalk : MoveRole::GoalWalk);
}

void PairEvaluation::TurnAgainst() {
    if (IsArmedPlayer(other) && !JoinsComrades()) Quarrels().FightWeapon(self, other);
    else Quarrels().MakeHostile(self, other);
}

// The weapon is raised already, but is used a moment later. Whom empty hands can still help hears it.
void PairEvaluation::Provoke() {
    TurnAgainst();
    if (IsHarmless(self)) return;
    const bool isOverWeapon = (relation.flags & RelationFlag::OnlyForWeapon) && !IsFightOn();
    const VoicedLines& attack = IsArmedPlayer(other) ? Occasion::ArmedIntruder : Occasion::Intruder;
    VoiceLines().Say(self, &other, isOverWeapon ? WordsAtWeapon() : LinesOf(self, attack, &OwnWords::attack));
}

// The other hunts the player, whom this one is on good terms with.
bool PairEvaluation::DefendsAlly() const {
    const Character* hunted = other.enemy;
    if (!hunted || !hunted->isPlayer || !hunted->IsAlive()) return false;
    const Relation* hunt = Relations().FindRelation(other, *hunted);
    const Relation* friendship = Relations().FindRelation(self, *hunted);
    if (!hunt || !(hunt->flags & RelationFlag::Chasing) || !friendship) return false;
    if (self.side == Side::Player && !(friendship->flags & RelationFlag::FollowsPlayer)) return false;
    return friendship->state == RelationState::Allied;
}

// A townsman is after the player for what that one has done to people like him. Who fights himself doesn't judge.
bool PairEvaluation::IsEmployerToBlame() const {
    const Character* employer = Player();
    return employer && self.leader == employer && !self.enemy && other.enemy == employer && IsTownsman(other) &&
           !IsHarmless(other) && BlamesPlayer(other);
}

void PairEvaluation::GiveNotice() {
    TurnFromPlayer(self);
    Quarrels().MakePeace(self, other);
    self.TurnTo(Player());
    SpeakOfDeeds(self);
}

bool PairEvaluation::HearsShot() const {
    constexpr float nearGoal = 256;
    int32_t flags = self.actorFlags;
    bool isFree = !self.enemy && self.navGoal && !self.walkTarget && (!self.leader || (flags & ActorFlag::WaitOrder)) &&
                  (!(flags & ActorFlag::TakesCover) || Distance(self.position, self.navGoal->position) <= nearGoal);
    bool isItsMatter = (self.side == Side::None || other.territory.side != self.side) && !self.IsFearless();
    bool hasFired = WasHeardShooting(other, 3);
    const bool isHidden = Hides() && (PlaysRole(self, MoveRole::Run) || !CanSee(other, self)); // or will be in a moment
    return isFree && isItsMatter && hasFired && !isHidden && !IsInAimCone(other.noise.angles, other, self);
}

void PairEvaluation::LookForShooter() {
    if (Decisions().StayHiddenFrom(self, &other)) return;
    bool isListening = PlaysRole(self, MoveRole::BackOff) || self.currentMove.endAction == EndAction::Reconsider;
    if (self.boundsMax.z <= CrouchedHeight || !HasRole(self, MoveRole::BackOff) || isListening) return;
    StartRole(self, MoveRole::BackOff);
    self.attention.to = &other;
    self.attention.since = now;
    if (self.side > Side::Player) self.SayAlertLine(&other);
    else VoiceLines().Say(self, &other, Occasion::SeesFight);
}

bool PairEvaluation::IsShotAt() {
    if (!IsPlayerWithGun(other) || relation.state == RelationState::Allied) return false;
    // People of the town don't take a shot at the other end of their street for one at them.
    if (self.side == Side::None && distance >= WarningReach) return false;
    return WasHeardShooting(other, 1) && IsStanding(self) && IsInAimCone(other.noise.angles, other, self) &&
           CanSee(other, self);
}

// Whoever has no part in a fight keeps his head down. People of the town do when somebody runs past them to fight.
bool PairEvaluation::IsFrightened() const {
    constexpr float nearShot = 700, nearHunter = 400;
    const bool isFree = self.side <= Side::Player && !self.enemy && !self.leader;
    const bool seesHunter = self.side == Side::None && distance < nearHunter && HuntsPlayer(other);
    return isFree && (seesHunter || (distance < nearShot && WasHeardShooting(other, 1)));
}

// Armed friends of whoever is shot at stand by him. All others duck, or run from a player who shoots at people.
void PairEvaluation::TakeFright() {
    const Character* victim = other.enemy;
    const bool isFriend = victim && self.side == Side::Player && victim->side == self.side && other.side != self.side;
    if (isFriend && self.CanFight() && !HasBlade(self)) return Quarrels().JoinFight(self, other);
    if (other.isPlayer && BlamesPlayer(self) && (Hides() || Decisions().StayHiddenFrom(self, &other))) return;
    const bool wasUp = IsUpright(self);
    Decisions().CrouchFor(self, FrightTime);
    const bool isFighter = self.side == Side::Player && self.CanFight(); // between two fights
    if (wasUp && !IsUpright(self) && !isFighter) VoiceLines().Say(self, nullptr, Occasion::CallForHelp);
}

// The player comes along with a weapon in his hand.
void PairEvaluation::FaceWeapon() {
    constexpr float warningDistance = 384;
    if (distance < ThreatDistance) return Provoke();
    if (distance >= warningDistance) {
        if (distance < WarningReach && IsRunning(other)) TurnIfStanding();
        return;
    }
    if (GraceIsOver() || JoinsComrades()) Provoke();
    else if (now > relation.graceUntil) WarnOfWeapon();
    TurnIfStanding();
    if (!CanGoOn(self) || !IsStanding(self) || !HasRole(self, MoveRole::Rest) || self.IsBold()) return;
    StartRole(self, MoveRole::Rest);
    self.lastActivityTime = now;
}

void PairEvaluation::WarnOfWeapon() {
    if (!IsInFront(self, other) || !HasClearLineBetweenEyes(self, other)) return;
    VoiceLines().Say(self, self.talkPartner, WordsAtWeapon());
    relation.graceUntil = now + GraceAfterWarning;
    ShowInHud({.kind = HudEventKind::Lesson, .text = WeaponLesson});
    if (IsOnRound(self)) self.pauseUntil = relation.graceUntil;
    if (IsStanding(self) && CanTurnAround()) self.TurnTo(&other);
}

} // namespace

void CharacterQuarrels::EvaluatePair(Character& from, Character& to, float distance) {
    if (!Relations().HasPlaces(from, to)) return; // somebody who hides until he is triggered
    Relation* relation = Relations().FindRelation(from, to);
    PairEvaluation(from, to, relation ? *relation : Relations().CreateRecord(from, to), distance).Run();
}
