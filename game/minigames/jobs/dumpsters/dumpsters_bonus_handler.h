#pragma once
// Pays for recycled garbage: for each piece the dumpster spits a run of coins, then one of tokens.

#include <deque>

#include "game/minigames/jobs/dumpsters/dumpsters_handler.h"

namespace engine {
class RigidBody;
}
namespace scene {
class CoinsHandler;
}
namespace world {
class PickupItem;
}

namespace minigames {

class GarbageHandler;
struct DumpstersBonusConfig;

enum class PickupType { Token, Coin };

class DumpstersBonusSpawner {
 public:
  explicit DumpstersBonusSpawner(scene::CoinsHandler& coinsHandler) : _coinsHandler(coinsHandler) {}
  world::PickupItem& Spawn(PickupType type, int amount) const;

 private:
  scene::CoinsHandler& _coinsHandler;
};

class DumpstersBonusHandler : public engine::Tracked {
 public:
  DumpstersBonusHandler(DumpstersWorld world, const DumpstersBonusConfig& config,
                        DumpstersBonusSpawner bonusSpawner, pets::ProgressionProvider& progressionProvider,
                        GarbageHandler& garbageHandler);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }
  void Dispose();

  engine::Event<> OnBonusSpawned;  // the last pickup of one recycling is out

 private:
  struct Payout {
    int count;
    engine::Ref<engine::Node> spawnPoint;
  };
  void OnGarbageRecycled(int count, engine::Node& spawnPoint);
  engine::Routine ReceiveBonus();
  engine::Routine SpawnAndConfigureItem(PickupType type, engine::Ref<engine::Node> spawnPoint);
  engine::Routine Launch(engine::Ref<engine::RigidBody> body, engine::Vec3 direction);

  const DumpstersWorld _world;
  const DumpstersBonusConfig& _config;
  const DumpstersBonusSpawner _bonusSpawner;
  pets::ProgressionProvider& _progressionProvider;
  GarbageHandler& _garbageHandler;
  std::deque<Payout> _payouts;  // the first one is running
  engine::RoutineHandle _receiveBonusJob;
  core::Subscriptions _listening;
};

}  // namespace minigames
