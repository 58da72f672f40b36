#include "game/world/interactables/door.h"

#include <algorithm>

#include "engine/anim/ease.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/world/interactables/surroundings.h"

namespace world {

void MovingPart::OnCreated() { _shut = {GetNode().LocalPosition(), GetNode().LocalRotation()}; }

void MovingPart::Interact() {
  _isOpen = !_isOpen;
  PlayEffect(_isOpen ? openSound : closeSound, GetNode().Position());
}

void MovingPart::OnFixedUpdate() {
  float target = _isOpen ? 1 : 0;
  if (_share == target) return;
  float step = engine::TheClock().FixedDeltaTime() / duration;
  _share = std::clamp(target, _share - step, _share + step);

  engine::Pose way = PoseAt(engine::ease::InOut(_share));
  engine::Vec3 position = _shut.position + _shut.rotation * way.position;
  engine::Quat rotation = _shut.rotation * way.rotation;
  auto* body = GetNode().GetComponent<engine::RigidBody>();
  if (!body) return GetNode().SetLocalPose(position, rotation);
  const engine::Node* parent = GetNode().Parent();
  body->MoveTo(parent ? parent->ToWorld(position) : position,
               parent ? parent->Rotation() * rotation : rotation);
}

engine::Pose Door::PoseAt(float share) const { return {{}, engine::Quat::Yaw(openAngle * share)}; }
engine::Pose Drawer::PoseAt(float share) const {
  return {engine::Vec3::Forward() * (openLength * share), {}};
}

}  // namespace world
