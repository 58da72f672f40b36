// How the dumpsters join the gameplay scene.

#include "game/core/config/config_provider.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/provider_container.h"
#include "game/map/mini_map_module.h"
#include "game/minigames/jobs/dumpsters/dumpsters_system_controller.h"
#include "game/minigames/jobs/dumpsters/tutorial/dumpster_tutorial_handler.h"
#include "game/npc/traffic/path_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/scenarios/game_play_scenario_handler.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/state/saved_game/save_machine.h"
#include "game/world/city/city.h"

namespace minigames {
namespace {

using engine::Node;
using scene::GamePlayHandler;

const scene::ScenePart part("Dumpsters", [](scene::SceneBuild& build) {
  Node& map = build.Add("DumpstersMap");
  std::vector<const world::Place*> places = build.city.FindAll(world::PlaceKind::Dumpster);
  std::ranges::sort(places, {}, &world::Place::id);
  for (const world::Place* place : places) {
    Node& point = Node::Create(place->name, &map);
    point.SetPose(place->position, engine::Quat::Yaw(place->yaw));
    point.AddComponent<DumpsterSpawnPoint>(place->id, place->what == "Hidden");
  }
  build.game.Bind(DumpsterBindings{map});
});

DumpstersWorld WorldOf(GamePlayHandler& game) {
  return {core::ConfigProvider::Config->DumpstersConfig, game, *game.PlayerHandler};
}

const scene::SceneObject<DumpstersSystemController> controllerRow(
    "DumpstersSystemController",
    [](GamePlayHandler& game) -> std::unique_ptr<DumpstersSystemController> {
      if (!game.PlayerHandler || !game.MiniMapModule) return nullptr;
      core::ProviderContainer& services = *game.ProviderContainer;
      DumpstersSystemController::Links links{*game.CoinsHandler,
                                             *services.ConfigProvider,
                                             *game.ProgressionScreenHandler,
                                             *game.MiniMapModule,
                                             *services.ProgressionProvider,
                                             *game.Find<npc::PathHandler>(),
                                             *game.SaveMachine->DumpstersStorage,
                                             *game.EventMachine};
      return std::make_unique<DumpstersSystemController>(
          game.Bindings<DumpsterBindings>(), *services.Data->DumpstersSettings, WorldOf(game), links);
    },
    [](GamePlayHandler& game, DumpstersSystemController& self) { self.Init(*game.DumpsterTutorial); });

const scene::SceneObject<DumpsterTutorialHandler> tutorialRow(
    "DumpsterTutorialHandler",
    [](GamePlayHandler& game) -> std::unique_ptr<DumpsterTutorialHandler> {
      auto* system = game.Find<DumpstersSystemController>();
      if (!system) return nullptr;
      DumpsterTutorialLinks links{
          WorldOf(game),        system->DumpstersHandler,        system->GarbageHandler,
          system->BonusHandler, game.MiniMapModule->Navigator(), *game.SaveMachine->DumpstersStorage,
          *game.EventMachine};
      DumpsterTutorialHandler::Travel travel{[&game](engine::Vec3 to, const engine::Quat& turn) {
                                               game.GamePlayScenarioHandler->PlayerTeleport(to, turn);
                                             },
                                             [&game] { return game.UIGameHandler->IsFaded(); }};
      return std::make_unique<DumpsterTutorialHandler>(
          links, travel, scene::ObjectPool::TemplateOf(DumpsterTutorialHandler::kScreenTemplate), game);
    },
    nullptr, &GamePlayHandler::DumpsterTutorial);

}  // namespace
}  // namespace minigames
