// What grows and stands on the mountain and the three wild islands. All of it reaches a little into the ground, for slopes.

#include "game/world/models/districts/solids.h"

namespace world {
namespace {

// Its lowest twigs hang above the head of who walks below, also uphill from the trunk.
void Conifer(Prop& p, uint32_t snow) {
  const uint32_t green = p.order.variant ? 0x3F8560 : 0x4C9468;
  p.b.Paint(kDarkWood);
  p.Rod({0, -1, 0}, {0, 3.8f, 0}, 0.28f);
  // Four skirts start 1.6 m apart and are 3.4 m tall, two start 3.2 m apart and are 5.4 m tall.
  // They overlap either way, and the tree keeps nearly the same height: 11.3 m with four, 11.7 m
  // with two.
  int skirts = p.IsFar() ? 2 : 4;
  for (int i = 0; i < skirts; ++i) {
    float t = float(i) / float(skirts), r = engine::Lerp(2.3f, 0.7f, t), low = 3.1f + 6.4f * t,
          tall = 1.4f + 8 / float(skirts);
    p.b.Paint(Blend(green, 0x79B552, t * 0.4f), Surface::Leaf);
    Lathe(p, {0, low, 0},
          p.IsFar() ? std::vector<Vec2>{{r, 0}, {0, tall}} : std::vector<Vec2>{{0, 0.4f}, {r, 0}, {0, tall}},
          9);
    // A snow of 0 means a bare tree, so black cannot be asked for.
    if (!snow) continue;
    p.b.Paint(snow);
    // At 22 % of its height the green cone has a radius of 0.78 r. The snow starts there with 0.84
    // r and ends 0.15 m above the tip, so it lies outside the green and not in the same surface.
    Lathe(p, {0, low, 0}, {{r * 0.84f, tall * 0.22f}, {0, tall + 0.15f}}, 9);
  }
  p.Post(0.3f, 5);
}
void Pine(Prop& p) { Conifer(p, 0); }
void SnowPine(Prop& p) { Conifer(p, 0xF5FBFA); }

void GiantMushroom(Prop& p) {
  // The variant is the index here, so the table needs an entry for each variant registered for
  // GiantMushroom below.
  constexpr uint32_t caps[] = {0xE23D3D, 0xB565D8, 0xFFB347, 0x42B9D8};
  // Even variants have a 6 m stem and a cap of 4.6 m radius, odd ones 9 m and 3.6 m.
  const float stem = 6 + float(p.order.variant % 2) * 3, r = 4.6f - float(p.order.variant % 2);
  p.b.Paint(0xF2E3C6);
  Lathe(p, {}, {{1.3f, -1}, {0.8f, 1.5f}, {0.65f, stem - 0.4f}, {r, stem}}, 12);
  p.b.Paint(caps[p.order.variant], Surface::Paint);
  Lathe(p, {0, stem, 0}, {{r, 0}, {r * 0.88f, r * 0.3f}, {r * 0.5f, r * 0.56f}, {0, r * 0.64f}}, 14);
  p.Post(0.85f, stem);
  p.Light({0, 3, 0}, caps[p.order.variant], 0.8f, 4);
  p.b.Paint(0xFFF3D0, Surface::Lamp);
  for (int i = 0; i < 9 && !p.IsFar(); ++i) {
    // Odd dots go on a lower ring and even ones on an upper ring, both just inside the cap's
    // profile, so that the blobs bulge out of it.
    Vec3 on =
        Quat::Yaw(float(i) * 137) * (i & 1 ? Vec3(0, r * 0.29f, r * 0.85f) : Vec3(0, r * 0.52f, r * 0.53f));
    p.b.Blob(on + Vec3(0, stem, 0), {0.5f, 0.3f, 0.5f}, p.IsNear() ? 1 : 0, 0, 0);
  }
}

void Spikes(Prop& p, uint32_t color, Surface surface) {
  p.b.Paint(color, surface);
  for (int i = 0; i < 4; ++i) {
    // The first spike is fixed at 5 m and nearly upright. The others lean by 24 degrees, each in
    // its own third of the circle: 120 to 170, 240 to 290 and 360 to 410 degrees.
    float height = i == 0 ? 5 : p.choose.Range(2.0f, 3.6f);
    auto lean =
        p.b.At({}, Quat::FromEuler(i == 0 ? 4.0f : 24.0f, float(i) * 120 + p.choose.Range(0.0f, 50.0f), 0));
    p.b.Turned({{0.5f, -1}, {0.7f, height * 0.7f}, {0, height}}, 5);
  }
  p.Post(0.9f, 4);
}
void IceCrystal(Prop& p) {
  Spikes(p, 0xA9DDF0, Surface::Paint);
  p.Light({0, 1.5f, 0}, 0x42D9E8, 0.5f, 3);
}

void Basalt(Prop& p) {
  Spikes(p, 0x45414F, Surface::Matte);
  p.b.Paint(0xFF7A2E, Surface::Neon);
  p.b.Blob({}, {1.7f, 0.35f, 1.7f}, p.IsNear() ? 1 : 0, 0.2f, 1);
  // The recipe runs once per level, but Light and Glow keep only what the near level asks for, so
  // nothing is noted twice.
  p.Light({0, 1, 0}, 0xFF7A2E, 1, 3.5f);
  p.Glow({0, 0.5f, 0}, 0xFF7A2E, 0.35f, 4);
}

void DeadTree(Prop& p) {
  p.b.Paint(0x3A3440);
  p.b.Tube({{0, -1, 0}, {0.15f, 2.5f, 0}, {-0.2f, 6, 0.2f}}, {0.4f, 0.26f, 0.05f}, p.Round(7), false);
  for (int i = 0; i < 4; ++i) {
    // Up here the trunk strays from the axis by less than its own radius, so a branch that begins
    // on the axis starts inside the wood.
    Vec3 root(0, 2 + 0.7f * float(i), 0),
        out = Quat::Yaw(float(i) * 137 + p.choose.Range(0.0f, 40.0f)) * Vec3(0, 0, 1.6f);
    p.b.Tube({root, root + out + Vec3(0, 0.6f, 0), root + out * 1.3f + Vec3(0, 2, 0)}, {0.16f, 0.1f, 0.03f},
             p.Round(5), false);
  }
  p.Post(0.3f, 4);
}

// A heap of stones with a flag.
void PeakMarker(Prop& p) {
  p.b.Paint(0x9C8F82);
  for (int i = 0; i < 3; ++i) {
    float r = 1.2f - 0.3f * float(i);
    p.b.Blob({0, 0.7f * float(i), 0}, {r, 0.6f, r}, p.IsNear() ? 1 : 0, 0.15f, 1);
  }
  p.b.Paint(kTrim);
  p.Rod({}, {0, 8, 0}, 0.08f);
  p.b.Paint(kSignalRed);
  p.b.Sheet({0, 8, 0}, {3, 7.6f, 0.3f}, {3, 6.4f, 0.3f}, {0, 6.2f, 0});
  Bulb(p, {0, 8.1f, 0}, kLampLight, 0.18f, 3);
  // Only the heap is solid, up to 1.8 m; one passes through the pole above it.
  p.Post(0.9f, 1.8f);
}

WORLD_SHAPED_PROP("Pine", Pine, 2);
WORLD_SHAPED_PROP("SnowPine", SnowPine, 2);
WORLD_SHAPED_PROP("GiantMushroom", GiantMushroom, 4);
// The recipe does not read the variant, but Prop seeds choose with it, which makes the three
// crystals differ.
WORLD_SHAPED_PROP("IceCrystal", IceCrystal, 3);
WORLD_SHAPED_PROP("Basalt", Basalt, 3);
WORLD_SHAPED_PROP("DeadTree", DeadTree, 3);
WORLD_SHAPED_PROP("PeakMarker", PeakMarker, 1);

}  // namespace
}  // namespace world
