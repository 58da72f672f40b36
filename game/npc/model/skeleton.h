#pragma once
// The bones that all people share: the player, pedestrians, police. Each is a node named after its bone; in the rest
// pose the arms hang down and nothing is turned.

#include <array>
#include <functional>
#include <vector>

#include "engine/base/object.h"
#include "engine/data/enum.h"
#include "engine/scene/component.h"

namespace npc {

ENGINE_ENUM(Bone, Hips, Spine, Chest, Neck, Head, LeftUpperArm, LeftLowerArm, LeftHand, RightUpperArm,
            RightLowerArm, RightHand, LeftUpperLeg, LeftLowerLeg, LeftFoot, RightUpperLeg, RightLowerLeg,
            RightFoot);
constexpr int kBones = int(Bone::RightFoot) + 1;

// Where a bone turns, from the ground between the feet, for a person of 1.8 m. Metres.
engine::Vec3 RestPosition(Bone bone);
// The bone it hangs on; Hips hang on the figure itself.
Bone ParentOf(Bone bone);

// Sits on the figure's node and knows its bones.
class Skeleton : public engine::Component {
 public:
  // Makes the bones below the node that this is on, as nodes in the rest pose. A template, in which nothing has come
  // to life yet, calls it itself.
  void Build();
  void OnCreated() override { Build(); }
  engine::Node& Get(Bone bone) const;
  std::vector<engine::Ref<engine::Node>> All() const;
  // Meshes are tied to the bones while these rest; afterwards they stand as before.
  void InRestPose(const std::function<void()>& action) const;

 private:
  std::array<engine::Ref<engine::Node>, kBones> _bones;
};

}  // namespace npc
