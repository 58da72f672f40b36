#pragma once
// Gives memory back: pools say since when their objects lie idle, and destroy those that have done so for a minute.

#include "engine/base/object.h"

namespace scene {

// Times are unscaled seconds. Whoever implements it is a Tracked too, and leaves the registry by dying.
class IIdlePool {
 public:
  virtual ~IIdlePool() = default;
  virtual void ObserveIdle(float now) = 0;
  virtual int TrimUnused(float idleBefore) = 0;  // how many were destroyed
};

class RuntimePoolCleanup {
 public:
  static constexpr float IdleSeconds = 60;
  static constexpr float ObservationInterval = 1;  // seconds

  // May be called from the pool's constructor.
  template <class Pool>
  static void Register(Pool& pool) {
    Add(pool, pool.Life());
  }
  // Cheap enough for every frame.
  static void ObserveIdle(bool force = false);
  static int TrimUnused();  // how many were destroyed

 private:
  static void Add(IIdlePool& pool, engine::Life life);
};

}  // namespace scene
