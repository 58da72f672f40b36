#include "game/vehicles/physics/boats/boat_wake.h"

#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/math/noise.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/physics/boats/boat_controller.h"

namespace vehicles {

using engine::Vec3;
using scene::WaterLevel;

namespace {

constexpr float kMinPointSpacing = 0.6f, kPointSpacingPerWidth = 0.25f;  // m
constexpr float kSurfaceOffset = 0.03f;                                  // m

// Two bright crests with churned water between them, which breaks up with age. x runs across, y from new to old.
engine::TextureRef Foam() {
  constexpr int kSize = 64;
  std::vector<uint8_t> pixels;
  for (int y = 0; y < kSize; ++y) {
    for (int x = 0; x < kSize; ++x) {
      const float aside = std::fabs(2 * (float(x) + 0.5f) / kSize - 1), age = float(y) / kSize;
      const float crest = engine::Clamp01(1 - std::fabs(aside - 0.78f) / 0.2f);
      const float churn = engine::Clamp01(1 - aside / 0.8f) * (1 - age) + (aside < 0.8f ? 0.2f : 0);
      const float grain = engine::PerlinNoise(float(x) * 0.3f, float(y) * 0.55f);
      const float cover = engine::Clamp01((crest * 1.2f + churn) * (0.35f + grain));
      pixels.insert(pixels.end(), {245, 251, 250, uint8_t(cover * 255)});
    }
  }
  return engine::Texture::FromPixels(kSize, kSize, std::move(pixels));
}

}  // namespace

void BoatWakeSettings::Fields(engine::Archive& a) {
  a("origin", origin)("width", width)("spread", spread)("lifetime", lifetime);
  a("minSpeed", minSpeed)("fullSpeed", fullSpeed);
}

void BoatWake::OnCreated() {
  static const engine::TextureRef foam = Foam();
  _ribbon = engine::Node::Create("BoatWake", &GetNode()).AddComponent<engine::Ribbon>();
  _ribbon->texture = foam;
  _ribbon->SetEnabled(false);
}

void BoatWake::OnDisabled() {
  _points.clear();
  if (_ribbon) _ribbon->SetEnabled(false);
}

void BoatWake::OnLateUpdate() {
  if (!WaterLevel::IsKnown()) return;
  const float now = engine::TheClock().Time();
  while (!_points.empty() && now - _points.back().Time > settings.lifetime) _points.pop_back();

  WakePoint stern{GetNode().ToWorld(settings.origin), GetNode().Right().Flat().Normalized(), now};
  stern.Position.y = WaterLevel::SurfaceHeight() + kSurfaceOffset;
  if (_controller.IsGrounded()) {
    stern.Strength = engine::InverseLerp(settings.minSpeed, settings.fullSpeed, _controller.GetSpeed());
  }
  if (stern.Strength > 0 && IsDue(stern.Position)) {
    if (_points.size() == MaxPoints) _points.pop_back();
    _points.push_front(stern);
  }
  _ribbon->SetEnabled(!_points.empty());
  if (!_points.empty()) Rebuild(stern);
}

bool BoatWake::IsDue(Vec3 stern) const {
  const float spacing = std::max(settings.width * kPointSpacingPerWidth, kMinPointSpacing);
  return _points.empty() || Vec3::Distance(_points.front().Position, stern) > spacing;
}

void BoatWake::Rebuild(const WakePoint& stern) {
  std::vector<engine::Ribbon::Edge>& edges = _ribbon->edges;
  edges.clear();
  auto add = [&](const WakePoint& point) {
    const float age = stern.Time - point.Time;
    // A fast boat pushes its points out before they are old. They fade in time for that, or the wake would end in an edge.
    const float spent = std::max(age / settings.lifetime, float(edges.size()) / MaxPoints);
    const Vec3 half = point.Right * ((settings.width + age * settings.spread) / 2);
    edges.push_back(
        {point.Position - half, point.Position + half, {1, 1, 1, point.Strength * (1 - spent)}, spent});
  };
  add(stern);
  for (const WakePoint& point : _points) add(point);
}

}  // namespace vehicles
