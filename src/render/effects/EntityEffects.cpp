/*
 * Gives off the effects that entities carry with them, anew in each step. SpawnEntityEffects
 * decides by an entity's flags and kind which of the helpers apply: its trail, the weapon in the
 * player's hand, or the tags on its model. Tags are points on a model that say where smoke, sparks
 * or fire come from; they are found in model space and turned into the world before particles are
 * added. The results go to the light, particle and held weapon layers, which keep them.
 */
#include "assets/ModelCache.h"
#include "assets/ModelFile.h"
#include "assets/settings/FightSettings.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/MoveActions.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "render/effects/EffectsManager.h"
#include "world/EntityModels.h"

#include <algorithm>

namespace {

// None of what is hidden: a pipe that was shot away.
const ModelTag* FindTag(const ModelSlot& part, int32_t frame, Vector3& position) {
    // Null also stands for an empty slot or a model without a file. The position isn't set on
    // these paths, so callers have to check the tag before they use it.
    if (!part.Shows(0)) return nullptr;
    return part.model && part.model->file ? part.model->file->GetTag(frame, position) : nullptr;
}

// From a model's own space to the world.
Vector3 Turned(Vector3 point, Vector3 angles) {
    const Axes axes = GameMath::AxesOfModel(angles);
    // These are dot products with the axes, not a sum of the axes weighted by the point. The two
    // turn in opposite directions and can't be exchanged.
    return {Dot(point, axes.forward), Dot(point, axes.right), Dot(point, axes.up)};
}

Vector3 PlaceOnModel(const Entity& entity, Vector3 point, float scale) {
    // Only the offset is scaled, after turning, so the entity's own position stays fixed.
    return entity.position + Turned(point, entity.eulerAngles) * scale;
}

// Those who aim at something light it.
bool CarriesLamp(Entity& entity) {
    // For a player the switch decides alone, and the check for actors below is never reached. An
    // entity that is neither has no lamp.
    if (const PlayerCharacter* player = entity.AsPlayer()) return player->IsAlive() && player->Record().lampIsOn;
    Character* actor = entity.AsActor();
    return actor && actor->FirstFrame().decision == Decision::Stroll;
}

} // namespace

void EffectsManager::SpawnEntityEffects(Entity& entity) {
    if (!entity.isActive) return;
    // The trail doesn't depend on the Hidden flag, so a hidden entity can still leave one.
    if (!(entity.drawn.flags & DrawFlag::Translucent)) ShowTrail(entity);
    const bool isHidden = entity.worldFlags & WorldFlag::Hidden;
    // A visible player shows the held weapon instead of model tags. A hidden one fails here and
    // also in the branch below, so it shows neither.
    if (const PlayerCharacter* player = entity.AsPlayer(); player && !isHidden) ShowHeldWeapon(*player);
    else if (!isHidden && entity.collisionKind != CollisionKind::Brush) ShowModelTags(entity);
    if (CarriesLamp(entity)) lights.AddCarriedLamp(entity);
    if (entity.kindId == Kinds::Flame) particles.SpawnFlame(entity);
    // The reach is drawn anew in each step, which makes the light flicker. A burning player gets
    // no such light.
    if (!entity.isPlayer && IsBurning(entity))
        lights.AddCarriedLight(entity, FireColour * 2, 200 + PictureRandom().RandomScaled(50));
}

void EffectsManager::ShowTrail(const Entity& entity) {
    switch (entity.drawn.trail) {
    case Trail::Blood:
        // Drops fall only in the steps where the draw gives 0, so the trail is irregular, and none
        // fall at debris level 0.
        if (FightOptions().debrisLevel > 0 && PictureRandom().RandomInt(3) == 0) {
            const float size = 0.4f + PictureRandom().RandomScaled(0.7f);
            particles.AddDrop(entity.position, entity.velocity * PictureRandom().RandomScaled(0.5f), size);
        }
        return;
    case Trail::BurningShot:
        lights.AddCarriedLight(entity, FireColour, 175 + PictureRandom().RandomScaled(50));
        return particles.SpawnFireball(entity.position);
    case Trail::Rocket:
        lights.AddCarriedLight(entity, FireColour, 500 + PictureRandom().RandomScaled(250));
        return particles.SpawnRocketSmoke(entity.position);
    case Trail::BurningView:
        // Only a character may have this trail, as its burning time is read through AsCharacter.
        if (!IsFilmRunning()) particles.SpawnScreenFlame(entity.AsCharacter()->burning.time);
        return;
    case Trail::None: return;
    }
}

void EffectsManager::ShowHeldWeapon(const PlayerCharacter& player) {
    const PlayerViewState& view = player.Record().viewState;
    if (!view.heldModel) return;
    // While this flag is set the stream replaces the tags, and the function returns before they
    // are looked at.
    if (player.drawn.flags & DrawFlag::Firing) {
        constexpr float ahead = 70;
        const Vector3 way = GameMath::AnglesToAxes(view.viewAngles).forward * ahead;
        // Both places are shifted by the same way, so the light's movement comes from the player
        // walking and not from turning the view.
        lights.AddMovingLight(player.position + way, player.renderSnapshot.origin + way, FireColour * 2,
                              200 + PictureRandom().RandomScaled(60));
        return heldWeapon.ShowStream();
    }
    for (const ModelSlot& part : view.heldParts) {
        Vector3 position;
        const ModelTag* tag = FindTag(part, view.heldFrame, position);
        if (!tag) continue;
        heldWeapon.ShowTag(*tag, position);
        // ShowTag gets the point in model space, but smoke lives in the world, so its place is
        // built from the player, the eye offset and the turned point. It drifts forward at 25 and
        // keeps the player's own velocity, or it would stay behind someone running.
        if (tag->kind == ModelTagKind::MuzzleFire)
            particles.SpawnGunSmoke(player.position + view.viewOffset + Turned(position, view.viewAngles),
                                    player.velocity + Turned({25, 0, 0}, view.viewAngles));
    }
}

// Smoke and sparks that a character's weapons and what it wears on its head give off. The flames hide its weapons.
void EffectsManager::ShowModelTags(const Entity& entity) {
    if (!entity.model.slots) return;
    // This relies on the order of the slots: the weapons come before Hat, so starting there skips
    // them, and FaceWear is the last one looked at.
    for (int32_t slot = IsBurning(entity) ? BodySlot::Hat : BodySlot::Weapon; slot <= BodySlot::FaceWear; ++slot) {
        Vector3 point;
        const ModelTag* tag = FindTag((*entity.model.slots)[slot], entity.frame, point);
        if (!tag) continue;
        // A higher rarity means fewer puffs: rarity 1 draws out of 10, rarity 3 out of 30, and
        // only a 0 gives smoke.
        if (tag->kind == ModelTagKind::Smoke && PictureRandom().RandomInt(tag->rarity * 10) == 0) {
            // Faint smoke also goes sooner, as the lifetime is scaled by the square: an opacity of
            // 0.5 leaves a quarter, so 4 seconds become 1.
            const float opacity = std::min(tag->opacity, 1.0f);
            Vector3 position = PlaceOnModel(entity, point + Vector3{1.4f, 0, 0}, ScaleOf(entity));
            // Lifts the puff by half of its first half size: a width of 8 gives a half size of 4
            // and a lift of 2.
            position.z += tag->firstWidth / 4;
            particles.Add(ParticleSet::TagPuffs, {.position = position,
                                                  .velocity = {0, 0, static_cast<float>(tag->rise) * 2},
                                                  .halfSize = {tag->firstWidth / 2, tag->secondWidth / 2},
                                                  .lifetime = opacity * opacity * tag->lifetime,
                                                  .fade = Fade::Out,
                                                  .opacity = opacity});
        } else if (tag->kind == ModelTagKind::Sparks) {
            // Width and height are drawn separately, so a spark changes its shape as well as its
            // size from step to step.
            const float width = tag->firstWidth / 2 + PictureRandom().RandomSpread(tag->widthJitter * 2);
            const float height = tag->secondWidth / 2 + PictureRandom().RandomSpread(tag->widthJitter * 2);
            particles.Add(ParticleSet::TagPoints,
                          {.position = PlaceOnModel(entity, point, 1), .halfSize = {width, height}, .lifetime = 1});
        }
    }
}
