/*
 * Picks what an armed character says when it attacks, is alerted, hurt or dying, and hands it to
 * the voice line bank. Pain and death try the person's own words first and fall back on CryInPain
 * and CryDying, which a kind can supply.
 */
#include "characters/armed/ArmedCharacter.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "world/sound/SoundInstance.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

// What armed characters say in a fight. Some of them have a name and lines of their own.

bool ArmedCharacter::FightsBesidePlayer() const {
    return side == Side::Player && !(enemy && enemy->isPlayer);
}

bool ArmedCharacter::HasBeenSilent() const {
    constexpr float silence = 4;
    // A line that ends at 10 keeps it quiet until the level time has passed 14.
    return voice.spokeUntil < Level().levelTime - silence;
}

void ArmedCharacter::SayAttackLine() {
    if (!HasBeenSilent()) return;
    const VoicedLines& usual = FightsBesidePlayer() ? Occasion::AttackBesidePlayer : Occasion::Attack;
    VoiceLines().Say(*this, enemy, LinesOf(*this, usual, &OwnWords::attack));
}

void ArmedCharacter::SayAlertLine(Character* other) {
    // With an enemy, the alert becomes an attack line and obeys the pause for silence; without one
    // it is said regardless.
    if (enemy) return SayAttackLine();
    VoiceLines().Say(*this, other, LinesOf(*this, Occasion::Alert, &OwnWords::attack));
}

void ArmedCharacter::SayPainLine(Character* attacker) {
    if (const auto own = OwnLinesOf(*this, &OwnWords::pain)) VoiceLines().Say(*this, attacker, *own);
    else CryInPain(attacker);
}

void ArmedCharacter::SayDeathLine(Character* attacker) {
    if (sounds.voice) sounds.voice->Stop(); // in the middle of a word
    if (const auto own = OwnLinesOf(*this, &OwnWords::death)) VoiceLines().SayDeathLine(*this, attacker, *own);
    else CryDying(attacker);
}

void ArmedCharacter::CryDying(Character* attacker) {
    VoiceLines().SayDeathLine(*this, attacker, LinesOf(*this, Occasion::Death));
}
