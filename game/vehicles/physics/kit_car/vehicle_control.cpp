/*
 * Drives a kit car in fixed steps: it measures the speed, reads the driver, settles gear and
 * throttle, and then sets brakes, grip, steering and torque on the wheel colliders. The order
 * counts, since later stages use the gear, the throttle's sign and the slip that earlier ones
 * leave behind. The slip and the wanted revs are shared by all wheels. The driver may be absent,
 * and then the throttle is zero and the engine's braking torque holds the car.
 */
#include "game/vehicles/physics/kit_car/vehicle_control.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/wheel_collider.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/damage/i_damage.h"
#include "game/vehicles/features/input/i_vehicle_input.h"
#include "game/vehicles/physics/kit_car/kit_car_features.h"

namespace vehicles {

using engine::Lerp;
using engine::MoveTowards;
using engine::Node;
using engine::Quat;
using engine::TheClock;
using engine::Vec3;
using engine::WheelCollider;

namespace {

constexpr float kSpeedUnit = 2.7f;
constexpr float kEfficiencyTableStep = 250;  // rpm
// One entry per 250 rpm: 1800 rpm falls into entry 7, which is 1. The 22 entries reach exactly to
// kMostRpm.
constexpr float kEfficiencyTable[] = {0.6f, 0.65f, 0.7f, 0.75f, 0.8f, 0.85f, 0.9f,  1,    1,    0.95f, 0.8f,
                                      0.7f, 0.6f,  0.5f, 0.45f, 0.4f, 0.36f, 0.33f, 0.3f, 0.2f, 0.1f,  0.05f};
constexpr float kMostRpm = 5500, kRpmAfterLimit = 5200;
constexpr float kEngineBrake = 1000, kLimiterBrake = 2000;  // N m
constexpr float kLeastSlip = 0.001f;
constexpr float kAirborneWheelWeight = 500;  // N
constexpr float kSteeringWheelLock = -120;   // degrees

// The collider that was hit may sit below the car's root, so the parents are searched too. Null
// for anything but a kit car.
VehicleControl* KitCarOf(const engine::Contact& contact) {
  return contact.other.node ? contact.other.node->GetInParents<VehicleControl>() : nullptr;
}

}  // namespace

// A manual gearbox starts in neutral. Wheels and settings are copied, so this car can be changed
// without touching its record.
VehicleControl::VehicleControl(engine::RigidBody& body, const CarWheels& wheels, const CarSetting& setting)
    : carWheels(wheels), carSetting(setting), neutralGear(!setting.automaticGear), _body(body) {
  body.SetCenterOfMass(setting.shiftCentre);
}

// The collider gets a node of its own at the top of the spring and stays there, while ShowWheel
// moves the shown wheel below it. The settings are copied now, so a later change to the radius or
// the springs does not reach it.
void VehicleControl::AddWheel(Node& shown, bool isRear, WheelEffect effect) {
  Node& top = Node::Create(shown.name + "WheelCollider", &GetNode());
  top.SetLocalPosition(shown.LocalPosition());
  auto& collider = top.AddComponent<WheelCollider>();
  collider.layers = engine::LayerMask(core::TagsLayers::WheelCastLayers);
  collider.radius = carWheels.setting.Radius;
  collider.mass = carWheels.setting.Weight;
  collider.suspensionDistance = carWheels.setting.Distance;
  collider.spring = carSetting.springs;
  collider.damper = carSetting.dampers;
  // The stiffness here is only a start; SetGrip replaces it in each step.
  collider.forwardFriction = {2, 1, 20, 5000, carSetting.stiffness};
  collider.sidewaysFriction = {0.2f, 2.8f, 2, 7500, carSetting.stiffness};
  _wheels.push_back(
      {&shown, &collider, effect, isRear ? carWheels.backWheelDrive : carWheels.frontWheelDrive, isRear});
}

void VehicleControl::OnCreated() {
  // The rest pose of the steering wheel, to which each step adds the driver's turn.
  if (carSteer) _currentSteerAngle = carSteer->LocalRotation().Euler();
  auto* health = GetNode().GetComponent<scene::IDamage>();
  if (!health) return;
  health->OnDead.Add(this, [this] { SetMotorActive(false); });  // a wreck must not drive on
  health->OnReset.Add(this, [this] { SetMotorActive(IsActive()); });
}

// --- the driver ---

void VehicleControl::SetInput(IVehicleInput* input) {
  if (_vehicleInput == input) return;
  // The handlers have to leave the old input before the pointer changes, or it would go on calling
  // this car. A null input is allowed and leaves the car without a driver.
  SetMotorActive(false);
  _vehicleInput = input;
  SetMotorActive(IsActive());
}

void VehicleControl::SetMotorActive(bool active) {
  _motorActive = active && _vehicleInput;
  carSounds.SetMotorSoundState(_motorActive);
  if (!_vehicleInput) return;
  // Removed before they are added, so switching on twice does not make one press count double.
  _vehicleInput->ResetVehicle.Remove(this, &VehicleControl::ResetCar);
  _vehicleInput->ActivateHorn.Remove(this, &VehicleControl::ActivateHorn);
  if (!active) return;
  _vehicleInput->ResetVehicle.Add(this, &VehicleControl::ResetCar);
  _vehicleInput->ActivateHorn.Add(this, &VehicleControl::ActivateHorn);
}

void VehicleControl::ResetCar() {
  if (auto* reset = GetNode().GetComponent<vehicles::ResetCar>()) reset->Restore();
}

void VehicleControl::ActivateHorn() {
  if (auto* lights = GetNode().GetComponent<ExtraLights>()) lights->Toggle();
}

void VehicleControl::ReadInput() {
  if (!_motorActive || !_vehicleInput || !(carWheels.frontWheelDrive || carWheels.backWheelDrive)) {
    _accel = _steer = 0;
    _brake = _shifting = false;
    return;
  }
  _accel = _vehicleInput->GetAcceleration();
  // At most 0.2 a step, so going from straight to full lock takes five steps.
  _steer = MoveTowards(_steer, _vehicleInput->GetSteering(), 0.2f);
  _brake = _vehicleInput->GetBraking();
  _shifting = _vehicleInput->GetShifting();
}

// --- the gearbox ---

void VehicleControl::OnUpdate() {
  if (carSetting.automaticGear || !_motorActive || !_vehicleInput) return;
  if (_vehicleInput->GetSpeedShiftUp()) ShiftUp();
  if (_vehicleInput->GetSpeedShiftDown()) ShiftDown();
}

void VehicleControl::ShiftUp() {
  const float now = TheClock().Time();
  if (now < _shiftDelay || currentGear >= int(carSetting.gears.size()) - 1) return;
  carSounds.ChangeGear(1.5f);
  _shiftDelay = now + 1;
  // A manual gearbox goes from reverse to neutral and then to first. Neutral keeps currentGear at
  // 0, so the flag alone tells it from reverse.
  const bool leavesReverse = !carSetting.automaticGear && currentGear == 0 && !neutralGear;
  neutralGear = leavesReverse;
  if (!leavesReverse) ++currentGear;
}

void VehicleControl::ShiftDown() {
  const float now = TheClock().Time();
  if (now < _shiftDelay || (currentGear < 1 && !neutralGear)) return;
  carSounds.ChangeGear(2);
  _shiftDelay = now + 0.1f;
  // From first, this sets neutral and index 0 together; the next change down only clears the flag,
  // which leaves reverse. The wait is 0.1 s here against 1 s after a change up.
  neutralGear = !carSetting.automaticGear && currentGear == 1;
  currentGear = std::max(currentGear - 1, 0);
}

// The first two cases change direction, and only near standstill. While one of them applies the
// revs are not looked at, even if the car is still too fast to shift. The gap between shiftUpRPM
// and shiftDownRPM keeps it from hunting between gears.
void VehicleControl::ShiftAutomatically() {
  if (currentGear == 0 && _accel > 0) {
    if (speed < 5) ShiftUp();
  } else if (currentGear == 1 && _accel < 0) {
    if (speed < 5) ShiftDown();
  } else if (motorRPM > carSetting.shiftUpRPM && _accel > 0 && speed > 10 && !_brake) {
    ShiftUp();
  } else if (currentGear >= 2 && motorRPM < carSetting.shiftDownRPM) {
    ShiftDown();
  }
}

// In reverse, pulling back drives and pushing forwards brakes.
void VehicleControl::HandleReverse() {
  // Once set it holds until the gear leaves reverse, so gaining speed does not turn the pedals
  // round again.
  _backward = currentGear == 0 && (_backward || speed < 1);
  // A reverse gear of -10 gives a limit of 100. Above it the throttle keeps its sign, and pulling
  // back brakes.
  if (_backward && speed < carSetting.gears[0] * -10) _accel = -_accel;
}

// --- a step ---

void VehicleControl::OnFixedUpdate() {
  MeasureSpeed();
  ReadInput();
  if (carSteer)
    carSteer->SetLocalRotation(Quat::FromEuler(_currentSteerAngle + Vec3(0, 0, _steer * kSteeringWheelLock)));
  if (carSetting.automaticGear) ShiftAutomatically();
  // After the shift, because it depends on the gear, and before the lights and wheels, which use
  // the corrected sign.
  HandleReverse();
  carLights.Update(State());
  _wantedRpm = Lerp(_wantedRpm, _accel * kMostRpm, 0.1f);
  for (WheelComponent& wheel : _wheels) {
    // Brake has to come before SetGrip, which turns the slip it leaves into stiffness.
    Brake(wheel);
    SetGrip(*wheel.collider);
    ShowWheel(wheel);
    Steer(wheel);
  }
  UpdatePowerShift();
  RunEngine();
  carSounds.Update((motorRPM - carSetting.idleRPM) / (carSetting.shiftUpRPM - carSetting.idleRPM), _accel);
}

void VehicleControl::MeasureSpeed() {
  speed = _body.Velocity().Length() * kSpeedUnit;
  const bool hasCrashed = speed < _lastSpeed - 10;
  // Losing more than 10 in one step counts as a crash. From 90 the slip becomes 6, which cuts the
  // grip to a sixth until Brake eases it back.
  if (hasCrashed && _slip < 10) _slip = _lastSpeed / 15;
  _lastSpeed = speed;
  _slip2 = MoveTowards(_slip2, 0, 0.1f);
}

// Runs once per wheel, so the shared slip moves several times in a step. Without braking it also
// notes the wheel's angle, and a braked wheel is then held at the angle noted last, so that it
// looks locked.
void VehicleControl::Brake(WheelComponent& wheel) {
  if (_accel >= 0 && !_brake) {
    wheel.collider->brakeTorque = _accel == 0 || neutralGear ? kEngineBrake : 0;
    _slip = Lerp(_slip, speed == 0 ? 0.01f : speed <= 100 ? 1.5f : std::fabs(_steer) + 1, 0.02f);
    _wheelRotate = wheel.rotation;
    return;
  }
  if (_accel >= 0 && !wheel.isRear) return;  // the hand brake holds the rear wheels only
  const bool isHandBrakeTurn = _accel > 0;
  // The hand brake under throttle lets the slip grow towards 5, so the car slides; other braking
  // brings it towards 1, more slowly while the car moves.
  _slip = isHandBrakeTurn ? Lerp(_slip, 5, _accel * 0.01f) : Lerp(_slip, 1, speed > 1 ? 0.002f : 0.02f);
  _wantedRpm = 0;
  wheel.collider->brakeTorque = carSetting.brakePower;
  wheel.rotation = _wheelRotate;
}

void VehicleControl::SetGrip(WheelCollider& collider) const {
  // More slip means less grip: a stiffness of 2 at a slip of 1.5 gives 1.33, and with a knock of
  // 10 added about 0.17. The floor keeps the division finite.
  const float stiffness = carSetting.stiffness / std::max(_slip + _slip2, kLeastSlip);
  collider.forwardFriction.stiffness = collider.sidewaysFriction.stiffness = stiffness;
  collider.sidewaysFriction.extremumSlip = std::fabs(_steer) + 0.2f;
}

void VehicleControl::ShowWheel(WheelComponent& wheel) {
  const WheelCollider& collider = *wheel.collider;
  // Rpm times 360 / 60 is degrees a second. Wrapping keeps the angle small.
  wheel.rotation =
      engine::Repeat(wheel.rotation + TheClock().FixedDeltaTime() * collider.Rpm() * 360 / 60, 360);
  wheel.rotation2 = Lerp(wheel.rotation2, collider.steerAngle, 0.1f);
  float drop = collider.suspensionDistance;
  if (const engine::WheelHit* hit = collider.GetGroundHit()) {
    wheel.effect.Update(*hit, wheel.isRear, State(), carSetting.hitGround);
    // The hit is measured from the top of the spring: at 0.55 m with a radius of 0.4 m the wheel
    // hangs 0.15 m down. In the air it hangs by the full travel.
    drop = std::max(hit->distance - collider.radius, 0.0f);
  } else {
    wheel.effect.Stop();
    _body.AddForce(Vec3::Up() * -kAirborneWheelWeight);
  }
  wheel.wheel->SetLocalPose(collider.GetNode().LocalPosition() - Vec3::Up() * drop,
                            Quat::FromEuler(wheel.rotation, wheel.rotation2, 0));
}

void VehicleControl::Steer(WheelComponent& wheel) const {
  const float most = carSetting.maxSteerAngle, wanted = wheel.isRear ? 0 : _steer * most;
  float& angle = wheel.collider->steerAngle;
  // At a limit of 25 degrees and a speed of 100 full lock gives 6.25 degrees. While the hand brake
  // is on or after a knock the wheels only creep towards the wanted angle.
  angle =
      _brake || _slip2 > 2 ? Lerp(angle, wanted, 0.02f) : wanted / engine::Clamp(speed / most, 1.0f, most);
}

void VehicleControl::UpdatePowerShift() {
  constexpr float kFlames = 50;
  const float seconds = TheClock().FixedDeltaTime();
  if (_shifting && currentGear >= 2 && speed > 50 && _shiftMotor && std::fabs(_steer) < 0.2f) {
    // An empty charge locks the boost until it has climbed above 20 again, so holding the button
    // does not make it stutter.
    if (powerShift == 0) _shiftMotor = false;
    powerShift = MoveTowards(powerShift, 0, 10 * seconds);
    _currentTorque = powerShift > 0 ? carSetting.shiftPower : carSetting.carPower;
    nitro.Drive(1, 10, powerShift > 0 ? kFlames : 0, 10);
  } else {
    if (powerShift > 20) _shiftMotor = true;
    powerShift = MoveTowards(powerShift, 100, 5 * seconds);
    _currentTorque = carSetting.carPower;
    nitro.Drive(0, 2, 0, 10);
  }
}

// With the clutch open the throttle alone revs it.
float VehicleControl::DrivenRpm() const {
  const bool isClutchOpen = neutralGear || (_brake && currentGear <= 1);
  float sum = 0, count = 0;
  for (const WheelComponent& wheel : _wheels) {
    if (!wheel.drive) continue;
    sum += isClutchOpen ? _accel * carSetting.idleRPM : wheel.collider->Rpm();
    ++count;
  }
  // The mean over the driven wheels, or 0 if there are none.
  return sum / std::max(count, 1.0f);
}

void VehicleControl::RunEngine() {
  const float ratio = carSetting.gears[size_t(currentGear)];
  // Wheels at 300 rpm in a gear of 6 aim for 1800 rpm, and the engine covers 5% of the gap in each
  // step.
  motorRPM = Lerp(motorRPM, std::fabs(ratio * DrivenRpm()), 0.05f);
  if (motorRPM > kMostRpm) motorRPM = kRpmAfterLimit;
  const float efficiency =
      kEfficiencyTable[std::min(size_t(motorRPM / kEfficiencyTableStep), std::size(kEfficiencyTable) - 1)];
  const float limit = currentGear > 0 ? carSetting.LimitForwardSpeed : carSetting.LimitBackwardSpeed;
  for (WheelComponent& wheel : _wheels) {
    if (!wheel.drive) continue;
    WheelCollider& collider = *wheel.collider;
    // Also cuts the torque once a wheel turns faster than the throttle asks for.
    if (std::fabs(collider.Rpm()) > std::fabs(_wantedRpm) || _brake || _accel <= 0 || neutralGear) {
      collider.motorTorque = 0;
    } else if (speed < limit) {
      // Nine tenths of the last torque are kept, so it builds up to ten times the first term: 120
      // in a gear of 6 at full efficiency settles at 7200 N m.
      collider.motorTorque = _currentTorque * ratio * efficiency + 0.9f * collider.motorTorque;
    } else {
      collider.motorTorque = 0;
      // Replaces what Brake set earlier in this step, so it has to come after it.
      collider.brakeTorque = kLimiterBrake;
    }
  }
}

// --- knocks from other kit cars ---

void VehicleControl::OnContactEnter(const engine::Contact& contact) {
  VehicleControl* other = KitCarOf(contact);
  if (!other) return;
  // Loosens the other car's grip by five times the speed of the impact, with the most reached at 4
  // m/s. MeasureSpeed wears it off by 0.1 a step.
  other->_slip2 = std::min(contact.relativeVelocity.Length() * 5, 20.0f);
  // Pushes only if this car's own motion does not run against the relative velocity.
  if (Vec3::Dot(_body.Velocity().Normalized(), contact.relativeVelocity.Normalized()) < 0) return;
  _body.AddForceAtPosition(contact.relativeVelocity * (other->_body.Mass() * 50), contact.points[0].point);
}

void VehicleControl::OnContactStay(const engine::Contact& contact) {
  // Held at 10 while the cars touch; after that steering stays sluggish for about 80 steps, until
  // it has fallen to 2.
  if (VehicleControl* other = KitCarOf(contact)) other->_slip2 = 10;
}

}  // namespace vehicles
