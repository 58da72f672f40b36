#include "game/world/models/districts/solids.h"

namespace world {

void Solid(Draft& d, Vec3 center, Vec3 size, PartLayer layer) {
  d.Box(center, size, std::min({0.12f, size.x / 6, size.y / 6, size.z / 6}));
  d.Touch(center, size, layer);
}

void Lathe(Draft& d, Vec3 foot, const std::vector<Vec2>& profile, int segments) {
  auto place = d.b.At(foot, 0);
  d.b.Turned(profile, d.IsNear() ? segments : std::max(5, segments / 2));
}

void StripedLathe(Draft& d, Vec3 foot, const std::vector<Vec2>& profile, int stripes, uint32_t first,
                  uint32_t second) {
  auto place = d.b.At(foot, 0);
  float step = 360 / float(stripes);
  for (int i = 0; i < stripes; ++i) {
    d.b.Paint(i & 1 ? second : first);
    d.b.Turned(profile, 1, false, step * float(i), step * float(i + 1));
  }
}

// Six crossed boxes make a solid of twelve corners.
void TouchRound(Draft& d, Vec3 foot, float radius, float height, PartLayer layer) {
  for (int i = 0; i < 6; ++i) {
    auto place = d.b.At(foot, float(i) * 30);
    d.Touch({0, height / 2, 0}, {radius * 1.94f, height, radius * 0.52f}, layer);
  }
}

void Bulb(Draft& d, Vec3 at, uint32_t color, float radius, float glow) {
  if (d.IsFar()) return;
  d.b.Paint(color, Surface::Lamp);
  d.b.Blob(at, {radius, radius, radius}, 0, 0, 0);
  d.Glow(at, color, 0.5f, glow);
}

void BulbRing(Draft& d, Vec3 center, float radius, int count) {
  constexpr uint32_t colors[] = {0xFFDEAC, 0xFF5FA2, 0xFFDEAC, 0x42D9E8};
  for (int i = 0; i < count; ++i) {
    Vec3 at = center + Quat::Yaw(360 * float(i) / float(count)) * Vec3(0, 0, radius);
    Bulb(d, at, colors[i % 4], 0.16f, 1.4f);
    if (i % 3 == 0) d.Light(at, kWarm, 0.7f, 4);
  }
}

void ClockFace(Draft& d, Vec3 center, float radius) {
  auto place = d.b.At(center, 0);
  d.b.Paint(kDark);
  d.b.Ball({}, {radius * 1.12f, radius * 1.12f, 0.1f}, d.Round(16));
  d.b.Paint(0xFFF3D0, Surface::Lamp);
  d.b.Ball({0, 0, 0.08f}, {radius, radius, 0.1f}, d.Round(16));
  d.Glow({0, 0, 0.3f}, kLampLight, 0.35f, radius * 3);
  if (d.IsFar()) return;
  d.b.Paint(kDark);
  d.Rod({0, 0, 0.2f}, {radius * 0.62f, radius * 0.5f, 0.2f}, radius * 0.05f, 4);
  d.Rod({0, 0, 0.2f}, {-radius * 0.45f, radius * 0.28f, 0.2f}, radius * 0.07f, 4);
}

}  // namespace world
