/*
 * Checks how a text of poses, moves and frame ranges becomes a moving figure. Read puts the text
 * into a file and has it parsed, and the tests then carry points of the resting body through a
 * part's matrix at some frame and see where they arrive. In this space x points ahead, y to the
 * left and z up, with the ground at -24. Besides limbs, the tests cover weapons, fingers, steps,
 * the masks of the face and mistakes in the text.
 */
#include "modelwriter/FigureMotion.h"

#include "sourcetext/SourceError.h"
#include "world/physics/Pose.h"

#include <fstream>
#include <gtest/gtest.h>

namespace {

// ReadFigures wants a file, so the text goes through one; the temporary stream is closed, and the
// text written, before it is read.
Figures Read(const std::string& text) {
    const std::filesystem::path path = testing::TempDir() + "figures.txt";
    std::ofstream(path) << text;
    return ReadFigures(path);
}

// Where these points are when the figure stands at rest. A part that hasn't moved therefore gives
// back the same point.
constexpr Vector3 Sole{0, 4.5f, -24}, Face{5, 0, 41}, Crown{0, 0, 47}, Hand{0, -8.6f, 8};

} // namespace

TEST(FigureMotion, RestsOnTheGroundWhateverItDoes) {
    const Figures figures = Read("pose rest leftleg 0 0 0\n"
                                 "pose lying body 0 -90 0\n"
                                 "pose aim rightarm 90 0 0\n"
                                 "pose step leftleg 10 0 30\n"
                                 "move fall rest lying\n"
                                 "figure somebody\n"
                                 "0 4 fall\n"
                                 "5 5 fall aim\n"
                                 "6 6 fall step\n");
    const FigureMotion& figure = figures.at("somebody");
    // Frames 0 to 6, the last one included.
    ASSERT_EQ(figure.FrameCount(), 7);
    EXPECT_NEAR(figure.Pose(FigureMotion::LeftShin, 0).TransformPoint(Sole).z, -24, 0.01f);
    EXPECT_NEAR(figure.Pose(FigureMotion::Head, 0).TransformPoint(Face).z, 41, 0.01f);

    // On its back it looks up, with its head behind it.
    const Vector3 face = figure.Pose(FigureMotion::Head, 4).TransformPoint(Face);
    // The face was at x 5 and z 41. Now it is far behind and at -14, about 10 above the ground.
    EXPECT_LT(face.x, -20);
    EXPECT_NEAR(face.z, -14, 1);

    // An arm that points forward carries the hand to the height of the shoulder.
    const Vector3 hand = figure.Pose(FigureMotion::RightForearm, 5).TransformPoint(Hand);
    // At rest the hand hangs at z 8, which is 24 below the shoulder at 32. Turned forward by 90
    // degrees, the same arm reaches 24 ahead at the shoulder's height.
    EXPECT_NEAR(hand.x, 24, 0.1f);
    EXPECT_NEAR(hand.z, 32, 0.1f);

    // The sole stays level under a bent knee.
    EXPECT_NEAR(figure.Pose(FigureMotion::LeftFoot, 6).TransformDirection({1, 0, 0}).z, 0, 0.01f);
}

TEST(FigureMotion, BothHandsHoldAWeaponThatPointsWhereTheBodyFaces) {
    const Figures figures = Read("pose rest leftleg 0 0 0\n"
                                 "pose aim held 9 -2.5 31  aimed 35 0 0  grip 1 10 1  chest -35 0 0\n"
                                 "move stand rest rest\n"
                                 "move draw rest aim\n"
                                 "figure somebody\n"
                                 "0 0 stand aim\n"
                                 "1 5 draw\n");
    const FigureMotion& figure = figures.at("somebody");
    const Matrix4x4& weapon = figure.Pose(FigureMotion::RightHand, 0);
    EXPECT_NEAR(weapon.TransformDirection({0, 0, -1}).x, 1, 0.01f); // a hanging one points at the ground
    const Vector3 palm{0.5f, -8.6f, 8.6f}, left{0.5f, 8.6f, 8.6f}, wrist{0.1f, 8.6f, 11.2f};
    const Matrix4x4& leftHand = figure.Pose(FigureMotion::LeftHand, 0);
    // In a hanging hand the barrel points down, so 10 below the right palm is a place 10 along the
    // barrel. The left palm has to be within 2 units of it, wherever aiming has taken the weapon.
    EXPECT_LT(Distance(weapon.TransformPoint(palm + Vector3{0, 0, -10}), leftHand.TransformPoint(left)), 2);
    // At rest the left palm faces the body, towards negative y; here that direction has to point
    // up.
    EXPECT_GT(leftHand.TransformDirection({0, -1, 0}).z, 0.99f); // its palm is below the barrel
    // The wrist belongs to hand and forearm alike. Carried by either, it must come out at the same
    // place, or a gap would open between them.
    EXPECT_LT(Distance(leftHand.TransformPoint(wrist), figure.Pose(FigureMotion::LeftForearm, 0).TransformPoint(wrist)),
              0.01f);

    // On its way there the hand doesn't pass through the body.
    for (int frame = 2; frame < 5; ++frame)
        EXPECT_LT(figure.Pose(FigureMotion::RightHand, frame).TransformPoint(palm).y, -2) << frame;
}

TEST(FigureMotion, FingersCloseTowardsThePalm) {
    // One hand is left open for comparison and the other closed by 80 degrees.
    const Figures figures = Read("pose rest lefthand 0 0 0  righthand 80 0 0\n"
                                 "move stand rest rest\n"
                                 "figure somebody\n"
                                 "0 0 stand\n");
    const Vector3 tip{0, 8.6f, 4.2f}, rightTip{0, -8.6f, 4.2f};
    EXPECT_NEAR(figures.at("somebody").Pose(FigureMotion::LeftFingertips, 0).TransformPoint(tip).z, 4.2f, 0.01f);
    const Vector3 closed = figures.at("somebody").Pose(FigureMotion::RightFingertips, 0).TransformPoint(rightTip);
    // The tip rises from 4.2 to above 8 and moves inward from -8.6, so the fingers curl towards
    // the thigh and not away from it.
    EXPECT_GT(closed.z, 8);
    EXPECT_GT(closed.y, -8.5f); // between the hand and the thigh
}

// Thugs walk in frames 337 to 347, fast at first and then hardly at all.
TEST(FigureMotion, FeetGoAsFarAsTheGroundPasses) {
    const Figures figures = Read("pose rest leftleg 0 0 0\n"
                                 "pose front leftleg 30 0 0\n"
                                 "pose back leftleg -30 0 0\n"
                                 "move walk front back front\n"
                                 "figure thug\n"
                                 "337 347 walk\n");
    const auto footAt = [&](int frame) {
        return figures.at("thug").Pose(FigureMotion::LeftShin, frame).TransformPoint(Sole).x;
    };
    // The body moves ahead over a foot on the ground, so seen from the body the foot slides back:
    // more than 8 in the first frame, and hardly at all between 340 and 341.
    EXPECT_GT(footAt(337) - footAt(338), 8);
    EXPECT_NEAR(footAt(341), footAt(340), 1);
}

// Shots pass over whoever crouches; his face has to be below them.
TEST(FigureMotion, ACrouchedFaceCanBeHit) {
    // These are the game's own figures and not a text made up here. The path is relative, so the
    // test has to run in the folder that holds content.
    const Figures figures = ReadFigures("content/sources/models/figures.txt");
    const struct {
        const char* kind;
        int frame; // in which it waits behind cover, or fires from there
    } cases[] = {{"thug", 851},    {"thug", 886},    {"guard", 500}, {"guard", 475},
                 {"bruiser", 710}, {"soldier", 500}, {"scout", 580}, {"trooper", 480}};
    for (const auto& [kind, frame] : cases) {
        const Matrix4x4 head = figures.at(kind).Pose(FigureMotion::Head, frame);
        EXPECT_LT(head.TransformPoint(Face).z, CrouchedHeight) << kind;
        // The top of the head may stick out by up to 3, the face not at all.
        EXPECT_LT(head.TransformPoint(Crown).z, CrouchedHeight + 3) << kind;
    }
}

TEST(FigureMotion, NamesWhatIsWrong) {
    // An unknown part of the body, then a move through a pose that nobody has described, then
    // frames that come before any figure is named.
    EXPECT_THROW(Read("pose rest tail 0 0 0\n"), SourceError);
    EXPECT_THROW(Read("move fall nothing\n"), SourceError);
    EXPECT_THROW(Read("pose rest leftleg 0 0 0\nmove stand rest\n0 4 stand\n"), SourceError);
}

TEST(FigureMotion, EyesBlinkLipsSpeakAndTheDeadSleep) {
    const Figures figures = Read("pose rest leftleg 0 0 0\n"
                                 "pose tell face 0 0 1\n"
                                 "pose lying body 0 -90 0  face 1 0 0\n"
                                 "pose aim face -1 0 0\n"
                                 "move stand rest rest\n"
                                 "move fall rest lying\n"
                                 "figure somebody\n"
                                 "0 39 stand\n"
                                 "40 79 stand tell\n"
                                 "80 90 stand\n"
                                 "91 99 fall\n"
                                 "100 139 stand aim\n");
    const FigureMotion& figure = figures.at("somebody");
    // Counts the frames in which a mask is brought out. A hidden one stays within MaskDepth of
    // where the head carries the same point; measuring against the head keeps falling or turning
    // from being counted.
    const auto framesWith = [&](int mask, int first, int last) {
        int count = 0;
        for (int frame = first; frame <= last; ++frame)
            count += Distance(figure.Pose(mask, frame).TransformPoint(Face),
                              figure.Pose(FigureMotion::Head, frame).TransformPoint(Face)) > FigureMotion::MaskDepth;
        return count;
    };
    // One blink of two frames in a stretch of 40.
    EXPECT_EQ(framesWith(FigureMotion::ShutEyes, 0, 39), 2);
    EXPECT_EQ(framesWith(FigureMotion::ShutEyes, 80, 90), 0) << "in a move as short as a step he would flutter";
    // Frame 99 is the end of the fall, where the lying pose shuts the eyes for good.
    EXPECT_EQ(framesWith(FigureMotion::ShutEyes, 99, 99), 1);
    EXPECT_EQ(framesWith(FigureMotion::OpenMouth, 0, 39), 0);
    // While he speaks the mouth opens and shuts, so it is open in about half of the 40 frames;
    // from 12 to 28 will do.
    EXPECT_NEAR(framesWith(FigureMotion::OpenMouth, 40, 79), 20, 8);
    EXPECT_EQ(framesWith(FigureMotion::DrawnBrows, 0, 99), 0);
    EXPECT_EQ(framesWith(FigureMotion::DrawnBrows, 100, 139), 40) << "who aims doesn't blink";
}
