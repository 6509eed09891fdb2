/*
 * Lamps are registered once with the bound level, and Update then decides for each whether the
 * player sees it, fades it and hands it to the particle layer. The sets it goes to are emptied by
 * ParticleLayer::BeginStep, so Update has to come after that in each step, or the glows would be
 * wiped out before they are drawn. The lamps and their visibility belong to the level, not to this
 * layer, which does nothing while none is bound.
 */
#include "render/effects/LampGlowLayer.h"

#include "assets/map/MapFormat.h"
#include "assets/settings/DisplaySettings.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/Kinds.h"
#include "player/Gaze.h"
#include "render/effects/ParticleLayer.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/lights/Lighting.h"

#include <algorithm>

void LampGlowLayer::Register(const Effect::LampGlow& glow) {
    constexpr float usualSize = 24;
    // by the number that the map gives the light: 2 is warm, 3 cold
    static constexpr std::array<int, 6> shapes = {0, -1, 1, 2, 4, 3};
    if (!level || glow.shape < 0 || glow.shape >= static_cast<int32_t>(shapes.size())) return;
    // -1 stands for a number that has no glow: such a lamp is left out.
    const int shape = shapes[glow.shape];
    if (shape < 0) return;
    std::vector<LampGlow>& glows = level->byShape[shape];
    // As many as the particle set of one shape holds; further lamps of that shape are left out.
    if (glows.size() < LevelLampGlows::Room)
        glows.push_back({.position = glow.lamp.position,
                         .size = glow.size < 1 ? usualSize : glow.size,
                         .style = glow.lamp.lighting.style});
}

// It may lie in the middle of a lamp, so what counts is the place right before that.
bool LampGlow::IsInSight(const Gaze& gaze) const {
    constexpr int mostRain = 8; // volumes one behind the other
    constexpr float lampRadius = 14;
    // A point 14 units from the lamp towards the eye, so that the trace doesn't end in the lamp's
    // own body.
    const Vector3 before = position + Normalized(gaze.eye - position) * lampRadius;
    // The cheap tests come first: a lamp behind the viewer or outside the visible set needs no
    // trace.
    if (Dot(position - gaze.eye, gaze.forward) <= 0 || !Collision().Visibility().IsInVisibleSet(gaze.eye, before))
        return false;
    constexpr int32_t stops = ContentFlag::Solid | ContentFlag::Box;
    TraceResult trace = gaze.LookAt(before, stops);
    // Rain stops the trace but doesn't hide a lamp, so it goes on from where it was stopped, now
    // ignoring that volume. After eight volumes a ninth still counts as an obstacle.
    for (int i = 0; i < mostRain && trace.fraction < 1 && trace.entity && trace.entity->kindId == Kinds::RainVolume;
         ++i)
        trace = Collision().Trace(trace.endPosition, {}, {}, before, trace.entity, stops);
    // Only the last trace counts; it must have come all the way to the point before the lamp.
    return trace.fraction == 1;
}

void LampGlowLayer::Update(const PlayerCharacter& player, float seconds) {
    constexpr float fadingSpeed = 10;
    if (!level) return;
    const Gaze gaze(player);
    for (size_t shape = 0; shape < LevelLampGlows::ShapeCount; ++shape) {
        for (LampGlow& glow : level->byShape[shape]) {
            // It appears at once but takes 0.1 s to go: in a step of 1/60 s it loses 1/6, so it is
            // gone after about six.
            if (glow.IsInSight(gaze)) glow.visibility = 1;
            else if (glow.visibility > 0) glow.visibility = std::max(0.0f, glow.visibility - fadingSpeed * seconds);
            if (glow.visibility > 0) Show(glow, shape, Distance(glow.position, gaze.eye));
        }
    }
}

// The farther away, the larger, so that far lamps don't vanish.
void LampGlowLayer::Show(const LampGlow& glow, size_t shape, float distance) const {
    constexpr float fullSizeDistance = 750, besidesGlow = 2 / 3.0f;
    // A size of 24 gives a half size of 12 at 750 units, 1.2 at 75, and no more than 18 from 1125
    // on. The lower limit keeps it above zero when one stands in the lamp.
    const float size = glow.size / 2 * std::clamp(distance / fullSizeDistance, 0.01f, 1.5f);
    const std::array<float, Lighting::StyleCount>& styles = Lights().GetStyleValues();
    // The glow follows the present brightness of its light's style. A style beyond the table takes
    // the last one, and so does a negative one, which turns into a huge size_t.
    float opacity = glow.visibility * styles[std::clamp<size_t>(glow.style, 0, styles.size() - 1)];
    const bool hasGlow = DisplayOptions().visualStyle == VisualStyle::Rich && DisplayOptions().glow;
    if (hasGlow) opacity *= besidesGlow; // which adds to it
    // The sets of the glows must follow one another from Coronas on, in the order of the shapes.
    particles.Add(static_cast<ParticleSet>(static_cast<size_t>(ParticleSet::Coronas) + shape),
                  {.position = glow.position, .halfSize = {size, size}, .lifetime = 1, .opacity = opacity});
}
