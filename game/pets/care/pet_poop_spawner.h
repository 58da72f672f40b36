#pragma once
// The droppings of pets. They are garbage, which a dumpster takes.

#include <vector>

#include "engine/content/asset.h"
#include "game/minigames/jobs/dumpsters/dumpster_view.h"
#include "game/scene/objects/pool_handler.h"

namespace player {
class PlayerHandler;
}

namespace pets {

class PetPoopConfig : public engine::Asset {
 public:
  engine::Template* Dropping = nullptr;  // with a GarbageView
  float ReleaseInterval = 60;            // s between two rounds that take back what is gone or far
  float ReleaseDistance = 70;            // m from the player
  void Fields(engine::Archive& a) override;
};

class PetPoopSpawner {
 public:
  PetPoopSpawner(player::PlayerHandler& playerHandler, const PetPoopConfig* config)
      : _playerHandler(playerHandler), _config(config) {}

  bool CanSpawn() const { return _config && _config->Dropping; }
  void Spawn(engine::Vec3 position, const engine::Quat& rotation);
  void UpdateFrame();  // whether a pet is out or not
  void Dispose();

 private:
  void ReleaseGone();

  player::PlayerHandler& _playerHandler;
  const PetPoopConfig* _config;
  scene::PoolHandler<minigames::GarbageView> _pool;
  std::vector<engine::Ref<scene::PooledItem<minigames::GarbageView>>> _spawnedItems;
  float _releaseTimer = 0;  // s
};

}  // namespace pets
