#pragma once
// What every engine has: its sound, its health and smoke, and the nitro.

#include <vector>

#include "engine/anim/curve.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/vehicles/physics/dynamics/step_order.h"

namespace engine {
class Archive;
class AudioClip;
class AudioSource;
class ParticleSystem;
}  // namespace engine
namespace scene {
class PooledEffectSocket;
}

namespace vehicles {

class VehicleParent;

struct MotorSettings {
  float power = 1;
  engine::Curve inputCurve = engine::Curve::EaseInOut(0, 0, 1, 1);  // how it answers the throttle
  float minPitch = 1, maxPitch = 1, minVolume = 0.5f;
  bool pitchOnlyGrounded = false;
  float damagePitchWiggle = 0;
  bool canBoost = true;
  float boost = 1, maxBoost = 1;  // nitro in the tank
  float boostBurnRate = 0.01f;    // five times this is burnt in a second
  engine::Curve boostPowerCurve = engine::Curve::EaseInOut(0, 0.1f, 50, 0.2f);  // extra power by m/s
  engine::AudioClip *boostStart = nullptr, *boostEnd = nullptr;
  float strength = 1;  // against dents; 1: they don't harm it
  void Fields(engine::Archive& a);
};

class Motor : public engine::Component, public MotorSettings {
 public:
  bool ignition = false;
  float Health = 1;  // 0 to 1
  bool Boosting = false;
  float TargetPitch = 0;  // 0 to 1
  float ActualInput = 0;  // the throttle after its curve
  engine::Event<> OnBoostChanged;

  VehicleParent* Vp = nullptr;
  engine::AudioSource* Snd = nullptr;  // on its own node
  engine::AudioSource* boostLoopSnd = nullptr;
  std::vector<engine::ParticleSystem*> boostParticles;
  std::vector<scene::PooledEffectSocket*> boostSockets;
  engine::ParticleSystem* smoke = nullptr;

  void SetBoost(float amount);

  void OnCreated() override;
  void OnDisabled() override;
  void OnFixedUpdate() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return kStepEngine; }

 protected:
  explicit Motor(const MotorSettings& settings) : MotorSettings(settings) {}
  float BoostPower() const;  // the share that nitro adds at this speed; 0 while it doesn't burn

 private:
  bool WantsToMove() const;
  void SoundBoost(bool wasBoosting);
  void SoundEngine();
  void ShowBoost();

  engine::AudioSource* _boostSnd = nullptr;
  bool _boostReleased = false;
  float _initialSmokeEmission = 0;
};

}  // namespace vehicles
