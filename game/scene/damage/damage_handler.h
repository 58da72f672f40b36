#pragma once

#include "game/core/base/forward.h"

namespace scene {

// Not built yet: nothing explodes and nobody is hurt.
class DamageHandler {
 public:
  ExplosionParameters* GetBigExplosionParameters() const { return nullptr; }
  void TryDamageByBigExplosion(float x, float y, float z, engine::Node* attacker) {
    (void)x, (void)y, (void)z, (void)attacker;
  }
};

}  // namespace scene
