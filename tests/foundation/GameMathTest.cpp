/*
 * Fixed numbers pin down the conventions of the angle and vector functions, and of the random
 * numbers: which way axes point, where angles wrap, and how they are rounded. Many cases lie at an
 * edge, such as a zero vector or a tiny negative angle, since a tidier formula would give other
 * values there.
 */
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"

#include <gtest/gtest.h>

namespace {

void ExpectNear(Vector3 actual, Vector3 expected, const char* what) {
    for (int i = 0; i < 3; ++i)
        EXPECT_NEAR(actual[i], expected[i], 1e-6f) << what << " component " << i;
}

} // namespace

TEST(GameMath, AxesOfAngles) {
    // Forward is x, left is y and up is z, so right is minus y. Angles are pitch, yaw and roll,
    // and a positive pitch looks down.
    Axes level = GameMath::AnglesToAxes({0, 0, 0});
    ExpectNear(level.forward, {1, 0, 0}, "forward");
    ExpectNear(level.right, {0, -1, 0}, "right");
    ExpectNear(level.up, {0, 0, 1}, "up");
    ExpectNear(GameMath::AnglesToAxes({0, 90, 0}).forward, {0, 1, 0}, "turned");
    ExpectNear(GameMath::AnglesToAxes({90, 0, 0}).forward, {0, 0, -1}, "looking down");
    ExpectNear(GameMath::AnglesToAxes({0, 0, 90}).right, {0, 0, -1}, "rolled");

    // For models the second axis points the other way, and with it a yaw of 90 turns towards minus
    // y.
    Axes model = GameMath::AxesOfModel({0, 0, 0});
    ExpectNear(model.forward, {1, 0, 0}, "model forward");
    ExpectNear(model.right, {0, 1, 0}, "model right");
    ExpectNear(GameMath::AxesOfModel({0, 90, 0}).forward, {0, -1, 0}, "model turned");
}

TEST(GameMath, AnglesOfDirections) {
    // The yaw stands apart from the angles because VectorToYaw gives whole degrees.
    struct Case {
        Vector3 direction, angles;
        float yaw;
    };
    // Straight down and the zero vector both give a pitch of -270. The yaws fit a cut towards zero
    // before 360 is added: -179.94 becomes -179 and then 181, -1.72 becomes -1 and then 359, and
    // -0.0006 becomes 0 and stays 0.
    for (auto [direction, angles, yaw] : {
             Case{{0, 0, 1}, {-90, 0, 0}, 0},
             {{0, 0, -1}, {-270, 0, 0}, 0},
             {{0, 0, 0}, {-270, 0, 0}, 0},
             {{1, 0, 0}, {0, 0, 0}, 0},
             {{0, -1, 0}, {0, 270, 0}, 270},
             {{1, 1, 0}, {0, 45, 0}, 45},
             {{-1, -0.001f, 0}, {0, 180.0573f, 0}, 181},
             {{1, -0.03f, 0}, {0, 358.28162f, 0}, 359},
             {{1, -0.00001f, 0}, {0, 359.99942f, 0}, 0},
         }) {
        Vector3 actual = GameMath::VectorToAngles(direction);
        for (int i = 0; i < 3; ++i)
            EXPECT_FLOAT_EQ(actual[i], angles[i]) << direction.x << ' ' << direction.y << ' ' << direction.z;
        EXPECT_EQ(GameMath::VectorToYaw(direction), yaw);
    }
    EXPECT_EQ(GameMath::YawToward({5, 5, 5}, {5, 5, 5}), 0);
    EXPECT_EQ(GameMath::YawToward({5, 5, 5}, {5, 9, 5}), 90);
}

TEST(GameMath, AnglesWrap) {
    // The second angle minus the first, with at most one full turn taken off: 350 - 10 = 340
    // becomes -20, but 720 only comes down to 360.
    EXPECT_EQ(GameMath::AngleDelta(10, 350), -20);
    EXPECT_EQ(GameMath::AngleDelta(350, 10), 20);
    EXPECT_EQ(GameMath::AngleDelta(0, 180), 180);
    EXPECT_EQ(GameMath::AngleDelta(0, 720), 360);

    // Angles are cut to steps of 360 / 65536. One degree is 182.04 steps, and 182 of them are
    // 0.99975586.
    for (auto [angle, wrapped] : {std::pair{360.0f, 0.0f},
                                  {-90.0f, 270.0f},
                                  {720.25f, 0.24719238f},
                                  {1.0f, 0.99975586f},
                                  {45.5f, 45.49987793f}})
        EXPECT_EQ(GameMath::AngleMod(angle), wrapped) << angle;

    // Each angle takes the short way: from 350 to 10 is +20, and half of it gives 360, which is
    // not wrapped back to 0.
    EXPECT_EQ(GameMath::LerpAngles({350, 10, 0}, {10, 350, 90}, 0.5f), (Vector3{360, 0, 45}));
}

TEST(GameMath, Lengths) {
    Vector3 v{3, 4, 0};
    EXPECT_EQ(GameMath::NormalizeInPlace(v), 5);
    ExpectNear(v, {0.6f, 0.8f, 0}, "normalised");
    // A vector without length returns 0 and leaves the output as it was, so the caller's old value
    // stays.
    Vector3 untouched{7, 8, 9};
    EXPECT_EQ(GameMath::NormalizeTo({}, untouched), 0);
    EXPECT_TRUE(Identical(untouched, {7, 8, 9}));

    // The bounds start inside out, so the first point added becomes both corners.
    Vector3 mins{99999, 99999, 99999}, maxs{-99999, -99999, -99999};
    GameMath::AddPointToBounds({1, 2, 3}, mins, maxs);
    EXPECT_TRUE(Identical(mins, {1, 2, 3}) && Identical(maxs, {1, 2, 3}));
    // Offsets go along forward, right and up: 1 + 10 = 11, 1 - 2 = -1 and 1 + 5 = 6.
    EXPECT_EQ(GameMath::OffsetByAxes({1, 1, 1}, {10, 2, 5}, {1, 0, 0}, {0, -1, 0}), (Vector3{11, -1, 6}));
}

TEST(RandomNumbers, StayInRangeAndRepeatWithASeed) {
    // Both generators are asked in the same order throughout; a draw from one alone would put them
    // out of step.
    RandomNumbers random(7), same(7);
    int seen[6] = {};
    for (int i = 0; i < 6000; ++i) {
        int die = random.RandomInt(6);
        ASSERT_EQ(die, same.RandomInt(6));
        // This has to stop the test, since the value is an index into the counts on the next line.
        ASSERT_TRUE(die >= 0 && die < 6);
        ++seen[die];
        float spread = random.RandomSpread(4);
        ASSERT_EQ(spread, same.RandomSpread(4));
        ASSERT_TRUE(spread >= -4 && spread <= 4);
    }
    // Each face is expected 6000 / 6 = 1000 times. The seed is fixed, so the counts are the same
    // in every run.
    for (int count : seen)
        EXPECT_NEAR(count, 1000, 150);
    EXPECT_EQ(random.RandomInt(0), 0);
    EXPECT_EQ(random.RandomInt(1), 0);
    EXPECT_EQ(random.RandomBits(0), 0);
}
