#include "game/npc/model/ragdoll.h"

#include <algorithm>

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
constexpr float kRestShare = 0.25f;     // or within so much of the trunk's thickness
constexpr float kRestTime = 0.8f;       // s
constexpr float kAngularDrag = 2.5f;    // stands in for the muscles
constexpr float kFarJump = 1.5f;        // m in one step: the figure was put somewhere else

// For a person of 1.8 m; metres and degrees. The right side is the left one mirrored.
struct PersonLimb {
  Bone bone;
  int parent;  // among the limbs
  float mass;
  float radius, length, center;  // of the capsule, along the bone's y
  Vec3 middle;                   // the turn in the middle of the joint's play
  float swing, twist;            // round that middle; without a twist it is a hinge about x
  const char* area;
};

constexpr PersonLimb Mirrored(PersonLimb left, int parent) {
  left.bone = Bone(int(left.bone) + 3);
  left.parent = parent;
  left.middle = {left.middle.x, -left.middle.y, -left.middle.z};
  return left;
}

constexpr PersonLimb kUpperArm{Bone::LeftUpperArm, 1, 3, 0.07f, 0.32f, -0.13f, {-30, 0, -50}, 85, 50, "Arm"};
constexpr PersonLimb kLowerArm{Bone::LeftLowerArm, 3, 3, 0.065f, 0.4f, -0.19f, {-65, 0, 0}, 65, 0, "Arm"};
constexpr PersonLimb kThigh{Bone::LeftUpperLeg, 0, 8, 0.095f, 0.46f, -0.2f, {-32, 0, -12}, 52, 20, "Leg"};
constexpr PersonLimb kShin{Bone::LeftLowerLeg, 7, 5, 0.08f, 0.5f, -0.22f, {62, 0, 0}, 62, 0, "Leg"};

constexpr PersonLimb kPersonLimbs[] = {
    {Bone::Hips, -1, 12, 0.15f, 0.36f, 0, {}, 0, 0, "Body"},
    {Bone::Spine, 0, 17, 0.16f, 0.46f, 0.22f, {10, 0, 0}, 30, 25, "Body"},
    {Bone::Head, 1, 6, 0.16f, 0.34f, 0.14f, {5, 0, 0}, 35, 45, "Head"},
    kUpperArm,
    kLowerArm,
    Mirrored(kUpperArm, 1),
    Mirrored(kLowerArm, 5),
    kThigh,
    kShin,
    Mirrored(kThigh, 0),
    Mirrored(kShin, 9),
};

BodyPlan PlanOf(Skeleton& skeleton) {
  BodyPlan plan;
  plan.figure = skeleton.GetNode();
  plan.bones = skeleton.All();
  plan.chest = 1, plan.head = 2;
  for (const PersonLimb& limb : kPersonLimbs) {
    const float half = limb.length / 2 - limb.radius;
    LimbPlan& made = plan.limbs.emplace_back();
    made.bone = skeleton.Get(limb.bone);
    made.joint = RestPosition(limb.bone);
    made.parent = limb.parent;
    made.mass = limb.mass;
    made.from = {0, limb.center - half, 0}, made.to = {0, limb.center + half, 0};
    made.radius = limb.radius;
    // The trunk is flat, or he would roll on like a log.
    if (limb.bone == Bone::Hips) made.box = {0.36f, 0.24f, 0.24f};
    if (limb.bone == Bone::Spine) made.box = {0.4f, limb.length, 0.26f};
    made.middle = limb.middle;
    made.swing = limb.swing, made.twist = limb.twist;
    made.area = limb.area;
  }
  return plan;
}

// Of the limb's node, seen from the bone: its y runs along a capsule.
Quat TurnOf(const LimbPlan& plan) {
  Vec3 along = plan.to - plan.from;
  if (plan.box.SqrLength() > 0 || along.Flat().SqrLength() < 1e-6f) return {};
  return Quat::FromToRotation(Vec3::Up(), along.Normalized());
}

engine::Collider& AddShape(Node& node, const LimbPlan& plan, const Quat& turn) {
  Vec3 middle = turn.Inverse() * ((plan.from + plan.to) / 2);
  if (plan.box.SqrLength() > 0) return node.AddComponent<engine::BoxCollider>(plan.box, middle);
  float length = Vec3::Distance(plan.from, plan.to) + 2 * plan.radius;
  return node.AddComponent<engine::CapsuleCollider>(plan.radius, length, middle);
}

engine::Joint& AddJoint(Node& node, const LimbPlan& plan) {
  if (plan.twist > 0) {
    return node.AddComponent<engine::ConeTwistJoint>(Vec3::Up(), plan.swing, plan.swing, plan.twist);
  }
  auto& hinge = node.AddComponent<engine::HingeJoint>(Vec3::Right());
  hinge.SetLimits(-plan.swing, plan.swing);
  return hinge;
}

std::vector<engine::Ref<Node>> BonesBetween(const BodyPlan& plan) {
  std::vector<engine::Ref<Node>> between;
  auto is = [&](const Node& bone) {
    return std::ranges::any_of(plan.limbs, [&](const LimbPlan& limb) { return limb.bone.Get() == &bone; });
  };
  for (const auto& bone : plan.bones) {
    const bool hasLimbBelow =
        std::ranges::any_of(plan.limbs, [&](const LimbPlan& limb) { return limb.bone->IsBelow(*bone); });
    if (!is(*bone) && hasLimbBelow && bone->IsBelow(*plan.limbs[0].bone)) between.push_back(bone);
  }
  return between;
}

}  // namespace

void Ragdoll::Build() {
  if (!_limbs.empty()) return;
  if (_skeleton) _plan = PlanOf(*_skeleton);
  if (_plan.limbs.empty()) throw engine::InvalidOperation("A ragdoll needs a limb.");
  for (const LimbPlan& plan : _plan.limbs) {
    Node& node = Node::Create(plan.bone->name, &GetNode());
    node.SetActive(false);
    node.layer = _layer;
    Limb limb{.bone = plan.bone, .turn = TurnOf(plan)};
    limb.body = &node.AddComponent<engine::RigidBody>(plan.mass);
    limb.body->SetKinematic(true);
    limb.body->SetOnlyReportsContacts(true);
    limb.body->SetInterpolated(false);
    limb.body->SetAngularDrag(kAngularDrag);
    limb.collider = &AddShape(node, plan, limb.turn);
    limb.collider->SetMaterial({.friction = 0.9f});
    if (plan.parent >= 0) {
      const Limb& above = _limbs.at(size_t(plan.parent));
      const Quat back = above.turn.Inverse();
      limb.joint = &AddJoint(node, plan);
      limb.joint->SetEnabled(false);
      limb.joint->SetConnectedBody(above.body);
      limb.joint->SetConnectedAnchor(back * (plan.joint - _plan.limbs[size_t(plan.parent)].joint));
      limb.joint->SetRestTurn(back * Quat::FromEuler(plan.middle) * limb.turn);
    }
    _limbs.push_back(limb);
  }
  _restPlaces.resize(_limbs.size());
  _between = BonesBetween(_plan);
  FitSize();
}

// Colliders and joints take the scale of their node.
void Ragdoll::FitSize() {
  const float size = _plan.figure->Scale().y;
  if (size == _size) return;
  _size = size;
  for (Limb& limb : _limbs) limb.body->GetNode().SetLocalScale(Vec3::One() * size);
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
  FitSize();
  for (Limb& limb : _limbs) {
    limb.body->GetNode().SetPose(limb.bone->Position(), limb.bone->Rotation() * limb.turn);
    limb.body->SetVelocity({});
    limb.body->SetAngularVelocity({});
  }
}

void Ragdoll::FollowBones() {
  if ((_limbs[0].bone->Position() - Pelvis().GetNode().Position()).SqrLength() > kFarJump * kFarJump) {
    return SnapToBones();
  }
  FitSize();
  for (Limb& limb : _limbs) limb.body->MoveTo(limb.bone->Position(), limb.bone->Rotation() * limb.turn);
}

// Only the trunk is moved, the other bones turned: the skin holds together even when a joint gives.
void Ragdoll::PoseBones() {
  _limbs[0].bone->SetPosition(Pelvis().GetNode().Position());
  for (auto& bone : _between) bone->SetLocalRotation({});
  for (Limb& limb : _limbs) limb.bone->SetRotation(limb.body->GetNode().Rotation() * limb.turn.Inverse());
}

void Ragdoll::SetVelocity(Vec3 velocity) {
  for (Limb& limb : _limbs) limb.body->SetVelocity(velocity);
}

void Ragdoll::AddVelocity(Vec3 change) {
  for (Limb& limb : _limbs) limb.body->SetVelocity(limb.body->Velocity() + change);
}

void Ragdoll::Topple(Vec3 change) {
  float feet = _plan.figure->Position().y, head = Head().WorldCenterOfMass().y;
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

bool Ragdoll::IsFrontUp() const {
  return (Pelvis().GetNode().Rotation() * _limbs[0].turn.Inverse()).Forward().y > 0;
}

// On his back a person comes up towards his feet, on his front towards his head.
Vec3 Ragdoll::Facing() const {
  const Quat trunk = Pelvis().GetNode().Rotation() * _limbs[0].turn.Inverse();
  if (!_plan.standsUpright) return trunk.Forward().Flat();
  const Vec3 facing = (IsFrontUp() ? -trunk.Up() : trunk.Up()).Flat();
  return facing.SqrLength() < 0.1f ? trunk.Forward().Flat() : facing;  // he sits
}

// Joints keep each other trembling for ever, so the bodies would never fall asleep by themselves.
void Ragdoll::SleepAtRest() {
  const float rest = std::max(kRestDistance, kRestShare * _plan.limbs[0].radius * _size);
  bool moved = !Pelvis().UsesGravity() || IsAsleep();
  for (size_t i = 0; i < _limbs.size() && !moved; ++i) {
    moved = (_limbs[i].body->WorldCenterOfMass() - _restPlaces[i]).SqrLength() > rest * rest;
  }
  if (moved) {
    for (size_t i = 0; i < _limbs.size(); ++i) _restPlaces[i] = _limbs[i].body->WorldCenterOfMass();
    _restTime = 0;
    return;
  }
  _restTime += engine::TheClock().DeltaTime();
  if (_restTime < kRestTime) return;
  for (Limb& limb : _limbs) limb.body->Sleep();
}

void Ragdoll::OnFixedUpdate() {
  if (!_isPresent || !_plan.figure) return;
  if (_isLimp) {
    SleepAtRest();
  } else if (followsPose) {
    FollowBones();
  }
}

void Ragdoll::OnLateUpdate() {
  if (_isLimp && _plan.figure) PoseBones();
}

}  // namespace npc
