/*
 * Runs what engines share: burning nitro, the engine's sound, and smoke from damage. The physics
 * step decides whether the nitro burns, and derived motors read the result through BoostPower.
 * They also set TargetPitch, which the frame update turns into pitch and volume before it shows
 * flames and smoke. The boost sound and the smoke have to be assigned before OnCreated, which
 * prepares both.
 */
#include "game/vehicles/physics/dynamics/drivetrain/motor.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/render/particles.h"
#include "game/scene/effects/pooled_effect_socket.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/time_master.h"

namespace vehicles {

using engine::Lerp;

void MotorSettings::Fields(engine::Archive& a) {
  a("power", power)("inputCurve", inputCurve)("strength", strength);
  a("minPitch", minPitch)("maxPitch", maxPitch)("minVolume", minVolume);
  a("pitchOnlyGrounded", pitchOnlyGrounded)("damagePitchWiggle", damagePitchWiggle);
  a("canBoost", canBoost)("boost", boost)("maxBoost", maxBoost)("boostBurnRate", boostBurnRate);
  a("boostPowerCurve", boostPowerCurve)("boostStart", boostStart, engine::MayBeMissing)("boostEnd", boostEnd,
                                                                                        engine::MayBeMissing);
}

void Motor::OnCreated() {
  Vp = F::GetTopmostParentComponent<VehicleParent>(GetNode());
  Snd = GetNode().GetComponent<engine::AudioSource>();
  if (Snd) Snd->pitch = minPitch;
  if (boostLoopSnd) {
    // Stopping the loop would cut off what its own source plays besides.
    _boostSnd =
        &engine::Node::Create("Boost sounds", &boostLoopSnd->GetNode()).AddComponent<engine::AudioSource>();
    _boostSnd->group = boostLoopSnd->group;
    _boostSnd->volume = boostLoopSnd->volume;
    _boostSnd->spatialBlend = boostLoopSnd->spatialBlend;
    _boostSnd->minDistance = boostLoopSnd->minDistance;
    _boostSnd->maxDistance = boostLoopSnd->maxDistance;
  }
  if (smoke) {
    // The set rate is kept as the full amount for a wreck; OnUpdate scales it by the damage.
    _initialSmokeEmission = smoke->settings.rate;
    smoke->settings.rate = 0;
  }
}

void Motor::SetBoost(float amount) {
  // Not clamped until the next physics step, so listeners may see more than maxBoost.
  boost = amount;
  OnBoostChanged();
}

float Motor::BoostPower() const { return Boosting ? boostPowerCurve(std::fabs(Vp->localVelocity.z)) : 0; }

bool Motor::WantsToMove() const {
  float speed = Vp->localVelocity.z;
  // A hovering vehicle may boost in both directions, others only forward or with throttle.
  return Vp->hover ? Vp->accelInput != 0 || std::fabs(speed) > 1 : Vp->accelInput > 0 || speed > 1;
}

void Motor::OnFixedUpdate() {
  Health = engine::Clamp01(Health);
  // Burning comes before the decision below, so a tank that runs dry ends the boost in the same
  // step. At a rate of 0.01 a tank of 1 lasts 20 s.
  if (Boosting) boost -= boostBurnRate * 0.05f * TimeMaster::StepRate();
  boost = engine::Clamp(boost, 0.0f, maxBoost);
  bool wasBoosting = Boosting;
  bool isAble = canBoost && ignition && Health > 0 && !Vp->crashing && boost > 0 && WantsToMove();
  // Once the boost has ended, the button must be let go before it can start again. Otherwise a
  // held button would relight it as soon as the tank got a little nitro.
  Boosting = isAble && Vp->boostButton && (_boostReleased || Boosting);
  if (Boosting) {
    _boostReleased = false;
    OnBoostChanged();
  }
  if (!Vp->boostButton) _boostReleased = true;
  SoundBoost(wasBoosting);
}

void Motor::SoundBoost(bool wasBoosting) {
  if (!_boostSnd) return;
  // Asked in every step, so a loop that has run out starts again while the nitro burns.
  if (Boosting && !boostLoopSnd->IsPlaying()) boostLoopSnd->Play();
  if (Boosting == wasBoosting) return;
  if (!Boosting) boostLoopSnd->Stop();
  _boostSnd->PlayOneShot(Boosting ? boostStart : boostEnd);
}

void Motor::OnUpdate() {
  if (!ignition || (pitchOnlyGrounded && Vp->groundedWheels == 0)) TargetPitch = 0;
  if (Snd) SoundEngine();
  ShowBoost();
  // Smoke sets in at once below 0.7, with about 0.3 of the full rate, and reaches all of it at 0.
  if (smoke) smoke->settings.rate = Health < 0.7f ? (1 - Health) * _initialSmokeEmission : 0;
}

void Motor::SoundEngine() {
  bool runs = ignition && Health > 0;
  if (runs != Snd->IsEnabled()) Snd->SetEnabled(runs);
  if (!runs) return;
  const engine::Clock& clock = engine::TheClock();
  float rate = clock.DeltaTime() * 20, wear = 1 - Health;
  // Wear makes the wiggle both stronger and faster. At half health and a damagePitchWiggle of 1 it
  // adds at most 0.05 a frame.
  float wiggle = damagePitchWiggle * wear * std::sin(clock.Time() * 200 * wear) * 0.1f;
  if (rate == 0) return;  // in a pause the wiggle would add up without end
  Snd->pitch = Lerp(Snd->pitch, Lerp(minPitch, maxPitch, TargetPitch), rate) + wiggle;
  Snd->volume = std::max(minVolume, Lerp(Snd->volume, TargetPitch * 0.7f, rate));
}

void Motor::ShowBoost() {
  for (engine::ParticleSystem* flame : boostParticles) {
    // Only a flame in the wrong state is touched, so a burning one isn't started anew each frame.
    if (Boosting == flame->IsEmitting()) continue;
    Boosting ? flame->Play() : flame->StopEmitting();
  }
  for (scene::PooledEffectSocket* socket : boostSockets) Boosting ? socket->Play() : socket->Stop();
}

// Nothing would end the flames and the hiss of a car that is wrecked or parked while its nitro burns.
void Motor::OnDisabled() {
  // ShowBoost reads this, so it is cleared first. A button still held when the motor comes back
  // won't relight the nitro, as _boostReleased is false while it burns.
  Boosting = false;
  ShowBoost();
  if (boostLoopSnd) boostLoopSnd->Stop();
  if (smoke) smoke->settings.rate = 0;
}

}  // namespace vehicles
