/*
 * Draws people, things and the weapon in the player's hand from the lists of shown things. Update
 * has to run before the drawing, for it refreshes the idle poses that Draw mixes in and the light
 * that DrawHeldWeapon uses. DrawOpaque and DrawTranslucent send their lists through DrawAll, which
 * begins a material, lets a function set the light and choose the pass, and calls Draw. Draw
 * places the entity, works out its frames and goes through the main model or the slots, down to
 * DrawMesh. Entities of a list share one material, so what differs between them has to be set anew
 * for each.
 */
#include "render/world/ModelPasses.h"

#include "assets/ModelCache.h"
#include "assets/ModelFile.h"
#include "assets/TextureManager.h"
#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponInHand.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Texture2D.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "render/effects/EffectsManager.h"
#include "render/ShaderProperties.h"
#include "render/world/FloorLight.h"
#include "render/world/Frame.h"
#include "render/world/MaterialSet.h"
#include "render/world/ShownPlaces.h"
#include "world/EntityModels.h"
#include "world/lights/Lighting.h"

#include <algorithm>
#include <array>
#include <optional>

using engine::Material;
using namespace WorldShaders;

namespace {

// What somebody plays, and how he stands instead, up to a share.
struct ShownFrames {
    // Two pairs of frames, each with a blend of its own; idleShare then mixes the two results, and
    // 0 leaves played alone.
    FrameBlend played, idle = {};
    float idleShare = 0;

    // From a share of 1 on, the pose takes the place of played and idleShare is 0, which spares
    // DrawMesh the second pair.
    ShownFrames Toward(const FrameBlend& pose, float share) const {
        return share < 1 ? ShownFrames{played, pose, share} : ShownFrames{pose};
    }
};

// A step is a sixth of the tenth of a second over which the picture blends.
constexpr float StepOfBlend = 1.0f / 6;

// Sends the vertex buffers, the offsets of two or four frames and their blends to the material,
// then draws one mesh. A mesh without an index buffer is skipped.
void DrawMesh(Material& material, int pass, const ModelFile& model, const ModelMesh& mesh, const ShownFrames& frames) {
    if (!mesh.indexBuffer) return;
    material.SetBuffer(ShaderProperty::FrameVertices, model.cornerBuffer);
    material.SetBuffer(ShaderProperty::TexCoords, model.texCoordBuffer);
    // Two vectors for each frame, low and step: places 0 to 3 belong to the played pair, 4 to 7 to
    // the idle one.
    std::array<Vector4, 8> boxes;
    const auto set = [&](int property, int32_t wanted, size_t place) {
        // A frame number past the end shows the last frame instead of reading beyond the model's
        // tables. The model needs at least one frame for this.
        const int32_t frame = std::clamp(wanted, 0, model.frameCount - 1);
        material.SetInteger(property, model.firstCorners[frame]);
        boxes[place] = model.frameBoxes[frame].low, boxes[place + 1] = model.frameBoxes[frame].step;
    };
    set(ShaderProperty::FrameOffset, frames.played.to, 0);
    set(ShaderProperty::FromFrameOffset, frames.played.from, 2);
    // Without an idle share the idle offsets and the second half of boxes are not written, which
    // is why only four boxes are passed on below.
    if (frames.idleShare > 0) {
        set(ShaderProperty::IdleOffset, frames.idle.to, 4);
        set(ShaderProperty::FromIdleOffset, frames.idle.from, 6);
    }
    material.SetFloat(ShaderProperty::FrameBlend, frames.played.share);
    material.SetFloat(ShaderProperty::IdleBlend, frames.idle.share);
    material.SetFloat(ShaderProperty::IdleShare, frames.idleShare);
    material.SetVectorArray(ShaderProperty::FrameBoxes, std::span(boxes).first(frames.idleShare > 0 ? 8 : 4));
    engine::Graphics::DrawIndexed(material, pass, *mesh.indexBuffer, mesh.indexCount);
}

// A null skin gives the picture for missing ones; style picks one of the pair.
void SetSkin(Material& material, const TexturePair* skin, int style) {
    material.SetTexture(ShaderProperty::MainTexture, (skin ? *skin : Textures().missing)[style]);
}

// Some things shine by themselves, as a light style, the pulse or their nature has it; they need no lamps.
std::optional<float> OwnBrightness(const Entity& entity) {
    constexpr float least = 0.05f, glowing = 1.5f; // that is brighter than its colours
    // The order decides when several apply: a light style goes before the pulse, and the pulse
    // before full brightness.
    if (entity.drawn.flags & DrawFlag::StyledAlpha)
        return std::max(least, Lights().GetStyleValue(entity.lighting.style));
    if (entity.drawn.pulses) return 0.5f + 0.5f * Lights().GetPulseValue(); // always to be found
    if (entity.drawn.isFullBright) return glowing;
    return {};
}

void SetLamps(Material& material, const NearLights& lamps) {
    material.SetInteger(ShaderProperty::LightCount, lamps.count);
    material.SetFloatArray(ShaderProperty::LightRadii, lamps.radii);
    material.SetFloatArray(ShaderProperty::LightStyles, lamps.styles);
    material.SetVectorArray(ShaderProperty::LightColours, lamps.colours);
    material.SetVectorArray(ShaderProperty::LightPositions, lamps.positions);
}

// False when no lamp reaches an entity that only lamps light.
bool SetLamps(Material& material, const Entity& entity) {
    // What only lamps may light still gets this much brightness of its own when none reaches it,
    // so it does not turn black.
    constexpr float dim = 0.1f;
    const bool needsLamps = entity.drawn.flags & DrawFlag::OnlyLitByLamps;
    const bool hasLamps =
        entity.lighting.lamps.count > 0 && (needsLamps || (entity.drawn.flags & DrawFlag::LitByLamps));
    const bool isDark = needsLamps && !hasLamps;
    // Written even when it is 0, as the material may still hold the brightness of the entity drawn
    // before. The light count below is reset for the same reason.
    material.SetFloat(ShaderProperty::OwnBrightness, isDark ? dim : 0);
    if (hasLamps) SetLamps(material, entity.lighting.lamps);
    else material.SetInteger(ShaderProperty::LightCount, 0);
    return !isDark;
}

// Sets the light and picks the pass. Full brightness of 1.5 gives OwnLight; a light style at 0 is
// raised to 0.05, which is not above 0.2, and gives NoLamps; what pulses gets NoLamps at any
// brightness. Entities without a brightness of their own go by their lamps.
int OpaquePass(Material& material, const Entity& entity) {
    if (const auto brightness = OwnBrightness(entity)) {
        constexpr float goneOut = 0.2f; // such a lamp is seen like all else
        material.SetFloat(ShaderProperty::OwnBrightness, *brightness);
        const bool isLamp = !entity.drawn.pulses && *brightness > goneOut;
        return isLamp ? ModelPass::OwnLight : ModelPass::NoLamps;
    }
    return SetLamps(material, entity) ? ModelPass::Lamps : ModelPass::NoLamps;
}

// Turns faded into alpha, where 0 is opaque and 255 gone: 51 leaves 204 / 255 = 0.8. Light beams
// return before any lamps are set.
int TranslucentPass(Material& material, const Entity& entity) {
    const float alpha = static_cast<float>(255 - entity.drawn.faded) / 255;
    material.SetVector(ShaderProperty::TintColour, {1, 1, 1, alpha});
    if (entity.kindId == Kinds::LightBeam) return TranslucentModelPass::LightBeam;
    // The answer is not needed, as the pass stays the same; the call matters for the values it
    // sets.
    SetLamps(material, entity);
    return TranslucentModelPass::Usual;
}

// Draws the first mesh alone, with the first skin the model names. An entity without a loaded
// model or meshes draws nothing.
void DrawMainModel(Material& material, int pass, const Entity& entity, const ShownFrames& frames, int style) {
    const ModelFile* model = entity.model.entry ? entity.model.entry->file.get() : nullptr;
    if (!model || model->meshes.empty()) return;
    SetSkin(material, Textures().skins.Get(model->GetSkinIndex(0)), style);
    DrawMesh(material, pass, *model, model->meshes.front(), frames);
}

// Characters wear pictures of their own on head, legs and torso, worse ones where they were hit.
const TexturePair* BodyPicture(const ModelSlots& slots, size_t part, size_t mesh) {
    constexpr size_t leftHand = 3, rightHand = 6; // which have the skin of the face, whatever he wears
    const bool isHand = part == BodySlot::Torso && (mesh == leftHand || mesh == rightHand);
    const ModelSlot& slot = slots[part];
    // A hand takes the picture set of the head's slot, while its state of damage below still comes
    // from the torso's own layers.
    const EntityTextureEntry* set = Textures().entityTextures.Get((isHand ? slots[BodySlot::Head] : slot).skinIndex);
    if (!set) return nullptr;
    const int32_t state = mesh < slot.layers.size() ? slot.layers[mesh].currentState : 0;
    // A state outside 0 to 2 takes the nearest picture; a mesh without a layer counts as unhurt,
    // state 0.
    return &set->pairs[std::clamp(state, 0, 2)];
}

// Draws the meshes that the slots show. Up to the torso, a character's slots get a picture for
// each mesh; other slots, such as weapons, get one skin from their model file. The frames in legs
// are used for a character's leg slot alone.
void DrawSlots(Material& material, int pass, const ModelSlots& slots, const ShownFrames& body, const ShownFrames& legs,
               bool isCharacter, int style) {
    for (size_t i = 0; i < slots.size(); ++i) {
        const ModelSlot& slot = slots[i];
        const ModelFile* model = slot.model ? slot.model->file.get() : nullptr;
        if (!model) continue;
        const bool isBody = isCharacter && i <= BodySlot::Torso;
        // One skin serves all meshes of this slot, so it is set once, ahead of the loop.
        if (!isBody) SetSkin(material, Textures().skins.Get(model->GetSkinIndex(0)), style);
        const ShownFrames& frames = isBody && i == BodySlot::Legs ? legs : body;
        for (size_t mesh = 0; mesh < model->meshes.size(); ++mesh) {
            if (!slot.Shows(mesh)) continue;
            if (isBody) SetSkin(material, BodyPicture(slots, i, mesh), style);
            DrawMesh(material, pass, *model, model->meshes[mesh], frames);
        }
    }
}

// Some people are a little stouter or leaner than others; shots hardly feel it. Whoever has a name keeps his body when
// he follows the player to other maps.
float GirthOf(const Entity& entity) {
    constexpr std::array girths{1.0f, 1.18f, 0.94f, 0.9f, 1.12f};
    const Character* somebody = entity.drawn.kind == DrawKind::Character ? entity.AsCharacter() : nullptr;
    if (!somebody) return 1;
    // A positive person number picks the girth, otherwise the slot does: person 7 gives 7 % 5 = 2,
    // hence 0.94.
    const int32_t number = somebody->person > 0 ? somebody->person : somebody->slotIndex;
    return girths[static_cast<size_t>(number) % girths.size()];
}

} // namespace

// Answers true for any kind but these two, brushes included, so a caller that may meet brushes has
// to sort them out first.
bool ModelPasses::IsAnimated(const Entity& entity) {
    return entity.drawn.kind != DrawKind::Model && entity.drawn.kind != DrawKind::Slots;
}

// Level time moves in steps; the fraction of the step carries it on to the moment the picture
// shows.
float ModelPasses::ShownTime() const {
    return Level().levelTime + frame.view.stepFraction * StepSeconds;
}

// Sets where the entity stands between two steps, how it aims and how a hit jolts it. The girth
// stands rightmost in the product, so it widens the model along its own x and z before it is
// turned, and leaves the height alone.
void ModelPasses::Place(const Entity& entity, Material& material) const {
    const float fraction = frame.view.stepFraction;
    const float girth = GirthOf(entity);
    material.SetMatrix(ShaderProperty::ModelMatrix,
                       MatrixFromAngles(ShownAngles(entity, fraction), ShownPlace(entity, fraction), ScaleOf(entity)) *
                           Matrix4x4::Scale({girth, 1, girth}));
    material.SetFloat(ShaderProperty::AimSlope, AimSlopeOf(entity));
    material.SetVector(ShaderProperty::Jolt, Effects().jolts.Of(entity, ShownTime()));
}

void ModelPasses::Draw(Material& material, int pass, const Entity& entity) const {
    Place(entity, material);
    ShownFrames frames;
    const Character* person = entity.drawn.kind == DrawKind::Character ? entity.AsCharacter() : nullptr;
    // Still models keep the default frames. For the others the blend goes on between steps:
    // halfway through a step it gains 0.5 / 6, about 0.083.
    if (IsAnimated(entity))
        frames.played = {entity.renderSnapshot.blendFromFrame, entity.frame,
                         entity.FrameBlendFraction() + frame.view.stepFraction * StepOfBlend};
    ShownFrames legs = frames;
    // The body's share decides whether idling is mixed in at all; for anyone but a character the
    // shares are empty.
    if (const IdlePoses::Shares shares = person ? idlePoses.SharesOf(*person) : IdlePoses::Shares{}; shares.body > 0) {
        const FrameBlend idle = idlePoses.FramesOf(*person);
        // The legs must come first: both mixtures start from the played frames, and the next line
        // overwrites these.
        legs = frames.Toward(idle, shares.legs);
        frames = frames.Toward(idle, shares.body);
    }
    // Relies on the order of DrawKind: kinds up to AnimatedModel have one main model, those after
    // it have slots.
    if (entity.drawn.kind <= DrawKind::AnimatedModel) DrawMainModel(material, pass, entity, frames, frame.view.style);
    else if (entity.model.slots)
        DrawSlots(material, pass, *entity.model.slots, frames, legs, person != nullptr, frame.view.style);
}

// An empty list does not even begin the material. Otherwise choosePass runs before Draw gets
// going, because it also writes the light into the material that Draw then uses.
void ModelPasses::DrawAll(const ShownThings::Entities& models, Material& material, PassChoice choosePass) const {
    if (models.empty()) return;
    frame.Begin(material);
    for (const Entity* entity : models) {
        material.SetVector(ShaderProperty::FloorLight, LightBelow(*frame.map, entity->position));
        Draw(material, choosePass(material, *entity), *entity);
    }
}

// The held weapon is lit by the player's lamps and by the floor light at the eye, both followed
// over time by heldLight.
void ModelPasses::Update(const PlayerCharacter& player, float now) {
    idlePoses.Update(shown.opaque[DrawKind::Character], now);
    heldLight.Follow(player.lighting.lamps, LightBelow(*frame.map, frame.eye), now);
}

// Kinds for which IsAnimated answers false go with the static material, the rest with the animated
// one; the shadow pass chooses by the same rule.
void ModelPasses::DrawOpaque() const {
    MaterialSet& materials = *frame.materials;
    DrawAll(shown.opaque[DrawKind::Model], materials.staticModels, OpaquePass);
    DrawAll(shown.opaque[DrawKind::Slots], materials.staticModels, OpaquePass);
    DrawAll(shown.opaque[DrawKind::AnimatedModel], materials.animatedModels, OpaquePass);
    DrawAll(shown.opaque[DrawKind::AnimatedSlots], materials.animatedModels, OpaquePass);
    DrawAll(shown.opaque[DrawKind::Character], materials.animatedModels, OpaquePass);
}

bool ModelPasses::DrawTranslucent() const {
    MaterialSet& materials = *frame.materials;
    DrawAll(shown.translucent[DrawKind::Model], materials.translucentStaticModels, TranslucentPass);
    DrawAll(shown.translucent[DrawKind::Slots], materials.translucentStaticModels, TranslucentPass);
    DrawAll(shown.translucent[DrawKind::AnimatedModel], materials.translucentAnimatedModels, TranslucentPass);
    DrawAll(shown.translucent[DrawKind::AnimatedSlots], materials.translucentAnimatedModels, TranslucentPass);
    return !std::ranges::all_of(shown.translucent, &ShownThings::Entities::empty);
}

// Uses default frames and sets neither place nor lamps, since nobody is to see the result.
void ModelPasses::PrepareWeapons(const PlayerCharacter& player) const {
    Material& material = frame.Begin(frame.materials->animatedModels);
    const auto draw = [&](const ModelSlots& slots) {
        DrawSlots(material, ModelPass::Lamps, slots, {}, {}, false, frame.view.style);
    };
    for (const Entity* person : shown.opaque[DrawKind::Character]) {
        ModelSlots weapons;
        // Copies the two weapon slots into an empty set, so that the body is not drawn along with
        // them.
        for (const int32_t slot : {BodySlot::Weapon, BodySlot::OtherWeapon})
            if (person->model.slots) weapons[slot].model = (*person->model.slots)[slot].model;
        draw(weapons);
    }
    const PlayerBelongings& carried = player.Record().carried;
    for (const ItemDef& item : ItemTable::items) {
        if (!item.IsWeapon() || !carried.Has(item.index)) continue;
        // A fresh view state for each weapon takes what BuildHeldWeapon fills in, and the one the
        // player really uses stays as it is.
        PlayerViewState view;
        BuildHeldWeapon(view, item, carried);
        draw(view.heldParts);
    }
}

// The angles of the hand are blended between the last step and this one and added to those of the
// eye. The kick stands rightmost, so it acts in the weapon's own axes.
Matrix4x4 ModelPasses::PlaceOfHeldWeapon(const PlayerCharacter& player) const {
    const Vector3 before = player.renderSnapshot.heldAngles, now = player.Record().viewState.heldAngles;
    return MatrixFromAngles(frame.eyeAngles + GameMath::LerpAngles(before, now, frame.view.stepFraction), frame.eye) *
           Effects().handKick.At(ShownTime());
}

void ModelPasses::DrawHeldWeapon(const PlayerCharacter& player) const {
    const PlayerRecord& record = player.Record();
    const PlayerViewState& view = record.viewState;
    const EntityRenderSnapshot& before = player.renderSnapshot;
    const bool isRaised = record.weaponState == WeaponState::Activating;
    // A weapon being raised stays hidden while both the last step and this one are at frame 0. As
    // soon as the frame goes from 0 to 1 it is drawn, blended between the two.
    const bool isStillBelow = isRaised && before.heldFrame == 0 && view.heldFrame == 0;
    if (!view.heldModel || isStillBelow) return;

    Material& material = frame.Begin(frame.materials->heldWeapon);
    material.SetMatrix(ShaderProperty::ModelMatrix, PlaceOfHeldWeapon(player));
    const float blend = player.HeldBlendFraction() + frame.view.stepFraction * StepOfBlend;
    const ShownFrames frames{{before.blendFromHeldFrame, view.heldFrame, blend}, {}};
    // Set by hand, because the SetLamps for entities, which otherwise writes it, is not used here.
    material.SetFloat(ShaderProperty::OwnBrightness, 0);
    SetLamps(material, heldLight.Lamps());
    material.SetVector(ShaderProperty::FloorLight, heldLight.Floor());
    DrawSlots(material, ModelPass::Lamps, view.heldParts, frames, frames, false, frame.view.style);
}
