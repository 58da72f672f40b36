// How the pet eggs join the street: nests, the base with its incubators, and what their content names.

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/nav/nav_obstacle.h"
#include "game/adventures/pet_eggs/pet_egg_slot_view.h"
#include "game/adventures/pet_eggs/pet_egg_view.h"
#include "game/adventures/pet_eggs/pet_eggs_config.h"
#include "game/adventures/pet_eggs/pet_eggs_handler.h"
#include "game/adventures/pet_eggs/pet_eggs_provider.h"
#include "game/core/start/provider_container.h"
#include "game/map/mini_map_module.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/prop_node.h"

namespace adventures {
namespace {

using engine::Node;
using engine::Quat;
using engine::Vec3;

constexpr float kNestHeight = 1.46f, kIncubatorHeight = 0.74f;  // metres, where an egg lies on them
constexpr Vec3 kNest{0, 0, -4.5f},
    kIncubators[] = {{3.2f, 0, 2}, {0.7f, 0, 2.3f}, {-1.8f, 0, 2}};  // in their places

ENGINE_TEMPLATE("adventures/pet_egg", [](Node& node) { node.AddComponent<PetEggView>(); });
ENGINE_TEMPLATE("adventures/egg_nest", [](Node& node) {
  world::MakeProp("EggNest", &node, {}, {}).SetLocalPose({}, {});
  Node& anchor = Node::Create("Egg", &node);
  anchor.SetLocalPosition({0, kNestHeight, 0});
  node.AddComponent<PetEggNest>(anchor);
  node.AddComponent<engine::NavObstacle>(Vec3(3, 2, 3), Vec3::Up()).isRound = true;
});

// An egg's place bears its name: "cape_nest" holds the egg "cape".
void AddNests(scene::SceneBuild& build, const PetEggsConfig& config, PetEggsBindings& bindings) {
  for (const PetEggSettings& egg : config.Eggs()) {
    if (egg.adventureReward) continue;
    const world::Place& place = build.city.Find(egg.id + "_nest");
    Vec3 at = place.position + Quat::Yaw(place.yaw) * kNest;
    Node& node = build.Add("Nest_" + egg.id);
    node.SetPose({at.x, build.city.GroundHeight({at.x, at.z}), at.z}, Quat::Yaw(place.yaw));
    bindings.Nests.emplace_back(node.AddComponent<PetEggPoint>(egg.pet));
  }
}

void AddBase(scene::SceneBuild& build, PetEggsBindings& bindings) {
  const world::Place& place = build.city.Find("egg_base");
  Node& base = build.Add("EggBase");
  base.SetPose(place.position, Quat::Yaw(place.yaw));
  for (Vec3 local : kIncubators) {
    Vec3 at = base.ToWorld(local);
    at.y = build.city.GroundHeight({at.x, at.z});
    Node& incubator = world::MakeProp("Incubator", &base, {at, base.Rotation()}, {.shines = true});
    Node& anchor = Node::Create("Egg", &incubator);
    anchor.SetLocalPosition({0, kIncubatorHeight, 0});
    incubator.AddComponent<PetEggSlotView>(anchor);
    incubator.AddComponent<engine::NavObstacle>(Vec3(1.2f, 2, 1.2f), Vec3::Up()).isRound = true;
  }
  bindings.Base = base;
  bindings.KeeperPlace = "people_egg_keeper";
}

const scene::ScenePart part("PetEggs", [](scene::SceneBuild& build) {
  PetEggsBindings bindings;
  AddNests(build, engine::TheContent().Require<PetEggsConfig>("settings/pet_eggs"), bindings);
  AddBase(build, bindings);
  build.game.Bind(std::move(bindings));
});

const scene::SceneObject<PetEggsHandler> row("PetEggsHandler", [](scene::GamePlayHandler& game) {
  const core::ProviderContainer& services = *game.ProviderContainer;
  auto& spawners = *game.Find<npc::SpawnManager>();
  return std::make_unique<PetEggsHandler>(PetEggsHandler::Links{
      game.Bindings<PetEggsBindings>(), game.Bindings<AdventuresBindings>(), *services.PetEggsProvider,
      *game.PlayerHandler, *game.PlayerWalkingCamera, *services.InventoryMachine,
      *services.InventoryMapperProvider, *game.PlayerMachine, *services.AdvertsProvider, spawners.Npc,
      spawners.Pet, *game.MiniMapModule, *game.EffectsHandler});
});

const scene::SceneStep guards = scene::SceneStep::Starting(
    "PetEggGuards", [](scene::GamePlayHandler& game) { game.Find<PetEggsHandler>()->ReserveGuards(); });

}  // namespace
}  // namespace adventures
