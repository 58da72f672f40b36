#pragma once
// What is seen and heard of a kit car. Its controller drives all of it from its physics step.

#include <vector>

#include "engine/base/object.h"
#include "game/vehicles/physics/kit_car/kit_car_settings.h"

namespace engine {
class AudioSource;
class GlowSprite;
class ParticleSystem;
struct WheelHit;
}  // namespace engine

namespace vehicles {

// How the car is driven in this step.
struct KitCarState {
  bool motorActive = false, brake = false;
  float accel = 0, speed = 0;
  int gear = 0;
};

struct CarLights {
  std::vector<engine::Ref<engine::GlowSprite>> brakeLights, reverseLights;
  void Update(const KitCarState& car) const;
};

// Three loops mixed by the revs: idling, coasting and pulling. Each source may be missing.
class EngineEffects {
 public:
  engine::Ref<engine::AudioSource> IdleEngine, LowEngine, HighEngine, switchGear;

  void SetMotorSoundState(bool active) const;
  void ChangeGear(float pause);          // it does not pull for ten times so many steps
  void Update(float revs, float accel);  // revs: 0 idling, 1 where it shifts up

 private:
  float _shiftTime = 0, _pitchDelay = 0;
};

// The dust and the screech of one wheel.
struct WheelEffect {
  engine::Ref<engine::ParticleSystem> particles;
  engine::Ref<engine::AudioSource> audio;

  void Update(const engine::WheelHit& hit, bool isRear, const KitCarState& car,
              const std::vector<HitGround>& grounds) const;
  void Stop() const;  // in the air

 private:
  void Show(float volume) const;
};

struct NitroEffect {
  static constexpr float MaxSoundVolume = 0.3f;

  engine::Ref<engine::AudioSource> audio;  // may be missing
  std::vector<engine::Ref<engine::ParticleSystem>> flames;

  // Both go towards their aims at their rates; flames count in particles a second.
  void Drive(float volume, float volumeRate, float emission, float emissionRate) const;
};

}  // namespace vehicles
