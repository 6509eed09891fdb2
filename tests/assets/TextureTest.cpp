#include "assets/map/MapFormat.h"
#include "assets/TextureManager.h"
#include "assets/TextureSet.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Host.h"
#include "engine/Resources.h"
#include "support/TestGame.h"

#include <gtest/gtest.h>

namespace {

constexpr int32_t Translucent = SurfaceFlag::Translucent, Waves = SurfaceFlag::Waves, Light = SurfaceFlag::Light;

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
    // The rows also fix which bit wins: Lava beats Slime (mode 2, not 4), and Cutout beats both
    // Waves and Lava (0x40). 0x20 adds to the liquid's mode instead, so 4 becomes 0x84 and layers
    // 0x09 become 0x19.
    struct {
        int32_t flags, contents, mode, layers;
    } const cases[] = {
        {0, -1, 0, 0x05},
        {SurfaceFlag::Cutout | Waves, ContentFlag::Lava, 0x40, 0x05},
        {Waves, ContentFlag::Lava | ContentFlag::Slime, 2, 0x09},
        {Waves, ContentFlag::Slime, 4, 0x09},
        {Waves, 0, 1, 0x09},
        {0x10, 0, 0x88, 0x11},
        {Waves | 0x20, ContentFlag::Slime, 0x84, 0x19},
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

    const TextureSet& standIn = surfaces.Get(surfaces.Count());
    EXPECT_TRUE(standIn.distortion);
    surfaces.Clear();
    EXPECT_EQ(surfaces.Count(), 0);
    EXPECT_EQ(&surfaces.Get(wall), &standIn);
}

TEST_F(TextureTest, KnownTexturesGlowUnlessTheirModeExcludesThem) {
    EXPECT_EQ(Set("light/candle").glowStrength, 2);
    EXPECT_EQ(Set("liquid/lava", Waves, ContentFlag::Lava).glowStrength, -3);
    EXPECT_EQ(Set("liquid/lava", Waves).glowStrength, 4.5f);
    EXPECT_EQ(Set("plant/vine").glowStrength, -3);
    EXPECT_EQ(Set("plant/vine", SurfaceFlag::Cutout).glowStrength, 0);

    const auto picture = std::make_shared<engine::Texture2D>(1, 1, engine::TextureFormat::RGBA32);
    const auto hasTheWavesOf = [&](const char* name, int32_t contents) {
        engine::Resources::Add(std::string("textures/") + name + "_warp", picture);
        // Sets are shared by name and mode, so the registry is emptied to have the water built
        // anew with the picture just added.
        surfaces.Clear();
        return Set("liquid/water", Waves, contents).waves[0] == picture;
    };
    EXPECT_TRUE(hasTheWavesOf("liquid/ripples", 0));
    EXPECT_TRUE(hasTheWavesOf("liquid/calm", ContentFlag::Slime));
}

TEST_F(TextureTest, MissingPicturesHaveStandInsAndAllFollowTheFilter) {
    const EffectTextureRegistry& effects = Textures().effectTextures;
    const TexturePair& drop = effects.Get("drop6");
    EXPECT_EQ(drop[1]->Width(), 16);

    const int32_t wall = Resolve("stone/wall");
    Textures().ApplyFilterSetting(4);
    Textures().ApplyFilterSetting(7); // there is no such setting
    // Setting 4 stays in force after the unknown 7, for effects and surfaces alike.
    for (const auto& texture : {drop[0], surfaces.Get(wall).colours[1]}) {
        EXPECT_EQ(texture->GetAnisoLevel(), 4);
        EXPECT_EQ(texture->GetFilterMode(), engine::FilterMode::Trilinear);
    }
    Textures().ClearRegistries();
    EXPECT_EQ(effects.Get("drop6")[0], drop[0]); // effects stay
}
