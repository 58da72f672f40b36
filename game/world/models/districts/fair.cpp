// Tents and rides.

#include "game/world/models/districts/solids.h"

namespace world {
namespace {

void Pennant(Draft& d, Vec3 foot, float size, uint32_t color) {
  if (d.IsFar()) return;
  d.b.Paint(kTrim);
  d.Rod(foot, foot + Vec3(0, size, 0), size * 0.03f, 4);
  d.b.Paint(color);
  Vec3 top = foot + Vec3(0, size, 0), tip = top + Vec3(size * 0.8f, -size * 0.2f, 0);
  d.b.Sheet(top, tip, tip, top - Vec3(0, size * 0.4f, 0));
}

void BigTop(House& h) {
  float r = h.width / 2 - 1;
  StripedLathe(h, {}, {{r, 0}, {r, 5.5f}}, 24, h.accent, kTrim);
  StripedLathe(h, {}, {{r + 1, 4.6f}, {r + 1, 5.5f}, {r * 0.5f, 9.5f}, {r * 0.15f, 15}, {0, 19}}, 24, kTrim,
               h.accent);
  Pennant(h, {0, 18.8f, 0}, 4, kSignalYellow);
  BulbRing(h, {0, 4.5f, 0}, r + 1, 36);
  TouchRound(h, {}, r, 6);
  TouchRound(h, {}, r * 0.45f, 11);
  h.b.Paint(0x2E86AB);
  Solid(h, {0, 3.4f, r}, {9, 6.8f, 2.4f});
  if (h.IsFar()) return;
  auto front = h.b.At({0, 0, r + 1.2f}, 0);
  h.Door(0, 3.6f, 3.6f, h.accent);
  h.Sign(0, 4.8f, 1.3f, h.neon, 0.15f);
}

void Horse(Draft& d, uint32_t saddle) {
  d.b.Paint(kTrim, Surface::Paint);
  d.b.Capsule({-0.45f, 0, 0}, {0.45f, 0, 0}, 0.28f, 0.28f, d.Round(8));
  d.b.Tube({{0.45f, 0, 0}, {0.7f, 0.6f, 0}, {1.05f, 0.45f, 0}}, {0.2f, 0.16f, 0.1f}, d.Round(6));
  for (int leg = 0; leg < 4 && d.IsNear(); ++leg) {
    Vec3 hip(leg < 2 ? 0.45f : -0.45f, -0.1f, leg & 1 ? 0.15f : -0.15f);
    d.Rod(hip, hip + Vec3(hip.x * 0.7f, -0.6f, 0), 0.07f, 4);
  }
  d.b.Paint(saddle);
  d.Box({0, 0.2f, 0}, {0.45f, 0.22f, 0.6f}, 0.04f);
}

void Carousel(House& h) {
  h.LeaveGroundLit();
  float r = h.width / 2;
  h.b.Paint(kWood);
  Lathe(h, {}, {{r, 0}, {r, 0.25f}, {0, 0.25f}}, 24);
  TouchRound(h, {}, r, 0.25f, PartLayer::Ground);
  StripedLathe(h, {}, {{1.4f, 0}, {1.4f, 4.4f}}, 12, h.accent, kSignalYellow);
  TouchRound(h, {}, 1.4f, 4.4f, PartLayer::SecondaryBuildings);
  StripedLathe(h, {}, {{0, 4.4f}, {r, 4.2f}, {r + 0.2f, 5.1f}, {r * 0.3f, 6.8f}, {0, 8.6f}}, 16, h.accent,
               kTrim);
  Pennant(h, {0, 8.5f, 0}, 2, kSignalRed);
  BulbRing(h, {0, 4.2f, 0}, r + 0.1f, 24);
}

void CarouselHorses(Prop& p) {
  constexpr int kHorses = 12;
  constexpr float kRadius = 6.7f;
  for (int i = 0; i < kHorses; ++i) {
    float yaw = 360 * float(i) / kHorses;
    auto place = p.b.At(Quat::Yaw(yaw) * Vec3(0, 0, kRadius), yaw);
    p.Touch({0, 1.1f, 0}, {0.8f, 1.6f, 0.8f});
    if (p.IsFar()) continue;
    p.b.Paint(kSignalYellow, Surface::Metal);
    p.Rod({0, 0.2f, 0}, {0, 4.3f, 0}, 0.04f, 4);
    auto saddle = p.b.At(Vec3(-0.25f, i & 1 ? 1.6f : 1.2f, 0));
    Horse(p, kBright[i % 4]);
  }
}

void Tent(Prop& p) {
  constexpr float r = 3.2f;
  uint32_t color = kBright[p.order.variant];
  StripedLathe(p, {}, {{r, 0}, {r, 2.7f}}, 12, color, kTrim);
  StripedLathe(p, {}, {{r + 0.4f, 2.3f}, {r + 0.4f, 2.7f}, {r * 0.35f, 4.2f}, {0, 5.8f}}, 12, kTrim, color);
  Pennant(p, {0, 5.7f, 0}, 1.2f, kBright[(p.order.variant + 1) % 4]);
  BulbRing(p, {0, 2.25f, 0}, r + 0.4f, 6);
  p.b.Paint(kDark);
  p.Box({0, 1.05f, r - 0.15f}, {1.7f, 2.1f, 0.4f}, 0, {0.4f, 1});
  p.Post(r, 3.2f, PartLayer::SecondaryBuildings);
}

WORLD_HOUSE("BigTop", BigTop);
WORLD_HOUSE("Carousel", Carousel);
WORLD_SHAPED_PROP("CarouselHorses", CarouselHorses, 1);
WORLD_SHAPED_PROP("Tent", Tent, 4);

}  // namespace
}  // namespace world
