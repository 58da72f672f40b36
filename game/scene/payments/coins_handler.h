#pragma once
// Money and tokens that lie in the street: they burst out of a point, wait for the player or his pet, and go when they
// are old and he is far away.

#include <functional>
#include <vector>

#include "engine/async/routine.h"
#include "game/core/time/worker.h"
#include "game/scene/objects/pool_handler.h"

namespace engine {
class RigidBody;
}
namespace world {
class PickupItem;
}

namespace scene {

class CoinsManagerData;

struct CollectedCurrency {
  int Money = 0, Tokens = 0;
};
enum class CurrencySearchResult { None, Found, Collected };  // Found: something to walk to

class CoinsHandler : public engine::Tracked {
 public:
  static constexpr float DirectedExplosionMinDistance = 30;  // metres

  CoinsHandler(core::ICoroutineHandler& coroutines, const CoinsManagerData& data);
  void Init(std::function<engine::Vec3()> playerPosition);
  void Starting() { _checkWorker.Start(); }

  // --- dropping ---
  void SpawnCoinsWithExplosion(engine::Vec3 position, const std::vector<int>& values);
  void SpawnCoinsWithExplosion(engine::Vec3 position, int totalMoney, int denomination);
  void SpawnCoinsWithExplosion(engine::Vec3 position, int totalMoney);
  // Thrown away from the explosion, the harder the farther the player is.
  void SpawnCoinWithDirectedExplosion(engine::Vec3 position, engine::Vec3 explosion, int value,
                                      float distanceToPlayer);
  void SpawnTokenWithDirectedExplosion(engine::Vec3 position, engine::Vec3 explosion, int value,
                                       float distanceToPlayer);
  // The caller puts it somewhere.
  world::PickupItem& SpawnCoin(int value);
  world::PickupItem& SpawnToken(int value);
  // 250 by 100: 100, 100, 50. Without a denomination of at least 1 it stays in one piece.
  static std::vector<int> SplitCostIntoDenominations(int cost, int denomination);
  std::vector<int> SplitCostIntoDenominations(int cost) const;

  // --- looking for them ---
  bool HasCoins() const { return !_coinsList.empty(); }  // also those just picked up
  std::vector<engine::Node*> GetCoins() const;
  // Takes the nearest one within `pickupDistance` and says its worth; the inventory is the caller's business. Else
  // names one within `searchDistance` that `canSeek` accepts: the preferred one, or the nearest.
  CurrencySearchResult FindOrCollectNearest(engine::Vec3 position, float pickupDistance, float searchDistance,
                                            const engine::Node* preferredTarget,
                                            const std::function<bool(engine::Node&)>& canSeek,
                                            engine::Node*& target, CollectedCurrency& currency);

 private:
  struct Pickup {
    engine::Ref<PooledItem<world::PickupItem>> item;
    CollectedCurrency value;
    bool IsActive() const { return item && item->IsActive(); }
  };
  using Pickups = std::vector<Pickup>;  // in the order in which they were dropped

  world::PickupItem& Create(const core::TemplateReference& source, Pickups& list, CollectedCurrency value);
  void Throw(world::PickupItem& pickup, engine::Vec3 position, engine::Vec3 explosion, float force);
  float DirectedForce(float distanceToPlayer) const;
  engine::Routine Explode(engine::Ref<engine::RigidBody> body, engine::Vec3 explosion, float force);
  void TryReleaseItems(Pickups& list, engine::Vec3 player);

  core::ICoroutineHandler& _coroutines;
  const CoinsManagerData& _data;
  core::Worker _checkWorker;
  PoolHandler<world::PickupItem> _pool;
  Pickups _coinsList, _tokensList;
};

}  // namespace scene
