/*
 * Keeps one foam effect at the swimmer's place on the surface and scales its emission. Update
 * makes it on first use, and Stop only turns the emission to zero, so the next Update can use it
 * again.
 */
#include "game/scene/water/swim_splash.h"

#include "engine/feedback/effect_ground.h"
#include "game/core/assets/instantiate.h"
#include "game/scene/water/water_level.h"

namespace scene {

void SwimSplash::Update(engine::Vec3 position, const engine::Quat& rotation, float intensity) {
  if (!_transform) {
    if (!_template) return;
    _transform = core::Instantiate(*_template, {.parent = _owner.Get()});
    // Must follow directly on the making, since the scaler takes the current rates as its base.
    _emission.emplace(*_transform);
  }
  _transform->SetPose({position.x, WaterLevel::SurfaceHeight(), position.z}, rotation);
  engine::SetGround(*_transform, engine::ParticleSystem::Ground{_transform->Position(), engine::Vec3::Up()});
  _emission->SetIntensity(intensity);
}

void SwimSplash::Stop() {
  if (_emission) _emission->SetIntensity(0);
}

}  // namespace scene
