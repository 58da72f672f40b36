#include "engine/render/model.h"

#include <gtest/gtest.h>

#include "engine/model/mesh_builder.h"
#include "engine/render/painters/model_level.h"

namespace engine {
namespace {

Bounds BoundsOf(const Model::Level& level) {
  Bounds bounds;
  for (uint32_t index : level.indices) bounds.Add(level.vertices[index].position);
  return bounds;
}

TEST(Model, SimplerLevelsKeepTheOutlineAlsoOfThinLeaves) {
  MeshBuilder b;
  b.Paint(0x8A6244);
  b.Tube({{0, 0, 0}, {0.3f, 3, 0}, {0.8f, 6, 0}}, {0.2f}, 16);
  b.Paint(0x5FA35B, Surface::Leaf);
  for (int i = 0; i < 11; ++i)
    b.Leaf({0.8f, 6, 0}, Quat::Yaw(float(i) * 33) * Vec3::Forward(), 3, 0.5f, 0.8f, 2, 11, true);
  ModelRef palm = Model::Make(b.Get());
  ASSERT_GE(palm->LevelCount(), 3);
  for (int i = 1; i < palm->LevelCount(); ++i) {
    SCOPED_TRACE(i);
    EXPECT_LT(palm->TriangleCount(i), palm->TriangleCount(i - 1) * 3 / 4);
    EXPECT_GT(palm->Levels()[size_t(i)]->distance, palm->Levels()[size_t(i) - 1]->distance);
    Vec3 size = BoundsOf(*palm->Levels()[size_t(i)]).Size(), full = palm->GetBounds().Size();
    EXPECT_GT(size.x, full.x * 0.65f);
    EXPECT_GT(size.y, full.y * 0.9f);
    EXPECT_GT(size.z, full.z * 0.65f);
  }
}

TEST(Model, TrianglesAreSortedByTheProgramThatDrawsThem) {
  MeshBuilder b;
  for (Surface surface :
       {Surface::Glass, Surface::Matte, Surface::Neon, Surface::Asphalt, Surface::Matte, Surface::Leaf}) {
    b.Paint(0xFFFFFF, surface);
    b.Box({float(b.Get().vertices.size()), 0, 0}, {1, 1, 1}, 0);
  }
  ModelRef model = Model::Make(b.Get(), {0, false});
  const Model::Level& level = *model->Levels()[0];
  EXPECT_EQ(level.TriangleCount(), 6 * 12);
  for (int group = 0; group < kSurfaceGroups; ++group) {
    for (uint32_t i = level.ranges[size_t(group)]; i < level.ranges[size_t(group) + 1]; ++i) {
      ASSERT_EQ(int(GroupOf(Surface(level.vertices[level.indices[i]].kind[0]))), group);
    }
  }
}

}  // namespace
}  // namespace engine
