/*
 * Moves a boat by forces on its rigid body and, on the beach or while it sinks, by cutting its
 * velocity. OnFixedUpdate is the main path: it slows a beached hull, lets the effects look for
 * impacts and applies buoyancy, then goes on to resistance, capsizing and the engine only if a
 * float point is under water. The flags for sinking, capsized and flipping decide how far a step
 * gets; damage, a health reset, CheckCapsize and the Flip coroutine switch them. RunEngine and
 * Turn read the input, while horn, siren and reset arrive through handlers that SetInput attaches.
 */
#include "game/vehicles/physics/boats/boat_controller.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/features/input/i_vehicle_input.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"
#include "game/vehicles/model/vehicle_model.h"
#include "game/vehicles/physics/boats/boat_navigation.h"
#include "game/world/city/natural_ground.h"

namespace vehicles {

using engine::Clamp01;
using engine::Quat;
using engine::TheClock;
using engine::Vec3;
using scene::WaterLevel;

namespace {

constexpr auto kAsAcceleration = engine::ForceMode::Acceleration;
constexpr float kMetersPerSecondToKmh = 3.6f;
constexpr float kEngineMaxRpm = 6000;
constexpr float kReverseThrustPercent = 0.6f;
constexpr float kFullTurnSpeedPercent = 0.3f;  // of the top speed
constexpr float kReverseTurnSpeed = -0.5f;     // m/s: below it the steering is mirrored
constexpr float kResetLift = 1;                // m
constexpr float kFlipAttemptsResetTime = 10;   // s
constexpr float kAirUprightPercent = 0.35f;
// The square of 0.2 m/s, to be compared with a squared length.
constexpr float kSettledSpeedSqr = 0.04f;

void SetBeacons(engine::Node& boat, bool areOn) {
  for (VehicleModel* model : boat.GetBelow<VehicleModel>(true)) model->SetSiren(areOn);
}

}  // namespace

BoatController::BoatController(VehicleBuild& build, const BoatSettings& settings)
    : BodyVehicle(build), settings(settings) {
  // A tensor of about zero counts as not tuned, and then the body keeps its centre of mass too,
  // even if one is given here.
  const BoatMassSettings& mass = settings.massDistribution;
  if (mass.inertiaTensor.SqrLength() < 1e-10f) return;
  body.SetCenterOfMass(mass.centerOfMass);
  body.SetInertiaTensor(mass.inertiaTensor);
}

void BoatController::OnCreated() {
  // BoatEffects sizes its record of float points from view, so view must be filled before this
  // runs.
  _effects.emplace(*this);
  _damage = GetNode().GetComponent<scene::IDamage>();
  if (!_damage) return;
  _damage->OnDamaged.Add(this, [this] { _health = PowerAtHealth(_damage->GetHealthPercent()); });
  _damage->OnDead.Add(this, [this] { _isSinking = true, _sinkTime = 0; });
  _damage->OnReset.Add(this, &BoatController::OnHealthReset);
}

void BoatController::OnDestroyed() {
  if (_effects) _effects->Dispose();
}

void BoatController::OnHealthReset() {
  _health = _damage->GetHealthPercent();
  _isSinking = _isCapsized = false;
  _sinkTime = _upsideDownTime = 0;
  _flipAttempts = 0;
  ResetNitro();
}

void BoatController::SetInput(IVehicleInput* input) {
  // Setting the same input twice must not attach the handlers twice.
  if (_input == input) return;
  if (_input) {
    _input->ResetVehicle.Remove(this, &BoatController::OnResetVehicle);
    _input->ActivateHorn.Remove(this, &BoatController::OnHorn);
    _input->ActivateSiren.Remove(this, &BoatController::ShowBeacons);
    _input->DeactivateSiren.Remove(this, &BoatController::HideBeacons);
  }
  if (input) {
    input->ResetVehicle.Add(this, &BoatController::OnResetVehicle);
    input->ActivateHorn.Add(this, &BoatController::OnHorn);
    input->ActivateSiren.Add(this, &BoatController::ShowBeacons);
    input->DeactivateSiren.Add(this, &BoatController::HideBeacons);
    HideBeacons();
  }
  _input = input;
  // Only RunEngine writes the throttle, and it needs an input. Without this the gear display would
  // keep the last driver's value.
  _throttle = 0;
}

// They go on flashing while the crew is on deck, until somebody takes the wheel.
void BoatController::ShowBeacons() { SetBeacons(GetNode(), true); }
void BoatController::HideBeacons() { SetBeacons(GetNode(), false); }

void BoatController::SetPreviewMode() {
  body.SetKinematic(true);
  for (auto* particles : GetNode().GetBelow<engine::ParticleSystem>(true)) {
    particles->emissionMultiplier = 0;
    particles->Clear();
  }
  SetEnabled(false);
}

// A negative amount spends nitro, as RunEngine does. The tank stays within 0 to 1, while listeners
// get it as 0 to 100.
void BoatController::AddNitro(float amount) {
  _nitroAmount = Clamp01(_nitroAmount + amount);
  OnNitroChanged(GetPowerShift());
}

float BoatController::GetSpeed() const { return body.Velocity().Length() * kMetersPerSecondToKmh; }
// Follows the speed alone, not the throttle: half the top speed gives 3000 rpm, and a boost beyond
// the top speed still gives 6000.
float BoatController::GetMotorRpm() const {
  return Clamp01(GetSpeed() / settings.engine.maxSpeed) * kEngineMaxRpm;
}
float BoatController::Uprightness() const { return body.Rotation().Up().y; }

void BoatController::OnHorn() {
  if (_effects) _effects->SoundHorn();
}

void BoatController::OnUpdate() { _effects->UpdateFrame(TheClock().DeltaTime()); }

// --- in the water ---

bool BoatController::HasSettled() const {
  // A wreck is left alone once its lift has faded out completely and it has all but stopped;
  // OnFixedUpdate then skips it.
  return _isSinking && _sinkTime >= settings.sinking.buoyancyFadeTime &&
         body.Velocity().SqrLength() < kSettledSpeedSqr;
}

void BoatController::OnFixedUpdate() {
  // Cleared first, so that a step which returns early never leaves the boost on. Only RunEngine
  // sets it again.
  _isBoosting = false;
  if (!WaterLevel::IsKnown() || HasSettled()) return;
  const float seconds = TheClock().FixedDeltaTime();
  // The flag is used up here; OnContactStay has to raise it again for the next step to brake as
  // well.
  if (std::exchange(_isAground, false)) DigIn(seconds);
  _effects->DetectImpacts();
  if (_isSinking) _sinkTime += seconds;
  // A sinking boat loses its lift evenly: with a fade time of 4 s, three quarters are left after 1
  // s.
  const float submerged =
      ApplyBuoyancy(_isSinking ? 1 - Clamp01(_sinkTime / settings.sinking.buoyancyFadeTime) : 1);
  _isInWater = submerged > 0;
  // In the air it is only helped to land level, with a weaker torque. A sinking, capsized or
  // flipping boat tumbles freely.
  if (!_isInWater) {
    if (!_isSinking && !_isCapsized && !_isFlipping) ApplyUprightTorque(kAirUprightPercent);
    return;
  }

  ApplyWaterResistance(submerged);
  if (_isSinking) return ApplySinkingPull();
  if (_isFlipping) return;
  // Runs for a capsized boat too, and so before the flag is tested. That keeps the upside-down
  // clock going, which makes OnCapsized repeat. The flags are read afterwards because this call
  // can change them.
  CheckCapsize(seconds);
  if (_isCapsized || _isFlipping) return;
  ApplyUprightTorque(1);
  if (_input && Uprightness() > settings.capsize.minEngineUpright) RunEngine(seconds);
}

// Each float point carries an equal share of the mass and gives up to twice the lift that its
// share weighs. At rest, with all points equally deep, the hull therefore balances at half of
// fullLiftDepth: 0.3 m if that is 0.6 m. Once a sinking boat's liftScale is below one half, even
// full depth can't hold it.
float BoatController::ApplyBuoyancy(float liftScale) {
  if (view.floatPoints.empty()) return 0;
  const BoatBuoyancySettings& buoyancy = settings.buoyancy;
  const float water = WaterLevel::Height() + buoyancy.waterLineOffset;
  const float share = body.Mass() / float(view.floatPoints.size());
  const float fullLift = 2 * -engine::ThePhysics().Gravity().y * liftScale;
  int submerged = 0;
  for (Vec3 local : view.floatPoints) {
    const Vec3 point = GetNode().ToWorld(local);
    const float depth = water - point.y;
    if (depth <= 0) continue;
    // The second term works against the point's own vertical speed, which stops the hull from
    // bobbing. It doesn't fade with liftScale, so it also slows a sinking boat.
    const float lift = fullLift * Clamp01(depth / buoyancy.fullLiftDepth) -
                       body.PointVelocity(point).y * buoyancy.verticalDamping;
    // Pushing at the point and not at the centre of mass is what makes the hull pitch and roll
    // with uneven depths.
    body.AddForceAtPosition(Vec3::Up() * (lift * share), point);
    ++submerged;
  }
  return float(submerged) / float(view.floatPoints.size());
}

void BoatController::ApplyWaterResistance(float submerged) {
  const Vec3 velocity = body.Velocity();
  const Vec3 sideways = Vec3::Project(velocity, body.Rotation().Right());
  // Sideways motion is slowed by both terms, forward motion only by the first. This is what makes
  // the boat follow its bow in a bend.
  const Vec3 drag = velocity.Flat() * settings.buoyancy.waterDrag + sideways * settings.engine.lateralGrip;
  body.AddForce(drag * -submerged, kAsAcceleration);
  body.AddTorque(body.AngularVelocity() * (-settings.buoyancy.waterAngularDrag * submerged), kAsAcceleration);
}

void BoatController::ApplyUprightTorque(float strength) {
  const Vec3 up = body.Rotation().Up();
  // The axis is the one that turns the boat's up towards the world's, and the length is the tilt
  // in radians: about 0.52 at 30 degrees. A bare cross product would grow weaker again beyond 90
  // degrees.
  const Vec3 tilt =
      Vec3::Cross(up, Vec3::Up()).Normalized() * (Vec3::Angle(up, Vec3::Up()) * engine::kDegToRad);
  // Only pitch and roll are damped here; the turn about the vertical belongs to Turn and the
  // water's drag.
  const Vec3 damping = body.AngularVelocity().Flat() * settings.buoyancy.tiltDamping;
  body.AddTorque((tilt * settings.buoyancy.uprightTorque - damping) * strength, kAsAcceleration);
}

void BoatController::ApplySinkingPull() {
  const BoatSinkSettings& sinking = settings.sinking;
  // Only the fall is capped. The horizontal speed is kept for the water's drag to use up.
  if (Vec3 velocity = body.Velocity(); velocity.y < -sinking.maxSinkSpeed) {
    body.SetVelocity({velocity.x, -sinking.maxSinkSpeed, velocity.z});
  }
  body.AddTorque(body.Rotation().Right() * sinking.bowDownTorque, kAsAcceleration);
}

// --- on the beach ---

// It digs in, but slides back down the slope that it came up. Ramps let it pass.
void BoatController::OnContactStay(const engine::Contact& contact) {
  constexpr float kLevel = 0.02f;  // a slope that is none
  if (contact.other.tag != world::kNaturalGround) return;
  // The normal of a slope leans against a boat that climbs it and along with one that slides down.
  // On a 10 degree slope the product is about -0.17 going straight up and 0.17 going straight
  // down, so only the climb counts as aground.
  const Vec3 way = body.Velocity().Flat().Normalized();
  _isAground |= Vec3::Dot(contact.points.front().normal, way) < kLevel;
}

void BoatController::DigIn(float seconds) {
  constexpr float kGrip = 15, kDrag = 4;  // m/s², more than any nitro gives; 1/s
  const Vec3 velocity = body.Velocity(), way = velocity.Flat();
  // At 10 m/s a step of 0.02 s takes off (15 + 40) * 0.02 = 1.1 m/s. The constant part brings the
  // boat to a full stop, and the floor of 0 keeps it from being pushed backwards.
  const float speed = way.Length(), slower = std::max(speed - (kGrip + kDrag * speed) * seconds, 0.0f);
  body.SetVelocity(way.Normalized() * slower + Vec3::Up() * velocity.y);
}

// --- the engine ---

void BoatController::RunEngine(float seconds) {
  const BoatEngineSettings& motor = settings.engine;
  const BoatNitroSettings& nitro = settings.nitro;
  // Flattened, so that a raised bow doesn't turn thrust into lift.
  const Vec3 forward = body.Rotation().Forward().Flat().Normalized();
  const float speed = Vec3::Dot(body.Velocity(), forward);
  _isBoosting = _input->GetShifting() && _nitroAmount > 0 && _health > 0;
  // In m/s: 72 km/h makes 20, half the health leaves 10, and a boost multiplier of 1.5 lifts that
  // to 15.
  const float top =
      motor.maxSpeed / kMetersPerSecondToKmh * _health * (_isBoosting ? nitro.maxSpeedMultiplier : 1);
  // A boost means full throttle ahead, whatever the driver's own throttle says.
  _throttle = (_isBoosting ? 1 : _input->GetAcceleration()) * _health;

  float thrust = 0;
  // Beyond the top speed the thrust just ends; slowing down is left to the water. The sign comes
  // from _throttle, so thrust is positive in reverse too.
  if (_throttle > 0 && speed < top) thrust = _isBoosting ? nitro.thrustMultiplier : 1;
  if (_throttle < 0 && speed > -motor.reverseMaxSpeed / kMetersPerSecondToKmh) thrust = kReverseThrustPercent;
  body.AddForce(forward * (_throttle * motor.acceleration * thrust), kAsAcceleration);
  if (_input->GetBraking()) body.AddForce(body.Velocity().Flat() * -motor.brakeDrag, kAsAcceleration);
  Turn(speed, top);
  // A full tank lasts for duration seconds of boost: at 4 s, a step of 0.02 s takes 0.005.
  if (_isBoosting) AddNitro(-seconds / nitro.duration);
}

void BoatController::Turn(float forwardSpeed, float topSpeed) {
  const BoatEngineSettings& motor = settings.engine;
  // Steering grows to its full rate at 30% of the top speed. With a top of 20 m/s and a
  // lowSpeedTurnFactor of 0.4, a boat at 3 m/s is halfway there and turns at 0.7 of turnRate.
  const float way = engine::InverseLerp(0, topSpeed * kFullTurnSpeedPercent, std::fabs(forwardSpeed));
  float wanted = _input->GetSteering() * motor.turnRate * engine::kDegToRad *
                 engine::Lerp(motor.lowSpeedTurnFactor, 1, way);
  if (forwardSpeed < kReverseTurnSpeed) wanted = -wanted;
  // Drives the yaw rate towards the wanted one, so with the wheel centred it also stops a turn
  // that is under way.
  body.AddTorque(Vec3::Up() * ((wanted - body.AngularVelocity().y) * motor.turnResponse), kAsAcceleration);
}

// --- upside down ---

void BoatController::CheckCapsize(float seconds) {
  // Both clocks need an unbroken stretch: one moment upright restarts the wait for a flip, and one
  // moment upside down restarts the 10 s after which the attempts are forgotten.
  if (Uprightness() >= 0) {
    _upsideDownTime = 0;
    _uprightTime += seconds;
    if (_uprightTime >= kFlipAttemptsResetTime) _flipAttempts = 0;
    return;
  }
  _uprightTime = 0;
  _upsideDownTime += seconds;
  if (_upsideDownTime < settings.capsize.flipDelay) return;
  _upsideDownTime = 0;
  // With 3 attempts allowed, the fourth full wait upside down capsizes it. The count stays at its
  // limit, so each further wait lands here again.
  if (_flipAttempts >= settings.capsize.maxFlipAttempts) return Capsize();
  ++_flipAttempts;
  StartCoroutine(Flip());
}

void BoatController::Capsize() {
  _isCapsized = true;
  if (auto* seat = GetNode().GetComponent<VehicleEnterableView>()) {
    seat->Lock();
    seat->EjectDriver();
  }
  OnCapsized();
}

// Turns the boat upright over flipDuration and keeps its heading. The height is taken once at the
// start, but the horizontal position anew in each step, so the boat may drift meanwhile. The lift
// follows half a sine wave: none at both ends, all of flipLift halfway.
engine::Routine BoatController::Flip() {
  const BoatCapsizeSettings& capsize = settings.capsize;
  _isFlipping = true;
  const Quat from = body.Rotation(), to = Quat::Yaw(from.Euler().y);
  const float height = body.Position().y;
  for (float time = 0; time < capsize.flipDuration; time += TheClock().FixedDeltaTime()) {
    const float share = time / capsize.flipDuration, eased = engine::SmoothStep(share);
    const float lift = std::sin(eased * engine::kPi) * capsize.flipLift;
    // Spin left over from the capsize would work against the guided turn.
    body.SetAngularVelocity({});
    body.MoveTo(body.Position().Flat() + Vec3::Up() * (height + lift), Quat::Slerp(from, to, eased));
    co_yield engine::Wait::Step();
  }
  // The loop ends before its share reaches 1, so the last bit of the turn is made here.
  body.MoveRotation(to);
  // Drops the vertical speed that the lift and the fall have left.
  body.SetVelocity(body.Velocity().Flat());
  _isFlipping = false;
}

// The driver's own way out, which doesn't count as a flip attempt. A boat that lies still out of
// the water is first put on open water within 100 m, if there is some; otherwise it is righted
// where it lies.
void BoatController::OnResetVehicle() {
  if (_isCapsized || _isSinking || _isFlipping || !IsActive()) return;
  constexpr float kWayBack = 100, kStill = 1;  // m, m/s
  const bool isStranded = !_isInWater && body.Velocity().Length() < kStill;
  if (Vec3 water; isStranded && BoatNavigation::TryFindNearbyOpenWater(body.Position(), kWayBack, water))
    GetNode().SetPosition(water);
  StartCoroutine(Uprightness() < settings.capsize.minEngineUpright ? Flip() : LevelOutAfterStep(kResetLift));
}

}  // namespace vehicles
