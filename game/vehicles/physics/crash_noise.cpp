// Cars dent with a bang and sparks of their own; this is what is heard and seen when anything else runs into something.

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/contact.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/vehicles/physics/dynamics/damage/vehicle_damage.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/vehicle_fitting.h"
#include "game/vehicles/physics/vehicle_part.h"

namespace vehicles {
namespace {

class CrashNoise : public engine::Component {
 public:
  explicit CrashNoise(engine::AudioSource& sound) : _sound(sound) {}
  void OnContactEnter(const engine::Contact& crash) override;

 private:
  engine::AudioSource& _sound;
  float _next = 0;  // game time
};

void CrashNoise::OnContactEnter(const engine::Contact& crash) {
  constexpr float kLeast = 3, kHardLanding = 6, kLoudest = 10, kPause = 0.3f, kApart = 1;  // m/s, s, m
  const engine::ContactPoint& touched = crash.points.front();
  const float speed = engine::Vec3::Dot(crash.relativeVelocity, touched.normal),
              now = engine::TheClock().Time();
  if (speed < (touched.normal.y > 0.5f ? kHardLanding : kLeast) || now < _next) return;
  if (!(engine::MaskOf(crash.other.layer) & GlobalControl::damageMaskStatic)) return;
  _next = now + kPause;
  const float share = std::min(speed / kLoudest, 1.0f);
  if (const auto* clip = engine::TheContent().Find<engine::AudioClip>("sounds/crash heavy"))
    _sound.PlayOneShot(clip, share);
  auto* game = scene::GamePlayHandler::Instance;
  if (!game || !game->EffectsHandler) return;
  // At both corners of a broad nose, or it would hide them from its driver.
  for (const engine::ContactPoint* point : {&touched, &crash.points.back()}) {
    if (point != &touched && engine::Vec3::Distance(point->point, touched.point) < kApart) break;
    game->EffectsHandler->PlayEffect(core::EffectName::VehicleSparks, point->point,
                                     engine::Quat::LookRotation(crash.relativeVelocity, point->normal),
                                     share);
  }
}

const VehiclePart part("Crash noise", [](VehicleBuild& build) {
  if (build.root.GetComponent<VehicleDamage>()) return;
  build.root.AddComponent<CrashNoise>(AddSound(build.Add("Crash"), nullptr, false, 90));
});

}  // namespace
}  // namespace vehicles
