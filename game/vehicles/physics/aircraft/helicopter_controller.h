#pragma once
// Flies a helicopter. Its engine lifts it along its own up axis, less and less towards a ceiling, so that each
// position of the lever holds a height of its own. The stick tilts, turns and pushes it; left alone it levels out.

#include "game/scene/damage/i_attacker_provider.h"
#include "game/vehicles/physics/body_vehicle.h"

namespace engine {
class Archive;
class AudioSource;
}  // namespace engine
namespace scene {
class IDamage;
}

namespace vehicles {

class RotorController;

// Forces are accelerations, m/s²; torques rad/s².
struct HelicopterSettings {
  float accelerationMax = 20;          // the most that the engine gives, up and down
  float _maxEngineForce = 100;         // what the lever asks for at its end
  float _engineForceChangeSpeed = 50;  // a second
  float forwardForce = 10;
  float cyclicForce = 2;             // tilts it
  float tailForce = 2;               // turns it
  float cyclicForceMultiplier = 10;  // times cyclicForce: N that push it where it leans
  float autoLevelForce = 2;
  float groundingForce = 50;     // presses it down while it stands
  float groundingMinDot = 0.8f;  // unless it leans more than this
  float maxHeight = 50;          // m: there the lift has faded to nothing
  void Fields(engine::Archive& a);
};

class HelicopterController : public BodyVehicle,
                             public IVehicleTachometer,
                             public scene::IAttackerProvider,
                             public HelicopterSettings {
 public:
  HelicopterController(VehicleBuild& build, const HelicopterSettings& settings)
      : BodyVehicle(build), HelicopterSettings(settings) {}

  engine::Ref<engine::Node> groundChecker;  // a little below the skids
  engine::Ref<engine::AudioSource> engineSoundSource;
  std::vector<engine::Ref<RotorController>> mainRotors, subRotors;

  void SetEngineForce(float value);
  float GetEngineForce() const { return _engineForce; }
  void SetEngineState(bool active);
  void SetRotorsState(bool active);
  void TryParkVehicle();
  void ResetCar();

  // --- for pilots ---
  void PrepareFlight();  // for one that was put into the air: it hovers there
  // The lever's position that gives this vertical acceleration, here and now.
  float GetLiftInput(float verticalAcceleration) const;
  float GetMaximumHoverHeight() const;
  float GetMaximumSpeed() const;  // m/s

  void SetInput(IVehicleInput* input) override;
  float GetSpeed() const override;
  bool IsGrounded() const override { return _isOnGround; }
  bool IsTouchingGround() const { return _isDown; }  // also while the lever is too low to lift it off
  IVehicleTachometer* GetTachometer() override { return this; }
  VehicleType GetVehicleType() const override { return VehicleType::Helicopter; }

  int GetCurrentGear() const override { return _engineForce > 0 ? 1 : 0; }
  float GetMotorRpm() const override;
  float GetPowerShift() const override { return 0; }
  bool HasPowerShift() const override { return false; }
  bool IsAutomaticGear() const override { return true; }
  bool IsNeutralGear() const override { return _engineForce <= 0; }  // sinking is no reverse

  engine::Node* GetAttacker() const override { return &GetNode(); }
  bool IsAttacker(const engine::Node* node) const override { return node == &GetNode(); }

  void OnCreated() override;
  void OnEnabled() override { TryParkVehicle(); }
  void OnUpdate() override;
  void OnFixedUpdate() override;

 private:
  engine::Vec3 CheckGround();  // gives the force that holds it down
  void ApplyCyclic();
  void ApplyLevelling();
  float HeightFactor() const;
  float Gravity() const;
  void SetPower(float share);

  engine::Ref<scene::IDamage> _damage;
  engine::Ref<IVehicleInput> _input;
  engine::Vec2 _hMove;  // the stick; zero on the ground
  float _engineForce = 0, _pitch = 0;
  float _health = 1;  // the share of its power that damage has left
  float _minGroundDistance = 0, _maxGroundDistance = 0;
  engine::Vec3 _flatForward, _flatRight;
  float _forwardDot = 0, _rightDot = 0;  // how far it leans those two ways
  bool _isOnGround = true, _isDown = true;
};

}  // namespace vehicles
