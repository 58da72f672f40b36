// What the map costs: its share of a frame, the frame in which a long route is made, and its tiles.

#include <algorithm>

#include "engine/testing/bench.h"
#include "game/map/guides/navigation_line_renderer.h"
#include "game/map/mini_map_module.h"
#include "game/map/radar/map_tiles.h"
#include "game/map/radar/radar_map_data.h"
#include "game/map/targets/map_entity.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/walker.h"

namespace map {
namespace {

using engine::test::MillisecondsOnce;
using scene::GameObjects;

ENGINE_BENCH(map) {
  engine::test::GameRun game;
  game::test::Walker walker(game);
  MiniMapModule& module = *scene::GamePlayHandler::Instance->MiniMapModule;
  auto& radar = *GameObjects::GetSceneObject<RadarMapController>();
  auto& line = *GameObjects::GetSceneObject<NavigationLineRenderer>();

  double slowest = 0;
  for (int round = 0; round < 2; ++round) {  // the first one makes the navigation meshes on the way
    slowest = 0;
    for (engine::Vec3 goal : {engine::Vec3(-1100, 0, 700), engine::Vec3(900, 0, -1130)}) {
      slowest = std::max(slowest, MillisecondsOnce([&] { module.SetGpsDestination(goal); }));
      for (int i = 0; i < 10; ++i)
        slowest = std::max(slowest, MillisecondsOnce([&] { game.engine.Frames(1); }));
    }
  }
  if (line.Path().size() < 500) throw engine::InvalidOperation("There is no long route.");
  engine::test::Figure("map_route", slowest, "ms");

  for (int i = 0; i < 30; ++i) {
    engine::Node& officer = engine::Node::Create("officer");
    officer.SetPosition(walker.Feet() + engine::Quat::Yaw(float(i) * 12).Forward() * 60);
    AddMapEntity(officer, "map/icons/police").SetVisible(true);
  }
  // The frame's own calls are switched off, so that these are the ones that find the work to be done.
  radar.SetEnabled(false);
  constexpr int kFrames = 600;
  double sum = 0;
  for (int i = 0; i < kFrames; ++i) {
    walker.LookAlong(float(i));
    game.engine.Frames(1, 1 / 60.0);
    sum += MillisecondsOnce([&] {
      module.LateUpdateFrame();
      radar.OnLateUpdate();
    });
  }
  engine::test::Figure("map_frame", sum / kFrames, "ms");

  auto& tiles = radar.GetNode().Require<MapTiles>();
  int drawn = 0, side = radar.data->GridSize;
  double all = MillisecondsOnce([&] {
    std::vector<engine::Task<engine::TextureRef>> loads;  // all at once, as the map asks
    for (int i = 0; i < side * side; ++i) loads.push_back(tiles.Load(i % side, i / side));
    for (const auto& tile : loads) {
      while (!tile.IsDone()) game.engine.Frames(1);
      drawn += tile.Result() != nullptr;
    }
  });
  if (drawn < side) throw engine::InvalidOperation("The tiles are empty.");
  engine::test::Figure("map_tiles", all / 1000, "s");
}

}  // namespace

}  // namespace map
