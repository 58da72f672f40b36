// What stands in a room, and small comforts for outside.

#include "game/world/models/draft.h"

namespace world {
namespace {

constexpr uint32_t kBrass = 0xFFC531;

void Sofa(Prop& p) {
  p.b.PaintWithTint(Surface::Matte);
  p.Box({0, 0.25f, 0}, {2.4f, 0.42f, 0.95f}, 0.08f);
  p.Box({0, 0.62f, -0.38f}, {2.4f, 0.66f, 0.26f}, 0.1f);
  for (float x : {-1.15f, 1.15f}) p.Box({x, 0.42f, 0}, {0.26f, 0.56f, 1}, 0.09f);
  p.b.Paint(kBrass);
  for (float x : {-0.7f, 0.7f}) p.Box({x, 0.64f, -0.17f}, {0.45f, 0.4f, 0.16f}, 0.07f);
  p.Touch({0, 0.3f, 0}, {2.55f, 0.6f, 1});
}

void Table(Prop& p) {
  p.b.Paint(kTrim);
  p.Box({0, 0.76f, 0}, {2, 0.08f, 1.1f}, 0.03f);
  p.b.Paint(kDarkWood);
  for (int i = 0; i < 4; ++i) {
    float x = i & 1 ? 1.0f : -1.0f, z = i & 2 ? 1.0f : -1.0f;
    p.Box({x * 0.88f, 0.37f, z * 0.44f}, {0.09f, 0.74f, 0.09f}, 0.01f);
    p.Box({x * 0.5f, 0.24f, z * 0.85f}, {0.42f, 0.48f, 0.42f}, 0.04f);
    p.Box({x * 0.5f, 0.72f, z * 1.04f}, {0.42f, 0.5f, 0.06f}, 0.02f);
  }
  for (int i = 0; i < 3; ++i) {
    p.b.Paint(kBright[i]);
    p.b.Ball({-0.14f + 0.14f * float(i), 0.87f, 0.06f * float(i % 2)}, {0.07f, 0.07f, 0.07f}, p.Round(8));
  }
  p.Touch({0, 0.4f, 0}, {2, 0.8f, 2.1f});
}

void Shelf(Prop& p) {
  p.b.Paint(kDarkWood);
  p.Box({0, 1.1f, -0.1f}, {1.8f, 2.2f, 0.2f}, 0.02f);
  for (int row = 0; row < 4; ++row) {
    float y = 0.15f + 0.5f * float(row);
    p.b.Paint(kWood);
    p.Box({0, y, 0.05f}, {1.8f, 0.05f, 0.34f}, 0);
    for (int i = 0; i < 9 && p.IsNear(); ++i) {
      float tall = 0.26f + 0.04f * float((i * 2 + row) % 3);
      p.b.Paint(kBright[(i + row * 3) % 4]);
      p.b.Bar({-0.72f + 0.18f * float(i), y + tall / 2, 0.06f}, {0.14f, tall, 0.2f});
    }
  }
  p.Touch({0, 1.1f, 0}, {1.8f, 2.2f, 0.44f});
}

void Television(Prop& p) {
  p.b.Paint(kTrim);
  p.Box({0, 0.28f, 0}, {2.2f, 0.5f, 0.5f}, 0.04f);
  p.b.Paint(kDark);
  p.Box({0, 1.08f, 0}, {1.8f, 1.05f, 0.1f}, 0.03f);
  p.b.Paint(0x4FC3C7, Surface::Lamp, 3);
  p.b.Bar({0, 1.08f, 0.05f}, {1.66f, 0.9f, 0.02f});
  p.b.Paint(0xF0DDA8, Surface::Lamp, 3);
  p.b.Bar({0, 0.76f, 0.055f}, {1.66f, 0.26f, 0.02f});
  p.Touch({0, 0.8f, 0}, {2.2f, 1.6f, 0.5f});
}

void Rug(Prop& p) {
  p.b.Paint(0xE6A78C);
  p.b.Turned({{2.2f, 0.045f}, {1.7f, 0.045f}}, p.Round(24));
  p.b.Paint(kTrim);
  p.b.Turned({{1.7f, 0.045f}, {0, 0.045f}}, p.Round(24));
}

void KitchenUnit(Prop& p) {
  p.b.PaintWithTint(Surface::Matte);
  p.Box({0, 0.45f, 0}, {3, 0.9f, 0.65f}, 0.03f);
  p.Box({0, 2, -0.13f}, {3, 0.7f, 0.38f}, 0.03f);
  p.b.Paint(kTrim);
  p.Box({0, 0.93f, 0}, {3.06f, 0.06f, 0.72f}, 0.02f);
  p.Box({1.98f, 1, 0}, {0.85f, 2, 0.7f}, 0.07f);
  p.b.Paint(kMetal);
  p.Box({1.68f, 1.2f, 0.37f}, {0.05f, 0.5f, 0.05f}, 0.01f);
  p.Box({-0.7f, 1.06f, 0}, {0.34f, 0.2f, 0.34f}, 0.05f);
  p.Touch({0.45f, 1, 0}, {3.95f, 2, 0.72f});
}

// Open in front: its door and its drawer are props of their own.
void Cupboard(Prop& p) {
  p.b.Paint(kDarkWood);
  p.Box({0, 0.56f, -0.23f}, {1, 1.1f, 0.04f}, 0);
  for (float x : {-0.48f, 0.48f}) p.Box({x, 0.56f, 0}, {0.05f, 1.1f, 0.48f}, 0.01f);
  for (float y : {0.05f, 0.42f, 0.82f}) p.Box({0, y, -0.02f}, {0.92f, 0.04f, 0.42f}, 0);
  p.b.Paint(kTrim);
  p.Box({0, 1.13f, 0}, {1.08f, 0.05f, 0.56f}, 0.015f);
  for (int i = 0; i < 6 && p.IsNear(); ++i) {  // folded clothes
    p.b.Paint(kBright[i % 4]);
    p.b.Bar({i % 2 ? 0.2f : -0.22f, 0.11f + 0.37f * float(i / 4) + 0.09f * float(i / 2 % 2), -0.03f},
            {0.36f, 0.08f, 0.3f});
  }
  p.Touch({0, 0.57f, -0.04f}, {1, 1.14f, 0.42f});
}

void CupboardDoor(Prop& p) {  // hangs at its right edge
  p.b.PaintWithTint(Surface::Matte);
  p.Box({-0.45f, 0, 0}, {0.9f, 0.72f, 0.035f}, 0.012f);
  p.b.Paint(kBrass, Surface::Paint);
  p.b.Ball({-0.82f, 0.05f, 0.04f}, {0.03f, 0.03f, 0.03f}, p.Round(8));
  p.Touch({-0.45f, 0, 0}, {0.9f, 0.72f, 0.06f});
}

void CupboardDrawer(Prop& p) {  // round the middle of its front
  p.b.PaintWithTint(Surface::Matte);
  p.Box({0, 0, 0}, {0.9f, 0.24f, 0.035f}, 0.012f);
  p.b.Paint(kWood);
  p.Box({0, -0.1f, -0.2f}, {0.84f, 0.02f, 0.38f}, 0);
  for (float x : {-0.41f, 0.41f}) p.Box({x, -0.03f, -0.2f}, {0.02f, 0.14f, 0.38f}, 0);
  p.b.Paint(kBrass, Surface::Paint);
  for (float x : {-0.2f, 0.2f}) p.b.Ball({x, 0, 0.04f}, {0.03f, 0.03f, 0.03f}, p.Round(8));
  for (int i = 0; i < 8 && p.IsNear(); ++i) {  // rolled socks
    p.b.Paint(kBright[(i * 3 + i / 4) % 4]);
    p.b.Ball({-0.3f + 0.2f * float(i % 4), -0.04f, -0.12f - 0.15f * float(i / 4)}, {0.075f, 0.055f, 0.06f},
             p.Round(8));
  }
  p.Touch({0, 0, 0}, {0.9f, 0.24f, 0.06f});
}

void FloorLamp(Prop& p) {
  p.b.Paint(kDark);
  p.b.Turned({{0.22f, 0}, {0.2f, 0.08f}, {0.03f, 0.1f}, {0.03f, 1.45f}}, p.Round(10));
  p.b.Paint(0xFFF0C8);
  p.b.Turned({{0, 1.42f}, {0.34f, 1.42f}, {0.2f, 1.82f}, {0, 1.82f}}, p.Round(12));
  p.Post(0.2f, 1.8f);
}

void Lantern(Prop& p) {
  p.b.Paint(kDark);
  p.b.Turned({{0.14f, 0}, {0.06f, 0.4f}, {0.05f, 2.85f}}, p.Round(8));
  p.b.PaintWithTint(Surface::Lamp);
  p.b.Ball({0, 3.1f, 0}, {0.3f, 0.34f, 0.3f}, p.Round(10));
  p.Post(0.1f, 2.9f);
}

void Radio(Prop& p) {  // on its crate
  p.b.Paint(kWood);
  p.Box({0, 0.35f, 0}, {0.8f, 0.7f, 0.5f}, 0.03f);
  p.b.Paint(0xE4572E, Surface::Paint);
  p.Box({0, 0.9f, 0}, {0.74f, 0.4f, 0.26f}, 0.06f);
  p.b.Paint(kDark);
  for (float x : {-0.21f, 0.21f}) p.b.Ball({x, 0.89f, 0.12f}, {0.125f, 0.125f, 0.03f}, p.Round(12));
  p.Rod({0.28f, 1.08f, 0}, {0.1f, 1.5f, 0}, 0.01f);
  p.Touch({0, 0.6f, 0}, {0.8f, 1.2f, 0.5f});
}

void BellFrame(Prop& p) {
  p.b.Paint(kDarkWood);
  for (float x : {-0.6f, 0.6f}) {
    p.Box({x, 1.1f, 0}, {0.14f, 2.2f, 0.14f}, 0.02f);
    p.Touch({x, 1.1f, 0}, {0.14f, 2.2f, 0.14f});
  }
  p.Box({0, 2.2f, 0}, {1.6f, 0.16f, 0.18f}, 0.02f);
}

void Bell(Prop& p) {  // hangs from its origin
  p.b.Paint(kBrass, Surface::Paint);
  p.b.Turned({{0, -0.6f},
              {0.36f, -0.66f},
              {0.25f, -0.48f},
              {0.2f, -0.2f},
              {0.1f, -0.08f},
              {0.03f, -0.06f},
              {0.03f, 0.04f}},
             p.Round(16), true);
  p.b.Paint(kDark);
  p.b.Ball({0, -0.68f, 0}, {0.07f, 0.07f, 0.07f}, p.Round(8));
  p.Touch({0, -0.36f, 0}, {0.7f, 0.72f, 0.7f});
}

WORLD_SHAPED_PROP("Sofa", Sofa, 1);
WORLD_SHAPED_PROP("Table", Table, 1);
WORLD_SHAPED_PROP("Shelf", Shelf, 1);
WORLD_SHAPED_PROP("Television", Television, 1);
WORLD_SHAPED_PROP("Rug", Rug, 1);
WORLD_SHAPED_PROP("KitchenUnit", KitchenUnit, 1);
WORLD_SHAPED_PROP("Cupboard", Cupboard, 1);
WORLD_SHAPED_PROP("CupboardDoor", CupboardDoor, 1);
WORLD_SHAPED_PROP("CupboardDrawer", CupboardDrawer, 1);
WORLD_SHAPED_PROP("FloorLamp", FloorLamp, 1);
WORLD_SHAPED_PROP("Lantern", Lantern, 1);
WORLD_SHAPED_PROP("Radio", Radio, 1);
WORLD_SHAPED_PROP("BellFrame", BellFrame, 1);
WORLD_SHAPED_PROP("Bell", Bell, 1);

}  // namespace
}  // namespace world
