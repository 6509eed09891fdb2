#include "modelwriter/FigureMotion.h"

#include "mapcompiler/SourceError.h"

#include <fstream>
#include <gtest/gtest.h>

namespace {

Figures Read(const std::string& text) {
    const std::filesystem::path path = testing::TempDir() + "figures.txt";
    std::ofstream(path) << text;
    return ReadFigures(path);
}

constexpr Vector3 Sole{0, 4.5f, -24}, Face{5, 0, 41}, Hand{0, -9.5f, 8};

} // namespace

TEST(FigureMotion, RestsOnTheGroundWhateverItDoes) {
    const Figures figures = Read("pose rest leftleg 0 0 0\n"
                                 "pose lying body 0 -90 0\n"
                                 "pose aim rightarm 90 0 0\n"
                                 "move fall rest lying\n"
                                 "figure 7\n"
                                 "0 4 fall\n"
                                 "5 5 fall aim\n");
    const FigureMotion& figure = figures.at(7);
    ASSERT_EQ(figure.FrameCount(), 6);
    EXPECT_NEAR(figure.Pose(FigureMotion::LeftShin, 0).TransformPoint(Sole).z, -24, 0.01f);
    EXPECT_NEAR(figure.Pose(FigureMotion::Head, 0).TransformPoint(Face).z, 41, 0.01f);

    // On its back it looks up, with its head behind it.
    const Vector3 face = figure.Pose(FigureMotion::Head, 4).TransformPoint(Face);
    EXPECT_LT(face.x, -20);
    EXPECT_NEAR(face.z, -14, 1);

    // An arm that points forward carries the hand to the height of the shoulder.
    const Vector3 hand = figure.Pose(FigureMotion::RightForearm, 5).TransformPoint(Hand);
    EXPECT_NEAR(hand.x, 24, 0.1f);
    EXPECT_NEAR(hand.z, 32, 0.1f);
}

TEST(FigureMotion, NamesWhatIsWrong) {
    EXPECT_THROW(Read("pose rest tail 0 0 0\n"), SourceError);
    EXPECT_THROW(Read("move fall nothing\n"), SourceError);
    EXPECT_THROW(Read("pose rest leftleg 0 0 0\nmove stand rest\n0 4 stand\n"), SourceError);
}
