/*
 * Reads from the player's record what weapon he carries and whether it is put away, and spaces out
 * remarks about it through one time that all speakers share.
 */
#include "characters/quarrels/PlayerWeapon.h"

#include "combat/items/ItemDef.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "world/speech/VoiceLineBank.h"

const ItemDef* WeaponOfPlayer(const Entity& entity) {
    const PlayerCharacter* player = entity.AsPlayer();
    return player ? player->Record().carried.weapon : nullptr;
}

bool IsArmedPlayer(const Entity& entity) {
    return WeaponOfPlayer(entity) && !entity.AsPlayer()->Record().carried.holsteredWeapon;
}

bool IsPlayerWithGun(const Entity& entity) {
    const ItemDef* weapon = WeaponOfPlayer(entity);
    return weapon && weapon->ammunition != 0;
}

bool WasWeaponSpokenOf() {
    constexpr float pause = 2.2f;
    const float last = VoiceLines().weaponTime;
    // Zero counts as nothing said yet. After a remark at 10.0 the others hold back until 12.2.
    return last > 0 && Level().levelTime < last + pause;
}

void SpeakOfWeapon(Character& speaker, const Lines& words) {
    // Somebody busy speaking leaves the time untouched, so another can give the warning instead.
    if (WasWeaponSpokenOf() || VoiceLineBank::IsSpeaking(speaker)) return;
    VoiceLines().Say(speaker, Player(), words);
    VoiceLines().weaponTime = Level().levelTime;
}
