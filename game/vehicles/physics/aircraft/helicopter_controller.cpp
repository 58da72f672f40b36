#include "game/vehicles/physics/aircraft/helicopter_controller.h"

#include <limits>

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/damage/i_damage.h"
#include "game/vehicles/features/input/i_vehicle_input.h"
#include "game/vehicles/physics/aircraft/rotor_controller.h"

namespace vehicles {

using engine::Clamp;
using engine::Clamp01;
using engine::ForceMode;
using engine::Vec3;

namespace {

constexpr float kUnitsToKms = 2.7f;
constexpr float kMaxSpeed = 150, kEngineMaxRpm = 5200;  // of the tachometer
constexpr float kPitchEngineMax = 1.2f, kPitchEngineDivider = 40;
constexpr float kRotorMainMultiplier = 80, kRotorSubMultiplier = 40;
constexpr float kMinGroundDistanceMultiplier = 2;
constexpr float kResetLift = 1;  // m

}  // namespace

void HelicopterSettings::Fields(engine::Archive& a) {
  a("accelerationMax", accelerationMax)("maxEngineForce", _maxEngineForce);
  a("engineForceChangeSpeed", _engineForceChangeSpeed)("forwardForce", forwardForce);
  a("cyclicForce", cyclicForce)("tailForce", tailForce)("cyclicForceMultiplier", cyclicForceMultiplier);
  a("autoLevelForce", autoLevelForce)("groundingForce", groundingForce)("groundingMinDot", groundingMinDot);
  a("maxHeight", maxHeight);
}

void HelicopterController::OnCreated() {
  _minGroundDistance = std::fabs(groundChecker->LocalPosition().y);
  _maxGroundDistance = _minGroundDistance * kMinGroundDistanceMultiplier;
  _damage = GetNode().GetComponent<scene::IDamage>();
  if (!_damage) return;
  _damage->OnDamaged.Add(this, [this] { SetPower(PowerAtHealth(_damage->GetHealthPercent())); });
  _damage->OnReset.Add(this, [this] { SetPower(_damage->GetHealthPercent()); });
  SetPower(_damage->GetHealthPercent());
}

void HelicopterController::SetInput(IVehicleInput* input) {
  if (_input != input) {
    if (_input) _input->ResetVehicle.Remove(this, &HelicopterController::ResetCar);
    if (input) input->ResetVehicle.Add(this, &HelicopterController::ResetCar);
  }
  _input = input;
  SetEngineState(input != nullptr);
}

void HelicopterController::ResetCar() {
  if (IsActive()) StartCoroutine(LevelOutAfterStep(kResetLift));
}

float HelicopterController::GetSpeed() const { return body.Velocity().Length() * kUnitsToKms; }
float HelicopterController::GetMotorRpm() const {
  return _pitch * Clamp01(GetSpeed() / kMaxSpeed) * kEngineMaxRpm;
}

// --- the engine ---

void HelicopterController::SetPower(float share) {
  _health = share;
  SetEngineForce(_engineForce);
}

void HelicopterController::SetEngineForce(float value) {
  _engineForce = Clamp(value, -accelerationMax, accelerationMax * _health);
  for (auto& rotor : mainRotors) {
    if (rotor) rotor->SetRotorSpeed(_engineForce * kRotorMainMultiplier);
  }
  for (auto& rotor : subRotors) {
    if (rotor) rotor->SetRotorSpeed(_engineForce * kRotorSubMultiplier);
  }
  _pitch = Clamp(_engineForce / kPitchEngineDivider, 0.0f, kPitchEngineMax);
  if (engineSoundSource) engineSoundSource->pitch = _pitch;
}

void HelicopterController::SetEngineState(bool active) {
  SetRotorsState(active);
  if (!active) SetEngineForce(0);
  if (engineSoundSource) active ? engineSoundSource->Play() : engineSoundSource->Stop();
}

void HelicopterController::SetRotorsState(bool active) {
  for (auto* rotors : {&mainRotors, &subRotors}) {
    for (auto& rotor : *rotors) {
      if (rotor) rotor->SetEnabled(active);
    }
  }
}

void HelicopterController::TryParkVehicle() {
  if (!_input) SetEngineState(false);
}

void HelicopterController::OnUpdate() {
  if (!_input) return;
  _hMove = _isOnGround ? engine::Vec2() : engine::Vec2(_input->GetSteering(), _input->GetAcceleration());
  SetEngineForce(engine::MoveTowards(_engineForce, _input->GetAccelerationAir() * _maxEngineForce,
                                     _engineForceChangeSpeed * engine::TheClock().DeltaTime()));
}

// --- flight ---

void HelicopterController::OnFixedUpdate() {
  const Vec3 grounding = CheckGround();
  if (!_input) return body.AddRelativeForce(grounding, ForceMode::Acceleration);

  // Breaks the grip of the grounding force.
  if (_isOnGround && _engineForce > 0) body.AddForce(Vec3::Up() * _engineForce, ForceMode::Acceleration);
  if (!_isOnGround) ApplyCyclic();
  ApplyLevelling();
  Vec3 liftAndThrust(0, _engineForce * HeightFactor(), std::max(forwardForce * _hMove.y, 0.0f));
  body.AddRelativeForce(liftAndThrust + grounding, ForceMode::Acceleration);
}

Vec3 HelicopterController::CheckGround() {
  engine::Hit hit;
  if (!engine::ThePhysics().Raycast(body.Position(), -Vec3::Up(), _maxGroundDistance,
                                    engine::LayerMask(core::TagsLayers::GetGroundLayers()), &hit)) {
    _isOnGround = _isDown = false;
    return {};
  }
  const bool isDown = _isDown = hit.distance <= _minGroundDistance, isIdle = _engineForce <= 0;
  if (!_isOnGround) {
    _isOnGround = isDown && isIdle;
    if (_isOnGround) SetEngineForce(0);
    return {};
  }
  _isOnGround = isDown || isIdle;
  const Vec3 up = body.Rotation().Up();
  return _isOnGround && Clamp01(up.y) >= groundingMinDot ? -up * groundingForce : Vec3();
}

// By how it leaned in the step before.
void HelicopterController::ApplyCyclic() {
  body.AddTorque(Vec3::Up() * (_hMove.x * tailForce), ForceMode::Acceleration);
  body.AddRelativeTorque(Vec3(_hMove.y, 0, -_hMove.x) * cyclicForce, ForceMode::Acceleration);
  Vec3 lean = Vec3::ClampLength(_flatForward * _forwardDot + _flatRight * _rightDot, 1);
  body.AddForce(lean * (cyclicForce * cyclicForceMultiplier));
}

void HelicopterController::ApplyLevelling() {
  const engine::Quat rotation = body.Rotation();
  _flatForward = rotation.Forward().Flat().Normalized();
  _flatRight = rotation.Right().Flat().Normalized();
  _forwardDot = Vec3::Dot(rotation.Up(), _flatForward);
  _rightDot = Vec3::Dot(rotation.Up(), _flatRight);
  body.AddRelativeTorque(Vec3(-_forwardDot, 0, _rightDot) * autoLevelForce, ForceMode::Acceleration);
}

float HelicopterController::HeightFactor() const { return 1 - Clamp01(body.Position().y / maxHeight); }

float HelicopterController::Gravity() const {
  return body.UsesGravity() ? engine::ThePhysics().Gravity().y : 0;
}

// --- for pilots ---

void HelicopterController::PrepareFlight() {
  _isOnGround = false;
  SetEngineForce(GetLiftInput(0) * _maxEngineForce);
}

float HelicopterController::GetLiftInput(float verticalAcceleration) const {
  const engine::Quat rotation = body.Rotation();
  const float liftPerInput = _maxEngineForce * HeightFactor() * rotation.Up().y;
  const float most = accelerationMax * _health / _maxEngineForce;
  if (liftPerInput <= 0.0001f) return most;
  const float fromThrust = rotation.Forward().y * std::max(_hMove.y * forwardForce, 0.0f);
  const float needed = verticalAcceleration - Gravity() + body.Drag() * body.Velocity().y - fromThrust;
  return Clamp(needed / liftPerInput, -accelerationMax / _maxEngineForce, most);
}

float HelicopterController::GetMaximumHoverHeight() const {
  const float most = accelerationMax * _health;
  return most > 0 ? Clamp01(1 - std::max(-Gravity(), 0.0f) / most) * maxHeight : 0;
}

float HelicopterController::GetMaximumSpeed() const {
  return body.Drag() > 0 ? forwardForce / body.Drag() : std::numeric_limits<float>::infinity();
}

}  // namespace vehicles
