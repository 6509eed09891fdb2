/*
 * Settles whether what the player did to somebody is a crime, and who holds it against him.
 * JudgeDeed rules out accidents and brawls, then lets TurnFromPlayer mark the victim and the
 * witnesses with SawCrime in their relation to the player. BlamesPlayer, TimeToCalm and
 * SpeakOfDeeds go by that flag later. A witnessed death also sets PeopleDied for the map, from
 * which SpeakOfDeeds makes a rumour for those who saw nothing. JudgeDeed and TurnFromPlayer need
 * an existing player.
 */
#include "characters/quarrels/Blame.h"

#include "characters/quarrels/PlayerWeapon.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/MapFlags.h"
#include "entities/Sides.h"
#include "entities/Storyteller.h"
#include "world/CharacterRelations.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

namespace {

bool IsPeaceful(const Character& person) {
    return person.side == Side::Player || IsTownsman(person);
}

Relation* OpinionOfPlayer(const Character& person) {
    return Player() ? Relations().FindRelation(person, *Player()) : nullptr;
}

// Who has come for the player without a reason may be beaten for it, but not shot.
bool IsBrawl(const Character& victim) {
    // Once the victim has seen a crime its hostility has a reason, so hurting it no longer passes
    // for a brawl.
    return Relations().HasFlag(victim, *Player(), RelationFlag::MadeHostile) && !BlamesPlayer(victim) &&
           !IsHarmless(victim) && !IsPlayerWithGun(*Player());
}

// Hired men mind only a murder, and not while they fight themselves.
bool Minds(const Character& witness, const Character& victim) {
    constexpr float inView = 800;
    // Anyone with a leader lets a mere injury pass. He minds a death, but only while he has no
    // enemy himself.
    const bool isPartOfIt = witness.leader && (victim.IsAlive() || witness.enemy);
    return witness.IsAlive() && IsPeaceful(witness) && !isPartOfIt &&
           Distance(witness.position, victim.position) <= inView && HasClearLineBetweenEyes(witness, victim);
}

} // namespace

bool IsTownsman(const Character& person) {
    // All three must hold: a bold man with a blade still counts as a townsman.
    const bool isGunman = person.CanFight() && person.IsBold() && !HasBlade(person);
    return person.side == Side::None && person.voice.set != VoiceSet::None && !isGunman;
}

bool PlayerDefendsHimself(const Character& witness, float memory) {
    return WasHuntedByOthersThan(witness.side, memory);
}

bool IsAccident(const Character& victim) {
    return IsPeaceful(victim) && PlayerDefendsHimself(victim);
}

bool JudgeDeed(Character& victim) {
    // Asked before anybody turns, because IsBrawl depends on the victim not blaming the player
    // yet.
    if (!IsPeaceful(victim) || IsAccident(victim) || IsBrawl(victim)) return false;
    TurnFromPlayer(victim);
    Character* nearest = nullptr; // whom the player hears
    Relations().ForEachParticipant([&](Character& witness) {
        if (&witness == &victim || !Minds(witness, victim)) return;
        // Set before TurnFromPlayer, so it also holds when this witness blamed the player already.
        // A death that nobody minds leaves it unset.
        if (!victim.IsAlive()) Game().progress.mapFlags |= MapFlag::PeopleDied;
        const bool maySpeak = !VoiceLineBank::IsSpeaking(witness) && !witness.isImmune;
        // TurnFromPlayer has to stand first: a witness who is speaking or immune must turn away
        // too, though he can't be the one to complain.
        if (!TurnFromPlayer(witness) || !maySpeak) return;
        const auto toPlayer = [](const Character& person) { return Distance(person.position, Player()->position); };
        if (!nearest || toPlayer(witness) < toPlayer(*nearest)) nearest = &witness;
    });
    if (!nearest) return true;
    nearest->TurnTo(Player());
    SpeakOfDeeds(*nearest);
    return true;
}

bool BlamesPlayer(const Character& person) {
    return Player() && Relations().HasFlag(person, *Player(), RelationFlag::SawCrime);
}

float TimeToCalm(const Character& person) {
    return BlamesPlayer(person) ? 30 : 5;
}

bool TurnFromPlayer(Character& person) {
    Character& player = *Player();
    if (!Relations().HasPlaces(person, player)) return false;
    Relation* opinion = OpinionOfPlayer(person);
    if (!opinion) opinion = &Relations().CreateRecord(person, player);
    opinion->question = Question::None;
    if (opinion->flags & RelationFlag::SawCrime) return false;
    // Set before the calls below, so that a nested call for the same person ends at the check
    // above.
    opinion->flags |= RelationFlag::SawCrime;
    LeavePlayer(person);
    Story().OnDeed(Deed::PersonLost, person, &player);
    return true;
}

bool SpeakOfDeeds(Character& person) {
    Relation* opinion = OpinionOfPlayer(person);
    if (!opinion) return false;
    const bool sawIt = opinion->flags & RelationFlag::SawCrime;
    const bool isNews =
        (Game().progress.mapFlags & MapFlag::PeopleDied) && !sawIt && !(opinion->flags & RelationFlag::HeardOfCrime);
    // The flag uses the rumour up, so he tells it once. An immune person may pass on a rumour, but
    // doesn't accuse the culprit.
    if (isNews) opinion->flags |= RelationFlag::HeardOfCrime;
    else if (!sawIt || person.isImmune) return false; // who only names a higher price
    VoiceLines().Say(person, Player(), isNews ? Occasion::Rumour : Occasion::ToCulprit);
    return true;
}
