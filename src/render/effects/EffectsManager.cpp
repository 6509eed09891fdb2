/*
 * Runs the effect layers as one. Game events arrive through the handler registered at
 * construction; each step goes through BeginStep and Update, and each frame builds the meshes
 * before the draw methods show them. Short-lived effects are held by the layers, while those of a
 * level live in a state that the caller binds.
 */
#include "render/effects/EffectsManager.h"

#include "assets/settings/DisplaySettings.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "render/world/ViewShaderParams.h"

EffectsManager::EffectsManager() {
    // The handler keeps this pointer, so the manager must stay at its address while events can
    // still arrive.
    Game().effects.Add([this](const EffectEvent& event) { HandleEvent(event); });
}

void EffectsManager::BindLevelState(LevelEffectState* state) {
    // Only pointers are kept, so the state must outlive its binding; null unbinds it.
    lampGlows.BindLevel(state ? &state->lampGlows : nullptr);
    rain.BindLevel(state ? &state->rain : nullptr);
    marks.BindLevel(state ? &state->marks : nullptr);
}

void EffectsManager::ResetTransient() {
    lights.Clear();
    particles.Clear();
    debris.Clear();
    tracers.Clear();
    jolts.Clear();
    handKick = {};
}

void EffectsManager::BeginStep() {
    lights.BeginStep();
    particles.BeginStep();
}

void EffectsManager::Update(PlayerCharacter& player, float seconds) {
    lights.Update(seconds);
    lampGlows.Update(player, seconds);
    marks.Update(seconds);
    // Debris adds its moving lights here, after lights.Update, so this step's update doesn't touch
    // them.
    debris.Update(seconds);
    particles.Update(seconds);
    tracers.Update(seconds);
    rain.Update(seconds);
    heldWeapon.Update();
}

void EffectsManager::BuildMeshes(float secondsBefore) {
    particles.BuildMesh(secondsBefore);
    marks.BuildMesh();
    tracers.BuildMesh(secondsBefore);
    debris.BuildMesh(secondsBefore);
}

void EffectsManager::DrawOpaque(const ViewShaderParams& view, bool isStraight) {
    marks.Draw(view, isStraight);
    particles.DrawOpaque(view);
    debris.DrawChips(view);
    if (view.style == VisualStyle::Rich) tracers.Draw(view);
}

void EffectsManager::DrawTranslucent(const ViewShaderParams& view, bool knowsPlaces) {
    particles.DrawTranslucent(view, knowsPlaces);
    debris.DrawTrails(view);
    rain.Draw(view);
}

void EffectsManager::DrawNearest(const ViewShaderParams& view, const Matrix4x4& weapon) {
    heldWeapon.Draw(view, weapon);
    particles.DrawOnScreen(view);
}
