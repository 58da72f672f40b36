#pragma once

#include "engine/math/vec.h"

namespace scene {

// Takes over some of the player's deaths: he chooses where he goes on, and sees no hospital.
class IDeathHandler {
 public:
  virtual ~IDeathHandler() = default;
  virtual bool TryHandleDeath() = 0;      // false: it is none of its own
  virtual void CompleteDefeat() = 0;      // the banner is over: whoever has not chosen goes on
  virtual bool IsRespawning() const = 0;  // he has chosen
  virtual engine::Vec3 RespawnPosition() const = 0;
  virtual void CompleteRespawn() = 0;  // behind the fade
};

}  // namespace scene
