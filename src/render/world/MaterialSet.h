/*
 * Holds the materials with which the world is drawn, built together for one visual style and kept
 * by reference in the passes, so values set by one pass last until another sets them.
 */
#pragma once

#include "engine/drawing/Material.h"
#include "render/shaders/WorldShaders.h"

// The materials of the world in one visual style.
struct MaterialSet {
    // Indexes the shader tables with style unchecked, so it must lie within them.
    explicit MaterialSet(int style);

    engine::Material clear{WorldShaders::clear};
    engine::Material sky{WorldShaders::sky};
    // This one and composite have no shader here, since the constructor picks theirs by style.
    engine::Material surfaces;
    engine::Material opaqueLiquids{WorldShaders::opaqueLiquids};
    engine::Material translucentSurfaces{WorldShaders::translucentSurfaces};
    engine::Material staticModels{WorldShaders::staticModels};
    engine::Material animatedModels{WorldShaders::animatedModels};
    engine::Material translucentStaticModels{WorldShaders::translucentStaticModels};
    engine::Material translucentAnimatedModels{WorldShaders::translucentAnimatedModels};
    engine::Material heldWeapon{WorldShaders::heldWeapon};
    engine::Material groundShadow{WorldShaders::groundShadow};
    engine::Material pointLight{WorldShaders::pointLight};
    engine::Material spotlight{WorldShaders::spotlight};
    engine::Material resolve{WorldShaders::resolve};
    engine::Material occlusion{WorldShaders::occlusion};
    engine::Material glow{WorldShaders::glow};
    engine::Material composite;
};
