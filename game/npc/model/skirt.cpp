#include "game/npc/model/skirt.h"

#include <cmath>

#include "engine/math/measures.h"
#include "engine/scene/node.h"

namespace npc {

using engine::Quat;
using engine::Vec3;

namespace {

// Degrees by which it is raised forwards.
float Raised(const engine::Node& leg) {
  Vec3 down = leg.LocalRotation() * -Vec3::Up();
  return std::atan2(down.z, -down.y) * engine::kRadToDeg;
}

void Hang(engine::Node& bone, float raised, float flattest) {
  constexpr float kSeated = 70;  // degrees from which on it lies flat on the legs
  bone.SetLocalRotation(Quat::FromEuler(-raised, 0, 0));
  bone.SetLocalScale({1, 1, std::lerp(1.0f, flattest, engine::Clamp01(raised / kSeated))});
}

}  // namespace

Skirt::Skirt(const Skeleton& skeleton)
    : _legs{skeleton.Get(Bone::LeftUpperLeg), skeleton.Get(Bone::RightUpperLeg)} {
  constexpr const char* kNames[] = {"SkirtFront", "SkirtBack"};
  Vec3 joint = RestPosition(Bone::LeftUpperLeg) - RestPosition(Bone::Hips);
  for (size_t i = 0; i < _bones.size(); ++i) {
    engine::Node& node = engine::Node::Create(kNames[i], &skeleton.Get(Bone::Hips));
    node.SetLocalPosition({0, joint.y, joint.z});
    _bones[i] = node;
  }
}

void Skirt::Rest() {
  for (auto& bone : _bones) Hang(*bone, 0, 1);
}

void Skirt::Drape() {
  float left = Raised(*_legs[0]), right = Raised(*_legs[1]);
  Hang(*_bones[0], std::max(0.0f, std::max(left, right)), 0.6f);
  Hang(*_bones[1], std::min(left, right), 0.38f);
}

}  // namespace npc
