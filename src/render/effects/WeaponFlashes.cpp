#include "assets/ModelCache.h"
#include "assets/ModelFile.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/PlayerClient.h"
#include "render/effects/EffectsManager.h"
#include "render/PictureDice.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>

namespace {

constexpr Vector3 FlashColour{1, 0.5f, 0.5f}, ShotColour{1, 0.73f, 0.4f};
constexpr float FlashTime = 0.2f, NearSound = 55;

struct FlashRow {
    int32_t flash = 0;
    int32_t sound = 0; // 0: none
    float distance = 0;
    float radius = 0; // of the light; 0: none
};

constexpr FlashRow rows[] = {
    {1, 1273, NearSound, 400},  {2, 1299, 300, 500},  {7, 1296, 300, 800},
    {8, 1266, 300, 650},        {19, 1287, 300, 400}, {20, 1282, NearSound, 0},
    {22, 1289, NearSound, 250}, {23, 1288, 300, 500}, {24, 1282, NearSound, 0},
    {26, 1269, 300, 550},       {27, 0, 0, 550},
};

void Play(int32_t sound, Vector3 position, float distance, float delay = 0) {
    Sound().StartSoundAtPosition(SoundEventCatalogue::Entry(sound), position, 1, distance, delay);
}

} // namespace

void EffectsManager::SpawnWeaponFlash(int32_t flash, Vector3 position) {
    constexpr int32_t pumpGun = 2, pumpSound = 1301;
    const FlashRow* row = std::ranges::find(rows, flash, &FlashRow::flash);
    if (row == std::end(rows)) return;
    if (row->sound > 0) Play(row->sound, position, row->distance);
    if (flash == pumpGun) Play(pumpSound, position, 190, 0.2f);
    if (row->radius > 0) lights.AddPointLight(position, FlashColour, row->radius, FlashTime);
}

void EffectsManager::SpawnWeaponFlashAt(Vector3 position) {
    static constexpr int32_t sounds[] = {1256, 1257, 1258, 1292, 1293, 1294, 0, 0};
    lights.AddPointLight(position, ShotColour, 100, FlashTime);
    if (const int32_t sound = sounds[Dice().RandomInt(std::size(sounds))]) Play(sound, position, NearSound);
}

// Seen from afar, so that one knows who shoots.
void EffectsManager::SpawnMonsterFlash(Vector3 position) {
    const float size = 8 + Dice().RandomScaled(4);
    lights.AddPointLight(position, FlashColour, 200, FlashTime);
    sprites.Add(SpriteSet::MuzzleFires,
                {.position = position, .halfSize = {size, size}, .lifetime = 0.08f, .fade = Fade::Out});
}

// As wide as the weapon's model says.
void EffectsManager::SpawnViewWeaponEffect(int32_t kind, int32_t weaponFrame) {
    for (const ModelSlot& part : Player()->Client().viewState.gunParts) {
        if (part.model && part.model->file && !part.model->file->tags.empty())
            return heldWeapon.SpawnShot(kind, weaponFrame, part.model->file->tags.front());
    }
}
