// The harbour and the ironworks.

#include "game/world/models/districts/solids.h"

namespace world {

void Container(Draft& d, Vec3 foot, uint32_t color, bool hasRibs) {
  d.b.Paint(color);
  d.b.Box(foot + Vec3(0, kContainer.y / 2, 0), kContainer - Vec3(0.06f, 0.04f, 0), 0);
  if (!hasRibs) return;
  d.b.Paint(Blend(color, kDark, 0.2f));
  for (float z = -5.6f; z < 5.7f; z += 1.4f)
    d.b.Box(foot + Vec3(0, kContainer.y / 2, z), {kContainer.x + 0.04f, 2.3f, 0.3f}, 0);
}

namespace {

// Two side by side, one to three high.
void Containers(Prop& p) {
  for (int side = 0; side < 2; ++side) {
    int high = 1 + (p.order.variant + side * (p.order.variant / 3 + 1)) % 3;
    float x = (float(side) - 0.5f) * kContainer.x;
    for (int i = 0; i < high; ++i) {
      Container(p, {x, float(i) * kContainer.y, 0}, kFreight[p.choose.Range(0, 6)], p.IsNear());
    }
    float height = float(high) * kContainer.y;
    p.Draft::Touch({x, height / 2, 0}, {kContainer.x, height, kContainer.z}, PartLayer::SecondaryBuildings);
  }
}

// Its boom reaches out over the water in front.
void Crane(House& h) {
  constexpr float height = 26, reach = 40;
  h.LeaveGroundLit();
  float x = h.width / 2 - 0.6f, z = h.depth / 2 - 0.6f;
  h.b.Paint(h.accent);
  for (float side : {-x, x}) {
    for (float end : {-z, z}) Solid(h, {side, height / 2, end}, {1.2f, height, 1.2f});
    h.Box({side, 8, 0}, {0.9f, 1, 2 * z}, 0.05f);
    h.Rod({side, 8, -z}, {side, height - 1, z}, 0.3f, 4);
    h.Rod({side, height, z}, {0, height + 13, z}, 0.4f, 4);
  }
  for (float end : {-z, z}) h.Box({0, height, end}, {2 * x + 1.2f, 1.4f, 1.2f}, 0.05f);
  Solid(h, {0, height + 1.4f, reach / 2 - z}, {3, 1.6f, reach + 2 * z + 8});
  h.b.Paint(kTrim);
  h.Box({0, height + 4, -z - 3}, {5, 3.6f, 7}, 0.15f);
  for (float end : {reach, -z - 6}) h.Rod({0, height + 13, z}, {0, height + 2, end}, 0.14f, 4);
  h.b.Paint(kDark);
  for (float end : {-4.0f, 4.0f})
    h.Rod({end / 4, height, reach * 0.6f}, {end, 20.6f, reach * 0.6f}, 0.08f, 3);
  Bulb(h, {0, height + 13.4f, z}, kSignalRed, 0.4f, 4);
  h.Light({0, 7, 0}, kLampLight, 1, 6);
  auto load = h.b.At({0, 18, reach * 0.6f}, 90);
  Container(h, {}, kFreight[h.order.seed % 6], h.IsNear());
}

void Smokestack(House& h) {
  constexpr float height = 52;
  constexpr int bands = 8;
  float r = h.width / 2;
  auto ring = [&](int i) {
    return Vec2(engine::Lerp(r, r * 0.5f, float(i) / bands), height * float(i) / bands);
  };
  for (int i = 0; i < bands; ++i) {
    h.b.Paint(i < 4 ? kBrick : i & 1 ? kSignalRed : kTrim);
    Lathe(h, {}, {ring(i), ring(i + 1)});
  }
  h.b.Paint(kDark);
  Lathe(h, {0, height, 0}, {{r * 0.58f, -0.5f}, {r * 0.58f, 0.6f}, {0, 0.6f}});
  Bulb(h, {0, height + 1, 0}, kSignalRed, 0.4f, 5);
  TouchRound(h, {}, r, height / 4);
  TouchRound(h, {}, r * 0.7f, height);
}

void Tank(House& h) {
  float r = h.width / 2, height = r * 1.2f;
  h.b.Paint(kSteel);
  Lathe(h, {}, {{r, 0}, {r, height}, {r * 0.6f, height + r * 0.16f}, {0, height + r * 0.22f}}, 24);
  h.b.Paint(h.accent);
  Lathe(h, {}, {{r + 0.1f, height * 0.68f}, {r + 0.1f, height * 0.85f}}, 24);
  TouchRound(h, {}, r, height);
  if (h.IsFar()) return;
  h.b.Paint(kSignalYellow);
  for (float x : {-0.35f, 0.35f}) h.Rod({x, 0, r + 0.2f}, {x, height + 1, r + 0.2f}, 0.06f, 4);
  for (float y = 0.4f; y < height && h.IsNear(); y += 0.5f)
    h.Rod({-0.35f, y, r + 0.2f}, {0.35f, y, r + 0.2f}, 0.03f, 3);
}

// The furnace with a glowing mouth, and three stoves joined to it by pipes.
void BlastFurnace(House& h) {
  float r = h.depth / 2, x = -h.width / 2 + r;
  h.b.Paint(kRust);
  Lathe(h, {x, 0, 0}, {{r, 0}, {r, 9}, {r * 0.5f, 28}, {r * 0.6f, 29}, {r * 0.6f, 33}, {0, 36}});
  TouchRound(h, {x, 0, 0}, r, 12);
  TouchRound(h, {x, 0, 0}, r * 0.65f, 33);
  h.b.Paint(kDark);
  h.Box({x, 2.4f, r - 0.8f}, {6, 4.8f, 2.4f}, 0.15f);
  for (float y : {9.0f, 18.0f})
    Lathe(h, {x, y, 0}, {{0, 0}, {r * (1.3f - y / 50), 0}, {r * (1.3f - y / 50), 0.7f}, {0, 0.7f}});
  h.b.Paint(0xFF7A2E, Surface::Neon);
  h.Box({x, 1.9f, r + 0.4f}, {4.2f, 2.8f, 0.1f}, 0);
  h.Glow({x, 2, r + 0.6f}, 0xFF7A2E, 0.7f, 9, true);
  h.Light({x, 2, r + 4}, 0xFF7A2E, 1.6f, 6);
  float first = x + r, step = (h.width / 2 - first) / 3;
  for (int i = 0; i < 3; ++i) {
    Vec3 foot(first + step * (float(i) + 0.5f), 0, 0);
    h.b.Paint(kMetal);
    Lathe(h, foot, {{step / 2, 0}, {step / 2, 22}, {step * 0.3f, 25}, {0, 26}}, 12);
    TouchRound(h, foot, step / 2, 24);
    h.b.Paint(kRust);
    h.b.Tube({foot + Vec3(0, 25, 0), foot + Vec3(0, 31, 0), {x + 4, 38, 0}, {x, 34, 0}}, {0.8f}, h.Round(9));
  }
}

// Twelve metres along x, high enough to drive under.
void PipeBridge(Prop& p) {
  p.b.Paint(kMetal);
  for (float z : {-1.1f, 1.1f}) Solid(p, {0, 2.6f, z}, {0.3f, 5.2f, 0.3f}, PartLayer::Props);
  p.Box({0, 5.2f, 0}, {0.4f, 0.3f, 2.8f});
  const uint32_t colors[] = {kRust, kSteel, kSignalYellow};
  for (int i = 0; i < 3; ++i) {
    p.b.Paint(colors[i]);
    p.b.Capsule({-6, 5.7f, float(i - 1) * 0.9f}, {6, 5.7f, float(i - 1) * 0.9f}, 0.38f, 0.38f, p.Round(10));
  }
}

void OreHeap(Prop& p) {
  constexpr float radius = 7, height = 4.2f;
  p.b.Paint(p.order.variant ? 0x8C4A3B : 0x4A4A58);
  Lathe(p, {}, {{radius, 0}, {radius * 0.15f, height * 0.94f}, {0, height}}, 10);
  std::vector<Vec3> hull{{0, height, 0}};
  for (int i = 0; i < 10; ++i) hull.push_back(Quat::Yaw(float(i) * 36) * Vec3(0, 0, radius));
  p.TouchHull(hull, PartLayer::Ground);
}

WORLD_HOUSE("Crane", Crane);
WORLD_HOUSE("Smokestack", Smokestack);
WORLD_HOUSE("Tank", Tank);
WORLD_HOUSE("BlastFurnace", BlastFurnace);
WORLD_SHAPED_PROP("Containers", Containers, 6);
WORLD_SHAPED_PROP("PipeBridge", PipeBridge, 1);
WORLD_SHAPED_PROP("OreHeap", OreHeap, 2);

}  // namespace
}  // namespace world
