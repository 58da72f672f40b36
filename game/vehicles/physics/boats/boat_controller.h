#pragma once
// Floats and drives a boat. Upside down it turns itself over, a few times in a row; after that it stays capsized.
// Destroyed, it sinks.

#include "game/scene/damage/i_attacker_provider.h"
#include "game/vehicles/physics/boats/boat_effects.h"
#include "game/vehicles/physics/boats/boat_settings.h"
#include "game/vehicles/physics/body_vehicle.h"

namespace scene {
class IDamage;
}

namespace vehicles {

class BoatController : public BodyVehicle,
                       public IVehicleTachometer,
                       public INitroVehicle,
                       public scene::IAttackerProvider {
 public:
  BoatController(VehicleBuild& build, const BoatSettings& settings);

  BoatBindings view;
  BoatSettings settings;

  engine::Event<> OnCapsized;  // again and again while it stays upside down

  bool HasInput() const { return _input.IsAlive(); }
  float Throttle() const { return _throttle; }
  bool IsBoosting() const { return _isBoosting; }
  bool IsCapsized() const { return _isCapsized; }
  bool IsFlipping() const { return _isFlipping; }
  bool IsAground() const { return _isAground; }
  void AddNitro(float amount);  // a full tank is 1
  void SetPreviewMode();        // from now on it only stands there

  engine::Bounds GetHullBounds() const;       // in its own frame
  float GetRestingWaterline() const;          // the same: where the surface lies while it floats at rest
  engine::Vec3 GetWaterExitPosition() const;  // on the surface, clear of its right side

  void SetInput(IVehicleInput* input) override;
  float GetSpeed() const override;
  bool IsGrounded() const override { return _isInWater; }
  IVehicleTachometer* GetTachometer() override { return this; }
  VehicleType GetVehicleType() const override { return VehicleType::Boat; }

  int GetCurrentGear() const override { return (_throttle > 0) - (_throttle < 0); }
  float GetMotorRpm() const override;
  float GetPowerShift() const override { return _nitroAmount * 100; }
  bool HasPowerShift() const override { return true; }
  bool IsAutomaticGear() const override { return true; }
  bool IsNeutralGear() const override { return _throttle == 0; }
  void ResetNitro() override { AddNitro(1); }

  engine::Node* GetAttacker() const override { return &GetNode(); }
  bool IsAttacker(const engine::Node* node) const override { return node == &GetNode(); }

  void OnCreated() override;
  void OnDisabled() override {
    _isFlipping = false;
    HideBeacons();
  }
  void OnDestroyed() override;
  void OnUpdate() override;
  void OnFixedUpdate() override;
  void OnContactStay(const engine::Contact& contact) override;

 private:
  float Uprightness() const;  // 1 level, below 0 upside down
  bool HasSettled() const;
  float ApplyBuoyancy(float liftScale);  // gives the share of its float points that is under water
  void ApplyWaterResistance(float submerged);
  void ApplyUprightTorque(float strength);
  void ApplySinkingPull();
  void DigIn(float seconds);
  void RunEngine(float seconds);
  void Turn(float forwardSpeed, float topSpeed);

  void CheckCapsize(float seconds);
  void Capsize();
  engine::Routine Flip();
  void OnResetVehicle();
  void OnHorn();
  void ShowBeacons();
  void HideBeacons();
  void OnHealthReset();

  engine::Ref<IVehicleInput> _input;
  engine::Ref<scene::IDamage> _damage;
  std::optional<BoatEffects> _effects;
  float _health = 1;  // the share of its power that damage has left
  float _throttle = 0, _nitroAmount = 1;
  float _sinkTime = 0, _upsideDownTime = 0, _uprightTime = 0;  // s
  int _flipAttempts = 0;
  bool _isAground = false;  // it has dug into natural ground in the last step
  bool _isBoosting = false, _isInWater = false, _isSinking = false, _isCapsized = false, _isFlipping = false;
};

}  // namespace vehicles
