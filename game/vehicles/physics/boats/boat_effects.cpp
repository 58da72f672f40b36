/*
 * Turns the state of a BoatController into sound, spray and a spinning propeller, without changing
 * how it moves. DetectImpacts belongs to the physics step, since it compares the float points with
 * where they were one step earlier; UpdateFrame belongs to the drawn frame and fades things over
 * its time. Parts that the boat lacks are left out one by one. Dispose has to be called by the
 * owner, as the destructor doesn't release the splashes through it.
 */
#include "game/vehicles/physics/boats/boat_effects.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "game/scene/water/water_impact_splash_pool.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/physics/boats/boat_controller.h"

namespace vehicles {

using engine::InverseLerp;
using engine::Vec3;
using scene::WaterLevel;

// The points start out as under water, so a boat that is created afloat makes no splash in its
// first step.
BoatEffects::BoatEffects(const BoatController& boat)
    : _boat(boat), _view(boat.view), _pointsAboveWater(boat.view.floatPoints.size()) {
  if (_view.waterSplash) {
    // Kept in the boat's frame, because UpdateBowSplash moves the node itself and would otherwise
    // lose the spot.
    _splashLocalPosition = boat.GetNode().ToLocal(_view.waterSplash->Position());
    _splashEmission.emplace(*_view.waterSplash).SetIntensity(0);
  }
  if (_view.nitroWind) _windEmission.emplace(*_view.nitroWind).SetIntensity(0);
  if (const BoatImpactSplashSettings& impact = boat.settings.impactSplash; impact.splashTemplate) {
    _impactSplashes = std::make_unique<scene::WaterImpactSplashPool>(*impact.splashTemplate, impact.poolSize);
  }
}

BoatEffects::~BoatEffects() = default;

void BoatEffects::Dispose() {
  if (_impactSplashes) _impactSplashes->Dispose();
}

void BoatEffects::DetectImpacts() {
  const float surface = WaterLevel::SurfaceHeight();
  Vec3 sum;
  int entered = 0;
  float speed = 0;
  for (size_t i = 0; i < _view.floatPoints.size(); ++i) {
    const Vec3 point = _boat.GetNode().ToWorld(_view.floatPoints[i]);
    // Only a point that was above the surface in the last step counts, so a floating hull doesn't
    // splash all the time.
    if (_pointsAboveWater[i] && point.y <= surface) {
      ++entered;
      sum += point.Flat();
      // The fastest fall among the points that went in sets the strength; rising points can't lift
      // it above 0.
      speed = std::max(speed, -_boat.body.PointVelocity(point).y);
    }
    // Kept up to date even when no splash follows, or a later step would report an old entry as
    // new.
    _pointsAboveWater[i] = point.y > surface;
  }

  const BoatImpactSplashSettings& impact = _boat.settings.impactSplash;
  const float now = engine::TheClock().Time();
  if (entered == 0 || speed < impact.minImpactSpeed || !_impactSplashes || now < _nextImpactSplashTime)
    return;
  _nextImpactSplashTime = now + impact.cooldown;
  // With 2 m/s as the least and 10 as the full impact, a fall at 6 m/s gives half strength. The
  // splash appears at the middle of the points that went in, raised to the surface.
  const float strength = InverseLerp(impact.minImpactSpeed, impact.fullImpactSpeed, speed);
  _impactSplashes->Play(sum / float(entered) + Vec3::Up() * surface,
                        impact.boatScale * engine::Lerp(impact.minScale, impact.maxScale, strength),
                        strength);
}

void BoatEffects::SoundHorn() const {
  if (_view.hornSound && !_view.hornSound->IsPlaying()) _view.hornSound->Play();
}

void BoatEffects::UpdateFrame(float seconds) {
  if (_view.engineSound) UpdateEngineSound();
  if (_view.scrapeSound) UpdateScrape(seconds);
  if (_splashEmission) UpdateBowSplash();
  if (_windEmission) UpdateNitroWind(seconds);
  if (_view.propeller) UpdatePropeller(seconds);
}

void BoatEffects::UpdateEngineSound() const {
  engine::AudioSource& sound = *_view.engineSound;
  // Acts only when the driver comes or goes, so a running sound isn't started over in each frame.
  if (sound.IsPlaying() != _boat.HasInput()) _boat.HasInput() ? sound.Play() : sound.Stop();
  const BoatEngineSettings& motor = _boat.settings.engine;
  sound.pitch = engine::Lerp(motor.minEnginePitch, motor.maxEnginePitch, _boat.GetSpeed() / motor.maxSpeed);
}

void BoatEffects::UpdateScrape(float seconds) {
  constexpr float kLoudest = 20, kFade = 0.15f;  // km/h, s
  engine::AudioSource& sound = *_view.scrapeSound;
  const float wanted = _boat.IsAground() ? engine::Clamp01(_boat.GetSpeed() / kLoudest) : 0;
  // From silence to full volume takes 0.15 s, which also bridges single steps without contact. At
  // 10 km/h it scrapes at half volume.
  sound.volume = _scrape = engine::MoveTowards(_scrape, wanted, seconds / kFade);
  if (sound.IsPlaying() != (_scrape > 0)) _scrape > 0 ? sound.Play() : sound.Stop();
}

void BoatEffects::UpdateBowSplash() {
  const BoatSplashSettings& splash = _boat.settings.splash;
  const bool isAfloat = _boat.IsGrounded() && WaterLevel::IsKnown();
  const float intensity = isAfloat ? InverseLerp(splash.minSpeed, splash.fullSpeed, _boat.GetSpeed()) : 0;
  // Set before the early return, so that the spray also ends when the boat slows down or leaves
  // the water.
  _splashEmission->SetIntensity(intensity);
  if (intensity <= 0) return;
  Vec3 bow = _boat.GetNode().ToWorld(_splashLocalPosition);
  // Follows the bow sideways and ahead but stays at the height of the water, however far the bow
  // rises.
  _view.waterSplash->SetPosition({bow.x, WaterLevel::SurfaceHeight(), bow.z});
}

void BoatEffects::UpdateNitroWind(float seconds) {
  const BoatNitroSettings& nitro = _boat.settings.nitro;
  const float wanted = _boat.IsBoosting() ? 1 : 0;
  if (wanted == _windIntensity) return;
  const float fade = wanted > _windIntensity ? nitro.windFadeInTime : nitro.windFadeOutTime;
  // The lower bound lets a fade time of 0 mean at once and not a division by zero.
  _windIntensity = engine::MoveTowards(_windIntensity, wanted, seconds / std::max(fade, 0.01f));
  _windEmission->SetIntensity(_windIntensity);
}

void BoatEffects::UpdatePropeller(float seconds) {
  const BoatPropellerSettings& spin = _boat.settings.propellerSpin;
  // A capsized or empty boat lets its propeller run down, and a negative throttle turns it
  // backwards.
  const float wanted = _boat.HasInput() && !_boat.IsCapsized() ? _boat.Throttle() * spin.maxSpinSpeed : 0;
  _propellerSpeed = engine::Lerp(_propellerSpeed, wanted, spin.spinResponse * seconds);
  const engine::Quat turn = engine::Quat::AngleAxis(_propellerSpeed * seconds, Vec3::Right());
  // Normalized because rounding errors would add up over many small turns.
  _view.propeller->SetLocalRotation((_view.propeller->LocalRotation() * turn).Normalized());
}

}  // namespace vehicles
