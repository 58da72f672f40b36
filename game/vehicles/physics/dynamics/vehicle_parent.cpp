/*
 * Holds the shared state of one vehicle: it takes in the controls, measures motion and ground
 * contact, and decides on burnout, reversing and crashing. Each fixed step copies inherited input,
 * chooses which wheels look for the ground, averages their contacts, reads the motion relative to
 * them and then updates burnout, in that order, as each part uses the one before. A trailer is a
 * vehicle of its own that takes its input from the one that tows it. Contacts with other bodies
 * lead to crash state, sounds and sparks.
 */
#include "game/vehicles/physics/dynamics/vehicle_parent.h"

#include <algorithm>

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/physics/contact.h"
#include "engine/physics/joint.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/vehicles/physics/dynamics/drivetrain/motor.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/dynamics/hover/hover_wheel.h"
#include "game/vehicles/physics/dynamics/wheels/suspension.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"

namespace vehicles {

using engine::Clamp;
using engine::Clamp01;
using engine::Node;
using engine::Quat;
using engine::TheClock;
using engine::Vec3;

namespace {

float ClampAxis(float value) { return Clamp(value, -1.0f, 1.0f); }

scene::EffectsHandler* Effects() {
  return scene::GamePlayHandler::Instance ? scene::GamePlayHandler::Instance->EffectsHandler : nullptr;
}

// How loud a crash is, and how many sparks fly: all there is from 36 km/h on.
float ShareOfFullCrash(float speed) { return Clamp01(speed * 0.1f); }

// A request that was made lasts through the next frame's update, and no longer.
void KeepForOneFrame(bool& pressed, bool& isOld) {
  // The first update after a press merely marks it as old; the second clears both flags.
  if (isOld) pressed = false;
  isOld = pressed;
}

}  // namespace

// Wheels that are told not to cast are skipped in turn by WheelCheckLoop, to spread the rays over
// several steps.
void WheelCheckGroup::SetContact(bool casts) {
  for (Wheel* wheel : wheels) wheel->GetContact = casts;
  for (HoverWheel* wheel : hoverWheels) wheel->getContact = casts;
}

void VehicleParentSettings::Fields(engine::Archive& a) {
  a("accelAxisIsBrake", accelAxisIsBrake)("brakeIsReverse", brakeIsReverse);
  a("burnoutThreshold", burnoutThreshold)("burnoutSpin", burnoutSpin)("burnoutSmoothness", burnoutSmoothness);
  a("suspensionCenterOfMass", suspensionCenterOfMass)("centerOfMassOffset", centerOfMassOffset);
  a("useAutoTensor", useAutoTensor)("canCrash", canCrash)("crashClips", crashClips);
  a("sparksEffectName", sparksEffectName)("towVehicle", towVehicle, engine::MayBeMissing);
  a("cameraDistanceChange", cameraDistanceChange)("cameraHeightChange", cameraHeightChange);
}

// --- inputs --------------------------------------------------------------------------------------------------

void VehicleParent::SetAccel(float value) { accelInput = ClampAxis(value); }
void VehicleParent::SetBrake(float value) {
  // With a shared axis the value passed in is ignored and the negative half of the throttle
  // brakes: -0.6 gives 0.6. SetAccel must therefore be called first.
  brakeInput = accelAxisIsBrake ? -Clamp(accelInput, -1.0f, 0.0f) : ClampAxis(value);
}
void VehicleParent::SetSteer(float value) { steerInput = ClampAxis(value); }
void VehicleParent::SetEbrake(float value) {
  // Once pulled at a standstill, the handbrake holds at 1 even when the value returns to 0.
  // Throttle releases it, and so does the brake where that means reverse.
  bool isParked = holdEbrakePark && velMag < 1 && accelInput == 0 && (brakeInput == 0 || !brakeIsReverse);
  ebrakeInput = isParked && (value > 0 || ebrakeInput > 0) ? 1 : Clamp01(value);
}
void VehicleParent::SetPitch(float value) { pitchInput = ClampAxis(value); }
void VehicleParent::SetYaw(float value) { yawInput = ClampAxis(value); }
void VehicleParent::SetRoll(float value) { rollInput = ClampAxis(value); }

void VehicleParent::InheritInput() {
  const VehicleParent& tower = *inputInherit;
  accelInput = tower.accelInput, brakeInput = tower.brakeInput;
  steerInput = tower.steerInput, ebrakeInput = tower.ebrakeInput;
  pitchInput = tower.pitchInput, yawInput = tower.yawInput, rollInput = tower.rollInput;
}

void VehicleParent::InheritInputOneShot() {
  upshiftPressed = inputInherit->upshiftPressed;
  downshiftPressed = inputInherit->downshiftPressed;
}

// --- life ----------------------------------------------------------------------------------------------------

void VehicleParent::Initialize() {
  // tr doubles as the sign that this has run, so a second call does not register the wheel groups
  // twice.
  if (tr) return;
  tr = &GetNode();
  rb = &tr->Require<engine::RigidBody>();
  SetCenterOfMass();
  RegisterOptimizedWheelGroup();
}

// Needs tr, so Initialize has to come first.
void VehicleParent::OnEnabled() { norm = {tr->Position(), Quat::LookRotation(tr->Up(), tr->Forward())}; }

// Not before the first frame: whoever makes a vehicle puts it in its place afterwards.
void VehicleParent::OnStarted() {
  if (towVehicle) HitchTow();
}

void VehicleParent::HitchTow() {
  newTow = &Node::Build(towVehicle->Key(), nullptr, [&](Node& trailer) {
    towVehicle->build(trailer);
    auto& joint = trailer.Require<engine::Joint>();
    // Places the trailer so that both anchors meet before the joint is connected. With its own
    // anchor at z 2 and the vehicle's at z -2, the trailer stands at z -4 in the vehicle's space.
    trailer.SetPose(tr->ToWorld(joint.ConnectedAnchor() - joint.Anchor()), tr->Rotation());
    joint.SetConnectedBody(rb);
    trailer.Require<VehicleParent>().inputInherit = this;
  });
}

// Lowers the centre of mass by a blend of the wheels' travel, in which later wheels weigh more:
// 0.2, 0.2, 0.3 and 0.3 give 0.275. Rolling wheels must hang below a node with a Suspension.
void VehicleParent::SetCenterOfMass() {
  float lowering = 0;
  size_t count = !suspensionCenterOfMass ? 0 : hover ? hoverWheels.size() : wheels.size();
  for (size_t i = 0; i < count; ++i) {
    float travel = hover ? hoverWheels[i]->hoverDistance
                         : wheels[i]->GetNode().Parent()->Require<Suspension>().suspensionDistance;
    lowering = i == 0 ? travel : (lowering + travel) * 0.5f;
  }
  rb->SetCenterOfMass(centerOfMassOffset - Vec3(0, lowering, 0));
  if (!useAutoTensor) rb->SetInertiaTensor(rb->InertiaTensor());
}

void VehicleParent::OnUpdate() {
  KeepForOneFrame(upshiftPressed, _stopUpshift);
  KeepForOneFrame(downshiftPressed, _stopDownShift);
  // Comes last, so that the tower's request replaces this vehicle's own rather than being cleared
  // with it.
  if (inputInherit) InheritInputOneShot();
}

// --- the step ------------------------------------------------------------------------------------------------

void VehicleParent::OnFixedUpdate() {
  if (_isOptimizedMode) RefreshOptimizedWheelGroups();
  if (inputInherit) InheritInput();
  WheelCheckLoop();
  GetGroundedWheels();
  // A crash lasts until some wheel touches the ground again.
  if (groundedWheels > 0) crashing = false;
  ReadMotion();
  UpdateBurnout();
  // Reverse begins with the brake below 1 m/s forwards and, once the brake is let go, lasts while
  // the vehicle still rolls back. A burnout, which uses the brake too, keeps it from beginning.
  if (brakeIsReverse && brakeInput > 0 && localVelocity.z < 1 && burnout == 0) {
    reversing = true;
  } else if (localVelocity.z >= 0 || burnout > 0) {
    reversing = false;
  }
}

void VehicleParent::GetGroundedWheels() {
  groundedWheels = 0;
  wheelContactsVelocity = {};
  // A running average in the order of the wheels, where each new one counts for half. Hover wheels
  // report no ground velocity, so for them the ground counts as still.
  auto count = [&](size_t index, Vec3 normal, Vec3 groundVelocity) {
    wheelContactsVelocity = index == 0 ? groundVelocity : (wheelContactsVelocity + groundVelocity) * 0.5f;
    wheelNormalAverage = index == 0 ? normal : (wheelNormalAverage + normal).Normalized();
    ++groundedWheels;
  };
  for (size_t i = 0; hover && i < hoverWheels.size(); ++i) {
    if (hoverWheels[i]->grounded) count(i, hoverWheels[i]->contactPoint.normal, {});
  }
  for (size_t i = 0; !hover && i < wheels.size(); ++i) {
    if (wheels[i]->Grounded) count(i, wheels[i]->ContactPoint.normal, wheels[i]->ContactVelocity);
  }
}

void VehicleParent::ReadMotion() {
  Vec3 velocity = rb->Velocity();
  // Local velocity is relative to the ground under the wheels, whereas velMag is relative to the
  // world. Standing on a deck that moves at 20 m/s, the first is 0 and the second 20.
  localVelocity = F::ToLocalDirection(*tr, velocity - wheelContactsVelocity);
  localAngularVel = F::ToLocalDirection(*tr, rb->AngularVelocity());
  sqrVelMag = velocity.SqrLength();
  velMag = std::sqrt(sqrVelMag);
  forwardDir = tr->Forward(), rightDir = tr->Right(), upDir = tr->Up();
  forwardDot = Vec3::Dot(forwardDir, GlobalControl::worldUpDir);
  rightDot = Vec3::Dot(rightDir, GlobalControl::worldUpDir);
  upDot = Vec3::Dot(upDir, GlobalControl::worldUpDir);
  // Looks along the average ground normal, or along the vehicle's own up while it is in the air.
  norm = {tr->Position(), Quat::LookRotation(groundedWheels > 0 ? wheelNormalAverage : upDir, forwardDir)};
}

void VehicleParent::UpdateBurnout() {
  constexpr float kFastest = 5;  // m/s
  // The share of the way covered in one step: 0.02 s at a smoothness of 0.5 gives 0.1, and a
  // smoothness of 1 would freeze the value.
  float rate = TheClock().FixedDeltaTime() * (1 - burnoutSmoothness) * 10;
  // A negative threshold turns burnouts off.
  const bool canSpin = burnoutThreshold >= 0 && groundedWheels > 0 && !hover && !accelAxisIsBrake;
  const bool isFloored = canSpin && accelInput > burnoutThreshold;
  const bool bothPedals = isFloored && brakeInput > burnoutThreshold;
  // With both pedals down PushesInVain is not called, so its clock does not run.
  if (bothPedals || (isFloored && PushesInVain())) {
    // The burnout weakens as the vehicle gets going: at 2 m/s full throttle aims at 0.6, and from
    // 5 m/s on at 0.
    float slowness = 1 - std::min(std::fabs(localVelocity.z), kFastest) / kFastest;
    burnout = engine::Lerp(burnout, std::fabs(accelInput) * slowness, rate);
  } else {
    // Easing alone would never quite reach 0, and reversing waits for exactly that, so small rests
    // are cut off.
    burnout = burnout > 0.01f ? engine::Lerp(burnout, 0, rate) : 0;
  }
  if (!isFloored && _pushTime > 0) burnout = _pushTime = 0;  // at once, or he could not back off yet
  if (engine) burnout *= engine->Health;
}

// What is in its way holds it as its own brakes would.
bool VehicleParent::PushesInVain() {
  constexpr float kStands = 0.6f, kPatience = 0.25f, kPull = 0.1f;  // m/s, s, slip
  float pull = 0;  // of all: whoever turns on the spot drives his two sides against each other
  // Signed slips cancel out: 0.5 on one side and -0.5 on the other sum to 0 and do not count as
  // pushing.
  for (const Wheel* wheel : wheels) pull += wheel->ForwardSlip;
  if (std::fabs(localVelocity.z) > kStands || std::fabs(pull) < kPull) _pushTime = 0;
  // Added even after a reset, so the time is above 0 after any call. UpdateBurnout takes that as
  // the sign to end the burnout at once when the throttle is released.
  _pushTime += TheClock().FixedDeltaTime();
  return _pushTime > kPatience;
}

// --- looking for the ground ----------------------------------------------------------------------------------

bool VehicleParent::CanWheelContact(const engine::Collider& collider) const {
  // Either side can refuse: the vehicle by the layers that its body excludes, and the other body
  // by excluding the vehicle's layer.
  if (rb->ExcludedLayers() & engine::MaskOf(collider.GetNode().layer)) return false;
  const engine::RigidBody* other = collider.AttachedBody();
  return !other || !(other->ExcludedLayers() & engine::MaskOf(tr->layer));
}

bool VehicleParent::CastForGround(Vec3 origin, Vec3 direction, float length, engine::Hit& ground) {
  engine::LayerMask mask = GlobalControl::wheelCastMaskStatic & ~rb->ExcludedLayers();
  size_t count = 0;
  // A full buffer may mean that hits were left out, so it doubles and casts again. It stays that
  // size for later calls. It must start with at least one entry, since doubling 0 would never end
  // the loop.
  while ((count = size_t(engine::ThePhysics().RaycastAll(origin, direction, length, mask, _wheelHits))) ==
         _wheelHits.size()) {
    _wheelHits.resize(count * 2);
  }
  for (const engine::Hit& hit : std::span(_wheelHits).first(count)) {
    // The vehicle's own parts lie in the way of its rays and are passed over; the first hit that
    // is left counts as the ground, so the order of the hits matters.
    if (hit.collider->GetNode().IsBelow(*tr) || !CanWheelContact(*hit.collider)) continue;
    ground = hit;
    return true;
  }
  return false;
}

void VehicleParent::SetMode(bool optimized) {
  _isOptimizedMode = optimized;
  for (Wheel* wheel : wheels) {
    // The rims' sphere colliders are off in optimized mode, and the wheels then rely on their
    // casts.
    if (engine::Collider* rim = wheel->GetSphereCollider()) rim->SetEnabled(!optimized);
  }
  RefreshOptimizedWheelGroups();
}

// Sorts the wheels into axles by pairing each suspension with its opposite one. The list of placed
// wheels keeps a pair from being entered again from its other side. Four paired wheels make two
// groups; with fewer than two groups there is nothing to alternate, so none are kept.
void VehicleParent::RegisterOptimizedWheelGroup() {
  if (wheels.size() < 4) return;
  std::vector<Wheel*> placed;
  for (Suspension* suspension : tr->GetBelow<Suspension>(true)) {
    WheelCheckGroup axle;
    for (Suspension* side : {suspension, suspension->oppositeWheel}) {
      if (!side || !side->wheel || std::ranges::count(placed, side->wheel) > 0) continue;
      axle.wheels.push_back(side->wheel);
      placed.push_back(side->wheel);
    }
    if (!axle.wheels.empty()) _optimizedWheelGroup.push_back(std::move(axle));
  }
  if (_optimizedWheelGroup.size() < 2) _optimizedWheelGroup.clear();
}

bool VehicleParent::CanStaggerWheelContacts() const {
  // In long steps the vehicle travels too far between casts, so all wheels then look for the
  // ground every time.
  return _optimizedWheelGroup.size() >= 2 && TheClock().FixedDeltaTime() <= MaxStaggeredWheelFixedDeltaTime;
}

void VehicleParent::RefreshOptimizedWheelGroups() {
  bool staggers = _isOptimizedMode && CanStaggerWheelContacts();
  // This runs in every optimized step because the step length may change, but it acts only when
  // the answer does.
  if (staggers == _usesStaggeredWheelContacts) return;
  _usesStaggeredWheelContacts = staggers;
  _wheelCheckIndex = 0;
  wheelGroups = staggers ? _optimizedWheelGroup : std::vector<WheelCheckGroup>();
  // Every wheel casts again after a switch in either direction; otherwise those resting at that
  // moment would stay without contact once the staggering ends.
  for (WheelCheckGroup& group : _optimizedWheelGroup) group.Activate();
}

void VehicleParent::WheelCheckLoop() {
  size_t count = wheelGroups.size();
  if (count < 2) return;
  // With two groups, one step activates 0 and rests 1, and the next does the reverse, so each
  // wheel casts every second step.
  wheelGroups[_wheelCheckIndex].Activate();
  wheelGroups[(_wheelCheckIndex + count - 1) % count].Deactivate();
  _wheelCheckIndex = (_wheelCheckIndex + 1) % count;
}

// --- crashes -------------------------------------------------------------------------------------------------

void VehicleParent::OnContactEnter(const engine::Contact& collision) {
  // Contacts with a wheel on the ground are no crash, nor are those up to about 4.5 m/s, whose
  // square is 20.
  if (groundedWheels > 0 || collision.relativeVelocity.SqrLength() <= 20) return;
  const Node& own = collision.collider->GetNode();
  if (own.tag == UndersideTag || own.layer == GlobalControl::ignoreWheelCastLayer) return;
  // Bumping into its own trailer does not count.
  if (newTow && collision.other.node && collision.other.node->IsBelow(*newTow)) return;
  Vec3 direction = collision.relativeVelocity.Normalized();
  for (const engine::ContactPoint& point : collision.points) {
    // A normal within about 37 degrees of the vehicle's up means that it came down on its
    // underside; one nearly at right angles to the motion means that it merely brushed past.
    bool isLanding = Vec3::Dot(point.normal, upDir) > 0.8f,
         isGraze = Vec3::Dot(point.normal, direction) <= 0.2f;
    if (isLanding || isGraze) continue;
    // canCrash governs the state alone; sound and sparks follow for each point that passes,
    // whether or not the vehicle can crash.
    crashing = canCrash;
    if (playCrashSounds) PlayCrashSound(collision.relativeVelocity.Length());
    if (playCrashSparks && NeedSparksEffects()) {
      PlaySparksEffects(point.point, Quat::LookRotation(direction, point.normal),
                        collision.relativeVelocity.Length());
    }
  }
}

void VehicleParent::PlayCrashSound(float speed) {
  if (!crashSnd || crashClips.empty()) return;
  crashSnd->PlayOneShot(crashClips[size_t(engine::TheRandom().Range(0, int(crashClips.size())))],
                        ShareOfFullCrash(speed));
}

bool VehicleParent::NeedSparksEffects() const {
  return sparksEffectName != core::EffectName::None && Effects();
}

void VehicleParent::PlaySparksEffects(Vec3 position, const Quat& rotation, float speed) {
  if (NeedSparksEffects())
    Effects()->PlayEffect(sparksEffectName, position, rotation, ShareOfFullCrash(speed));
}

void VehicleParent::StopCar(float time) { StartCoroutine(SlowDown(time)); }

engine::Routine VehicleParent::SlowDown(float time) {
  Vec3 initial = rb->Velocity();
  // Each frame sets the speed anew from the initial one, whatever else acted on the body: halfway
  // through the time it is half. A time of 0 skips the loop, and with it the division, and stops
  // the vehicle at once.
  for (float elapsed = 0; elapsed < time; elapsed += TheClock().DeltaTime()) {
    rb->SetVelocity(Vec3::Lerp(initial, {}, elapsed / time));
    co_yield engine::Wait::Frame();
  }
  // The loop ends before its share reaches 1, so the last rest of speed is removed here.
  rb->SetVelocity({});
}

}  // namespace vehicles
