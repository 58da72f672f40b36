// Behind the houses: what people keep and do in yards, gardens and on squares.

#include "game/world/models/draft.h"

namespace world {
namespace {

void Laundry(Prop& p) {
  p.BreaksAs("pickets");
  p.b.Paint(kTrim);
  for (float x : {-2.4f, 2.4f}) {
    p.Rod({x, 0, 0}, {x, 1.95f, 0}, 0.045f, 6);
    p.b.Bar({x, 1.9f, 0}, {0.07f, 0.07f, 0.8f});
    p.Touch({x, 1, 0}, {0.12f, 2, 0.12f});
  }
  if (p.IsFar()) return;
  for (float z : {-0.35f, 0.35f}) p.b.Rod({-2.4f, 1.92f, z}, {2.4f, 1.92f, z}, 0.008f, 0.008f, 3);
  constexpr uint32_t colors[] = {0x2E86AB, 0xF7F3E8, 0xE4572E, 0xFFC531, 0xE6B8B0, 0x1F9E89, 0xCFC7E0};
  for (int i = 0; i < 10; ++i) {
    float x = -1.95f + 0.95f * float(i % 5), z = i < 5 ? -0.35f : 0.35f, sway = 0.07f * float(i % 3);
    p.b.Paint(colors[(i + p.order.variant * 3) % 7]);
    if (i % 3 == 1) {  // a shirt
      p.b.Sheet({x - 0.25f, 1.9f, z}, {x + 0.25f, 1.9f, z}, {x + 0.24f, 1.2f, z + sway},
                {x - 0.24f, 1.2f, z + sway});
      for (float side : {-1.0f, 1.0f}) {
        p.b.Sheet({x + side * 0.25f, 1.9f, z}, {x + side * 0.46f, 1.62f, z + 0.02f},
                  {x + side * 0.36f, 1.52f, z + 0.03f}, {x + side * 0.24f, 1.66f, z + 0.02f});
      }
    } else {  // a towel or a sheet
      float low = i % 3 == 0 ? 0.85f : 1.25f;
      p.b.Sheet({x - 0.38f, 1.92f, z}, {x + 0.38f, 1.92f, z}, {x + 0.37f, low, z + sway},
                {x - 0.37f, low, z + sway});
    }
  }
}

void Grill(Prop& p) {
  p.b.Paint(0xE4572E);
  auto ball = p.b.At(Vec3(0, 0.62f, 0));
  p.b.Turned({{0.08f, 0}, {0.3f, 0.12f}, {0.34f, 0.28f}}, p.Round(14), true);
  p.b.Paint(kDark);
  p.b.Turned({{0.34f, 0.28f}, {0, 0.27f}}, p.Round(14));
  if (!p.IsFar()) {
    p.b.Paint(kMetal);
    for (int i = 0; i < 3; ++i) {
      float a = float(i) * 2.09f + 0.5f;
      p.b.Rod({std::cos(a) * 0.14f, 0.08f, std::sin(a) * 0.14f},
              {std::cos(a) * 0.34f, -0.62f, std::sin(a) * 0.34f}, 0.02f, 0.02f, 4);
    }
    p.b.Paint(0xB5623C);
    for (int i = 0; i < 4 && p.IsNear(); ++i)
      p.b.Capsule({-0.12f, 0.31f, -0.15f + 0.1f * float(i)}, {0.12f, 0.31f, -0.15f + 0.1f * float(i)}, 0.03f,
                  0.03f, 5);
  }
  p.Touch({0, -0.1f, 0}, {0.6f, 1, 0.6f});
}

// Fifteen metres by eight, with a hoop at each end. Flat but for those.
void BasketballCourt(Prop& p) {
  constexpr float length = 17, width = 10;
  p.b.Paint(0x3F7F9A);
  p.b.Box({0, 0.015f, 0}, {width + 2, 0.05f, length + 2}, 0);
  p.b.Paint(0xD9754A);
  p.b.Panel({-width / 2, 0.046f, -length / 2}, {width, 0, 0}, {0, 0, length}, {0, 1, 0});
  if (!p.IsFar()) {
    p.b.Paint(kTrim);
    auto line = [&](float x0, float z0, float x1, float z1) {
      p.b.Panel({x0, 0.052f, z0}, {x1 - x0, 0, 0}, {0, 0, z1 - z0}, {0, 1, 0});
    };
    constexpr float w = 0.08f, x = width / 2, z = length / 2;
    line(-x, -z, x, -z + w), line(-x, z - w, x, z), line(-x, -w / 2, x, w / 2);
    line(-x, -z, -x + w, z), line(x - w, -z, x, z);
    auto ring = [&](Vec3 at, float radius, float from, float to) {
      auto place = p.b.At(at);
      p.b.Turned({{radius, 0}, {radius - w, 0.001f}}, p.Round(to - from > 200 ? 28 : 16), false, from, to);
    };
    ring({0, 0.052f, 0}, 1.6f, 0, 360);
    for (float side : {-1.0f, 1.0f}) {
      auto end = p.b.At(Vec3(), side > 0 ? 0.0f : 180.0f);
      line(-1.8f, z - 4.8f, -1.8f + w, z), line(1.8f - w, z - 4.8f, 1.8f, z),
          line(-1.8f, z - 4.8f, 1.8f, z - 4.8f + w);
    }
  }
  for (float side : {-1.0f, 1.0f}) {
    auto end = p.b.At(Vec3(0, 0, side * (length / 2 + 0.5f)), side > 0 ? 180.0f : 0.0f);
    p.b.Paint(kMetal);
    p.Rod({0, 0, 0}, {0, 3, 0}, 0.09f, 8);
    p.Rod({0, 2.9f, 0}, {0, 3.15f, 1}, 0.06f, 6);
    p.b.Paint(kTrim);
    p.Box({0, 3.4f, 1.05f}, {1.8f, 1.1f, 0.06f}, 0.02f);
    p.b.Paint(0xE4572E);
    if (!p.IsFar()) {
      for (float y : {3.12f, 3.52f}) p.b.Bar({0, y, 1.09f}, {0.6f, 0.05f, 0.02f});
      for (float x : {-0.28f, 0.28f}) p.b.Bar({x, 3.32f, 1.09f}, {0.05f, 0.45f, 0.02f});
      auto hoop = p.b.At(Vec3(0, 3.05f, 1.36f));
      p.b.Turned({{0.24f, -0.02f}, {0.27f, 0}, {0.24f, 0.02f}, {0.22f, 0}, {0.24f, -0.02f}}, p.Round(14));
      p.b.Paint(kTrim);
      for (int i = 0; i < 10 && p.IsNear(); ++i) {
        float a = float(i) * 0.628f, b = a + 0.4f;
        p.b.Rod({std::cos(a) * 0.24f, 0, std::sin(a) * 0.24f},
                {std::cos(b) * 0.14f, -0.4f, std::sin(b) * 0.14f}, 0.008f, 0.008f, 3);
      }
    }
    p.Touch({0, 1.5f, 0}, {0.18f, 3, 0.18f});
    p.Touch({0, 3.4f, 1.05f}, {1.8f, 1.1f, 0.06f});
  }
}

void Bicycle(Prop& p, uint32_t color) {  // along z
  p.b.Paint(kDark);
  for (float z : {-0.52f, 0.52f}) {
    auto wheel = p.b.At({0, 0.34f, z}, Quat::FromEuler(0, 0, 90));
    p.b.Turned({{0.29f, -0.02f}, {0.34f, 0}, {0.29f, 0.02f}}, p.Round(14));
    p.b.Turned({{0.29f, 0.02f}, {0.28f, 0}, {0.29f, -0.02f}}, p.Round(14));
  }
  p.b.Paint(color);
  const Vec3 hub(0, 0.34f, -0.52f), seat(0, 0.78f, -0.2f), pedals(0, 0.32f, -0.06f), head(0, 0.8f, 0.34f),
      front(0, 0.34f, 0.52f);
  const std::pair<Vec3, Vec3> tubes[] = {{hub, seat},    {hub, pedals}, {pedals, seat},
                                         {pedals, head}, {seat, head},  {head, front}};
  for (auto& [from, to] : tubes) p.b.Rod(from, to, 0.022f, 0.022f, 4);
  p.b.Paint(kDark);
  p.b.Box({0, 0.86f, -0.22f}, {0.13f, 0.05f, 0.24f}, 0.01f);
  p.b.Bar({0, 0.94f, 0.3f}, {0.46f, 0.035f, 0.04f});
}

void BikeRack(Prop& p) {
  p.BreaksAs("post");
  p.b.Paint(kMetal);
  for (int i = 0; i < 5 && !p.IsFar(); ++i) {
    float x = -1.2f + 0.6f * float(i);
    p.b.Rod({x, 0, -0.3f}, {x, 0.75f, -0.3f}, 0.025f, 0.025f, 4);
    p.b.Rod({x, 0, 0.3f}, {x, 0.75f, 0.3f}, 0.025f, 0.025f, 4);
    p.b.Bar({x, 0.75f, 0}, {0.05f, 0.05f, 0.65f});
  }
  for (int i = 0; i < 4 && !p.IsFar(); ++i) {
    if ((i + p.order.variant) % 4 == 3) continue;
    auto place = p.b.At({-1.05f + 0.6f * float(i), 0, 0.12f * float(i & 1)}, i & 1 ? 4.0f : -3.0f);
    Bicycle(p, kBright[(i + p.order.variant) % 4]);
  }
  p.Touch({0, 0.45f, 0}, {2.8f, 0.9f, 1.4f});
}

// Twelve metres by six, above the ground; one can wade in it.
void Pool(Prop& p) {
  constexpr float length = 12, width = 6, edge = 0.6f, high = 0.3f;
  p.WalkRound({length + 2 * edge, width + 2 * edge});
  p.b.Paint(kTrim);
  for (float side : {-1.0f, 1.0f}) {
    p.Box({side * (length + edge) / 2, high / 2, 0}, {edge, high, width + 2 * edge}, 0.05f);
    p.Box({0, high / 2, side * (width + edge) / 2}, {length, high, edge}, 0.05f);
    p.Touch({side * (length + edge) / 2, high / 2, 0}, {edge, high, width + 2 * edge});
    p.Touch({0, high / 2, side * (width + edge) / 2}, {length, high, edge});
  }
  p.b.Paint(0x4FC3C7, Surface::Sea);
  p.b.Panel({-length / 2, 0.2f, -width / 2}, {length, 0, 0}, {0, 0, width}, {0, 1, 0});
  if (p.IsFar()) return;
  p.b.Paint(kMetal, Surface::Metal);
  for (float z : {-0.3f, 0.3f}) {  // the ladder
    p.b.Tube({{length / 2 - 0.3f, 0.1f, z},
              {length / 2 - 0.3f, 0.9f, z},
              {length / 2 + 0.3f, 0.9f, z},
              {length / 2 + 0.4f, 0.25f, z}},
             {0.03f}, p.Round(6));
  }
  p.b.Paint(0xE4572E);  // a swimming ring
  auto ring = p.b.At(Vec3(-2.6f, 0.24f, 1));
  for (int i = 0; i < 6; ++i) {
    p.b.Paint(i & 1 ? kTrim : 0xFF8FA8);
    p.b.Turned(
        {{0.3f, -0.05f}, {0.52f, -0.05f}, {0.58f, 0.04f}, {0.5f, 0.12f}, {0.34f, 0.12f}, {0.28f, 0.04f}},
        p.IsNear() ? 3 : 1, true, float(i) * 60, float(i) * 60 + 60);
  }
}

void MarketStall(Prop& p) {
  constexpr uint32_t fruits[][3] = {{0xE23D3D, 0x76B041, 0xF3A712},
                                    {0xFFC531, 0xF07A2B, 0x8C5BA8},
                                    {0x9A7BC4, 0xFF8FA8, 0xFFC531},
                                    {0x4C9468, 0xE4572E, 0xF7E6A0}};
  uint32_t color = kBright[p.order.variant % 4];
  p.b.Paint(kWood);
  p.Box({0, 0.42f, 0}, {2.6f, 0.84f, 0.9f}, 0.03f);
  for (float x : {-1.3f, 1.3f}) {
    for (float z : {-0.6f, 0.6f}) p.b.Bar({x, 1.15f, z}, {0.08f, 2.3f, 0.08f});
  }
  for (int i = 0; i < 8; ++i) {  // the roof hangs over the front
    p.b.Paint(i & 1 ? kTrim : color);
    float x = -1.5f + 0.375f * float(i);
    p.b.Sheet({x, 2.55f, -0.7f}, {x + 0.375f, 2.55f, -0.7f}, {x + 0.375f, 2.15f, 1.1f}, {x, 2.15f, 1.1f});
    if (!p.IsFar())
      p.b.Sheet({x, 2.15f, 1.1f}, {x + 0.375f, 2.15f, 1.1f}, {x + 0.375f, 1.95f, 1.1f}, {x, 1.95f, 1.1f});
  }
  for (int i = 0; i < 3 && !p.IsFar(); ++i) {
    auto tray = p.b.At({-0.85f + 0.85f * float(i), 0.98f, 0.05f}, Quat::FromEuler(14, 0, 0));
    p.b.Paint(0x9A6A42);
    p.b.Box({0, 0, 0}, {0.8f, 0.16f, 0.78f}, 0);
    p.b.Paint(fruits[p.order.variant % 4][i]);
    if (!p.IsNear()) {
      p.b.Box({0, 0.1f, 0}, {0.7f, 0.1f, 0.68f}, 0, {0.8f, 0.8f});
      continue;
    }
    for (int k = 0; k < 20; ++k)
      p.b.Ball({-0.29f + 0.145f * float(k % 5), 0.1f + 0.03f * float(k % 2), -0.26f + 0.17f * float(k / 5)},
               {0.08f, 0.08f, 0.08f}, 5);
  }
  p.Touch({0, 0.5f, 0}, {2.7f, 1, 1});
}

void VegetableBed(Prop& p) {
  p.b.Paint(kWood);
  p.Box({0, 0.17f, 0}, {2.4f, 0.34f, 1.1f}, 0.02f);
  p.b.Paint(0x6B4C3A);
  p.b.Panel({-1.12f, 0.345f, -0.47f}, {2.24f, 0, 0}, {0, 0, 0.94f}, {0, 1, 0});
  for (int i = 0; i < 12 && !p.IsFar(); ++i) {
    Vec3 at(-0.95f + 0.38f * float(i % 6), 0.42f, i < 6 ? -0.24f : 0.24f);
    p.b.Paint(kLeaves[i % 3], Surface::Leaf);
    p.b.Blob(at, {0.17f, 0.14f, 0.17f}, 0, 0.15f, 0.6f);
    if (!p.IsNear() || i % 2) continue;
    p.b.Paint(i % 4 ? 0xE23D3D : 0xF07A2B);
    for (float x : {-0.1f, 0.08f}) p.b.Ball(at + Vec3(x, 0.12f, 0.06f), {0.05f, 0.05f, 0.05f}, 5);
  }
  p.Touch({0, 0.17f, 0}, {2.4f, 0.34f, 1.1f});
}

void TennisTable(Prop& p) {
  p.b.Paint(0x2E86AB);
  p.Box({0, 0.74f, 0}, {1.5f, 0.06f, 2.7f}, 0.01f);
  p.b.Paint(kStone);
  for (float z : {-0.8f, 0.8f}) p.Box({0, 0.36f, z}, {0.9f, 0.72f, 0.16f}, 0.02f);
  p.b.Paint(kTrim);
  if (!p.IsFar()) {
    p.b.Panel({-0.015f, 0.772f, -1.35f}, {0.03f, 0, 0}, {0, 0, 2.7f}, {0, 1, 0});
    p.b.Bar({0, 0.84f, 0}, {1.6f, 0.14f, 0.03f});
  }
  p.Touch({0, 0.4f, 0}, {1.5f, 0.8f, 2.7f});
}

// One end of a string of bulbs.
void BulbPole(Prop& p) {
  p.b.Paint(kStone);
  auto foot = p.b.At(Vec3());
  p.b.Turned({{0.32f, 0}, {0.3f, 0.3f}, {0, 0.32f}}, p.Round(12));
  p.b.Paint(kDark);
  p.Rod({0, 0.2f, 0}, {0, 5.1f, 0}, 0.05f, 6);
  p.b.Paint(0xFFE6B0, Surface::Lamp);
  p.b.Ball({0, 5.2f, 0}, {0.2f, 0.2f, 0.2f}, p.Round(10));
  p.Touch({0, 0.15f, 0}, {0.46f, 0.3f, 0.46f});
  p.Post(0.07f, 5.05f);  // who stands behind it is seen
  p.Light({0, 5.15f, 0}, kLampLight, 0.9f, 7);
  p.Glow({0, 5.2f, 0}, kWarm, 0.5f, 1.6f);
}

// Grass that stands a little higher than the lawn, some of it in flower. There are hundreds: few triangles.
void Tuft(Prop& p) {
  if (p.IsFar()) return;
  constexpr uint32_t colors[] = {0xF7F3E8, 0xFFC531, 0xF08CA0, 0x9A7BC4};
  bool blooms = p.order.variant % 6 < 4;
  int blades = p.IsNear() ? 9 : 3;
  for (int i = 0; i < blades; ++i) {
    float a = float(i) * 2.4f, size = p.IsNear() ? p.b.random.Range(0.22f, 0.42f) : 0.36f,
          half = p.IsNear() ? 0.025f : 0.08f;
    Vec3 way(std::cos(a), 0, std::sin(a)), side(way.z * half, 0, -way.x * half),
        root = way * (0.03f + 0.012f * float(i));
    Vec3 tip = root + way * size * 0.45f + Vec3(0, size, 0),
         normal = (Vec3(0, 1, 0) + way * 0.3f).Normalized();
    p.b.Paint(i % 3 ? 0x6CAB4E : 0x8BC060, Surface::Leaf);
    for (float face : {1.0f, -1.0f}) {
      Vec3 n = face > 0 ? normal : Vec3(-normal.x, 0.2f, -normal.z).Normalized();
      p.b.Triangle(p.b.Point(root - side, n), p.b.Point(root + side, n), p.b.Point(tip, n));
    }
  }
  for (int i = 0; i < (p.IsNear() ? 6 : 2) && blooms; ++i) {
    float a = float(i) * 2.1f + 1, r = 0.08f + 0.05f * float(i);
    auto place = p.b.At(Vec3(std::cos(a) * r, 0.28f + 0.05f * float(i % 3), std::sin(a) * r));
    if (p.IsNear()) {
      p.b.Paint(0x6CAB4E, Surface::Leaf);
      p.b.Rod({0, -0.33f, 0}, {0, 0.01f, 0}, 0.008f, 0.008f, 3);
    }
    p.b.Paint(colors[p.order.variant % 6], Surface::Leaf);
    p.b.Turned({{p.IsNear() ? 0.07f : 0.1f, 0}, {0, 0.05f}}, p.IsNear() ? 5 : 3);
  }
}

WORLD_SHAPED_PROP("Laundry", Laundry, 3);
WORLD_SHAPED_PROP("Grill", Grill, 1);
WORLD_SHAPED_PROP("BasketballCourt", BasketballCourt, 1);
WORLD_SHAPED_PROP("BikeRack", BikeRack, 4);
WORLD_SHAPED_PROP("Pool", Pool, 1);
WORLD_SHAPED_PROP("MarketStall", MarketStall, 4);
WORLD_SHAPED_PROP("VegetableBed", VegetableBed, 1);
WORLD_SHAPED_PROP("TennisTable", TennisTable, 1);
WORLD_SHAPED_PROP("BulbPole", BulbPole, 1);
WORLD_SHAPED_PROP("Tuft", Tuft, 6);

}  // namespace
}  // namespace world
