/*
 * Sets the optimization level of each person in rounds of a worker. Init supplies the player, the
 * people and the ray distance and hands the worker its callback, so it has to run before Starting.
 * Each round takes one view of the player and puts every person through Optimize, which needs
 * nothing but its arguments and can be called alone.
 */
#include "game/world/culling/npc_optimization_handler.h"

#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/camera/camera_ray_cast.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/world/culling/npc_optimization_manager_data.h"

namespace world {

NpcOptimizationHandler::NpcOptimizationHandler(core::ICoroutineHandler& coroutines,
                                               const NpcOptimizationManagerData& data)
    : _data(data), _optimizeWorker(&coroutines, data.optimizeWorker) {}

void NpcOptimizationHandler::Init(player::PlayerHandler& playerHandler,
                                  npc::UnitManager<npc::HumanBotUnit>& npcManager, float rayDistance) {
  _playerHandler = &playerHandler, _npcManager = &npcManager, _rayDistance = rayDistance;
  _optimizeWorker.SetProcessCallback([this] { return Optimization(); });
}

engine::Routine NpcOptimizationHandler::Optimization() {
  View view{_playerHandler->GetPosition(), _playerHandler->GetDirection(), _playerHandler->IsDriver(),
            _rayDistance};
  for (npc::HumanBotUnit* unit : _npcManager->All()) Optimize(*unit, view, _data);
  return {};
}

void NpcOptimizationHandler::Optimize(npc::HumanBotUnit& unit, const View& view,
                                      const NpcOptimizationManagerData& data) {
  if (!unit.IsSpawned() || !unit.Template()->NeedOptimization() || unit.IsOptimizationLocked()) return;
  engine::Vec3 way = unit.Position() - view.position;
  float distance = way.Length();
  // Beyond the ray's reach neither facing, driving nor death matters: full optimization, without
  // the puppet.
  if (distance >= view.rayDistance) return unit.ActivateFullOptimization(false);
  // With the default data this is 8 m on foot and 40 m in a vehicle.
  bool isNear = distance < data.optimizedDistance * (view.drives ? data.vehicleDistanceMultiplier : 1);
  // The dead count as in front, so within the ray's reach they get medium at most. The default of
  // -0.1 lets a person be about 96 degrees off the view, a little behind the shoulder.
  bool isInFront =
      unit.IsDead() || engine::Vec3::Dot(view.direction, way.Normalized()) >= data.minFacingValue;
  if (isNear && isInFront) {
    unit.DeactivateOptimization();
  } else if (isNear || isInFront) {
    unit.ActivateMediumOptimization();
  } else {
    // Far and behind: the puppet is kept while driving, or up to 20 m by default.
    unit.ActivateFullOptimization(view.drives || distance < data.behindPuppetDistance);
  }
}

static const scene::SceneObject<NpcOptimizationHandler> row(
    "NpcOptimizationHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<NpcOptimizationHandler>(game, *game.Data->npcOptimizationManagerData);
    },
    [](scene::GamePlayHandler& game, NpcOptimizationHandler& self) {
      self.Init(*game.PlayerHandler, game.Find<npc::SpawnManager>()->Npc,
                game.PlayerWalkingCamera->CameraRayCast()->rayRange);
    });

}  // namespace world
