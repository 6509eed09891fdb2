#include "assets/map/MapFormat.h"
#include "assets/TextureManager.h"
#include "assets/TextureSet.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Host.h"
#include "support/TestGame.h"

#include <gtest/gtest.h>

namespace {

constexpr int32_t Translucent = SurfaceFlag::Translucent, Warp = SurfaceFlag::Warp, Light = SurfaceFlag::Light;

class TextureTest : public testing::Test {
protected:
    int32_t Resolve(const char* name, int32_t flags = 0, int32_t contents = 0) {
        return surfaces.ResolveMapTexture(name, flags, contents);
    }
    const TextureSet& Set(const char* name, int32_t flags = 0, int32_t contents = 0) {
        return surfaces.Get(Resolve(name, flags, contents));
    }

    engine::Host host;
    TestGame game;
    SurfaceTextureRegistry& surfaces = Textures().surfaceTextures;
};

} // namespace

TEST_F(TextureTest, ASurfaceIsDrawnAsItsFlagsAndContentsSay) {
    struct {
        int32_t flags, contents, mode, layers;
    } const cases[] = {
        {0, -1, 0, 0x05},
        {SurfaceFlag::Cutout | Warp, ContentFlag::Lava, 0x40, 0x05},
        {Warp, ContentFlag::Lava | ContentFlag::Slime, 2, 0x09},
        {Warp, ContentFlag::Slime, 4, 0x09},
        {Warp, 0, 1, 0x09},
        {0x10, 0, 0x88, 0x11},
        {Warp | 0x20, ContentFlag::Slime, 0x84, 0x19},
    };
    for (const auto& row : cases) {
        const int32_t mode = TextureSet::ComputeMode(row.flags, row.contents);
        EXPECT_EQ(mode, row.mode);
        EXPECT_EQ(TextureSet::LayersForMode(mode), row.layers);
    }
}

TEST_F(TextureTest, SurfacesOfOneNameAndModeShareASet) {
    const int32_t wall = Resolve("/Stone/Wall.png");
    EXPECT_EQ(Resolve("stone/wall"), wall);
    EXPECT_NE(Resolve("stone/wall", Translucent), wall);
    EXPECT_EQ(surfaces.Get(wall).glowStrength, -3);

    const int32_t kept = surfaces.Count();
    EXPECT_EQ(surfaces.Get(kept).layerMask, 0);
    EXPECT_TRUE(surfaces.Get(kept).distortion);
    surfaces.Clear();
    EXPECT_EQ(surfaces.Count(), 0);
    EXPECT_EQ(surfaces.Get(wall).layerMask, 0);
}

TEST_F(TextureTest, KnownTexturesGlowUnlessTheirModeExcludesThem) {
    EXPECT_EQ(Set("light/candle").glowStrength, 2);
    EXPECT_EQ(Set("liquid/lava", Warp, ContentFlag::Lava).glowStrength, -3);
    EXPECT_EQ(Set("liquid/lava", Warp).glowStrength, 4.5f);
    EXPECT_EQ(Set("plant/vine").glowStrength, -3);
    EXPECT_EQ(Set("plant/vine", SurfaceFlag::Cutout).glowStrength, 0);

    const auto wavesOf = [&](int32_t flags, int32_t contents) {
        return Set("liquid/water", flags, contents).waves->variants[0].path;
    };
    EXPECT_EQ(wavesOf(Warp, 0), "textures/liquid/ripples_warp");
    EXPECT_EQ(wavesOf(Warp, ContentFlag::Slime), "textures/liquid/calm_warp");
}

TEST_F(TextureTest, MissingPicturesHaveStandInsAndAllFollowTheFilter) {
    const EffectTextureRegistry& effects = Textures().effectTextures;
    const TextureSet& drop = effects.Get("drop6");
    EXPECT_EQ(drop.colours->variants[1].width, 16);
    EXPECT_TRUE(!drop.glow && !drop.waves && !drop.distortion);

    const int32_t wall = Resolve("stone/wall"), sky = Textures().LoadNamedTextureSet("/Sky/Day.png");
    EXPECT_EQ(Textures().LoadNamedTextureSet("sky/day"), sky);
    Textures().ApplyFilterSetting(4);
    Textures().ApplyFilterSetting(7); // there is no such setting
    for (const auto& texture : {drop.colours->variants[0].texture, surfaces.Get(wall).colours->variants[1].texture}) {
        EXPECT_EQ(texture->GetAnisoLevel(), 4);
        EXPECT_EQ(texture->GetFilterMode(), engine::FilterMode::Trilinear);
    }
    Textures().ClearRegistries();
    EXPECT_EQ(effects.Get("drop6").colours->variants[0].width, 16); // effects stay
    EXPECT_EQ(Textures().SelectVariant(sky)->Width(), 16);
}
