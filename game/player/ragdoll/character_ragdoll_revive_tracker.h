#pragma once

#include <optional>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace engine {
class RigidBody;
}

namespace player {

class PlayerRagdoll;

// Watches a ragdoll and tells, once, when it has lain still long enough to get up.
class CharacterRagdollReviveTracker : public engine::Component {
 public:
  // All optional.
  engine::Ref<engine::Node> rootBone;
  engine::Ref<PlayerRagdoll> ragdoll;
  std::vector<engine::Ref<engine::RigidBody>> checkVelocityRigidbodies;

  float minVelocityThreshold = 0.5f;  // m/s: slower is still
  // However it twitches, it is still once the root has stayed so long within so many metres.
  float idleTime = 1, idleDistanceThreshold = 1.2f;
  float stationaryTimeThreshold = 2, floatingStationaryTimeThreshold = 0.5f;  // seconds

  engine::Event<engine::Vec3, bool /*isFrontUp*/> OnRevivedEvent;
  bool IsSettling = false;

  void ResetTracking();
  void OnUpdate() override;

 private:
  bool IsRootIdle();
  bool IsMoving();
  const engine::Node* Root() const;

  float _stationaryTime = 0, _idleTime = 0;
  std::optional<engine::Vec3> _idleAnchorPosition;
  bool _reviveRequested = false;
};

}  // namespace player
