#pragma once
// Pedestrians stop at the kerb while a car is coming or waits to drive on. Where that never ends, they cross all together
// now and then: one by one they would hold up a busy crossing for good.

#include <span>
#include <vector>

#include "engine/base/object.h"

namespace world {
class Streets;
}

namespace npc {

class HumanBotUnit;
class RoadManners;

class KerbDrill {
 public:
  void Update(std::span<HumanBotUnit* const> walkers, const world::Streets& streets,
              const RoadManners& traffic);

 private:
  std::vector<engine::Ref<HumanBotUnit>> _waiting;
};

}  // namespace npc
