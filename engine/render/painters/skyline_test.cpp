#include "engine/render/painters/skyline.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/base/rng.h"

namespace engine {
namespace {

bool LiesBetween(const SolidBlock& block, Vec3 eye, Vec3 point) {
  const Quat back = Quat::Yaw(-block.yaw);
  const Vec3 middle = block.foot + Vec3::Up() * (block.size.y / 2);
  const Vec3 from = back * (eye - middle), way = back * (point - eye);
  float enters = 0, leaves = 1;
  auto cut = [&](float at, float speed, float size) {
    const float first = (-size / 2 - at) / speed, second = (size / 2 - at) / speed;
    enters = std::max(enters, std::min(first, second)), leaves = std::min(leaves, std::max(first, second));
  };
  cut(from.x, way.x, block.size.x), cut(from.y, way.y, block.size.y), cut(from.z, way.z, block.size.z);
  return enters <= leaves;
}

TEST(Skyline, HidesMuchOfATownAndNothingThatARayReaches) {
  Rng random(5);
  auto anywhere = [&](float reach) {
    return Vec3(random.Range(-reach, reach), 0, random.Range(-reach, reach));
  };
  int asked = 0, hidden = 0;
  for (int town = 0; town < 40; ++town) {
    const Vec3 eye(0, town % 4 == 0 ? 25.0f : 1.7f, 0);
    std::vector<SolidBlock> blocks(60);
    Skyline skyline;
    skyline.Begin(eye);
    for (SolidBlock& block : blocks) {
      block = {anywhere(150),
               town % 2 ? random.Range(0.0f, 360.0f) : 90.0f * float(random.Range(0, 4)),
               {random.Range(8.0f, 40.0f), random.Range(4.0f, 40.0f), random.Range(8.0f, 20.0f)}};
      skyline.Add(block);
    }
    skyline.Finish();

    for (int thing = 0; thing < 300; ++thing, ++asked) {
      const Vec3 foot = anywhere(300), size = Vec3::One() * random.Range(0.5f, thing % 3 ? 4.0f : 60.0f);
      if (!skyline.Hides({foot, foot + size})) continue;
      ++hidden;
      for (int ray = 0; ray < 40; ++ray) {
        auto share = [&](int bit) { return ray < 8 ? float(ray >> bit & 1) : random.Range(0.0f, 1.0f); };
        const Vec3 point = foot + Vec3(size.x * share(0), size.y * share(1), size.z * share(2));
        ASSERT_TRUE(std::ranges::any_of(blocks, [&](auto& block) { return LiesBetween(block, eye, point); }))
            << "town " << town << ", thing " << thing;
      }
    }
  }
  EXPECT_GT(hidden, asked / 2);
}

}  // namespace
}  // namespace engine
