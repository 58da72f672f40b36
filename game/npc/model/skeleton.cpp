#include "game/npc/model/skeleton.h"

#include "engine/scene/node.h"
#include "game/npc/model/skirt.h"

namespace npc {

using engine::Vec3;

engine::Vec3 RestPosition(Bone bone) {
  static constexpr Vec3 positions[kBones] = {
      {0, 0.93f, 0},       {0, 1.02f, 0},       {0, 1.2f, 0},        {0, 1.42f, 0},      {0, 1.5f, 0.01f},
      {-0.235f, 1.36f, 0}, {-0.265f, 1.09f, 0}, {-0.275f, 0.85f, 0}, {0.235f, 1.36f, 0}, {0.265f, 1.09f, 0},
      {0.275f, 0.85f, 0},  {-0.095f, 0.88f, 0}, {-0.098f, 0.48f, 0}, {-0.1f, 0.09f, 0},  {0.095f, 0.88f, 0},
      {0.098f, 0.48f, 0},  {0.1f, 0.09f, 0}};
  return positions[size_t(bone)];
}

Bone ParentOf(Bone bone) {
  switch (bone) {
    case Bone::LeftUpperArm:
    case Bone::RightUpperArm:
      return Bone::Chest;
    case Bone::LeftUpperLeg:
    case Bone::RightUpperLeg:
    case Bone::Hips:
      return Bone::Hips;
    default:
      return Bone(int(bone) - 1);
  }
}

void Skeleton::Build() {
  if (_bones[0]) return;
  for (int i = 0; i < kBones; ++i) {
    Bone bone = Bone(i), parent = ParentOf(bone);
    engine::Node* above = bone == Bone::Hips ? &GetNode() : &Get(parent);
    engine::Node& node = engine::Node::Create(std::string(engine::NameOf(bone)), above);
    node.SetLocalPosition(RestPosition(bone) - (bone == Bone::Hips ? Vec3() : RestPosition(parent)));
    _bones[size_t(i)] = &node;
  }
  GetNode().AddComponent<Skirt>(*this);
}

engine::Node& Skeleton::Get(Bone bone) const { return *_bones[size_t(bone)]; }

std::vector<engine::Ref<engine::Node>> Skeleton::All() const { return {_bones.begin(), _bones.end()}; }

void Skeleton::InRestPose(const std::function<void()>& action) const {
  std::array<engine::Pose, kBones> before;
  for (size_t i = 0; i < kBones; ++i) {
    before[i] = {_bones[i]->LocalPosition(), _bones[i]->LocalRotation()};
    Bone bone = Bone(i);
    Vec3 from = bone == Bone::Hips ? Vec3() : RestPosition(ParentOf(bone));
    _bones[i]->SetLocalPose(RestPosition(bone) - from, {});
  }
  action();
  for (size_t i = 0; i < kBones; ++i) _bones[i]->SetLocalPose(before[i].position, before[i].rotation);
}

}  // namespace npc
