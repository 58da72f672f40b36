#pragma once

#include "engine/scene/node.h"

namespace weapons {

// Turns a mounted weapon towards a point, and puts a node on that point for whoever fires it.
class WeaponFollower : public engine::Component {
 public:
  engine::Ref<engine::Node> weapon;  // may be missing
  engine::Ref<engine::Node> target;
  float rotationSpeed = 5;  // share of the way a second
  bool aimVertically = false;
  bool HasWeaponAlignedWithTarget = false;  // within 10 degrees; it keeps its value on the way to rest

  // Every frame. The zero vector brings both back to where they stood at the start.
  void FollowTarget(engine::Vec3 point);

  void OnStarted() override { RememberRest(); }

 private:
  void RememberRest();
  void Turn(engine::Vec3 point, float share);

  engine::Quat _restRotation;
  engine::Vec3 _restPosition;
  bool _knowsRest = false;
};

}  // namespace weapons
