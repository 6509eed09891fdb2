#include "characters/armed/ArmedCharacter.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/MapDescriptor.h"
#include "entities/Sides.h"
#include "world/speech/VoiceCategories.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>

// What armed characters say in a fight. Some of them have a name and lines of their own.

namespace {

struct Lines {
    int32_t first, count;
};

struct NamedVoice {
    int32_t characterId;
    int32_t category;
    Lines attack, pain, death; // count 0: like everybody else
};

constexpr Lines UsualAttack{6, 10}, UsualPain{2, 4}, UsualDeath{0, 2};
constexpr NamedVoice NamedVoices[] = {
    {Person::Krell, Saying::OfKrell, UsualAttack, UsualPain, UsualDeath},
    {Person::Voss, Saying::OfVoss, UsualAttack, UsualPain, UsualDeath},
    {Person::Kade, Saying::OfKade, UsualAttack, UsualPain, {}},
    {Person::Ild, Saying::OfIld, UsualAttack, UsualPain, UsualDeath},
    {Person::Quint, Saying::OfQuint, {}, {19, 3}, {19, 3}},
    {Person::Dunn, Saying::OfDunn, {7, 5}, {}, {}},
    {Person::Malk, Saying::OfMalk, UsualAttack, UsualPain, UsualDeath},
    {Person::Kesh, Saying::OfKesh, UsualAttack, UsualPain, UsualDeath},
    {Person::Lune, Saying::OfLune, {6, 11}, UsualPain, UsualDeath},
};

NamedVoice VoiceOf(const Character& speaker) {
    const auto* voice = std::ranges::find(NamedVoices, speaker.person, &NamedVoice::characterId);
    return voice == std::end(NamedVoices) ? NamedVoice{} : *voice;
}

} // namespace

void ArmedCharacter::SayAttackLine() {
    constexpr float silence = 4;
    if (speechEndTime >= Level().levelTime - silence) return;
    NamedVoice voice = VoiceOf(*this);
    if (voice.attack.count > 0)
        VoiceLines().SayLine(*this, enemy, voice.category, voice.attack.first, voice.attack.count);
    else if (kind.voiceSet == VoiceSet::Rough) VoiceLines().SayLine(*this, enemy, Saying::RoughAttack, 0, 8);
    else if (team == Team::Player) VoiceLines().SayLine(*this, enemy, Saying::CompanionFights, 0, 5);
    else VoiceLines().SayLine(*this, enemy, Saying::Attack, 0, 10);
}

void ArmedCharacter::SayAlertLine(Character* other) {
    NamedVoice voice = VoiceOf(*this);
    if (voice.attack.count > 0)
        VoiceLines().SayLine(*this, other, voice.category, voice.attack.first, voice.attack.count);
    else if (kind.voiceSet == VoiceSet::Rough) VoiceLines().SayLine(*this, other, Saying::RoughWarning, 0, 4);
    else VoiceLines().SayLine(*this, other, Saying::WeaponWarning, 0, 3);
}

void ArmedCharacter::SayPainLine(Character* attacker) {
    NamedVoice voice = VoiceOf(*this);
    if (voice.pain.count == 0) return CryInPain(attacker);
    VoiceLines().SayLine(*this, attacker, voice.category, voice.pain.first, voice.pain.count);
}

void ArmedCharacter::SayDeathLine(Character* attacker) {
    NamedVoice voice = VoiceOf(*this);
    if (voice.death.count == 0) return CryDying(attacker);
    VoiceLines().SayDeathLine(*this, attacker, voice.category, voice.death.first, voice.death.count);
}

void ArmedCharacter::CryDying(Character* attacker) {
    if (kind.voiceSet == VoiceSet::Rough) VoiceLines().SayDeathLine(*this, attacker, Saying::RoughPain, 4, 2);
    else VoiceLines().SayDeathLine(*this, attacker, Saying::Pain, 8, 2);
}
