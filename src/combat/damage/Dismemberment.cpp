/*
 * Decides what a hit on one part does to a body, hides the lost meshes and throws pieces in their
 * place. DismemberBodyPart leads: the head, the middle mesh and the outer meshes of legs and torso
 * take separate ways through it. ThrowChunk adds sound and blood to a flying chunk, and KnockOff
 * sends off worn things. The masks of hidden meshes carry the damage from hit to hit, and decide
 * when the whole body goes.
 */
#include "assets/map/MapFormat.h"
#include "assets/settings/FightSettings.h"
#include "assets/sounds/ThingSounds.h"
#include "combat/damage/BodyPieces.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/Marks.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundSystem.h"

#include <cmath>
#include <string_view>

// Bodies that come apart.

namespace {

// Meshes of a leg or torso model that each stage of its damage takes away.
constexpr uint8_t FirstStage = 0x0E;
// Bit n stands for mesh n: the first stage covers meshes 1 to 3, this one 4 to 6. Mesh 0 is in
// neither. The tests on the mesh number in DismemberBodyPart have to match.
constexpr uint8_t SecondStage = 0x70;
constexpr uint8_t WholeHead = 0x03;

bool ShowsGore() {
    return FightOptions().debrisLevel != 0;
}

// Rounds up, so a small factor still gives one chunk: 0.1 * 4 = 0.4 becomes 1. A factor of 0 gives
// none.
int32_t ChunkCount(float count) {
    return ToInt32(std::ceil(FightOptions().DebrisFactor() * count));
}

// One bit of a stage is enough, because DismemberBodyPart sets a stage as a whole.
bool IsDestroyed(const ModelSlot& slot) {
    return (slot.hiddenMeshMask & FirstStage) && (slot.hiddenMeshMask & SecondStage);
}

} // namespace

bool DamageSystem::DismemberBodyPart(Entity& victim, int32_t part, int32_t mesh, Vector3 direction) {
    Character* character = victim.AsCharacter();
    if (!character || character->voice.set == VoiceSet::None || !victim.model.slots) return false;
    ModelSlots& slots = *victim.model.slots;
    if (part == BodySlot::Head) {
        if (ShowsGore()) {
            slots[BodySlot::Head].hiddenMeshMask = WholeHead;
            for (int32_t i = ChunkCount(4); i > 0; --i)
                ThrowChunk(victim, part, mesh, direction);
        }
        // Worn things fly off even when gore is turned off and the head itself stays. The model
        // remains in its slot and is merely hidden.
        for (int32_t worn : {BodySlot::Hat, BodySlot::FaceWear}) {
            ModelSlot& slot = slots[worn];
            if (!slot.model) continue;
            slot.hiddenMeshMask = WholeHead;
            KnockOff(victim, worn, direction);
        }
        // KnockOff throws one thing per call, and three share the FaceWear slot. What is still
        // marked as worn is cleared here, so that it can't fall off later.
        character->outfit.worn = 0;
        return false;
    }
    if ((part != BodySlot::Legs && part != BodySlot::Torso) || !ShowsGore()) return false;

    if (mesh == 0) {
        // The middle gives way only when legs and torso have both lost both stages; until then a
        // hit here changes nothing.
        if (!IsDestroyed(slots[BodySlot::Legs]) || !IsDestroyed(slots[BodySlot::Torso])) return false;
        for (int32_t i = ChunkCount(8); i > 0; --i)
            ThrowChunk(victim, part, 0, direction);
        // Comes after the chunks, since their launch reads the victim's model, frame and position.
        // After true the caller mustn't use the victim.
        World().Free(victim);
        return true;
    }
    if (mesh > 6) return false;
    bool isFirst = mesh <= 3;
    slots[part].hiddenMeshMask |= isFirst ? FirstStage : SecondStage;
    int32_t chunks = ChunkCount(part == BodySlot::Legs ? 8 : 6);
    // Goes round the three meshes of the stage: eight chunks from the first use 1, 2, 3, 1, 2, 3,
    // 1, 2. That they are hidden by now doesn't matter, as a chunk takes its place from the model
    // file.
    for (int32_t i = 0; i < chunks; ++i)
        ThrowChunk(victim, part, (isFirst ? 1 : 4) + i % 3, direction);
    // Just the number is set; settling the death isn't done here.
    victim.health = 0;
    return false;
}

void DamageSystem::ThrowChunk(Entity& victim, int32_t part, int32_t mesh, Vector3 direction) {
    if (!ShowsGore()) return;
    // Played before the chunk is created, so the tearing is heard even when no entity is left for
    // it.
    Sound().Play(ThingSound::TornBody, &victim);
    auto* chunk = World().Create<BodyChunk>();
    if (!chunk) return;
    chunk->Launch(victim, part, mesh, direction);

    float now = Level().levelTime;
    if (chunkEffectTime != now) { // once a step, however many chunks fly
        ShowEffect(Effect::BloodSpray{chunk->position, GameMath::AnglesToAxes(chunk->eulerAngles).up, 25});
        chunkEffectTime = now;
    }
    SprayBlood(*chunk);
}

void DamageSystem::SprayBlood(const Entity& chunk) {
    float scale = FightOptions().DebrisFactor();
    float sprays = scale > 1 ? 1 + scale : 1;
    RandomNumbers& random = PictureRandom();
    // A factor up to 1 gives one spray; 1.5 gives a limit of 2.5 and so three, for i = 0, 1 and 2.
    for (int32_t i = 0; static_cast<float>(i) < sprays; ++i) {
        Vector3 offset;
        offset.x = (random.RandomUnit() - 0.5f) * 48;
        offset.y = (random.RandomUnit() - 0.5f) * 48;
        // The trace ends 16 to 32 below the chunk and at most 24 aside along x and y, so it finds
        // surfaces close by.
        offset.z = -16 - random.RandomUnit() * 16;
        TraceResult trace = Collision().Trace(chunk.position, chunk.position + offset, &chunk, ContentMask::Solid);
        bool hitsWorld = trace.entity == World().GetWorldEntity() && trace.fraction < 1;
        if (!hitsWorld && (trace.surface->flags & SurfaceFlag::Sky)) continue;
        // Between 24 and about 75.
        int32_t size = ToInt32(16 * (1.5f + 3.2f * random.RandomUnit()));
        PlaceMark(MarkOf::Blood, size, trace);
    }
}

// Throws the first worn thing that fits the slot: with bits 2 and 4 set, a call for FaceWear
// throws 2 and leaves 4 for another call. Hiding the model in the slot is up to the caller.
void DamageSystem::KnockOff(Entity& victim, int32_t slot, Vector3 direction) {
    Character* character = victim.AsCharacter();
    if (!character) return;
    struct Worn {
        int32_t slot, bit;
        std::string_view model;
    };
    constexpr Worn things[] = {
        {BodySlot::Hat, 1, "models/characters/attachment1.trx"},
        {BodySlot::FaceWear, 2, "models/characters/attachment2.trx"},
        {BodySlot::FaceWear, 4, "models/characters/attachment3.trx"},
        {BodySlot::FaceWear, 8, "models/characters/attachment4.trx"},
    };
    for (const Worn& worn : things) {
        if (worn.slot != slot || !(character->outfit.worn & worn.bit)) continue;
        // Cleared before the piece is created, so the thing counts as lost even when no entity is
        // to be had.
        character->outfit.worn &= ~worn.bit;
        if (auto* piece = World().Create<WornThing>()) piece->Launch(worn.model, victim.position, direction);
        return;
    }
}

void DamageSystem::ThrowSplinter(Entity& victim, float velocityScale, Vector3 origin) {
    if (auto* piece = World().Create<BodySplinter>()) piece->Launch(velocityScale, origin, victim.velocity);
}
