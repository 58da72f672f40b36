/*
 * Poses the robot by formulas: the name of a motion picks the formula, and the share of it that
 * has played is the phase. OnUpdate chooses the motion of the legs and its speed, OnAnimate adds
 * the poses of the legs' layer and the action layer, and Show turns the sum into joint angles.
 * Poses are offsets from standing at ease, which is why they can be scaled, blended and added.
 */
#include "game/vehicles/features/warrobot/robot_animator.h"

#include <utility>

#include "engine/anim/motion_player.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/render/mesh_renderer.h"
#include "game/vehicles/features/warrobot/war_robot_controller.h"
#include "game/vehicles/model/robot.h"

namespace vehicles::warrobot {

using engine::kPi;
using engine::Lerp;
using engine::Node;
using engine::Quat;
using engine::Vec2;
using engine::Vec3;
using Limbs = RobotLimbs;

// All 0 is standing at ease. Metres and degrees.
struct RobotAnimator::Pose {
  std::array<Vec2, 2> feet;  // ahead and up
  float crouch = 0;
  float lean = 0, sway = 0;  // of the trunk, forwards and to the left
  float recoil = 0;

  Pose operator+(const Pose& o) const {
    return {{feet[0] + o.feet[0], feet[1] + o.feet[1]},
            crouch + o.crouch,
            lean + o.lean,
            sway + o.sway,
            recoil + o.recoil};
  }
  Pose operator*(float share) const {
    return {{feet[0] * share, feet[1] * share}, crouch * share, lean * share, sway * share, recoil * share};
  }
};

namespace {

using Pose = RobotAnimator::Pose;

constexpr const char *kWalk = "Walk", *kRun = "Run", *kAir = "Air";
constexpr float kFade = 0.15f;   // seconds from one to the next
constexpr float kStride = 1.6f;  // m that a foot goes back while it is down

// A cycle begins as the left foot comes down.
struct Gait {
  float stance;  // share of the cycle for which a foot is down
  float lift, crouch, bob, lean;
  // A walk with a cycle of 1 s has its foot down for 0.5 s, and so fits 1.6 / 0.5 = 3.2 m/s.
  float Speed(float cycleSeconds) const { return kStride / (stance * cycleSeconds); }  // m/s, without sliding
};
// With a stance of 0.34 and the feet half a cycle apart, a run has both in the air from 0.34 to
// 0.5 and again from 0.84 to 1.
constexpr Gait kWalking{0.5f, 0.32f, 0.1f, 0.05f, 2}, kRunning{0.34f, 0.55f, 0.14f, -0.08f, 8};

// While down, the foot goes back evenly from 0.8 m ahead to 0.8 m behind, as the ground does under
// the robot. The swing brings it forward in an arc that begins and ends at these same points, so
// the cycle has no jump. Walking, it is highest at phase 0.75, with 0.32 m.
Vec2 FootOf(const Gait& gait, float phase) {
  if (phase < gait.stance) return {Lerp(kStride / 2, -kStride / 2, phase / gait.stance), 0};
  float swing = (phase - gait.stance) / (1 - gait.stance);
  return {-std::cos(swing * kPi) * kStride / 2, std::sin(swing * kPi) * gait.lift};
}

// Walking it is highest over its standing leg, running it is lowest there.
Pose Stride(const Gait& gait, float phase) {
  // This is 1 in the middle of a stance and has two waves in a cycle, one for each leg. A walk
  // crouches 0.05 m at phase 0.25 and 0.15 m at phase 0.
  float overLeg = std::cos((phase - gait.stance / 2) * 4 * kPi);
  return {.feet = {FootOf(gait, phase), FootOf(gait, engine::Repeat(phase + 0.5f, 1))},
          .crouch = gait.crouch - gait.bob * overLeg,
          .lean = gait.lean,
          .sway = 3 * std::sin(phase * 2 * kPi)};
}

// The right foot goes up, comes down as the blast goes off, and the whole robot sinks into it.
Pose Stomp(float share) {
  constexpr float kImpact = 0.27f;
  if (share < kImpact) {
    // The power makes the rise slower than the fall: the foot is highest at a share of about 0.175
    // and down again at 0.27. There both halves of the stomp are at 0, so they join without a
    // jump.
    float up = std::sin(std::pow(share / kImpact, 1.6f) * kPi);
    return {.feet = {Vec2(), Vec2(0.5f, 0.95f) * up}, .lean = -10 * up, .sway = 7 * up};
  }
  // The root does the opposite: the robot sinks fast, is lowest at a share of about 0.45, and
  // rises slowly.
  float down = std::sin(std::sqrt((share - kImpact) / (1 - kImpact)) * kPi);
  return {.crouch = 0.5f * down, .lean = 14 * down};
}

Pose PoseOf(const engine::PlayingMotion& playing) {
  // A layer that plays nothing adds nothing to the sum.
  if (!playing.motion) return {};
  const std::string& name = playing.motion->name;
  float share = playing.Share();
  if (name == kWalk) return Stride(kWalking, share);
  if (name == kRun) return Stride(kRunning, share);
  if (name == kAir) return {.feet = {Vec2(0.45f, 0.45f), Vec2(-0.4f, 0.2f)}, .lean = -4};
  if (name == animation::kShootAoe) return Stomp(share);
  // The kick is strongest after a quarter of the motion, 0.22 m back, and then dies away slowly.
  if (name == animation::kShootPrimary)
    return Pose{.lean = -5, .recoil = 0.22f} * std::sin(std::sqrt(share) * kPi);
  return {.crouch = 0.025f * (1 - std::cos(share * 2 * kPi))};  // it breathes
}

Pose PoseOf(const engine::MotionLayer& layer) {
  return PoseOf(layer.before) * (1 - layer.blend) + PoseOf(layer.now) * layer.blend;
}

Node& AddLimb(const char* name, Node& parent, Vec3 joint, const engine::ModelRef& model) {
  Node& node = Node::Create(name, &parent);
  node.SetLocalPosition(joint);
  node.AddComponent<engine::MeshRenderer>(model);
  return node;
}

}  // namespace

// Thigh, shin and foot hang from each other, so a turn of one joint carries all that is below it.
// The limbs must exist before Show, which poses them once here, ahead of the first frame.
RobotAnimator::RobotAnimator(const WarRobotController& robot, engine::MotionPlayer& motions, Node& trunk)
    : _robot(robot), _motions(motions), _trunk(trunk) {
  const Limbs& limbs = TheRobotLimbs();
  _pelvis = &AddLimb("Pelvis", motions.GetNode(), {}, limbs.pelvis);
  for (size_t i = 0; i < _legs.size(); ++i) {
    Leg& leg = _legs[i];
    leg.thigh = &AddLimb("Thigh", *_pelvis, {i == 0 ? -Limbs::kHipX : Limbs::kHipX, 0, 0}, limbs.thigh);
    leg.shin = &AddLimb("Shin", *leg.thigh, {0, -Limbs::kThigh, 0}, limbs.shin);
    leg.foot = &AddLimb("Foot", *leg.shin, {0, -Limbs::kShin, 0}, limbs.foot);
    leg.foot->Require<engine::MeshRenderer>().contactShade = 0.9f;
  }
  Show({});
}

void RobotAnimator::OnCreated() { _motions.OnMark.Add(this, &RobotAnimator::PlayFootstepSound); }

// Any mark but "Left" counts as the right foot. The foot's node is at the ankle, so the place on
// the ground is found by going down from there.
void RobotAnimator::PlayFootstepSound(const std::string& mark) {
  const Leg& leg = _legs[mark == "Left" ? 0 : 1];
  onFootstepAnimationEvent(leg.foot->Position() - Vec3::Up() * Limbs::kAnkleHeight);
}

void RobotAnimator::OnUpdate() {
  if (!_motions.IsEnabled()) return;
  PlayerState state = _robot.State();
  // A step off a kerb is no flight.
  bool flies = !_robot.IsGrounded() && _robot.collisions.FallingTime() > kFade;
  bool walks = _motions.GetFloat(animation::kSpeed) > 0 && state != PlayerState::idle;
  bool runs = _motions.GetBool(animation::kRunning);
  // Flight goes before all else, and standing before the choice of a gait.
  const char* name = flies ? kAir : !walks ? animation::kIdle : runs ? kRun : kWalk;
  _motions.Keep(name, {.fade = kFade});

  float speed = _robot.PlayerVelocity().Flat().Length();
  // The motion plays faster or slower until its feet keep up with the ground: at 4.8 m/s, a walk
  // with a cycle of 1 s plays 1.5 times as fast.
  float pace = speed / (runs ? kRunning : kWalking).Speed(_motions.LengthOf(name));
  // Legs that walk never play slower than half the power, or they would creep at a low speed.
  float slowest = _motions.GetFloat(animation::kPower) / 2;
  _motions.SetLayerSpeed(animation::kLegsLayer, walks && !flies ? std::max(pace, slowest) : 1);
}

void RobotAnimator::OnAnimate() {
  const engine::Color paint =
      _trunk.Require<engine::MeshRenderer>().tint;  // he may have bought it in another one
  for (const Leg& leg : _legs) leg.shin->Require<engine::MeshRenderer>().tint = paint;
  bool wasAtEase = std::exchange(_isAtEase, !_motions.IsEnabled());
  if (_isAtEase) {
    // It is posed once as the motions go off, and then left alone until they are on again.
    if (!wasAtEase) Show({});
    return;
  }
  Pose pose = PoseOf(_motions.Layer(animation::kLegsLayer)) + PoseOf(_motions.Layer(animation::kActionLayer));
  if (_motions.GetBool(animation::kShootSecondary)) {
    constexpr float kShudder = 32;  // radians a second
    // It shakes between 0 and 0.08 m backwards, about five times a second, on top of what the
    // layers give.
    pose.recoil += 0.04f * (1 + std::sin(engine::TheClock().Time() * kShudder));
  }
  Show(pose);
}

void RobotAnimator::Show(const Pose& pose) {
  float hips = Limbs::kHipHeight - pose.crouch;
  _pelvis->SetLocalPosition({0, hips, 0});
  _trunk.SetLocalPose({0, hips, -pose.recoil}, Quat::FromEuler(pose.lean, 0, pose.sway));
  for (size_t i = 0; i < _legs.size(); ++i) {
    // The feet are placed from the ground, not from the hips: a crouch shortens the reach and so
    // bends the knees, while the feet stay where they are.
    Limbs::Bend bend = Limbs::Reach(pose.feet[i].x, hips - Limbs::kAnkleHeight - pose.feet[i].y);
    _legs[i].thigh->SetLocalRotation(Quat::FromEuler(bend.hip, 0, 0));
    _legs[i].shin->SetLocalRotation(Quat::FromEuler(bend.knee, 0, 0));
    // It undoes the turns of the two joints above, which keeps the sole level.
    _legs[i].foot->SetLocalRotation(Quat::FromEuler(-bend.hip - bend.knee, 0, 0));
  }
}

}  // namespace vehicles::warrobot
