#pragma once
// A robot that walks where its driver wants. While it has one, a capsule moves it and its body only follows; without
// one, or destroyed, it is a body that stands, falls and topples like any other.

#include "engine/scene/node.h"
#include "game/scene/markers/virtual_velocity.h"
#include "game/vehicles/features/warrobot/collisions.h"
#include "game/vehicles/features/warrobot/default_movement.h"
#include "game/vehicles/features/warrobot/vertical_motion.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace engine {
class MotionPlayer;
}
namespace scene {
class IDamage;
}

namespace vehicles::warrobot {

class WarRobotData;

struct RobotBindings {
  engine::CharacterCapsule& characterController;
  engine::RigidBody& rb;
  engine::MotionPlayer& animatorController;
  engine::Node& tower;  // the root itself, so that door, ejection and the map's arrow turn with it
  engine::Node &legs, &directionTarget, &cameraTarget, &topPoint, &ejectionPoint;
};

// What it is doing, by how it has moved.
enum class PlayerState { idle, walking, running, slopeSliding, inAir };

// Motions and parameters of its animation.
namespace animation {
constexpr const char *kIdle = "Idle", *kShootPrimary = "shootPrimary", *kShootAoe = "shootAoe";
constexpr const char *kShootSecondary = "shootSecondary", *kSpeed = "speed", *kPower = "power";
constexpr const char* kRunning = "running";
constexpr int kLegsLayer = 0, kActionLayer = 1;
}  // namespace animation

class WarRobotController : public engine::Component, public IVehicle, public scene::IVirtualVelocity {
 public:
  static constexpr float UnitsToKms = 2.7f;
  static constexpr float MinSensitiveDamage = 0.4f;  // share of its health below which it slows down
  static constexpr float MinPower01 = 0.5f;
  static constexpr float kStompTime = 1.1f;  // seconds

  WarRobotController(const WarRobotData& data, const RobotBindings& bindings);

  engine::Event<> onEngineActivated, onEngineDeactivated;
  Collisions collisions;
  DefaultMovement defaultMovement;
  Gravity gravity;
  Jumping jumping;  // on each press of the driver's hand brake
  SlopeSliding slopeSliding;

  void OnPrimaryFire();
  void OnAeoFire();
  void StopMovement(float seconds);
  void ResetCar();  // stands it up
  PlayerState State() const;
  engine::Vec3 Velocity() const override { return _velocity; }     // as it wants to go
  engine::Vec3 PlayerVelocity() const { return _playerVelocity; }  // as it has gone

  void SetInput(IVehicleInput* input) override;
  engine::Node* GetTransform() const override { return &GetNode(); }
  engine::Node* GetMovingTransform() const override { return &_parts.cameraTarget; }
  engine::RigidBody* GetRigidBody() const override { return &_parts.rb; }
  float GetSpeed() const override { return _velocity.Length() * UnitsToKms; }
  const VehicleCameraData* GetCameraSettings() const override;
  const std::vector<engine::Ref<engine::Node>>& GetCameraViewsPositions() const override;
  bool IsGrounded() const override { return collisions.isGrounded; }
  VehicleType GetVehicleType() const override { return VehicleType::Robot; }
  engine::Node* GetTopPoint() const override { return &_parts.topPoint; }
  engine::Node* GetEjectionPoint() const override { return &_parts.ejectionPoint; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnUpdate() override;

 private:
  void SetEngineState(bool active);
  void ApplyEngineState();
  void OnHealthUpdated();
  void OnLand();
  void ReadButtons();
  void Animate();
  void Move(float seconds);
  void StandUpright();
  engine::Routine ResetRoutine();

  const WarRobotData& _data;
  const RobotBindings _parts;
  engine::Ref<IVehicleInput> _input;
  engine::Ref<scene::IDamage> _damage;
  engine::Vec3 _velocity, _playerVelocity;  // m/s
  float _stopMovementCooldown = 0;          // seconds
  bool _engineState = false, _isJumpHeld = false;
};

}  // namespace vehicles::warrobot
