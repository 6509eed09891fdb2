/*
 * Writes small models with ModelWriter, reads them back as ModelFile and checks meshes, frames,
 * tags and normals. Other tests cover damaged files, the table of normals and how pictures are
 * shared by name. BoxWithRod supplies most of the shapes, and CornerOf unpacks single corners from
 * the buffer. The expected heights follow from the sizes and movement given in BoxWithRod.
 */
#include "assets/ModelFile.h"
#include "assets/ModelCache.h"
#include "assets/PackedFrames.h"
#include "assets/TextureManager.h"
#include "assets/VertexNormalTable.h"
#include "engine/drawing/GraphicsBuffer.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Host.h"
#include "engine/Resources.h"
#include "foundation/ByteReader.h"
#include "foundation/Log.h"
#include "modelwriter/ModelWriter.h"
#include "support/DamagedFiles.h"
#include "support/TestGame.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <random>

namespace {

// Makes 180 indices, three for each of 60 triangles.
constexpr int BoxCorners = 3 * 60; // of six sides, twelve cut edges and eight cut corners

// A box with a rod on it, which rises by ten units a frame and has a flame on top from the second frame on.
ModelSource BoxWithRod() {
    ModelSource model;
    model.frameCount = 3;
    model.shape.AddBox({}, {-8, -4, 0}, {8, 4, 6});
    // What is added from here on belongs to the second mesh, which is why the tests find the box
    // in mesh 0 and the rod in mesh 1.
    model.shape.mesh = 1;
    model.shape.AddRod({0.25f}, {0, 0, 6}, {0, 0, 16}, 2, 2);
    // The part's number is ignored, so box and rod rise together: by 0, 10 and 20 units in frames
    // 0 to 2.
    model.pose = [](int, int frame) { return Matrix4x4::Translate({0, 0, 10.0f * static_cast<float>(frame)}); };
    model.tags.push_back({.kind = 100, .place = {0, 0, 16}, .firstFrame = 1, .lastFrame = 2});
    return model;
}

struct Corner {
    Vector3 place, normal;
};

// The buffer holds one set of corners after another, so the number divided by cornerCount tells
// the set and thereby the box that the packed place is relative to. This holds as long as set n
// belongs to frame n, so mind it with models whose frames share corners.
Corner CornerOf(const ModelFile& model, int32_t number) {
    PackedVertex packed;
    std::memcpy(&packed, &model.cornerBuffer->Bytes()[number * sizeof packed], sizeof packed);
    return {model.frameBoxes[number / model.cornerCount].Place(packed), VertexNormals()[packed.normal]};
}

// Members are built in the order they stand here and destroyed in reverse, so the host is there
// before the game and outlasts it.
class ModelFileTest : public testing::Test {
protected:
    engine::Host host;
    TestGame game;
};

} // namespace

TEST_F(ModelFileTest, HoldsTheMeshesOfAllFramesTheirBoxesAndTags) {
    const ModelFile model(WriteModel(BoxWithRod()), ModelFile::Normals::FromFile);
    ASSERT_EQ(model.meshes.size(), 2u);
    const ModelMesh& box = model.meshes[0];
    EXPECT_EQ(box.indexCount, BoxCorners);
    EXPECT_LT(model.cornerCount, (box.indexCount + model.meshes[1].indexCount) / 2); // triangles share theirs
    // The number cornerCount is the first corner of frame 1, the same corner as number 0 one frame
    // earlier.
    EXPECT_NEAR(CornerOf(model, model.cornerCount).place.z - CornerOf(model, 0).place.z, 10, 0.1f);

    EXPECT_NEAR(model.GetFrame(2, 0)->mins.z, 20, 0.1f);
    EXPECT_EQ(model.GetFrame(7, 1), model.GetFrame(2, 1)); // the last one there is
    EXPECT_EQ(model.GetFrame(0, 2), nullptr);
    // The rod's top at 16 plus the 20 units of the last frame: the bounds span the whole movement.
    EXPECT_NEAR(model.boundsMax.z, 36, 0.1f);

    Vector3 place;
    // The tag begins with frame 1, so frame 0 has none. In frame 1 it has risen from 16 to 26.
    EXPECT_EQ(model.GetTag(0, place), nullptr);
    ASSERT_NE(model.GetTag(1, place), nullptr);
    EXPECT_EQ(model.GetTag(1, place)->kind, 100);
    EXPECT_NEAR(place.z, 26, 0.1f);
}

TEST_F(ModelFileTest, FramesThatLookAlikeShareTheirCorners) {
    ModelSource swinging = BoxWithRod();
    // One part is lifted in frame 1 alone, so frame 2 looks like frame 0 again.
    swinging.pose = [](int part, int frame) {
        return Matrix4x4::Translate({0, 0, part == 0 && frame == 1 ? 10.0f : 0.0f});
    };
    const ModelFile model(WriteModel(swinging), ModelFile::Normals::FromFile);
    // Frame 2 points back to the corners of frame 0, so three frames need just two sets.
    EXPECT_EQ(model.firstCorners, (std::vector<int32_t>{0, model.cornerCount, 0}));
    EXPECT_EQ(model.cornerBuffer->Count(), 2 * model.cornerCount);
    EXPECT_NEAR(CornerOf(model, model.cornerCount).place.z - CornerOf(model, 0).place.z, 10, 0.1f);
}

TEST_F(ModelFileTest, TurnsTrianglesOutwardsAlsoWithSmoothedNormals) {
    for (auto normals : {ModelFile::Normals::FromFile, ModelFile::Normals::Smoothed}) {
        const ModelFile model(WriteModel(BoxWithRod()), normals);
        const std::span<const std::byte> indices = model.meshes[0].indexBuffer->Bytes();
        for (size_t i = 0; i < indices.size(); i += sizeof(int32_t)) {
            int32_t number = 0;
            std::memcpy(&number, &indices[i], sizeof number);
            const auto [place, normal] = CornerOf(model, number);
            // (0, 0, 3) is the middle of the box, and normals must point away from it. A corner at
            // height 6 whose normal points straight up gives 6 - 3 = 3.
            EXPECT_GT(Dot(normal, place - Vector3{0, 0, 3}), 0) << i;
        }
    }
}

TEST_F(ModelFileTest, PlainFilesHoldOneMeshWithoutBoxesToStrike) {
    ModelSource source;
    source.isPlain = true;
    source.shape.AddBox({}, {-8, -4, 0}, {8, 4, 6});
    const ModelFile model(WriteModel(source), ModelFile::Normals::FromFile);
    ASSERT_EQ(model.meshes.size(), 1u);
    EXPECT_EQ(model.meshes[0].indexCount, BoxCorners);
    EXPECT_NEAR(model.boundsMax.x, 8, 0.1f);
    EXPECT_FALSE(model.GetFrame(0, 0)->isTarget);
    EXPECT_EQ(model.GetSkinIndex(5), model.GetSkinIndex(0));
}

TEST_F(ModelFileTest, ADamagedFileIsRefusedOrReadButNeverLeft) {
    constexpr int rounds = 3000;
    std::mt19937 random(5);
    const LogCapture log;
    int taken = 0;
    for (int i = 0; i < rounds; ++i)
        taken += TakesDamagedModel(random);
    // Refusing everything would fail here just as taking nearly everything would.
    EXPECT_GT(taken, 0);
    EXPECT_LT(taken, rounds * 9 / 10);
}

TEST_F(ModelFileTest, ADamagedModelOrPictureIsNamedOnceAndCountsAsMissing) {
    const std::string folder = testing::TempDir() + "damaged";
    std::filesystem::create_directories(folder + "/models");
    // Both files begin with the right signature, so they are recognised but can't be read any
    // further.
    std::ofstream(folder + "/models/broken.bytes") << "IDP2 and nothing else";
    std::ofstream(folder + "/models/broken.png") << "\x89PNG\r\n\x1a\n, but no picture";
    engine::Resources::SetContentFolder(folder);
    LogCapture log;
    EXPECT_EQ(Models().Load("models/broken.tri"), nullptr);
    EXPECT_EQ(Models().Load("models/broken.tri"), nullptr);
    // The second Load must give null again without a second error. The count is taken before the
    // picture is registered, which has a message of its own.
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
    EXPECT_TRUE(log.Contains("models/broken"));
    const int32_t skin = Textures().skins.Register("models/broken");
    EXPECT_EQ((*Textures().skins.Get(skin))[0]->Width(), 16); // the stand-in
    EXPECT_TRUE(log.Contains("models/broken:"));
    // The content folder outlives the test, so it mustn't stay on the damaged files.
    engine::Resources::SetContentFolder("");
}

TEST(VertexNormals, AreThoseOfTheFormat) {
    const auto& table = VertexNormals();
    ASSERT_EQ(table.size(), 162u);
    // Files store a normal as its number in this table, so the order counts as much as the values.
    // The last entry, 161, is among those checked.
    const std::pair<size_t, Vector3> known[] = {{0, {-0.525731f, 0, 0.850651f}},
                                                {3, {-0.309017f, 0.5f, 0.809017f}},
                                                {4, {-0.162460f, 0.262866f, 0.951056f}},
                                                {5, {0, 0, 1}},
                                                {161, {-0.688191f, -0.587785f, -0.425325f}}};
    for (const auto& [index, normal] : known)
        EXPECT_TRUE(Identical(table[index], normal)) << index;
}

TEST_F(ModelFileTest, PicturesAreSharedByName) {
    const auto put = [](const char* path) {
        auto picture = std::make_shared<engine::Texture2D>(1, 1, engine::TextureFormat::RGBA32);
        engine::Resources::Add(path, picture);
        return picture;
    };
    const auto rich = put("style1/models/guard/skin"), torn = put("models/characters/b/plain_torn");
    SkinRegistry& skins = Textures().skins;
    // Capitals, a leading slash and the file's extension make no difference to the number a
    // picture gets.
    const int32_t guard = skins.Register("Models/Guard/Skin.PCX");
    EXPECT_EQ(skins.Register("/models/guard/skin.tga"), guard);
    EXPECT_NE(skins.Register("models/guard/other"), guard);
    EXPECT_EQ((*skins.Get(guard))[1], rich);
    EXPECT_EQ(skins.Get(-1), nullptr);

    EntityTextureRegistry& outfits = Textures().entityTextures;
    const int32_t plain = outfits.LoadForEntity("b/plain");
    // The folder is part of an outfit's name, so two called "plain" stay apart.
    EXPECT_NE(outfits.LoadForEntity("c/plain"), plain);
    EXPECT_EQ(outfits.LoadForEntity("b/plain"), plain);
    EXPECT_EQ(outfits.Get(plain)->pairs[2][0], torn);
}
