/*
 * Small components that share the car's root node and are set off by the driver's input.
 * ExtraLights holds the switch; PoliceLights hears its event to start or stop the siren and reads
 * its State each frame to run the pattern. ResetCar stands alone and limits how often it acts.
 */
#include "game/vehicles/physics/kit_car/kit_car_features.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/effects.h"
#include "engine/scene/node.h"

namespace vehicles {

void ResetCar::Restore() {
  constexpr float kKick = 500000;  // N, for one step
  const float now = engine::TheClock().Time();
  // The last time starts at 0, so a reset is also refused while the clock is below 2 s.
  if (now < _lastTime + ResettingDelay) return;
  _lastTime = now;
  auto& body = GetNode().Require<engine::RigidBody>();
  body.AddForce(engine::Vec3::Up() * kKick);
  // Keeps the heading and drops pitch and roll.
  body.MoveRotation(engine::Quat::Yaw(GetNode().Rotation().Euler().y));
}

// OnDisabled removes this handler again, so a pooled car does not end up with two.
void PoliceLights::OnEnabled() {
  _extraLights = GetNode().Require<ExtraLights>();
  _extraLights->OnStateChanged.Add(this, &PoliceLights::OnStateChanged);
}

void PoliceLights::OnDisabled() {
  OnStateChanged(false);
  if (!_extraLights) return;
  _extraLights->OnStateChanged.Remove(this, &PoliceLights::OnStateChanged);
  _extraLights->State = false;  // or it would come back from its pool flashing without a sound
}

void PoliceLights::OnStateChanged(bool on) {
  if (!on) Shine(false, false);
  if (!policeAudioSource || policeAudioClips.empty()) return;
  if (!on) return policeAudioSource->Stop();
  policeAudioSource->clip =
      policeAudioClips[size_t(engine::TheRandom().Range(0, int(policeAudioClips.size())))];
  policeAudioSource->Play();
}

void PoliceLights::OnUpdate() {
  constexpr int kSteps = 12;
  if (!_extraLights->State) return;
  _timer = engine::MoveTowards(_timer, 0, engine::TheClock().DeltaTime() * time);
  if (_timer == 0) {
    // A step lasts 1/20 s and the twelve of them 0.6 s. A long frame still advances by one step
    // only. Both counters start at 0, so the first frame begins with step 1.
    _timer = 1;
    _lightNum = _lightNum % kSteps + 1;
  }
  Shine(_lightNum == 1 || _lightNum == 3, _lightNum == 5 || _lightNum == 7);
}

void PoliceLights::Shine(bool red, bool blue) const {
  for (const auto& lamp : RedLights) {
    if (lamp) lamp->SetEnabled(red);
  }
  for (const auto& lamp : BlueLights) {
    if (lamp) lamp->SetEnabled(blue);
  }
}

}  // namespace vehicles
