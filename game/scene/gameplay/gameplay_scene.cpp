// The scene in which the city is played.

#include <algorithm>
#include <map>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/player/health/player_respawn_point.h"
#include "game/player/movement/player_settings.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/gameplay/scene_order.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/saved_game/spawn_data.h"
#include "game/state/storage/storage.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/city_view.h"

namespace scene {
namespace {

constexpr float kCityShare = 0.6f;     // of the bar: the rest is for the ground
constexpr float kGroundToWakeOn = 60;  // metres around the start

std::map<std::string, ScenePart::Build>& Parts() {
  static std::map<std::string, ScenePart::Build> parts;
  return parts;
}

// Where the saved game will put the player; at home before the first save.
const world::Place& StartOf(const world::City& city) {
  const core::ProviderContainer* services = core::ProviderContainer::Instance;
  int id =
      services && services->SaveMachine ? services->SaveMachine->SpawnStorage->GetData().GetSpawnId() : -1;
  for (const world::Place* place : city.FindAll(world::PlaceKind::RespawnPoint)) {
    if (place->id == id) return *place;
  }
  return city.Find("home_exit");
}

bool WantsShadows() {
  const core::ProviderContainer* services = core::ProviderContainer::Instance;
  return services && services->SettingsProvider && services->SettingsProvider->GetShadowsState();
}

engine::Task<> BuildGameplayScene(engine::Scene& target, engine::SceneProgress progress) {
  engine::Ref<engine::Scene> scene(&target);
  engine::Task<std::shared_ptr<const world::City>> loading =
      world::City::Load([progress](float share) { progress(share * kCityShare); });
  engine::TheRenderer().Prepare(false);  // as much as takes no longer than the city's plan
  std::shared_ptr<const world::City> city = co_await loading;
  if (!scene) throw engine::Cancelled();

  // The root wakes first: the others look for it when they wake.
  engine::Node& root = engine::Node::Create("GamePlayHandler", *scene);
  auto& data = engine::TheContent().Require<GameManagerData>("GameManagerData");
  GamePlayHandler& game = root.AddComponent<GamePlayHandler>(&data);
  engine::Ref<world::CityView> view(engine::Node::Create("City", *scene).AddComponent<world::CityView>(city));
  const world::Place& start = StartOf(*city);
  // The scene may wake once it has ground. What is only seen is made meanwhile; the player's placing waits for that.
  const world::SolidsHold ground = view->Solids().Hold(
      world::Area::Around({start.position.x, start.position.z}, {}).Grown(kGroundToWakeOn));
  view->Prepare(start.position).Forget();
  SceneBuild build{*scene, game, *city, *view, start};
  ScenePart::BuildAll(build);
  engine::TheRenderer().Prepare(WantsShadows());
  co_await ground.Ready();
}
ENGINE_SCENE("Gameplay", BuildGameplayScene);

const ScenePart respawnPoints("RespawnPoints", [](SceneBuild& build) {
  engine::Node& parent = build.Add("RespawnPoints");
  // The player's place is the middle of his body.
  auto& rig = engine::TheContent().Require<player::PlayerRigSettings>("settings/player_rig");
  engine::Vec3 middle = engine::Vec3::Up() * (rig.body.height / 2 + rig.body.skinWidth);
  for (const world::Place* place : build.city.FindAll(world::PlaceKind::RespawnPoint)) {
    engine::Node& node = engine::Node::Create(place->name, &parent);
    node.SetPose(place->position + middle, engine::Quat::Yaw(place->yaw));
    auto& point = node.AddComponent<player::PlayerRespawnPoint>();
    point.respawnType = player::RespawnType(place->id);
    if (!place->what.empty()) engine::ParseEnum(place->what, point.respawnType);
    for (core::WorldId* worldId : engine::TheContent().FindAll<core::WorldId>()) {
      if (worldId->id == place->id) point.spawnId = worldId;
    }
  }
});

}  // namespace

ScenePart::ScenePart(const char* name, Build build) { Parts()[name] = build; }

void ScenePart::BuildAll(SceneBuild& build) {
  auto& order = SceneOrder::kParts;
  for (const std::string& name : order) {
    if (auto part = Parts().find(name); part != Parts().end()) part->second(build);
  }
  for (auto& [name, part] : Parts()) {
    if (std::find(order.begin(), order.end(), name) == order.end()) part(build);
  }
}

}  // namespace scene
