#include "engine/anim/ik.h"

#include "engine/scene/node.h"

namespace engine {
namespace {

// A limb that is quite straight or quite folded has no side to bend to.
constexpr float kSlack = 1e-3f;  // m

// The shortest turn that makes the bone's child lie in the direction of `to`.
void Aim(Node& bone, const Node& child, Vec3 to) {
  Vec3 from = bone.Position();
  bone.SetRotation((Quat::FromToRotation(child.Position() - from, to - from) * bone.Rotation()).Normalized());
}

// Of length 1, at right angles to `axis`, and as near to `wish` as that allows.
Vec3 Across(Vec3 axis, Vec3 wish) {
  for (Vec3 direction : {wish, Vec3::Forward(), Vec3::Up()}) {
    if (Vec3 across = Vec3::ProjectOnPlane(direction, axis).Normalized(); across != Vec3()) return across;
  }
  return Vec3::Right();
}

}  // namespace

void SolveTwoBones(const Limb& limb, Vec3 target, Vec3 bend, float weight) {
  Vec3 root = limb.upper.Position(), axis = (target - root).Normalized();
  float first = Vec3::Distance(root, limb.lower.Position());
  float second = Vec3::Distance(limb.lower.Position(), limb.end.Position());
  if (weight <= 0 || axis == Vec3() || first <= kSlack || second <= kSlack) return;

  // The joint lies where the spheres around the root and around the end meet.
  float reach =
      Clamp(Vec3::Distance(root, target), std::fabs(first - second) + kSlack, first + second - kSlack);
  float along = (first * first - second * second + reach * reach) / (2 * reach);
  float aside = std::sqrt(std::max(0.0f, first * first - along * along));

  Quat upperBefore = limb.upper.LocalRotation(), lowerBefore = limb.lower.LocalRotation();
  Aim(limb.upper, limb.lower, root + axis * along + Across(axis, bend) * aside);
  Aim(limb.lower, limb.end, root + axis * reach);
  if (weight >= 1) return;
  limb.upper.SetLocalRotation(Quat::Slerp(upperBefore, limb.upper.LocalRotation(), weight));
  limb.lower.SetLocalRotation(Quat::Slerp(lowerBefore, limb.lower.LocalRotation(), weight));
}

void TurnHead(Node& head, const Quat& body, Vec3 target, float weight, float mostDegrees) {
  Vec3 direction = (target - head.Position()).Normalized();
  if (weight <= 0 || direction == Vec3()) return;
  Quat looking = Quat::RotateTowards(body, Quat::LookRotation(direction, body.Up()), mostDegrees);
  head.SetRotation(Quat::Slerp(head.Rotation(), looking, Clamp01(weight)));
}

PoseCopy::PoseCopy(const std::vector<Ref<Node>>& bones, const Node& sourceRoot) {
  for (const Ref<Node>& bone : bones) {
    if (Node* source = bone ? sourceRoot.FindBelow(bone->name) : nullptr) _pairs.push_back({bone, source});
  }
}

void PoseCopy::Apply(float weight) const {
  for (const auto& [bone, source] : _pairs) {
    if (!bone || !source) continue;
    bone->SetLocalPose(Vec3::Lerp(bone->LocalPosition(), source->LocalPosition(), weight),
                       Quat::Slerp(bone->LocalRotation(), source->LocalRotation(), Clamp01(weight)));
  }
}

}  // namespace engine
