#pragma once
// Makes a pet a vehicle: the player rides it over land, through the air and over water, and the rest of the game sees a
// vehicle of the type Dragon. It stands on a node below the pet's, beside the seat. While somebody rides, the pet's mind
// rests; whoever gets off in the air lets it land by itself.

#include <optional>

#include "engine/data/enum.h"
#include "engine/scene/component.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/damage/i_damage.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace engine {
class Archive;
class CharacterCapsule;
class FeedbackPlayer;
}  // namespace engine
namespace npc {
class BeastAnimator;
class BeastSounds;
class NpcBrain;
class NpcLookAt;
}  // namespace npc
namespace vehicles {
class IEnterableVehicle;
class VehicleWeaponView;
}  // namespace vehicles

namespace pets {

class PetView;

struct PetMountSettings {
  struct Speeds {
    float run = 9, back = 3, fly = 20, swim = 5, climb = 8;  // m/s
    float acceleration = 12;                                 // m/s²
    float turn = 110, flyTurn = 80, swimTurn = 70;           // degrees a second
    void Fields(engine::Archive& a);
  };
  struct Limits {
    float maxHeight = 130;   // m, in the world
    float swimDepth = 1.2f;  // m of water above which it swims
    float bodyDepth = 0.7f;  // m below the surface at which it floats
    core::LayerSet groundLayers;
    void Fields(engine::Archive& a);
  };
  struct Tilt {
    float pitch = 22, roll = 26;  // degrees, at full climb and in the sharpest turn
    float hover = -14;            // degrees, while it stands in the air
    float sharpness = 5;          // a second
    void Fields(engine::Archive& a);
  };
  Speeds speeds;
  Limits limits;
  Tilt tilt;
  const vehicles::VehicleCameraData* camera = nullptr;
  void Fields(engine::Archive& a);
};

class PetMount : public engine::Component, public vehicles::IVehicle {
 public:
  static constexpr float UnitsToKms = 3.6f;
  static constexpr float Gravity = 20, GroundStick = 2;                  // m/s², m/s
  static constexpr float GroundProbeHeight = 2, GroundProbeLength = 60;  // m
  static constexpr float ShoreHysteresis = 0.5f;                         // m
  static constexpr float SurfaceFollow = 4, BreathBlend = 8;             // a second
  static constexpr float RecoveryRadius = 5;                             // m
  static constexpr float LiftThreshold = 0.5f, ForwardFlight01 = 0.6f;

  enum class State { Idle, Ground, Flying, Swimming, Landing, Falling };

  struct Parts {
    engine::Node& body;     // the pet's node
    engine::Node& rotator;  // below it: leans into bends
    engine::Node& mouth;
    engine::CharacterCapsule& controller;  // on this node
    engine::Node &topPoint, &ejectionPoint;
    vehicles::VehicleWeaponView* breath = nullptr;
    engine::Vec3 mouthOffset;
  };
  PetMount(const Parts& parts, const PetMountSettings& settings);

  engine::Event<> OnReleasedEvent, OnCrashedEvent;

  vehicles::IEnterableVehicle* Enterable() const { return _enterable.Get(); }
  vehicles::VehicleWeaponView* Breath() const { return _parts.breath; }
  bool HasRider() const { return _input.IsAlive(); }
  bool IsActive() const { return _state != State::Idle; }
  State GetState() const { return _state; }
  void ForceRelease();
  void PlayBreath();

  void SetInput(vehicles::IVehicleInput* input) override;
  engine::Node* GetTransform() const override { return &_parts.body; }
  engine::Node* GetMovingTransform() const override { return &_parts.body; }
  engine::RigidBody* GetRigidBody() const override;
  float GetSpeed() const override;
  const vehicles::VehicleCameraData* GetCameraSettings() const override { return _settings.camera; }
  const std::vector<engine::Ref<engine::Node>>& GetCameraViewsPositions() const override;
  bool IsGrounded() const override { return _state == State::Ground || _state == State::Swimming; }
  vehicles::VehicleType GetVehicleType() const override { return vehicles::VehicleType::Dragon; }
  engine::Node* GetTopPoint() const override { return &_parts.topPoint; }
  engine::Node* GetEjectionPoint() const override { return &_parts.ejectionPoint; }

  void OnCreated() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDisabled() override { ForceRelease(); }
  int UpdateOrder() const override { return 5; }  // after its mind and before its animator

 private:
  struct Wish {
    float steering = 0, throttle = 0, lift = 0;  // -1 to 1
  };
  struct SavedAI {
    bool BrainEnabled = false, LookAtEnabled = false;
  };

  Wish ReadInput() const;
  void Accelerate(float target, float rate, float delta);
  void Turn(float steering, float degrees, float delta);
  void Move(float delta);
  void TakeOff();
  void Land(State next);
  void PlayTouchdown(bool inWater);
  float GetWaterDepth() const;
  bool IsOverDeepWater() const;
  void TakeOver();
  void OnRiderLeft();
  void Release();
  void RestoreAI();
  void UpdateGround(const Wish& wish, float delta);
  void UpdateFlying(const Wish& wish, float delta);
  void UpdateSwimming(const Wish& wish, float delta);
  void UpdateFalling(float delta);
  void UpdateTilt(float delta);
  void UpdateAnimator(float delta);

  const Parts _parts;
  const PetMountSettings& _settings;
  engine::Ref<npc::NpcBrain> _brain;
  engine::Ref<npc::BeastAnimator> _animator;
  engine::Ref<npc::NpcLookAt> _lookAt;
  engine::Ref<PetView> _view;
  engine::Ref<npc::BeastSounds> _sounds;
  engine::Ref<engine::FeedbackPlayer> _fire;  // while it breathes
  engine::Ref<scene::IDamage> _damage;
  engine::Ref<vehicles::IEnterableVehicle> _enterable;
  engine::Ref<vehicles::IVehicleInput> _input;
  State _state = State::Idle;
  SavedAI _saved;
  float _speed = 0, _verticalSpeed = 0;  // m/s; below 0 backwards, and down
  float _turn = 0;                       // -1 to 1
  float _breathLeft = 0;                 // s
  bool _crashed = false;
};

// On the mount's node: what hits the mount hurts the pet.
class PetMountDamage : public engine::Component, public scene::IDamage {
 public:
  engine::Node* GetOwnerTransform() override { return Pet().GetOwnerTransform(); }
  void SetImmortal(bool immortal) override { Pet().SetImmortal(immortal); }
  engine::Node* GetLastAttacker() const override { return Pet().GetLastAttacker(); }
  int GetHealth() const override { return Pet().GetHealth(); }
  int GetMaxHealth() const override { return Pet().GetMaxHealth(); }
  float GetHealthPercent() const override { return Pet().GetHealthPercent(); }
  bool DoDamage(int amount, engine::Node* attacker, bool criticalHit) override {
    return Pet().DoDamage(amount, attacker, criticalHit);
  }
  bool IsDead() const override { return Pet().IsDead(); }
  void ResetHealth() override { Pet().ResetHealth(); }

  void OnCreated() override;

 private:
  scene::IDamage& Pet() const;
  mutable engine::Ref<scene::IDamage> _pet;
};

}  // namespace pets
