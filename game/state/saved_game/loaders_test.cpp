// The loaders that carry records into the scene and back.

#include <gmock/gmock.h>

#include "engine/scene/node.h"
#include "game/core/catalogues/catalogues.h"
#include "game/player/health/player_respawn_point.h"
#include "game/player/player_handler.h"
#include "game/player/player_manager_data.h"
#include "game/state/player_record/player_data.h"
#include "game/state/player_record/player_loader.h"
#include "game/state/saved_game/save_settings.h"
#include "game/state/saved_game/spawn_data.h"
#include "game/state/saved_game/spawn_loader.h"
#include "game/state/storage/fixture.h"
#include "game/state/storage/storage_record.h"
#include "game/world/world_module.h"

namespace state {
namespace {

using LoadersTest = StateFixture;

TEST_F(LoadersTest, ThePlayerWritesItsStateJustBeforeTheSave) {
  Storage<PlayerData> storage("player.storage");
  PlayerLoader loader(storage);
  int health = 40, read = 0;
  loader.OnSerializeEvent.Add([&] { storage.GetData().SetHealth(health); });
  loader.OnDeserializeEvent.Add([&] { read = storage.GetData().GetHealth(); });
  loader.AddListeners();
  storage.Save();
  storage.Load();
  storage.Update();
  EXPECT_EQ(read, 40);
  loader.RemoveListeners();
  health = 10;
  storage.Save();
  EXPECT_EQ(storage.GetData().GetHealth(), 40);
}

TEST_F(LoadersTest, ThePlayerComesBackWhereTheGameWasSaved) {
  core::WorldId home, park, nowhere;
  home.id = 3, park.id = 4, nowhere.id = 5;
  SaveSettings settings;
  settings.defaultSpawnId = &home;
  std::vector<engine::Ref<player::PlayerRespawnPoint>> points;
  for (core::WorldId* id : {&home, &park}) {
    engine::Node& node = engine::Node::Create("respawn");
    node.SetPosition({float(id->id), 0, 0});
    points.emplace_back(node.AddComponent<player::PlayerRespawnPoint>()).Get()->spawnId = id;
  }
  Storage<SpawnData> storage("spawn.storage");
  player::PlayerManagerData data;
  player::PlayerHandler player({}, data);
  world::WorldModule world;
  std::vector<float> places;
  player.OnPlayerTeleportedEvent.Add([&](engine::Vec3 position) { places.push_back(position.x); });
  int preloads = 0;
  world.OnPreloadStartedEvent.Add([&] { ++preloads; });
  SpawnLoader loader(storage, settings);
  loader.Init(player, world, points, nullptr);
  loader.AddListeners();
  for (int saved : {-1, 4, 5}) {  // none yet, the park, a place that is gone
    storage.GetData().SetSpawnId(saved);
    storage.Flush();
    storage.Update();
    EXPECT_TRUE(loader.Starting().IsSucceeded());
  }
  EXPECT_THAT(places, testing::ElementsAre(3, 4));
  EXPECT_EQ(preloads, 3) << "the ground must be there wherever he stands";
}

}  // namespace
}  // namespace state
