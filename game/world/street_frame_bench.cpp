// What the street costs the player: from the start of the program until he stands in it, drawn off screen; and the
// work of each frame while he runs through it, without drawing.

#include <fmt/format.h>

#include <chrono>

#include "engine/app/run.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/scene.h"
#include "engine/testing/bench.h"
#include "engine/testing/frame_times.h"
#include "engine/testing/game_run.h"
#include "engine/testing/temp_folder.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/map/mini_map_module.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/testing/walker.h"
#include "game/world/city/pieces/city_view.h"

namespace world {
namespace {

using Clock = std::chrono::steady_clock;
double MillisecondsSince(Clock::time_point start) {
  return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

bool StandsInStreet() {
  auto* container = core::ProviderContainer::Instance;
  return container && container->SceneProvider && !container->SceneProvider->IsLoading() &&
         engine::TheScenes().Active().Name() == "Gameplay";
}

ENGINE_BENCH(street_ready) {
  auto start = Clock::now(), last = start;
  engine::test::TempFolder folder;
  engine::Engine running({.dataFolder = folder.Path(), .draws = true});
  engine::OpenFirstScene();
  while (!StandsInStreet()) {
    double seconds = MillisecondsSince(last) / 1000;
    if (MillisecondsSince(start) > 120000)
      throw engine::InvalidOperation("The street did not come in two minutes.");
    last = Clock::now();
    running.Frame(seconds);
  }
  const double seconds = MillisecondsSince(start) / 1000;
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  if (!scene::GameObjects::GetSceneObject<CityView>()->IsReadyAt(
          engine::Camera::Main()->GetNode().Position()) ||
      game.MiniMapModule->AreTilesLoading())
    throw engine::InvalidOperation("The loader has gone before the street and the map stood.");
  engine::test::Figure("street_ready", seconds, "s");
}

ENGINE_BENCH(street_frame) {
  engine::test::GameRun game;
  game::test::Walker walker(game);

  // Round the block, past shops and houses: pieces of the city come and go.
  engine::test::FrameTimes frames;
  for (engine::Vec2 corner : {engine::Vec2(-12, 9.5f), engine::Vec2(-10, -11), engine::Vec2(-86, -11),
                              engine::Vec2(-115, -11), engine::Vec2(-115, 90), engine::Vec2(-115, 9.5f)}) {
    for (int i = 0;; ++i) {
      if (i == 2400)
        throw engine::InvalidOperation(
            fmt::format("The walker did not get to ({}, {}).", corner.x, corner.y));
      engine::Vec2 left = corner - engine::Vec2(walker.Feet().x, walker.Feet().z);
      if (left.Length() < 0.5f) break;
      walker.LookAlong(std::atan2(left.x, left.y) * engine::kRadToDeg);
      walker.Push({0, 1});
      game.engine.Frames(1, 1 / 60.0);
    }
  }
  engine::test::Figure("street_frame", frames.Median(), "ms");
  engine::test::Figure("street_frame_p99", frames.Percentile(99), "ms");
  engine::test::Figure("street_frame_worst", frames.Worst(), "ms");
}

}  // namespace
}  // namespace world
