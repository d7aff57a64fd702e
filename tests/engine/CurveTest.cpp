/*
 * Checks the mathematics behind animations: easings, curves read from JSON, splines and noise.
 * Expected values come from the known formulas, and continuity is tested by walking in small steps
 * and bounding the change. CurveFrom takes a curve through the same reader as data files, so the
 * curve tests cover the notation too.
 */
#include "engine/anim/Curve.h"

#include "engine/anim/Noise.h"
#include "engine/anim/Spline.h"
#include "engine/object/Codec.h"
#include "support/GameTest.h"

namespace {

using CurveTest = GameTest;

Curve CurveFrom(std::string_view text) {
    Curve curve;
    DataReader reader;
    ReadInto(curve, JsonValue::FromAuthored(text, "curve.json"), reader);
    return curve;
}

TEST(EasingTest, MatchesTheKnownEquations) {
    // For example, kind 5 is 4t³ in its first half, 4 × 0.015625 = 0.0625, and kind 20 an arc, (1
    // - √(1 - 0.36)) / 2 = 0.1. The two rows of kind 28 mirror each other around the middle.
    const std::tuple<int, float, float> cases[] = {
        {0, 0.5f, 0.25f},     {1, 0.5f, 0.75f},        {5, 0.25f, 0.0625f},    {7, 0.5f, 0.9375f},
        {9, 0.5f, 0.03125f},  {12, 0.5f, 0.2929f},     {14, 0.25f, 0.1464f},   {16, 0.1f, 0.5f},
        {20, 0.3f, 0.1f},     {21, 0.3f, 0.3f},        {24, 0.5f, 0.765625f},  {24, 0.2f, 0.3025f},
        {26, 0.5f, -0.0877f}, {28, 0.2406f, -0.1002f}, {28, 0.7594f, 1.1002f}, {30, 0.15f, 1.3536f}};
    for (auto [kind, progress, expected] : cases) EXPECT_NEAR(Ease(EaseType(kind), progress), expected, 1e-4) << kind;
}

TEST(EasingTest, NoneJumpsOnItsWay) {
    // A bound of 0.05 leaves room for arcs that start upright: kind 20 rises by 0.032 in the
    // thousandth after its middle.
    for (auto [name, kind] : NamesOfEnum(EaseType{}))
        for (int step = 0; step < 1000; ++step)
            ASSERT_NEAR(Ease(EaseType(kind), step / 1000.f), Ease(EaseType(kind), (step + 1) / 1000.f), 0.05) << name;
}

TEST_F(CurveTest, KeysAreReachedAsWritten) {
    // Outside its keys a curve keeps the nearest value, and of two keys at one time the later
    // holds from then on. A key's easing shapes the way to it: 8 × 0.5² = 2. Third and fourth
    // numbers are the slopes of arrival and departure, so the 9s at the outer ends have no effect.
    const std::tuple<const char*, float, float> cases[] = {
        {"3", 9, 3},
        {"[]", 1, 0},
        {R"("easeInQuad")", 0.5f, 0.25f},
        {"[[1, 2], [3, 6]]", 1.5f, 3},
        {"[[1, 2], [3, 6]]", 0, 2},
        {"[[1, 2], [3, 6]]", 4, 6},
        {R"([[0, 0], [2, 8, "easeInQuad"]])", 1, 2},
        {R"([[0, 0], [2, 8, "step"]])", 1.99f, 0},
        {"[[0, 0], [1, 1], [1, 5], [2, 5]]", 1, 5},
        {"[[0, 0, 1], [1, 1, 1]]", 0.3f, 0.3f},
        {"[[0, 0, 9, 0], [2, 4, 4, 9]]", 0.5f, 0.25f},  // t squared
    };
    for (auto [text, time, expected] : cases) EXPECT_NEAR(CurveFrom(text).Evaluate(time), expected, 1e-5) << text;

    // A key earlier than the one before it is refused, and the curve keeps the first.
    EXPECT_EQ(CurveFrom("[[1, 0], [0, 1]]").Keys().size(), 1u);
    EXPECT_TRUE(TookOneError("order"));
}

TEST(SplineTest, RunsThroughItsPointsInEqualShares) {
    std::vector<Vector3> points{{0, 0, 0}, {1, 0, 0}, {1, 0, 8}};
    auto path = Spline::ControlPoints(points);
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(SamePosition(Spline::PointAt(path, i / 2.f), points[i]));
    // Halfway between two points the curve is (-a + 9b + 9c - d) / 16. Before the first point lies
    // its mirror image at x = -1, so x = (1 + 9 - 1) / 16 = 0.5625 and z = -8 / 16.
    EXPECT_TRUE(SamePosition(Spline::PointAt(path, 0.25f), {0.5625f, 0, -0.5f}));

    points.push_back(points[0]);
    path = Spline::ControlPoints(points);
    // The last point equals the first, so the path is closed and its outer control points are the
    // neighbours across the seam.
    EXPECT_EQ(path.front(), points[2]);
    EXPECT_EQ(path.back(), points[1]);

    EXPECT_EQ(Spline::PointAt(Spline::ControlPoints({&points[1], 1}), 0.7f), points[1]);
}

TEST(NoiseTest, WandersSmoothlyAlongAnAxis) {
    // Both start at the wrong end so that the samples replace them; a flat noise would fail the
    // limits below.
    float low = 1, high = 0;
    for (float y = 0; y < 20; y += 0.01f) {
        ASSERT_NEAR(PerlinNoise(0, y), PerlinNoise(0, y + 0.01f), 0.03);
        low = std::min(low, PerlinNoise(0, y));
        high = std::max(high, PerlinNoise(0, y));
    }
    EXPECT_LT(low, 0.35);
    EXPECT_GT(high, 0.65);
}

}
