#include "game/pets/body/pet_mount.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/math/measures.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/npc/ai/npc_ai_show_extensions.h"
#include "game/npc/beasts/beast_animator.h"
#include "game/npc/beasts/beast_sounds.h"
#include "game/npc/brain/npc_brain.h"
#include "game/pets/body/pet_view.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/features/driving/vehicle_camera_data.h"
#include "game/vehicles/features/input/i_vehicle_input.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"

namespace pets {

using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kBreathTime = 0.9f;  // s that its jaws stay open

float Towards(float from, float to, float most) { return from + engine::Clamp(to - from, -most, most); }
float Share(float value, float whole) { return whole > 0 ? value / whole : 0; }

}  // namespace

void PetMountSettings::Speeds::Fields(engine::Archive& a) {
  a("run", run)("back", back)("fly", fly)("swim", swim)("climb", climb)("acceleration", acceleration);
  a("turn", turn)("flyTurn", flyTurn)("swimTurn", swimTurn);
}
void PetMountSettings::Limits::Fields(engine::Archive& a) {
  a("maxHeight", maxHeight)("swimDepth", swimDepth)("bodyDepth", bodyDepth)("groundLayers", groundLayers);
}
void PetMountSettings::Tilt::Fields(engine::Archive& a) {
  a("pitch", pitch)("roll", roll)("hover", hover)("sharpness", sharpness);
}
void PetMountSettings::Fields(engine::Archive& a) {
  a("speeds", speeds)("limits", limits)("tilt", tilt)("camera", camera);
}

PetMount::PetMount(const Parts& parts, const PetMountSettings& settings)
    : _parts(parts), _settings(settings) {}

void PetMount::OnCreated() {
  _brain = _parts.body.GetComponent<npc::NpcBrain>();
  _animator = _parts.body.GetComponent<npc::BeastAnimator>();
  _lookAt = _parts.body.GetComponent<npc::NpcLookAt>();
  _view = _parts.body.GetComponent<PetView>();
  _sounds = _parts.body.GetComponent<npc::BeastSounds>();
  if (_sounds) _sounds->isSilent = true;  // while nobody rides it
  _damage = _parts.body.GetComponent<scene::IDamage>();
  _enterable = GetNode().GetComponent<vehicles::IEnterableVehicle>();
  _parts.controller.SetEnabled(false);
  if (!_parts.breath) return;
  const auto own = _parts.body.GetBelow<engine::Collider>(true);
  _parts.breath->IgnoreOwnerColliders({own.begin(), own.end()});
  _parts.breath->onFireStart.Add(this, &PetMount::PlayBreath);
  _fire = _parts.breath->GetNode().AddComponent<engine::FeedbackPlayer>("pets/dragon_fire");
}

engine::RigidBody* PetMount::GetRigidBody() const { return _parts.body.GetComponent<engine::RigidBody>(); }
float PetMount::GetSpeed() const { return std::fabs(_speed) * UnitsToKms; }

const std::vector<engine::Ref<Node>>& PetMount::GetCameraViewsPositions() const {
  static const std::vector<engine::Ref<Node>> none;
  return none;
}

// --- who rides ---

void PetMount::SetInput(vehicles::IVehicleInput* input) {
  if (input == _input.Get()) return;
  _input = input;
  if (!input) return OnRiderLeft();
  if (_state == State::Idle) TakeOver();
  if (_state == State::Landing) _state = State::Flying;  // he has caught it on its way down
}

void PetMount::TakeOver() {
  if (!_brain || !_animator) return;
  if (_view) _view->FinishKnockback();
  if (_sounds) _sounds->isSilent = false;
  _saved = {_brain->IsEnabled(), _lookAt && _lookAt->IsEnabled()};
  engine::NavAgent& agent = _brain->Agent();
  if (agent.IsActive() && agent.IsOnMesh()) agent.ResetPath();
  agent.SetEnabled(false);
  _brain->SetEnabled(false);
  if (_lookAt) _lookAt->SetEnabled(false);
  _animator->SetSpeed(0);
  _parts.controller.SetEnabled(true);
  for (auto* own : _parts.body.GetBelow<engine::Collider>(true)) {
    if (own != &_parts.controller) engine::ThePhysics().IgnoreCollision(_parts.controller, *own, true);
  }
  _speed = _verticalSpeed = _turn = 0;
  _crashed = false;
  _state = IsOverDeepWater() ? State::Swimming : State::Ground;
}

void PetMount::OnRiderLeft() {
  if (_state == State::Idle) return;
  if (_state == State::Flying && !_parts.controller.IsGrounded()) {
    _state = State::Landing;
  } else if (_state != State::Falling || _crashed) {
    Release();
  }
}

void PetMount::ForceRelease() {
  if (_state != State::Idle) Release();
}

void PetMount::Release() {
  if (_sounds) _sounds->isSilent = true;
  if (_fire) _fire->StopFeedbacks();
  _breathLeft = 0;
  _state = State::Idle;
  for (auto* own : _parts.body.GetBelow<engine::Collider>(true)) {
    if (own != &_parts.controller) engine::ThePhysics().IgnoreCollision(_parts.controller, *own, false);
  }
  _parts.controller.SetEnabled(false);
  _parts.rotator.SetLocalRotation({});
  if (_animator) {
    _animator->flight = _animator->climb = _animator->breath = 0;
    _animator->parameters.Swimming = false;
  }
  if (_brain && _brain->IsDead()) {
    if (_animator) _animator->Die();
  } else if (_brain) {
    RestoreAI();
  }
  OnReleasedEvent();
}

void PetMount::RestoreAI() {
  if (_lookAt) _lookAt->SetEnabled(_saved.LookAtEnabled);
  engine::NavAgent& agent = _brain->Agent();
  engine::NavHit nearest;
  if (engine::TheNavigation().FindNearest(_parts.body.Position(), RecoveryRadius, agent.agentType,
                                          agent.areaMask, &nearest)) {
    agent.SetEnabled(true);
    if (!agent.Warp(nearest.position)) agent.SetEnabled(false);
  }
  _brain->SetEnabled(_saved.BrainEnabled);
}

// --- how it moves ---

PetMount::Wish PetMount::ReadInput() const {
  if (!_input) return {};
  return {_input->GetSteering(), _input->GetAcceleration(),
          engine::Clamp(_input->GetAccelerationAir() + _input->GetAccelerationSecondary(), -1.0f, 1.0f)};
}

void PetMount::Accelerate(float target, float rate, float delta) {
  _speed = Towards(_speed, target, rate * delta);
}

void PetMount::Turn(float steering, float degrees, float delta) {
  _parts.body.SetRotation(Quat::Yaw(steering * degrees * delta) * _parts.body.Rotation());
}

// The capsule has its node in its middle, the pet stands on its own.
void PetMount::Move(float delta) {
  const Vec3 middle = Vec3::Up() * (_parts.controller.Height() / 2);
  GetNode().SetPosition(_parts.body.Position() + middle);
  _parts.controller.Move((_parts.body.Forward() * _speed + Vec3::Up() * _verticalSpeed) * delta);
  const Vec3 feet = GetNode().Position() - middle;
  _parts.body.SetPosition(feet);
  GetNode().SetPosition(feet + middle);
}

float PetMount::GetWaterDepth() const {
  if (!scene::WaterLevel::IsKnown()) return 0;
  engine::Hit ground;
  if (!engine::ThePhysics().Raycast(_parts.body.Position() + Vec3::Up() * GroundProbeHeight, -Vec3::Up(),
                                    GroundProbeLength, engine::LayerMask(_settings.limits.groundLayers.mask),
                                    &ground))
    return 1e30f;
  return scene::WaterLevel::SurfaceHeight() - ground.point.y;
}

bool PetMount::IsOverDeepWater() const {
  if (!scene::WaterLevel::IsKnown()) return false;
  const float highest = scene::WaterLevel::SurfaceHeight() - _settings.limits.bodyDepth + 0.5f;
  return _parts.body.Position().y <= highest && GetWaterDepth() > _settings.limits.swimDepth;
}

void PetMount::TakeOff() {
  _state = State::Flying;
  _verticalSpeed = std::max(_verticalSpeed, _settings.speeds.climb / 2);
}

void PetMount::PlayTouchdown(bool inWater) {
  if (_sounds) inWater ? _sounds->PlaySplash() : _sounds->PlayLanding();
}

void PetMount::Land(State next) {
  PlayTouchdown(next == State::Swimming);
  if (_state == State::Landing) return Release();
  _state = next;
}

void PetMount::UpdateGround(const Wish& wish, float delta) {
  const auto& speeds = _settings.speeds;
  Accelerate(wish.throttle * (wish.throttle >= 0 ? speeds.run : speeds.back), speeds.acceleration, delta);
  Turn(wish.steering, speeds.turn, delta);
  _verticalSpeed = _parts.controller.IsGrounded() ? -GroundStick : _verticalSpeed - Gravity * delta;
  Move(delta);
  if (wish.lift > LiftThreshold) {
    TakeOff();
  } else if (IsOverDeepWater()) {
    Land(State::Swimming);
  }
}

void PetMount::UpdateFlying(const Wish& wish, float delta) {
  const auto& speeds = _settings.speeds;
  Accelerate(wish.throttle * (wish.throttle >= 0 ? speeds.fly : speeds.back), speeds.acceleration, delta);
  Turn(wish.steering, speeds.flyTurn, delta);
  _verticalSpeed = Towards(_verticalSpeed, speeds.climb * wish.lift, speeds.acceleration * delta);
  _verticalSpeed = std::min(_verticalSpeed, (_settings.limits.maxHeight - _parts.body.Position().y) / delta);
  Move(delta);
  if (_verticalSpeed > 0) return;
  if (_parts.controller.IsGrounded()) {
    Land(State::Ground);
  } else if (IsOverDeepWater()) {
    Land(State::Swimming);
  }
}

void PetMount::UpdateSwimming(const Wish& wish, float delta) {
  const auto& speeds = _settings.speeds;
  Accelerate(wish.throttle * (wish.throttle >= 0 ? speeds.swim : speeds.back), speeds.acceleration, delta);
  Turn(wish.steering, speeds.swimTurn, delta);
  const float surface = scene::WaterLevel::SurfaceHeight() - _settings.limits.bodyDepth;
  _verticalSpeed =
      engine::Clamp((surface - _parts.body.Position().y) * SurfaceFollow, -speeds.climb, speeds.climb);
  Move(delta);
  if (wish.lift > LiftThreshold) {
    TakeOff();
  } else if (GetWaterDepth() < _settings.limits.swimDepth - ShoreHysteresis) {
    _state = State::Ground;
  }
}

void PetMount::UpdateFalling(float delta) {
  Accelerate(0, _settings.speeds.acceleration / 2, delta);
  const bool isInWater = !_crashed && IsOverDeepWater();
  if (isInWater) {
    _verticalSpeed = 0;
  } else {
    _verticalSpeed =
        _crashed && _parts.controller.IsGrounded() ? -GroundStick : _verticalSpeed - Gravity * delta;
  }
  Move(delta);
  if (_crashed || (!isInWater && !_parts.controller.IsGrounded())) return;
  PlayTouchdown(isInWater);
  _crashed = true;
  OnCrashedEvent();
  if (!HasRider() && _state != State::Idle) Release();
}

void PetMount::UpdateTilt(float delta) {
  const auto& tilt = _settings.tilt;
  float pitch = 0, roll = 0;
  if (_state == State::Flying || _state == State::Landing) {
    const float rise = Share(_verticalSpeed, _settings.speeds.climb);
    const float forwards = Share(std::fabs(_speed), _settings.speeds.fly * ForwardFlight01);
    pitch = (1 - std::min(forwards, 1.0f)) * tilt.hover - rise * tilt.pitch;
    roll = -_turn * tilt.roll;
  }
  const float share = 1 - std::exp(-tilt.sharpness * delta);
  _parts.rotator.SetLocalRotation(
      Quat::Slerp(_parts.rotator.LocalRotation(), Quat::FromEuler(pitch, 0, roll), share));
}

void PetMount::UpdateAnimator(float delta) {
  constexpr float kTakeOffTime = 0.3f;  // s in which its wings open
  if (!_animator) return;
  const bool flies =
      _state == State::Flying || _state == State::Landing || (_state == State::Falling && !_crashed);
  _animator->flight = Towards(_animator->flight, flies ? 1.0f : 0.0f, delta / kTakeOffTime);
  _animator->climb = std::max(Share(_verticalSpeed, _settings.speeds.climb) * 12, -40.0f);
  _animator->parameters.Swimming = _state == State::Swimming;
  _animator->SetSpeed(_speed);
  if (_breathLeft > 0 && _breathLeft <= delta) _fire->StopFeedbacks();
  _breathLeft = std::max(0.0f, _breathLeft - delta);
  _animator->breath = Towards(_animator->breath, _breathLeft > 0 ? 1.0f : 0.0f, BreathBlend * delta);
}

void PetMount::PlayBreath() {
  if (_breathLeft <= 0) _fire->PlayFeedbacks();
  _breathLeft = kBreathTime;
  if (_sounds) _sounds->PlayBreath();
}

void PetMount::OnUpdate() {
  const float delta = engine::TheClock().DeltaTime();
  if (_state == State::Idle || delta <= 0) return;
  if (_animator && !_animator->IsEnabled()) _animator->SetEnabled(true);
  if (_damage && _damage->IsDead() && _state != State::Falling) {
    _state = State::Falling;
    if (_animator) _animator->LeaveFall(0.2f);  // it lies down where it lands
  }
  const Wish wish = ReadInput();
  switch (_state) {
    case State::Ground:
      UpdateGround(wish, delta);
      break;
    case State::Flying:
      UpdateFlying(wish, delta);
      break;
    case State::Landing:
      UpdateFlying({.lift = -1}, delta);
      break;
    case State::Swimming:
      UpdateSwimming(wish, delta);
      break;
    default:
      UpdateFalling(delta);
      break;
  }
  if (_state == State::Idle) return;
  _turn = Towards(_turn, wish.steering, 4 * delta);
  UpdateTilt(delta);
  UpdateAnimator(delta);
}

void PetMount::OnLateUpdate() {
  if (_state == State::Idle || !_parts.breath) return;
  _parts.breath->GetNode().SetPose(_parts.mouth.ToWorld(_parts.mouthOffset), _parts.body.Rotation());
}

// --- its health ---

void PetMountDamage::OnCreated() {
  scene::IDamage& pet = Pet();
  pet.OnDead.Add(this, [this] { OnDead(); });
  pet.OnDamaged.Add(this, [this] { OnDamaged(); });
  pet.OnReset.Add(this, [this] { OnReset(); });
}

scene::IDamage& PetMountDamage::Pet() const {
  if (!_pet) _pet = GetNode().Parent()->GetInParents<scene::IDamage>();
  return *_pet;
}

}  // namespace pets
