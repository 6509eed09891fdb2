/*
 * Spreads the events of firing over light, sound, particles and the weapon in the hand. Each
 * overload of Show takes one kind of event and starts what belongs to it, and the lights share one
 * fading time.
 */
#include "assets/ModelCache.h"
#include "assets/ModelFile.h"
#include "assets/sounds/WeaponSounds.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/RandomNumbers.h"
#include "render/effects/EffectsManager.h"
#include "world/sound/SoundSystem.h"

namespace {

constexpr Vector3 FlashColour{1, 0.68f, 0.34f}, ShotColour{1, 0.73f, 0.4f};
constexpr float FlashTime = 0.2f;

} // namespace

void EffectsManager::Show(const Effect::WeaponFlash& flash) {
    lights.AddFadingLight(flash.position, FlashColour, flash.reach, FlashTime);
    // The level's time marks when the kick began.
    handKick.Fire(flash.kick, Level().levelTime);
}

void EffectsManager::Show(const Effect::RicochetBack& ricochet) {
    constexpr int32_t count = std::size(WeaponSound::Ricochets), silentOnes = 2;
    lights.AddFadingLight(ricochet.shooter, ShotColour, 100, FlashTime);
    // Draws beyond the sounds stay silent, and the test also keeps the index inside the array.
    // With three sounds, two draws in five would be silent.
    const int32_t sound = PictureRandom().RandomInt(count + silentOnes);
    if (sound < count) Sound().PlayAt(WeaponSound::Ricochets[sound], ricochet.shooter);
}

// Seen from afar, so that one knows who shoots.
void EffectsManager::Show(const Effect::MuzzleFire& fire) {
    const float size = 8 + PictureRandom().RandomScaled(4);
    lights.AddFadingLight(fire.position, FlashColour, 200, FlashTime);
    // No velocity of its own: this smoke only rises, while the flash below moves along with the
    // given velocity.
    particles.SpawnGunSmoke(fire.position, {});
    particles.Add(ParticleSet::MuzzleFires, {.position = fire.position,
                                             .velocity = fire.velocity,
                                             .halfSize = {size, size},
                                             .lifetime = 0.08f,
                                             .fade = Fade::Out});
}

// As wide as the weapon's model says.
void EffectsManager::Show(const Effect::HeldWeaponFire& fire) {
    // Only the first part whose model file is loaded and has tags fires, from its first tag, so
    // one shot is not shown twice. Without such a part nothing appears.
    for (const ModelSlot& part : Player()->Record().viewState.heldParts) {
        if (part.model && part.model->file && !part.model->file->tags.empty())
            return heldWeapon.SpawnShot(fire, part.model->file->tags.front());
    }
}
