#include "assets/ModelCache.h"
#include "assets/ModelFile.h"
#include "assets/sounds/WeaponSounds.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/PlayerRecord.h"
#include "foundation/PictureRandom.h"
#include "render/effects/EffectsManager.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>

namespace {

constexpr Vector3 FlashColour{1, 0.68f, 0.34f}, ShotColour{1, 0.73f, 0.4f};
constexpr float FlashTime = 0.2f, NearSound = 55;

struct FlashRow {
    int32_t flash = 0;
    int32_t sound = 0; // 0: none
    float distance = 0;
    float radius = 0; // of the light; 0: none
};

constexpr FlashRow Rows[] = {
    {FlashOf::RapidGun, WeaponSound::Rapid, NearSound, 400},
    {FlashOf::Shotgun, WeaponSound::Shotgun, 300, 500},
    {FlashOf::RocketLauncher, WeaponSound::Rocket, 300, 800},
    {FlashOf::GrenadeLauncher, WeaponSound::GrenadeLauncher, 300, 650},
    {FlashOf::Pistol, WeaponSound::Pistol, 300, 400},
    {FlashOf::Pipe, WeaponSound::Swing, NearSound, 0},
    {FlashOf::QuietPistol, WeaponSound::QuietPistol, NearSound, 250},
    {FlashOf::LongBarrel, WeaponSound::LongBarrel, 300, 500},
    {FlashOf::Knife, WeaponSound::Swing, NearSound, 0},
    {FlashOf::Rifle, WeaponSound::Aimed, 300, 550},
    {FlashOf::RifleAgain, 0, 0, 550},
};

void Play(int32_t sound, Vector3 position, float distance, float delay = 0) {
    Sound().PlayAt(sound, position, {.distance = distance, .delay = delay});
}

} // namespace

void EffectsManager::SpawnWeaponFlash(int32_t flash, Vector3 position) {
    const FlashRow* row = std::ranges::find(Rows, flash, &FlashRow::flash);
    if (row == std::end(Rows)) return;
    if (row->sound > 0) Play(row->sound, position, row->distance);
    if (flash == FlashOf::Shotgun) Play(WeaponSound::Pump, position, 190, 0.2f);
    if (row->radius > 0) lights.AddFadingLight(position, FlashColour, row->radius, FlashTime);
}

void EffectsManager::SpawnShotFlash(Vector3 position) {
    constexpr int32_t count = std::size(WeaponSound::Ricochets), silentOnes = 2;
    lights.AddFadingLight(position, ShotColour, 100, FlashTime);
    const int32_t sound = PictureRandom().RandomInt(count + silentOnes);
    if (sound < count) Play(WeaponSound::Ricochets[sound], position, NearSound);
}

// Seen from afar, so that one knows who shoots.
void EffectsManager::SpawnMuzzleFire(Vector3 position) {
    const float size = 8 + PictureRandom().RandomScaled(4);
    lights.AddFadingLight(position, FlashColour, 200, FlashTime);
    particles.Add(ParticleSet::MuzzleFires,
                  {.position = position, .halfSize = {size, size}, .lifetime = 0.08f, .fade = Fade::Out});
}

// As wide as the weapon's model says.
void EffectsManager::SpawnHeldWeaponFire(int32_t kind, int32_t weaponFrame) {
    for (const ModelSlot& part : Player()->Record().viewState.heldParts) {
        if (part.model && part.model->file && !part.model->file->tags.empty())
            return heldWeapon.SpawnShot(kind, weaponFrame, part.model->file->tags.front());
    }
}
