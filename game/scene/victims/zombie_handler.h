#pragma once
// Whoever is caught by a zombie capsule, person or vehicle, makes way for a zombie that stands where he stood.

#include "engine/base/object.h"

namespace npc {
class UnitData;
}

namespace scene {

class ZombieHandler : public engine::Tracked {
 public:
  void TryMakeZombie(npc::UnitData&) {}  // Not built yet: the unit managers and the pedestrians' handler.
};

}  // namespace scene
