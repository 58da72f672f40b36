#include "game/npc/model/skirt.h"

#include <algorithm>
#include <cmath>

#include "engine/math/measures.h"
#include "engine/scene/node.h"

namespace npc {

using engine::Quat;
using engine::Vec3;

namespace {

struct Way {
  float raised;  // degrees, forwards
  float aside;   // share of its length
};
Way WayOf(const engine::Node& leg) {
  Vec3 down = leg.LocalRotation() * -Vec3::Up();
  return {std::atan2(down.z, -down.y) * engine::kRadToDeg, std::fabs(down.x)};
}

void Hang(engine::Node& bone, float raised, float flattest, float aside, float pressed) {
  constexpr float kSeated = 70;  // degrees from which on it lies flat on the legs
  float depth = std::lerp(1.0f, flattest, engine::Clamp01(std::max(raised / kSeated, pressed * 0.6f)));
  bone.SetLocalRotation(Quat::FromEuler(-raised, 0, 0));
  bone.SetLocalScale({1 + aside, 1, depth});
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
  _drapedFor = {};
  for (auto& bone : _bones) Hang(*bone, 0, 1, 0, 0);
}

void Skirt::Drape() {
  // Nobody moves the legs of those whom nobody sees.
  const std::array turns{_legs[0]->LocalRotation(), _legs[1]->LocalRotation(),
                         _legs[0]->Parent()->Rotation()};
  if (turns == _drapedFor) return;
  _drapedFor = turns;
  Way left = WayOf(*_legs[0]), right = WayOf(*_legs[1]);
  float aside = std::max(left.aside, right.aside);
  // Whoever lies presses it flat.
  float faceUp = _bones[0]->Parent()->Forward().y;
  Hang(*_bones[0], std::max({0.0f, left.raised, right.raised}), 0.6f, aside, -faceUp);
  Hang(*_bones[1], std::min(left.raised, right.raised), 0.38f, aside, faceUp);
}

}  // namespace npc
