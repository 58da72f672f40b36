/*
 * Holds a figure in a rig by correcting its bones in the late update, on top of what they hold by
 * then. SetRig ties the figure to a seat and works out how far it ducks, and UnsetRig lets it go.
 * OnLateUpdate first blends in a copied pose, then moves the figure to the pivot, shifts the hips
 * for the trunk, bends arms and legs, and turns the head. That order matters, because each of
 * these steps moves what the later ones start from.
 */
#include "game/player/rigs/rigged_actor.h"

#include "engine/anim/smooth.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/model.h"
#include "engine/scene/node.h"
#include "game/npc/model/person_animator.h"
#include "game/npc/model/skeleton.h"
#include "game/player/rigs/rig_universal.h"

namespace player {

using engine::Node;
using engine::Quat;
using engine::Vec3;
using npc::Bone;
using npc::Skeleton;

namespace {

// Ties the two names a rig uses for an arm or a leg, one for bend goals and one for targets, to
// its three bones.
struct Chain {
  RigChain name;
  RigEffector effector;
  Bone upper, lower, end;
  Vec3 bend;  // where its joint points by itself, as the figure sees it
};
constexpr Chain kChains[] = {{RigChain::LeftArm,
                              RigEffector::LeftHand,
                              Bone::LeftUpperArm,
                              Bone::LeftLowerArm,
                              Bone::LeftHand,
                              {-0.5f, -1, -0.5f}},
                             {RigChain::RightArm,
                              RigEffector::RightHand,
                              Bone::RightUpperArm,
                              Bone::RightLowerArm,
                              Bone::RightHand,
                              {0.5f, -1, -0.5f}},
                             {RigChain::LeftLeg,
                              RigEffector::LeftFoot,
                              Bone::LeftUpperLeg,
                              Bone::LeftLowerLeg,
                              Bone::LeftFoot,
                              {-0.1f, 1, 1}},
                             {RigChain::RightLeg,
                              RigEffector::RightFoot,
                              Bone::RightUpperLeg,
                              Bone::RightLowerLeg,
                              Bone::RightFoot,
                              {0.1f, 1, 1}}};

// By RigEffector, as far as they belong to the trunk.
constexpr Bone kTrunk[] = {Bone::Spine, Bone::LeftUpperArm, Bone::RightUpperArm, Bone::LeftUpperLeg,
                           Bone::RightUpperLeg};

// The item's target must be set; both callers skip items without one.
void TurnLike(Node& bone, const RigItem& item, float weight) {
  float share = item.rotationWeight * weight;
  if (share > 0) bone.SetRotation(Quat::Slerp(bone.Rotation(), item.target->Rotation(), share));
}

// The trunk is stiff: whatever pulls at it moves the hips.
void PlaceTrunk(const Skeleton& bones, const RigSettings& settings, float weight) {
  Node &hips = bones.Get(Bone::Hips), &head = bones.Get(Bone::Head);
  // The head hangs on the trunk and turns with it, so its rotation in the world is kept here and
  // given back at the end, as far as maintainHeadRotation says.
  Quat headBefore = head.Rotation();
  for (const RigItem& item : settings.items) {
    // Hands and feet come after the trunk in RigEffector, so their index is 5 or more and they are
    // left to PlaceLimbs.
    if (size_t(item.effector) >= std::size(kTrunk) || !item.target) continue;
    Node& bone = bones.Get(kTrunk[size_t(item.effector)]);
    // The hips take the whole offset: with a shoulder 0.2 m below its target and weights of 0.5
    // and 1, they rise by 0.1 m. Items work one after another, each from where the last has left
    // the hips.
    hips.SetPosition(hips.Position() +
                     (item.target->Position() - bone.Position()) * (item.positionWeight * weight));
    TurnLike(bone, item, weight);
  }
  head.SetRotation(Quat::Slerp(head.Rotation(), headBefore, settings.maintainHeadRotation));
}

// Starts from the chain's own direction, turned with the figure, and leans towards the goal by its
// weight. At weight 1 the goal alone decides.
Vec3 BendOf(const Chain& chain, const Skeleton& bones, const RigSettings& settings) {
  Vec3 bend = (bones.GetNode().Rotation() * chain.bend).Normalized();
  for (const RigConstraintItem& constraint : settings.constraints) {
    if (constraint.chain != chain.name || !constraint.bendGoal) continue;
    Vec3 toGoal = constraint.bendGoal->Position() - bones.Get(chain.upper).Position();
    bend = Vec3::Lerp(bend, toGoal.Normalized(), constraint.weight);
  }
  return bend;
}

void PlaceLimbs(const Skeleton& bones, const RigSettings& settings, float weight) {
  for (const Chain& chain : kChains) {
    for (const RigItem& item : settings.items) {
      if (item.effector != chain.effector || !item.target) continue;
      engine::Limb limb{bones.Get(chain.upper), bones.Get(chain.lower), bones.Get(chain.end)};
      engine::SolveTwoBones(limb, item.target->Position(), BendOf(chain, bones, settings),
                            item.positionWeight * weight);
      // After the solving, which moves the bones above the hand or foot and could turn it again.
      TurnLike(limb.end, item, weight);
    }
  }
}

// From the seat to the top of his hat.
float SittingHeight(const Skeleton& bones) {
  // With the highest model reaching 2 m at scale 1, the result is 1.2 m. Without a model it is
  // negative, which SetRig clamps to no ducking.
  constexpr float kSeat = 0.8f;  // m above the soles, for whoever stands
  float top = 0;
  for (const auto* clothes : bones.GetNode().GetBelow<engine::SkinnedRenderer>(true)) {
    if (clothes->GetModel()) top = std::max(top, clothes->GetModel()->GetBounds().max.y);
  }
  return (top - kSeat) * bones.GetNode().Scale().y;
}

}  // namespace

// Looked up at first use and kept. As long as none is found the result is null, and the next call
// searches again.
npc::PersonAnimator* RiggedActor::Animator() {
  if (!_animator) _animator = GetNode().GetFirstBelow<npc::PersonAnimator>(true);
  return _animator.Get();
}

Skeleton* RiggedActor::Bones() {
  if (!_skeleton) _skeleton = GetNode().GetFirstBelow<Skeleton>(true);
  return _skeleton.Get();
}

void RiggedActor::SetRig(RigUniversal& rig) {
  // Frees the former seat before the new one is taken.
  UnsetRig();
  _rig = rig;
  rig.Actor = this;
  if (rig.pivot) _lastPosition = rig.pivot->Position();
  // Only who comes hopping is seen sitting down; anybody else would stand through the roof for a moment.
  bool hops = Animator() && Animator()->LoopIndex == Falling;
  // Comes after the look at LoopIndex above, which it overwrites.
  SetLoopIndex(rig.loopIndex);
  if (Animator() && !hops) Animator()->SkipBlend();
  _rigWeight = 1;
  constexpr float kGap = 0.02f, kDeepest = 0.3f;  // m
  // Sitting 1.2 m tall under a roof at 1.05 m, he ducks by 1.2 + 0.02 - 1.05 = 0.17 m. Whoever
  // fits gets 0, and nobody sinks by more than 0.3 m.
  _ducks = rig.headRoom > 0 && Bones()
               ? engine::Clamp(SittingHeight(*Bones()) + kGap - rig.headRoom, 0.0f, kDeepest)
               : 0;
}

void RiggedActor::UnsetRig() {
  // The seat may have been given to somebody else by now, whose entry must stay.
  if (_rig && _rig->Actor == this) _rig->Actor.Clear();
  _rig.Clear();
  _rigWeight = 0;
}

// Moves the figure to the root at once, whatever the weight; the bones follow in the late update
// by _poseWeight.
void RiggedActor::SetPoseRoot(Node& root, float weight) {
  if (!Bones()) return;
  _poser = engine::PoseCopy(Bones()->All(), root);
  _poseWeight = weight;
  Character().SetPose(root.Position(), root.Rotation());
}

void RiggedActor::SetLoopIndex(int index) {
  if (Animator()) Animator()->LoopIndex = index;
}
void RiggedActor::StopAnimation() {
  if (Animator()) Animator()->SetEnabled(false);
}
void RiggedActor::PlayAnimation() {
  if (Animator()) Animator()->SetEnabled(true);
}

void RiggedActor::SetMovementVelocity(float x, float z) {
  float delta = engine::TheClock().DeltaTime();
  if (delta <= 0 || !Animator()) return;
  // The velocity has two components here, so its y holds the z of the movement.
  _currentVelocity = engine::SmoothDamp(_currentVelocity, {x, z}, _velocityRef, VelocitySmooth, delta);
  Animator()->measuresSpeed = false;
  Animator()->VelocityX = _currentVelocity.x;
  Animator()->VelocityZ = _currentVelocity.y;
}

void RiggedActor::Follow() {
  const Node& pivot = *_rig->pivot;
  // Set afresh from the pivot each time, so the ducking doesn't add up from frame to frame.
  Character().SetPose(pivot.Position() - pivot.Up() * _ducks, pivot.Rotation());
  float delta = engine::TheClock().DeltaTime();
  if (!_rig->isVelocityRequired || delta <= 0) return;
  // Turns the way since the last frame into the pivot's own directions: a pivot that faces along x
  // and moves 0.1 m that way in 0.05 s gives z = 2 m/s, which is straight ahead.
  Vec3 velocity = pivot.Rotation().Inverse() * (pivot.Position() - _lastPosition) / delta;
  _lastPosition = pivot.Position();
  SetMovementVelocity(velocity.x, velocity.z);
}

void RiggedActor::OnLateUpdate() {
  // Before the rig, whose targets would otherwise be overwritten by the copied pose.
  if (_poseWeight > 0) _poser.Apply(_poseWeight);
  if (!_rig) return;
  if (_rig->isFollowRequired && _rig->pivot) Follow();
  Skeleton* bones = Bones();
  if (!bones) return;
  if (_rigWeight > 0) {
    // The trunk goes first: it carries shoulders and thighs along, and hands or feet placed before
    // it would be pulled off their targets.
    PlaceTrunk(*bones, _rig->rigSettings, _rigWeight);
    PlaceLimbs(*bones, _rig->rigSettings, _rigWeight);
  }
  // Has its own weight, so the head turns to its target even while the rig's weight is still 0.
  if (const RigHeadSettings& head = _rig->rigHeadSettings; head.HasTarget()) {
    engine::TurnHead(bones->Get(Bone::Head), Character().Rotation(), head.target->Position(), head.weight);
  }
}

}  // namespace player
