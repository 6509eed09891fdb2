/*
 * Small cases fix the thresholds, signs and turning points of the vector functions.
 */
#include "foundation/Vector.h"

#include <gtest/gtest.h>

TEST(Vector, EqualityAndNormalisingHaveThresholds) {
    // A difference of a millionth still counts as equal; where that is too lenient, Identical is
    // used.
    EXPECT_EQ((Vector3{1, 2, 3}), (Vector3{1, 2, 3.000001f}));
    EXPECT_FALSE((Vector3{1, 2, 3} == Vector3{1, 2, 3.0001f}));
    EXPECT_TRUE(Identical(Normalized(Vector3{0, 0, 1e-6f}), {}));
    EXPECT_TRUE(Identical(Normalized(Vector3{0, 0, 2e-5f}), {0, 0, 1}));
}

TEST(Vector, SignedAngleFollowsTheAxis) {
    EXPECT_FLOAT_EQ(SignedAngle({1, 0, 0}, {0, 0, 1}, {0, 1, 0}), -90);
    EXPECT_FLOAT_EQ(SignedAngle({1, 0, 0}, {0, 0, 1}, {0, -1, 0}), 90);
    EXPECT_TRUE(Identical(ProjectOnPlane({1, 2, 3}, {0, 0, 2}), {1, 2, 0}));
    // A normal without length takes nothing away.
    EXPECT_TRUE(Identical(ProjectOnPlane({1, 2, 3}, {}), {1, 2, 3}));
}

TEST(Vector, PingPongTurnsAtBothEnds) {
    // With length 2 a round takes 4: 3 is on the way back at 1, and 5 is on the way out again at
    // 1.
    for (auto [t, expected] : {std::pair{3.0f, 1.0f}, {5.0f, 1.0f}, {4.0f, 0.0f}})
        EXPECT_FLOAT_EQ(PingPong(t, 2), expected) << t;
}
