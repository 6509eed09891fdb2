#include "characters/quarrels/PairEvaluation.h"

#include "characters/decisions/NavigationGoals.h"
#include "characters/quarrels/Blame.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/MoveActions.h"
#include "entities/Sides.h"
#include "entities/Storyteller.h"
#include "world/CharacterRelations.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>

// What characters make of each other, and of the player.

PairEvaluation::PairEvaluation(Character& self, Character& other, Relation& relation, float distance)
    : self(self), other(other), relation(relation), distance(distance), now(Level().levelTime) {}

void PairEvaluation::Run() {
    constexpr float soon = 5; // no sooner, or whoever ducks from others' shots would bob up and down
    GoToAlarm();
    bool isForStory = Story().Now().Meet(self, other, relation);
    Remember();
    if (relation.state == RelationState::Allied && SharesQuarrels()) return ShareQuarrels(self, other);
    if (isForStory) return RemarkWeapon();
    if (IsEmployerToBlame()) return GiveNotice();
    if (UnderstandsWeapon()) AcceptWeapon();
    if (IsThreatGone()) self.stance.crouchesUntil = std::min(self.stance.crouchesUntil, now + soon);
    if (relation.flags & RelationFlag::MadeHostile) return KeepUpQuarrel();
    if (other.isPlayer && self.reaction.isPending) return;
    if (const TerritoryBorder* territory = CrossedBorder()) return DefendTerritory(*territory);
    if (DefendsAlly()) return MakeHostile(self, other);
    if (HearsShot()) return LookForShooter();
    if (IsFrightened()) TakeFright();
    if (other.isPlayer && PlayerDefendsHimself(self)) return;
    if (IsShotAt()) return MakeHostile(self, other);
    if (IsArmedPlayer(other) && relation.state != RelationState::Allied && !UnderstandsWeapon()) FaceWeapon();
}

// Some run to a certain place when they meet an enemy they haven't seen for a while.
void PairEvaluation::GoToAlarm() {
    constexpr float forgottenAfter = 10;
    if (relation.state != RelationState::Hostile || self.plan.alarmLabel.empty() || self.walk.target) return;
    const bool isStranger = relation.stateTime < 0;
    if (isStranger || now - forgottenAfter > relation.stateTime) SendToAlarm(self);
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

// Whoever comes much closer than the enemy it fights takes his place.
void PairEvaluation::KeepUpQuarrel() {
    if (SeesEmptyHands()) return CalmComrades();
    const bool isCloser = self.enemy && self.enemy != &other && distance < Character::ThreatDistance &&
                          2 * distance < Distance(self.position, self.enemy->position);
    if (isCloser && !IsHarmless(other) && CanSee(self, other)) self.enemy = &other;
    if (self.hunt.takesCover) {
        const bool isFound = self.hunt.whom != &other && distance < Character::ThreatDistance;
        if (isFound) self.hunt.takesCover = self.hunt.staysInCover = false;
    } else if (self.orders.isToWait && self.attack.isClose) {
        StayHiddenFrom(self, &other);
    }
}

// The other hunts the player, whom this one is on good terms with.
bool PairEvaluation::DefendsAlly() const {
    const Character* hunted = other.enemy;
    if (!hunted || !hunted->isPlayer || !hunted->IsAlive()) return false;
    const Relation* friendship = Relations().FindRelation(self, *hunted);
    if (!Relations().HasFlag(other, *hunted, RelationFlag::Chasing) || !friendship) return false;
    if (self.side == Side::Player && !IsCompanion(self)) return false;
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
    MakePeace(self, other);
    self.TurnTo(Player());
    SpeakOfDeeds(self);
}

bool PairEvaluation::Hides() const {
    return self.hunt.takesCover && self.hunt.whom == &other;
}

bool PairEvaluation::HearsShot() const {
    constexpr float nearGoal = 256;
    bool isFree = !self.enemy && self.hunt.place && !self.walk.target && (!self.leader || self.orders.isToWait) &&
                  (!self.hunt.takesCover || Distance(self.position, self.hunt.place->position) <= nearGoal);
    bool isItsMatter = (self.side == Side::None || other.territory.side != self.side) && !self.IsFearless();
    bool hasFired = WasHeardShooting(other, 3);
    const bool isHidden = Hides() && (PlaysRole(self, MoveRole::Run) || !CanSee(other, self)); // or will be in a moment
    return isFree && isItsMatter && hasFired && !isHidden && !IsInAimCone(other.noise.angles, other, self);
}

void PairEvaluation::LookForShooter() {
    if (StayHiddenFrom(self, &other)) return;
    bool isListening = PlaysRole(self, MoveRole::BackOff) || self.currentMove.endAction == EndAction::Reconsider;
    if (self.boundsMax.z <= CrouchedHeight || !HasRole(self, MoveRole::BackOff) || isListening) return;
    StartRole(self, MoveRole::BackOff);
    KeepFacing(self, other);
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

static bool HuntsPlayer(const Character& person) {
    return person.side > Side::Player && person.enemy && person.enemy->isPlayer && person.IsAlive();
}

// Whoever has no part in a fight keeps his head down, but bold men stand up to the player. People of the town do when
// somebody runs past them to fight.
bool PairEvaluation::IsFrightened() const {
    constexpr float nearShot = 700, nearHunter = 400;
    const bool isBrave = other.isPlayer && self.side == Side::None && !IsHarmless(self);
    const bool isFree = self.side <= Side::Player && !self.enemy && !self.leader && !isBrave;
    const bool seesHunter = self.side == Side::None && distance < nearHunter && HuntsPlayer(other);
    return isFree && (seesHunter || (distance < nearShot && WasHeardShooting(other, 1)));
}

// The player has shot about, and has put his weapon away.
bool PairEvaluation::IsThreatGone() const {
    return other.isPlayer && IsHarmless(self) && !IsArmedPlayer(other) && !WasHeardShooting(other, 1);
}

// Armed friends of whoever is shot at stand by him, all others duck. So do silent ones, who only wait for their scene:
// in the next they may be his enemies.
void PairEvaluation::TakeFright() {
    constexpr float shortTime = 4;
    const Character* victim = other.enemy;
    const bool isFriend = victim && self.side == Side::Player && victim->side == self.side && other.side != self.side;
    if (isFriend && self.CanFight() && !HasBlade(self) && !self.voice.isSilent) return JoinFight(self, other);
    const bool wasUp = IsUpright(self);
    CrouchFor(self, self.side == Side::None ? TimeToCalm(self) : shortTime);
    const bool isFighter = self.side == Side::Player && self.CanFight(); // between two fights
    if (wasUp && !IsUpright(self) && !isFighter) VoiceLines().Say(self, nullptr, Occasion::CallForHelp);
}

void EvaluatePair(Character& from, Character& to, float distance) {
    if (!Relations().HasPlaces(from, to)) return; // somebody who hides until he is triggered
    Relation* relation = Relations().FindRelation(from, to);
    PairEvaluation(from, to, relation ? *relation : Relations().CreateRecord(from, to), distance).Run();
}
