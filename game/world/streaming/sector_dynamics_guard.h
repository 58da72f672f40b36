#pragma once
// Keeps bodies that stand outside the cells still while the ground under them may be missing: from the start until
// their cell has loaded, and whenever it is unloaded. A cell with a body in it that is not guarded never unloads.

#include <map>
#include <vector>

#include "engine/scene/component.h"
#include "game/world/streaming/world_grid.h"

namespace engine {
class RigidBody;
}

namespace world {

class SectorDynamicsGuard : public engine::Component {
 public:
  void Setup(std::vector<engine::Ref<engine::RigidBody>> guarded) {
    bodies = std::move(guarded);
  }  // before it wakes
  std::vector<engine::Ref<engine::RigidBody>> bodies;

  // All of these do nothing without a guard in the scene.
  static void Release(const BoundsModel& bounds);  // lets go, for the first time, of the bodies in there
  static bool IsManaged(const engine::RigidBody& body);
  // Freezes the bodies in there with their motion, until Resume is given the very same object.
  static void Suspend(const BoundsModel& bounds);
  static void Resume(const BoundsModel& bounds);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  struct BodyState {
    engine::Ref<engine::RigidBody> Body;
    bool IsKinematic = false, IsReleased = false;
    int Suspensions = 0;
    engine::Vec3 Velocity, AngularVelocity;
    bool WasSleeping = false;
  };
  static inline SectorDynamicsGuard* _instance = nullptr;
  std::vector<BodyState> _states;
  std::map<const BoundsModel*, std::vector<BodyState*>> _suspensions;
};

}  // namespace world
