// A rabbit from its first hop to its last.

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/testing/game_run.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/scene/water/water_level.h"
#include "game/skins/items/rabbit/rabbit_handler.h"
#include "game/skins/items/rabbit/rabbit_view.h"
#include "game/testing/walker.h"

namespace skins {
namespace {

using engine::Vec3;

// On quays, on a beach, and beside the airport's fence.
TEST(RabbitTest, RunsOverLandAndThroughNothing) {
  engine::test::GameRun run;
  game::test::Walker he(run);
  run.Seconds(3);
  RabbitHandler& rabbits = *scene::GamePlayHandler::Instance->RabbitHandler;
  // Ground layers are left out, so a slope or kerb that a hop cuts into is not counted as a wall.
  const engine::LayerMask solids = core::TagsLayers::WorldLayers & ~core::TagsLayers::GroundLayers;
  const Vec3 up = Vec3::Up() * 0.5f;
  for (const Vec3 place :
       {Vec3(340, 0, -1210), Vec3(560, 0, 440), Vec3(-650, 0, -990), Vec3(890, 0, -1540)}) {
    SCOPED_TRACE(testing::Message() << place.x << ' ' << place.z);
    he.PutAt(place, 0);
    run.Seconds(0.3);
    ASSERT_EQ(rabbits.TrySpawnNow(), "");
    float lowest = 100, way = 0;
    int walls = 0;
    // Empty until the first frame has been seen, which makes the first step zero long instead of a
    // leap from the origin.
    std::optional<Vec3> last;
    // 1500 frames of 1/30 s are 50 seconds of play; a rabbit still there after them fails the
    // check below the loop.
    for (int frame = 0; frame < 1500 && rabbits.HasRabbit(); ++frame) {
      const Vec3 at = scene::GameObjects::GetSceneObject<RabbitView>()->GetNode().Position();
      lowest = std::min(lowest, at.y);
      const Vec3 step = at - last.value_or(at);
      if (step.Length() > 0.01f)
        walls += engine::ThePhysics().Raycast(*last + up, step.Normalized(), step.Length(), solids);
      way += step.Length();
      last = at;
      run.engine.Frames(1, 1 / 30.0);
    }
    EXPECT_FALSE(rabbits.HasRabbit());
    EXPECT_GT(way, 80);
    EXPECT_GT(lowest, scene::WaterLevel::SurfaceHeight() - 0.1f);
    EXPECT_EQ(walls, 0);
  }
}

}  // namespace
}  // namespace skins
