#pragma once
// Pedestrians stop at the kerb while a car is coming or waits to drive on. Where that never ends, they cross all together
// now and then: one by one they would hold up a busy crossing for good. Whoever stands in a lane steps aside for a car.

#include <span>
#include <vector>

#include "engine/base/object.h"
#include "engine/math/vec.h"

namespace world {
class Streets;
}

namespace npc {

class HumanBotUnit;
class RoadManners;

class KerbDrill {
 public:
  void WaitAtKerbs(std::span<HumanBotUnit* const> walkers, const world::Streets& streets,
                   const RoadManners& traffic);
  void ClearLanes(std::span<HumanBotUnit* const> people, const RoadManners& traffic);
  void StepAside(float deltaTime);  // in every frame; the two others need not be called so often

 private:
  std::vector<engine::Ref<HumanBotUnit>> _waiting;
  struct SideStep {
    engine::Ref<HumanBotUnit> person;
    engine::Vec3 direction;
  };
  std::vector<SideStep> _sideSteps;
};

}  // namespace npc
