// Joins the proactive people to the gameplay scene.

#include "game/core/start/provider_container.h"
#include "game/npc/proactive/npc_proactive_handler.h"
#include "game/npc/proactive/npc_proactive_provider.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/traffic/path_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/city/city.h"

namespace npc {
namespace {

using engine::Node;

std::vector<engine::Ref<Node>> Mark(scene::SceneBuild& build, world::PlaceKind kind, Node& parent) {
  std::vector<engine::Ref<Node>> marks;
  for (const world::Place* place : build.city.FindAll(kind))
    marks.emplace_back(Node::Create(place->name, &parent))->SetPosition(place->position);
  return marks;
}

const scene::ScenePart part("ProactivePoints", [](scene::SceneBuild& build) {
  Node& spawns = build.Add("ProactiveSpawns");
  Mark(build, world::PlaceKind::ProactiveNpc, spawns);
  build.game.Bind(
      NpcProactiveBindings{spawns, Mark(build, world::PlaceKind::RespawnPoint, build.Add("SafeZones"))});
});

const scene::SceneObject<NpcProactiveHandler> row(
    "NpcProactiveHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<NpcProactiveHandler>(*game.ProviderContainer->NpcProactiveProvider,
                                                   game.Bindings<NpcProactiveBindings>());
    },
    [](scene::GamePlayHandler& game, NpcProactiveHandler& self) {
      core::ProviderContainer& services = *game.ProviderContainer;
      self.Init({{game, *game.Machine, *game.PlayerHandler, *game.Find<PathHandler>(),
                  *services.RegistrationProvider, *game.CoinsHandler, *game.EffectsHandler},
                 game.Find<SpawnManager>()->Npc,
                 *game.PedestrianStunHandler,
                 *services.ConfigProvider,
                 *services.SettingsProvider});
    },
    &scene::GamePlayHandler::NpcProactiveHandler);

}  // namespace
}  // namespace npc
