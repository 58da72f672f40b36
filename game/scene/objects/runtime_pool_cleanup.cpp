#include "game/scene/objects/runtime_pool_cleanup.h"

#include <limits>
#include <vector>

#include "engine/base/clock.h"
#include "engine/engine.h"

namespace scene {
namespace {

struct Entry {
  IIdlePool* pool;
  engine::Life life;
};
std::vector<Entry> pools;
float lastObservationTime = -std::numeric_limits<float>::infinity();

// The newest first. A pool may make or end others meanwhile.
template <class Work>
void ForEachPool(Work work) {
  std::erase_if(pools, [](const Entry& entry) { return !entry.life.IsAlive(); });
  for (size_t i = pools.size(); i-- > 0;) {
    if (pools[i].life.IsAlive()) work(*pools[i].pool);
  }
}

}  // namespace

void RuntimePoolCleanup::Add(IIdlePool& pool, engine::Life life) { pools.push_back({&pool, life}); }

void RuntimePoolCleanup::ObserveIdle(bool force) {
  float now = engine::TheClock().UnscaledTime();
  if (!force && now >= lastObservationTime && now - lastObservationTime < ObservationInterval) return;
  lastObservationTime = now;
  ForEachPool([&](IIdlePool& pool) { pool.ObserveIdle(now); });
}

int RuntimePoolCleanup::TrimUnused() {
  ObserveIdle(true);
  float idleBefore = engine::TheClock().UnscaledTime() - IdleSeconds;
  int destroyed = 0;
  ForEachPool([&](IIdlePool& pool) { destroyed += pool.TrimUnused(idleBefore); });
  return destroyed;
}

}  // namespace scene
