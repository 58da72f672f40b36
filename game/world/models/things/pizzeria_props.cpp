// What the pizzeria's cook works at. Each looks at him, and has its origin below the spot where he puts things.

#include "game/world/models/districts/solids.h"
#include "game/world/models/things/pizzeria.h"

namespace world {
namespace {

constexpr float kTop = kWorktopHeight;
constexpr uint32_t kRed = 0xE4572E, kMarble = 0xF7F3E8, kFire = 0xFF8A2E;

// With a worktop.
void Cupboard(Prop& p, Vec2 size, uint32_t color, uint32_t worktop) {
  p.b.Paint(color);
  p.Box({0, kTop / 2 - 0.03f, 0}, {size.x - 0.1f, kTop - 0.06f, size.y - 0.1f}, 0.03f);
  p.b.Paint(worktop);
  p.Box({0, kTop - 0.04f, 0}, {size.x, 0.08f, size.y}, 0.02f);
  p.Touch({0, kTop / 2, 0}, {size.x, kTop, size.y});
  int doors = int(size.x / 0.75f);
  float step = (size.x - 0.2f) / float(doors);
  for (int i = 0; i < doors && p.IsNear(); ++i) {
    float x = step * (float(i) - float(doors - 1) / 2);
    p.b.Paint(Blend(color, kTrim, 0.18f));
    p.b.Bar({x, 0.48f, size.y / 2 - 0.04f}, {step - 0.08f, 0.7f, 0.03f});
    p.b.Paint(kTrim);
    p.b.Bar({x, 0.73f, size.y / 2 - 0.02f}, {0.2f, 0.035f, 0.04f});
  }
}

void IngredientCounter(Prop& p) {
  constexpr int kTrays = 9;
  Cupboard(p, {kPantryStep * kTrays + 0.3f, 0.9f}, kRed, kMarble);
  p.b.Paint(kWood);
  for (int i = 0; i < kTrays; ++i) {
    Vec3 foot(kPantryStep * (float(i) - (kTrays - 1) / 2.0f), kTop, 0.05f);
    Lathe(p, foot, {{0.28f, 0}, {0.3f, 0.03f}, {0.26f, 0.006f}, {0, 0.006f}}, 12);
  }
}

void PizzaTable(Prop& p) {
  Cupboard(p, {2.6f, 1.3f}, kGreen, kMarble);
  p.b.Paint(kWood);  // a rolling pin
  p.b.Capsule({0.9f, kTop + 0.05f, -0.15f}, {1, kTop + 0.05f, 0.2f}, 0.05f, 0.05f, p.Round(8));
  p.b.Capsule({0.855f, kTop + 0.05f, -0.31f}, {1.045f, kTop + 0.05f, 0.36f}, 0.02f, 0.02f, p.Round(6));
  p.b.Paint(0xC9703F);  // basil in a pot
  Lathe(p, {-1, kTop, -0.3f}, {{0.09f, 0}, {0.13f, 0.18f}, {0, 0.18f}}, 8);
  p.b.Paint(kLeaves[1]);
  p.b.Blob({-1, kTop + 0.28f, -0.3f}, {0.17f, 0.14f, 0.17f}, 1);
}

void PackingTable(Prop& p) {
  Cupboard(p, {2.8f, 1.1f}, 0x2E86AB, kWood);
  for (float side : {-1.0f, 1.0f}) {
    for (int i = 0; i < (side < 0 ? 6 : 4); ++i) {
      auto box = p.b.At({side, kTop + 0.1f * float(i), -0.1f}, float(i * 7 % 12) - 6);
      p.b.Paint(kRed);
      p.Box({0, 0.03f, 0}, {0.68f, 0.06f, 0.68f}, 0);
      p.b.Paint(kTrim);
      p.Box({0, 0.08f, 0}, {0.7f, 0.04f, 0.7f}, 0);
    }
  }
}

void ServingCounter(Prop& p) {
  Cupboard(p, {2.6f, 1}, kRed, kWood);
  p.b.Paint(0xFFC531, Surface::Paint);
  Lathe(p, {-0.9f, kTop, 0.2f},
        {{0.12f, 0}, {0.11f, 0.06f}, {0.07f, 0.11f}, {0.015f, 0.13f}, {0.02f, 0.17f}, {0, 0.18f}}, 10);
}

// Half a ring that stands on the hearth, drawn out along z.
void Vault(Prop& p, float inner, float outer, float back, float front) {
  int steps = p.Round(10);
  engine::Outline outline;
  auto add = [&](float radius, int i) {
    float angle = 180 * engine::kDegToRad * float(i) / float(steps);
    outline.push_back({radius * std::cos(angle), radius * std::sin(angle)});
  };
  for (int i = 0; i <= steps; ++i) add(outer, i);
  for (int i = steps; i >= 0 && inner > 0; --i) add(inner, i);
  auto hearth = p.b.At({0, kTop, 0}, 0);
  auto upright = p.b.At(engine::Matrix::FromAxes({1, 0, 0}, {0, 0, 1}, {0, 1, 0}));
  p.b.Extrude(outline, back, front, 0, {}, true);
}

// Only its back is solid: a pizza that is pulled out aslant must not stick.
void PizzaOven(Prop& p) {
  constexpr float kBack = -1.95f, kFront = 0.55f, kMouth = 0.75f, kFireAt = -0.95f;
  p.b.Paint(kBrick);
  p.Box({0, kTop / 2 - 0.05f, (kBack + kFront) / 2 - 0.05f}, {2.3f, kTop - 0.1f, kFront - kBack - 0.1f},
        0.04f);
  p.b.Paint(kStone);
  p.Box({0, kTop - 0.06f, (kBack + kFront) / 2}, {2.45f, 0.12f, kFront - kBack}, 0.03f);
  p.Touch({0, kTop / 2, (kBack + kFront) / 2}, {2.45f, kTop, kFront - kBack});
  p.Touch({0, 2.4f, (kBack - 0.6f) / 2}, {2.1f, 2.8f, -0.6f - kBack});

  p.b.Paint(kBrick);
  Vault(p, kMouth, 1.05f, kBack, -0.1f);
  p.Box({0, 2.9f, -1.1f}, {0.8f, 2, 0.8f}, 0.04f);  // the chimney
  p.b.Paint(0x4A3238);
  Vault(p, 0, kMouth + 0.05f, kFireAt - 0.3f, kFireAt - 0.2f);
  Vault(p, kMouth - 0.02f, kMouth + 0.02f, kFireAt - 0.2f, -0.12f);
  constexpr int kStones = 9;
  for (int i = 0; i < kStones; ++i) {
    auto stone = p.b.At({0, kTop, 0}, Quat::FromEuler(0, 0, 180 * (float(i) + 0.5f) / kStones - 90));
    p.b.Paint(i % 2 ? 0xE8C9A0 : kTrim);
    p.Box({0, kMouth + 0.17f, 0}, {0.27f, 0.38f, 0.3f}, 0.02f, {1.4f, 1});
  }
  p.b.Paint(kFire, Surface::Lamp, 3);
  for (int i = -2; i <= 2; ++i) {
    float height = 0.42f - 0.09f * float(std::abs(i));
    Lathe(p, {0.22f * float(i), kTop, kFireAt}, {{0.1f, 0}, {0.14f, height * 0.3f}, {0, height}}, 6);
  }
  // Firewood, in a niche below.
  p.b.Paint(0x4A3238);
  p.b.Bar({0, 0.36f, kFront - 0.1f}, {1.4f, 0.6f, 0.02f});
  p.b.Paint(kWood);
  for (int i = 0; i < 9; ++i) {
    Vec3 end(0.125f * float(i - 4), i % 2 ? 0.4f : 0.19f, kFront - 0.04f);
    auto log = p.b.Along(end - Vec3(0, 0, 0.1f), end);
    p.b.Turned({{0.115f, 0}, {0.115f, 0.1f}, {0, 0.1f}}, p.Round(7));
  }
}

// These two have their origin on the worktop.
void OvenGlow(Prop& p) {
  auto below = p.b.At({0, -kTop, 0}, 0);
  p.b.Paint(kFire, Surface::Lamp, 3);
  Vault(p, 0.7f, 0.72f, -1.1f, -0.14f);
  p.b.Paint(0xFFC531, Surface::Lamp, 3);
  Vault(p, 0, 0.72f, -1.14f, -1.1f);
}

void StationRing(Prop& p) {
  p.b.Paint(0xFFC531, Surface::Lamp, 3);
  p.b.Turned({{0.54f, 0.008f}, {0.47f, 0.008f}}, p.Round(28));
}

void CooksHat(Prop& p) {
  p.b.Paint(kRed);
  Lathe(p, {}, {{0, 0}, {0.27f, 0}, {0.27f, 0.12f}}, 14);
  p.b.Paint(0xFFFBF0, Surface::Lamp, 3);
  Lathe(p, {}, {{0.26f, 0.12f}, {0.29f, 0.45f}}, 14);
  p.b.Ball({0, 0.62f, 0}, {0.26f, 0.2f, 0.26f}, p.Round(10));
  for (int i = 0; i < 5; ++i)
    p.b.Ball(Quat::Yaw(72 * float(i)) * Vec3(0, 0.54f, 0.22f), {0.2f, 0.18f, 0.2f}, p.Round(10));
}

WORLD_SHAPED_PROP("IngredientCounter", IngredientCounter, 1);
WORLD_SHAPED_PROP("PizzaTable", PizzaTable, 1);
WORLD_SHAPED_PROP("PackingTable", PackingTable, 1);
WORLD_SHAPED_PROP("ServingCounter", ServingCounter, 1);
WORLD_SHAPED_PROP("PizzaOven", PizzaOven, 1);
WORLD_SHAPED_PROP("OvenGlow", OvenGlow, 1);
WORLD_SHAPED_PROP("StationRing", StationRing, 1);
WORLD_SHAPED_PROP("CooksHat", CooksHat, 1);

}  // namespace
}  // namespace world
