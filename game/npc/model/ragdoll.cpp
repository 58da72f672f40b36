#include "game/npc/model/ragdoll.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/joint.h"
#include "engine/scene/node.h"

namespace npc {

using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kRestDistance = 0.04f;  // m: a limb that stays within it is at rest, however it trembles
constexpr float kRestTime = 0.8f;       // s
constexpr float kAngularDrag = 2.5f;    // stands in for the muscles
constexpr float kFarJump = 1.5f;        // m in one step: the figure was put somewhere else

// For a person of 1.8 m; metres and degrees. The right side is the left one mirrored.
struct LimbPlan {
  Bone bone;
  int parent;  // among the limbs
  float mass;
  float radius, length, center;  // of the capsule, along the bone's y
  Vec3 middle;                   // the turn in the middle of the joint's play
  float swing, twist;            // round that middle; without a twist it is a hinge about x
};

constexpr LimbPlan Mirrored(LimbPlan left, int parent) {
  left.bone = Bone(int(left.bone) + 3);
  left.parent = parent;
  left.middle = {left.middle.x, -left.middle.y, -left.middle.z};
  return left;
}

constexpr LimbPlan kUpperArm{Bone::LeftUpperArm, 1, 3, 0.07f, 0.32f, -0.13f, {-30, 0, -50}, 85, 50};
constexpr LimbPlan kLowerArm{Bone::LeftLowerArm, 3, 3, 0.065f, 0.4f, -0.19f, {-65, 0, 0}, 65, 0};
constexpr LimbPlan kThigh{Bone::LeftUpperLeg, 0, 8, 0.095f, 0.46f, -0.2f, {-32, 0, -12}, 52, 20};
constexpr LimbPlan kShin{Bone::LeftLowerLeg, 7, 5, 0.08f, 0.5f, -0.22f, {62, 0, 0}, 62, 0};

constexpr LimbPlan kPlans[Ragdoll::kLimbs] = {
    {Bone::Hips, -1, 12, 0.15f, 0.36f, 0, {}, 0, 0},
    {Bone::Spine, 0, 17, 0.16f, 0.46f, 0.22f, {10, 0, 0}, 30, 25},
    {Bone::Head, 1, 6, 0.16f, 0.34f, 0.14f, {5, 0, 0}, 35, 45},
    kUpperArm,
    kLowerArm,
    Mirrored(kUpperArm, 1),
    Mirrored(kLowerArm, 5),
    kThigh,
    kShin,
    Mirrored(kThigh, 0),
    Mirrored(kShin, 9),
};

engine::Collider& AddShape(Node& node, const LimbPlan& plan, float size) {
  Vec3 center(0, plan.center * size, 0);
  // The trunk is flat, or he would roll on like a log.
  if (plan.bone == Bone::Hips)
    return node.AddComponent<engine::BoxCollider>(Vec3(0.36f, 0.24f, 0.24f) * size, center);
  if (plan.bone == Bone::Spine) {
    return node.AddComponent<engine::BoxCollider>(Vec3(0.4f, plan.length, 0.26f) * size, center);
  }
  return node.AddComponent<engine::CapsuleCollider>(plan.radius * size, plan.length * size, center);
}

engine::Joint& AddJoint(Node& node, const LimbPlan& plan) {
  if (plan.twist > 0) {
    return node.AddComponent<engine::ConeTwistJoint>(Vec3::Up(), plan.swing, plan.swing, plan.twist);
  }
  auto& hinge = node.AddComponent<engine::HingeJoint>(Vec3::Right());
  hinge.SetLimits(-plan.swing, plan.swing);
  return hinge;
}

}  // namespace

void Ragdoll::Build() {
  if (_limbs[0].body) return;
  float size = _skeleton->GetNode().Scale().y;
  for (size_t i = 0; i < kLimbs; ++i) {
    const LimbPlan& plan = kPlans[i];
    Node& node = Node::Create(engine::NameOf(plan.bone), &GetNode());
    node.SetActive(false);
    node.layer = _layer;
    Limb& limb = _limbs[i];
    limb.bone = plan.bone;
    limb.body = &node.AddComponent<engine::RigidBody>(plan.mass);
    limb.body->SetKinematic(true);
    limb.body->SetOnlyReportsContacts(true);
    limb.body->SetInterpolated(false);
    limb.body->SetAngularDrag(kAngularDrag);
    limb.collider = &AddShape(node, plan, size);
    limb.collider->SetMaterial({.friction = 0.9f});
    if (plan.parent < 0) continue;
    limb.joint = &AddJoint(node, plan);
    limb.joint->SetEnabled(false);
    limb.joint->SetConnectedBody(_limbs[size_t(plan.parent)].body);
    limb.joint->SetConnectedAnchor((RestPosition(plan.bone) - RestPosition(kPlans[plan.parent].bone)) * size);
    limb.joint->SetRestTurn(Quat::FromEuler(plan.middle));
  }
}

void Ragdoll::SetPresent(bool present) {
  Build();
  if (_isPresent == present) return;
  _isPresent = present;
  _restTime = 0;
  if (present && !_isLimp) SnapToBones();
  for (Limb& limb : _limbs) limb.body->GetNode().SetActive(present);
}

void Ragdoll::SetLimp(bool limp) {
  Build();
  if (_isLimp == limp) return;
  _isLimp = limp;
  _restTime = 0;
  if (limp) SnapToBones();
  for (Limb& limb : _limbs) {
    if (limb.joint && !limp) limb.joint->SetEnabled(false);
    limb.body->SetOnlyReportsContacts(!limp);
    limb.body->SetKinematic(!limp);
    limb.body->SetInterpolated(limp);
    limb.body->SetContinuous(limp);
    if (limb.joint && limp) limb.joint->SetEnabled(true);
  }
}

void Ragdoll::SnapToBones() {
  for (Limb& limb : _limbs) {
    const Node& bone = _skeleton->Get(limb.bone);
    limb.body->GetNode().SetPose(bone.Position(), bone.Rotation());
    limb.body->SetVelocity({});
    limb.body->SetAngularVelocity({});
  }
}

void Ragdoll::FollowBones() {
  if ((_skeleton->Get(Bone::Hips).Position() - Pelvis().GetNode().Position()).SqrLength() >
      kFarJump * kFarJump) {
    return SnapToBones();
  }
  for (Limb& limb : _limbs) {
    const Node& bone = _skeleton->Get(limb.bone);
    limb.body->MoveTo(bone.Position(), bone.Rotation());
  }
}

// Only the hips are moved, the other bones turned: the skin holds together even when a joint gives.
void Ragdoll::PoseBones() {
  _skeleton->Get(Bone::Hips).SetPosition(Pelvis().GetNode().Position());
  _skeleton->Get(Bone::Chest).SetLocalRotation({});
  _skeleton->Get(Bone::Neck).SetLocalRotation({});
  for (Limb& limb : _limbs) _skeleton->Get(limb.bone).SetRotation(limb.body->GetNode().Rotation());
}

void Ragdoll::SetVelocity(Vec3 velocity) {
  for (Limb& limb : _limbs) limb.body->SetVelocity(velocity);
}

void Ragdoll::AddVelocity(Vec3 change) {
  for (Limb& limb : _limbs) limb.body->SetVelocity(limb.body->Velocity() + change);
}

void Ragdoll::Topple(Vec3 change) {
  float feet = _skeleton->GetNode().Position().y, head = Head().WorldCenterOfMass().y;
  for (Limb& limb : _limbs) {
    float share = engine::InverseLerp(feet, head, limb.body->WorldCenterOfMass().y);
    limb.body->SetVelocity(limb.body->Velocity() + change * (share * share));
  }
}

void Ragdoll::Flail() {
  constexpr float kFastest = 14;  // rad/s
  for (Limb& limb : _limbs) limb.body->SetAngularVelocity(engine::TheRandom().InsideSphere() * kFastest);
}

void Ragdoll::SetUsesGravity(bool uses) {
  for (Limb& limb : _limbs) limb.body->SetUsesGravity(uses);
}

float Ragdoll::Mass() const {
  float mass = 0;
  for (const Limb& limb : _limbs) mass += limb.body->Mass();
  return mass;
}

Vec3 Ragdoll::CenterOfMass() const {
  Vec3 sum;
  for (const Limb& limb : _limbs) sum += limb.body->WorldCenterOfMass() * limb.body->Mass();
  return sum / Mass();
}

bool Ragdoll::IsFrontUp() const { return Pelvis().GetNode().Forward().y > 0; }

// Joints keep each other trembling for ever, so the bodies would never fall asleep by themselves.
void Ragdoll::SleepAtRest() {
  bool moved = !Pelvis().UsesGravity() || IsAsleep();
  for (size_t i = 0; i < kLimbs && !moved; ++i) {
    moved =
        (_limbs[i].body->WorldCenterOfMass() - _restPlaces[i]).SqrLength() > kRestDistance * kRestDistance;
  }
  if (moved) {
    for (size_t i = 0; i < kLimbs; ++i) _restPlaces[i] = _limbs[i].body->WorldCenterOfMass();
    _restTime = 0;
    return;
  }
  _restTime += engine::TheClock().DeltaTime();
  if (_restTime < kRestTime) return;
  for (Limb& limb : _limbs) limb.body->Sleep();
}

void Ragdoll::OnFixedUpdate() {
  if (!_isPresent || !_skeleton) return;
  if (_isLimp) {
    SleepAtRest();
  } else if (followsPose) {
    FollowBones();
  }
}

void Ragdoll::OnLateUpdate() {
  if (_isLimp && _skeleton) PoseBones();
}

}  // namespace npc
