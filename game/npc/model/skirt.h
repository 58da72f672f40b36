#pragma once

#include <array>

#include "engine/base/object.h"
#include "engine/scene/component.h"
#include "game/npc/model/skeleton.h"

namespace npc {

// Two more bones for cloth, before and behind the legs: a skirt goes where they push it, and lies on the lap of
// whoever sits. In meshes their numbers follow those of the body.
constexpr Bone kSkirtFront = Bone(kBones), kSkirtBack = Bone(kBones + 1);

// Sits on the skeleton's node.
class Skirt : public engine::Component {
 public:
  explicit Skirt(const Skeleton& skeleton);

  const std::array<engine::Ref<engine::Node>, 2>& Bones() const { return _bones; }
  void Rest();
  void Drape();

  void OnLateUpdate() override { Drape(); }
  int UpdateOrder() const override { return 100; }  // after ragdolls and rigs have moved the legs

 private:
  std::array<engine::Ref<engine::Node>, 2> _bones;
  std::array<engine::Ref<engine::Node>, 2> _legs;
  std::array<engine::Quat, 3> _drapedFor;  // how both legs and the hips were turned
};

}  // namespace npc
