#include "game/world/models/districts/solids.h"
#include "game/world/models/things/pizzeria.h"
#include "game/world/models/things/walk_in.h"

namespace world {
namespace {

constexpr float kCeiling = kPizzeriaInside.y, kHalfWidth = kPizzeriaInside.x / 2,
                kHalfDepth = kPizzeriaInside.z / 2;
constexpr float kPartition = 1.9f, kKitchenHalfWidth = 6.5f;  // z of the wall between the rooms; metres
constexpr uint32_t kRed = 0xE4572E, kBasil = 0x58B947, kTile = 0x8FD0BE, kPlaster = 0xFFE9C4;

// Along x at the builder's place, thick to both sides of it; tiled up to the shoulders.
void InnerWall(House& h, float x0, float x1, float y0 = 0, float y1 = kCeiling) {
  constexpr float kThick = 0.3f, kTiled = 1.7f;
  float x = (x0 + x1) / 2, length = x1 - x0;
  h.Touch({x, (y0 + y1) / 2, 0}, {length, y1 - y0, kThick});
  if (!h.IsNear()) return;
  h.b.Paint(kPlaster);
  h.Box({x, (y0 + y1) / 2, 0}, {length, y1 - y0, kThick}, 0);
  if (y0 > 0) return;
  h.b.Paint(kTile);
  h.Box({x, kTiled / 2, 0}, {length + 0.04f, kTiled, kThick + 0.04f}, 0);
  h.b.Paint(kRed);
  h.Box({x, kTiled, 0}, {length + 0.08f, 0.1f, kThick + 0.08f}, 0);
}

void KitchenWalls(House& h) {
  constexpr float kPassage = 1.2f, kHatchFrom = 2.1f, kHatchTo = 4.7f, kLintel = 2.7f;
  {
    auto partition = h.b.At({0, 0, kPartition}, 0);
    InnerWall(h, -kHalfWidth, -kPassage);
    InnerWall(h, kPassage, kHatchFrom);
    InnerWall(h, kHatchTo, kHalfWidth);
    InnerWall(h, -kPassage, kPassage, kLintel);
    InnerWall(h, kHatchFrom, kHatchTo, kLintel);
    if (h.IsNear()) {
      h.Awning(kHatchFrom, kHatchTo, kLintel + 0.55f, kRed, kTrim);
      h.Lettering("CUCINA", 0, kLintel + 0.3f, 0.36f, kRed, Surface::Paint, 0.18f);
    }
  }
  {
    auto back = h.b.At({0, 0, -kHalfDepth - 0.08f}, 0);
    InnerWall(h, -kKitchenHalfWidth, kKitchenHalfWidth);
  }
  for (float side : {-1.0f, 1.0f}) {
    auto wall = h.b.At({side * (kKitchenHalfWidth + 0.15f), 0, 0}, -90);
    InnerWall(h, -kHalfDepth, kPartition - 0.2f);
  }
}

void KitchenFloor(House& h) {
  constexpr int kAcross = 15, kAlong = 10;
  Vec2 tile(2 * kKitchenHalfWidth / kAcross, (kHalfDepth + kPartition) / kAlong);
  for (int x = 0; x < kAcross; ++x) {
    for (int z = 0; z < kAlong; ++z) {
      h.b.Paint((x + z) % 2 ? kTrim : 0xE6A78C);
      h.b.Panel({float(x) * tile.x - kKitchenHalfWidth, 0.04f, float(z) * tile.y - kHalfDepth},
                {tile.x, 0, 0}, {0, 0, tile.y}, Vec3::Up());
    }
  }
}

void HangingLamp(House& h, float x, float z) {
  constexpr float kHeight = 3;
  h.b.Paint(kDark);
  h.Rod({x, kHeight + 0.25f, z}, {x, kCeiling, z}, 0.015f, 4);
  h.b.Paint(kRed, Surface::Paint);
  Lathe(h, {x, kHeight, z}, {{0.36f, 0}, {0.26f, 0.18f}, {0, 0.3f}}, 10);
  h.b.Paint(0xFFE9A8, Surface::Lamp, 3);
  Lathe(h, {x, kHeight, z}, {{0, -0.1f}, {0.2f, -0.05f}, {0.34f, 0}}, 10);
}

// A box to bump into that is drawn only from near by. False when that is all there is to do.
bool Fitting(House& h, uint32_t color, Vec3 middle, Vec3 size) {
  h.Touch(middle, size);
  if (!h.IsNear()) return false;
  h.b.Paint(color);
  h.Box(middle, size, 0.06f);
  return true;
}

// These stand with their back to a wall at z = 0.

void Fridge(House& h, float x) {
  if (!Fitting(h, 0xA9C4DA, {x, 1.1f, 0.45f}, {1.1f, 2.2f, 0.9f})) return;
  h.b.Paint(kMetal);
  h.b.Bar({x, 1.45f, 0.9f}, {0.9f, 0.03f, 0.02f});
  for (float y : {1.1f, 1.75f}) h.b.Bar({x - 0.35f, y, 0.93f}, {0.05f, 0.36f, 0.06f});
}

void Sink(House& h, float x) {
  if (!Fitting(h, kGreen, {x, 0.47f, 0.4f}, {3, 0.94f, 0.8f})) return;
  h.b.Paint(kSteel, Surface::Metal);
  h.Box({x, 0.97f, 0.42f}, {3.1f, 0.06f, 0.86f}, 0.02f);
  h.b.Tube({{x, 1, 0.12f}, {x, 1.4f, 0.12f}, {x, 1.48f, 0.25f}, {x, 1.36f, 0.38f}}, {0.03f}, 6);
  h.b.Paint(kGlass);
  h.Box({x, 1, 0.48f}, {0.9f, 0.02f, 0.5f}, 0);
  h.b.Paint(kTrim);
  for (int i = 0; i < 4; ++i)
    Lathe(h, {x + 1, 1 + 0.05f * float(i), 0.45f}, {{0.12f, 0}, {0.24f, 0.04f}, {0, 0.03f}}, 10);
  // Pans on a rail.
  h.b.Paint(kDark);
  h.Rod({x - 1.3f, 2.7f, 0.08f}, {x + 1.3f, 2.7f, 0.08f}, 0.02f);
  for (int i = 0; i < 4; ++i) {
    float at = x - 1 + 0.66f * float(i), radius = 0.27f - 0.04f * float(i);
    h.b.Paint(kDark);
    h.b.Bar({at, 2.55f, 0.06f}, {0.05f, 0.36f, 0.04f});
    h.b.Paint(0xD98C43, Surface::Paint);
    h.b.Ball({at, 2.4f - radius, 0.06f}, {radius, radius, 0.05f}, 10);
  }
}

void JarShelf(House& h, float x, float y, int jars) {
  constexpr float kStep = 0.45f;
  h.b.Paint(kDarkWood);
  h.Box({x, y, 0.17f}, {kStep * float(jars) + 0.2f, 0.06f, 0.34f}, 0);
  for (int i = 0; i < jars; ++i) {
    Vec3 foot(x + kStep * (float(i) - float(jars - 1) / 2), y + 0.03f, 0.18f);
    float height = i % 3 ? 0.24f : 0.36f;
    h.b.Paint(kBright[(i + jars) % 4], Surface::Paint);
    Lathe(h, foot, {{0.11f, 0}, {0.11f, height}}, 7);
    h.b.Paint(kTrim);
    Lathe(h, foot, {{0.12f, height}, {0.12f, height + 0.05f}, {0, height + 0.05f}}, 7);
  }
}

void FlourSacks(House& h, float x) {
  h.Touch({x, 0.35f, 0.5f}, {1.6f, 0.7f, 0.9f});
  if (!h.IsNear()) return;
  for (Vec3 at : {Vec3(x - 0.4f, 0.2f, 0.5f), Vec3(x + 0.42f, 0.2f, 0.5f), Vec3(x, 0.54f, 0.48f)}) {
    h.b.Paint(0xEBDDBF);
    h.b.RoundBox(at, {0.78f, 0.38f, 0.9f}, 0.16f);
    h.b.Paint(0x2E86AB);
    h.Box(at, {0.2f, 0.39f, 0.7f}, 0);
  }
}

void KitchenFittings(House& h) {
  {
    auto left = h.b.At({-kKitchenHalfWidth, 0, 0}, 90);
    Fridge(h, 5.9f);
    Fridge(h, 4.7f);
    Sink(h, 2);
    FlourSacks(h, -0.7f);
  }
  if (!h.IsNear()) return;
  KitchenFloor(h);
  for (float x : {-3.0f, 0.0f, 3.0f}) HangingLamp(h, x, -2.2f);
  {
    auto partition = h.b.At({0, 0, kPartition - 0.15f}, 180);
    JarShelf(h, 3.4f, 2.05f, 6);
    JarShelf(h, 3.4f, 2.7f, 5);
  }
  auto back = h.b.At({0, 0, -kHalfDepth + 0.07f}, 0);
  for (float x : {-3.6f, 3.6f}) JarShelf(h, x, 2.3f, 5);
  h.Lettering("PIZZA", 0, 2.35f, 0.6f, kRed, Surface::Paint, 0.05f);
}

void GuestTable(House& h, float x, float z) {
  h.Touch({x, 0.42f, z}, {2.4f, 0.84f, 1.2f});
  if (!h.IsNear()) return;
  h.b.Paint(kDark);
  Lathe(h, {x, 0, z}, {{0.3f, 0.04f}, {0.05f, 0.12f}, {0.05f, 0.8f}}, 8);
  StripedLathe(h, {x, 0, z}, {{0.7f, 0.66f}, {0.68f, 0.84f}, {0, 0.84f}}, 12, kRed, kTrim);
  h.b.Paint(kBasil, Surface::Paint);
  Lathe(h, {x, 0.84f, z}, {{0.06f, 0}, {0.06f, 0.18f}, {0.02f, 0.26f}, {0.02f, 0.34f}}, 6);
  for (float side : {-1.0f, 1.0f}) {
    h.b.Paint(kGreen);
    h.Box({x + side, 0.25f, z}, {0.44f, 0.5f, 0.44f}, 0.04f);
    h.Box({x + side * 1.2f, 0.75f, z}, {0.06f, 0.5f, 0.44f}, 0.02f);
  }
}

void MenuBoard(House& h, float x) {
  h.b.Paint(kDarkWood);
  h.b.Bar({x, 2.65f, 0.04f}, {3.2f, 1.5f, 0.08f});
  h.b.Paint(kDark);
  h.b.Bar({x, 2.65f, 0.06f}, {3, 1.3f, 0.08f});
  float y = 2.95f;
  for (const char* dish : {"MARGHERITA", "FUNGHI", "VULCANO"}) {
    auto line = h.b.At({x, y, 0.11f}, 0);
    h.b.Paint(kTrim);
    h.b.Letters(dish, 0.2f, 0.018f, 2);
    y -= 0.38f;
  }
}

void GuestRoom(House& h) {
  for (float x : {-6.9f, -3.5f, 6.9f}) GuestTable(h, x, 4.6f);
  if (!h.IsNear()) return;
  for (float x : {-6.9f, -3.5f, 3.5f, 6.9f}) HangingLamp(h, x, 4.6f);
  {
    auto partition = h.b.At({0, 0, kPartition + 0.15f}, 0);
    for (float x : {-4.6f, 6.7f}) MenuBoard(h, x);
  }
  auto front = h.b.At({0, 0, kHalfDepth}, 180);
  for (float x : {-6.4f, -3.0f, 3.0f, 6.4f}) h.Window(x, 1, 2.4f, 1.8f, {.shutters = kRed});
}

}  // namespace

void PizzeriaRooms(House& h) {
  WalkInWalls(h, {h.width, h.depth}, kCeiling);
  Vec3 upstairs(0, (kCeiling + h.Top()) / 2, 0), size(h.width, h.Top() - kCeiling, h.depth);
  h.b.Paint(h.wall, h.IsFar() ? Surface::FarWindows : Surface::Matte);
  h.Box(upstairs, size, 0);
  h.Touch(upstairs, size);
  h.LeaveGroundLit();

  KitchenWalls(h);
  KitchenFittings(h);
  GuestRoom(h);
}

}  // namespace world
