/*
 * Checks that curves read from JSON give the expected values, that bad JSON is refused without
 * touching the curve, and that PerlinNoise is smooth and stays between 0 and 1.
 */
#include "engine/anim/curve.h"

#include <gtest/gtest.h>

#include "engine/data/json.h"
#include "engine/math/noise.h"

namespace engine {
namespace {

TEST(CurveTest, ReadsEveryFormAndRunsThroughItsKeys) {
  struct Case {
    const char* text;
    float time, value;
  };
  // The 9s in the last case are slopes on the outer sides of the keys and must not count between
  // them: 0.5 + 0.25 * (-0.5 - 0.5) = 0.25.
  for (Case c : {Case{"0.2", 7, 0.2f},
                 {"[]", 1, 0},
                 {"[[0, 1], [10, 0.5], [20, 0]]", -5, 1},
                 {"[[0, 1], [10, 0.6], [20, 0]]", 15, 0.3f},
                 {"[[0, 1], [10, 0.6], [20, 0]]", 99, 0},
                 {"[[0, 0], [1, 0], [1, 5], [2, 5]]", 1, 5},
                 {"[[0, 0, 0], [2, 1, 0]]", 0.5f, 0.15625f},
                 {"[[0, 0, 9, 0], [1, 1, 2, 9]]", 0.5f, 0.25f}}) {
    Curve curve, copy;
    ASSERT_EQ(curve.FromJson(Json::Parse(c.text)), "");
    // Evaluating the copy checks ToJson as well, since a lost slope or key would change the value.
    ASSERT_EQ(copy.FromJson(curve.ToJson()), "");
    EXPECT_NEAR(copy(c.time), c.value, 1e-6f) << c.text << " at " << c.time;
  }
}

TEST(CurveTest, RefusesBadKeysAndStaysAsItWas) {
  Curve curve = Curve::Constant(3);
  for (const char* text : {"\"flat\"", "[1, 2]", "[[0]]", "[[0, \"a\"]]", "[[1, 0], [0, 1]]"}) {
    EXPECT_NE(curve.FromJson(Json::Parse(text)), "") << text;
  }
  EXPECT_EQ(curve(0), 3);
}

TEST(NoiseTest, IsSmoothAndFillsItsRange) {
  float least = 1, most = 0;
  for (float x = -20; x < 20; x += 0.01f) {
    float value = PerlinNoise(x, x * 0.37f);
    EXPECT_NEAR(value, PerlinNoise(x + 0.01f, (x + 0.01f) * 0.37f), 0.03f);
    least = std::min(least, value), most = std::max(most, value);
  }
  EXPECT_TRUE(least >= 0 && least < 0.3f && most > 0.7f && most <= 1) << least << " to " << most;
}

}  // namespace
}  // namespace engine
