// What the player uses. Parts that move are props of their own, built round their pivot.

#include "game/world/models/things/walk_in.h"

namespace world {
namespace {

constexpr uint32_t kGold = 0xFFC531, kRed = 0xE23D3D, kMoneyGreen = 0x58B947, kNavy = 0x14203A,
                   kCyan = 0x42D9E8;

void Words(Prop& p, const char* text, Vec3 at, float height, uint32_t color) {
  if (p.IsFar()) return;
  p.b.Paint(color, Surface::Lamp, 3);
  auto place = p.b.At(at, 0);
  p.b.Letters(text, height, height * 0.09f, p.IsNear() ? 4 : 2);
}

// --- to take ---

void Chest(Prop& p) {
  p.b.PaintWithTint();
  p.Box({0, 0.25f, 0}, {1, 0.5f, 0.64f}, 0.04f);
  p.b.Paint(kGold, Surface::Paint);
  for (float x : {-0.34f, 0.34f}) p.Box({x, 0.25f, 0}, {0.1f, 0.51f, 0.68f}, 0.015f);
  p.Box({0, 0.4f, 0.33f}, {0.16f, 0.18f, 0.06f}, 0.02f);
  p.b.Paint(kGold, Surface::Lamp, 3);
  p.b.Blob({0, 0.5f, 0}, {0.4f, 0.1f, 0.24f}, p.IsNear() ? 1 : 0);
  p.Touch({0, 0.4f, 0}, {1, 0.8f, 0.66f});
}

void ChestLid(Prop& p) {
  auto arch = [](float out) {
    return engine::Outline{{-out, 0},
                           {0.04f - out, 0.16f + out},
                           {0.2f, 0.27f + out},
                           {0.44f, 0.27f + out},
                           {0.6f + out, 0.16f + out},
                           {0.64f + out, 0}};
  };
  p.b.PaintWithTint();
  p.Prism(arch(0), -0.5f, 0.5f);
  p.b.Paint(kGold, Surface::Paint);
  for (float x : {-0.34f, 0.34f}) p.Prism(arch(0.02f), x - 0.05f, x + 0.05f);
}

void Cup(Prop& p) {
  p.b.Paint(0xE4572E);
  p.b.Turned({{0, 0}, {0.034f, 0}, {0.048f, 0.13f}}, 20, true);
  p.b.Paint(0xF7F3E8);
  p.b.Turned({{0.048f, 0.13f}, {0.053f, 0.13f}, {0.05f, 0.15f}, {0, 0.153f}}, 20);
  p.b.Paint(kGold);
  p.b.Rod({0, 0.15f, 0}, {0, 0.22f, -0.025f}, 0.006f, 0.006f);
}

void Present(Prop& p) {
  p.b.PaintWithTint();
  p.Box({}, {0.5f, 0.42f, 0.5f}, 0.03f);
  p.b.Paint(kGold, Surface::Lamp, 3);
  p.Box({}, {0.52f, 0.44f, 0.1f}, 0.01f);
  p.Box({}, {0.1f, 0.44f, 0.52f}, 0.01f);
  for (float x : {-0.1f, 0.1f}) p.b.Ball({x, 0.28f, 0}, {0.11f, 0.08f, 0.05f}, p.Round(8));
}

void Key(Prop& p) {
  p.b.PaintWithTint(Surface::Lamp, 3);
  {
    auto bow = p.b.At({0, 0.25f, 0}, Quat::FromEuler(90, 0, 0));
    p.b.Turned({{0.09f, -0.03f}, {0.18f, -0.03f}, {0.18f, 0.03f}, {0.09f, 0.03f}, {0.09f, -0.03f}},
               p.Round(14));
  }
  p.Box({0, -0.16f, 0}, {0.07f, 0.54f, 0.06f}, 0.015f);
  for (float y : {-0.38f, -0.24f}) p.Box({0.09f, y, 0}, {0.16f, 0.07f, 0.05f}, 0.01f);
}

void Parcel(Prop& p) {
  p.b.Paint(kWood);
  p.Box({0, 0.28f, 0}, {0.7f, 0.56f, 0.56f}, 0.03f);
  p.b.Paint(kCyan, Surface::Lamp, 3);
  p.Box({0, 0.28f, 0}, {0.72f, 0.58f, 0.08f}, 0.01f);
  p.Box({0, 0.28f, 0}, {0.08f, 0.58f, 0.58f}, 0.01f);
  p.Touch({0, 0.28f, 0}, {0.7f, 0.56f, 0.56f});
}

void HealingPost(Prop& p) {
  p.b.Paint(kMetal);
  p.Box({0, 0.03f, 0}, {0.5f, 0.06f, 0.4f}, 0.02f);
  p.Box({0, 0.5f, 0}, {0.1f, 1, 0.1f}, 0.02f);
  p.Touch({0, 0.5f, 0}, {0.3f, 1, 0.3f});
}

// It hangs on its post.
void HealingBox(Prop& p) {
  p.b.Paint(kTrim);
  p.Box({0, 1.25f, 0}, {0.66f, 0.56f, 0.3f}, 0.06f);
  p.b.Paint(kMoneyGreen, Surface::Lamp, 3);
  p.Box({0, 1.25f, 0}, {0.38f, 0.12f, 0.33f}, 0.01f);
  p.Box({0, 1.25f, 0}, {0.12f, 0.38f, 0.335f}, 0.01f);
  p.Touch({0, 0.8f, 0}, {0.66f, 1.6f, 0.34f});
}

// --- what shows things ---

void SalesDesk(Prop& p) {
  p.b.Paint(0x3F5F6B);
  p.Box({0, 0.45f, 0}, {0.86f, 0.9f, 0.5f}, 0.03f);
  p.b.Paint(kWood);
  p.Box({0, 0.93f, 0}, {0.92f, 0.07f, 0.58f}, 0.02f);
  Words(p, "$", {0, 0.14f, 0.26f}, 0.26f, kGold);
}

// With a board behind what is for sale.
void Counter(Prop& p) {
  SalesDesk(p);
  p.b.Paint(0xFFF3D0, Surface::Lamp, 3);
  p.Box({0, 1.33f, -0.25f}, {0.84f, 0.74f, 0.05f}, 0.02f);
  p.Touch({0, 0.85f, 0}, {0.94f, 1.7f, 0.58f});
}

// With a cash register; one sees the seller.
void Till(Prop& p) {
  SalesDesk(p);
  p.b.Paint(kRed, Surface::Paint);
  p.Box({-0.2f, 1.04f, 0}, {0.36f, 0.16f, 0.34f}, 0.03f);
  p.Box({-0.2f, 1.16f, -0.08f}, {0.32f, 0.14f, 0.14f}, 0.03f);
  p.b.Paint(kCyan, Surface::Lamp, 3);
  p.Box({-0.2f, 1.17f, 0}, {0.22f, 0.07f, 0.02f}, 0);
  p.Touch({0, 0.62f, 0}, {0.94f, 1.24f, 0.58f});
}

void Plinth(Prop& p) {
  p.b.Paint(kTrim);
  p.b.Turned({{0.42f, 0}, {0.42f, 0.1f}, {0.26f, 0.2f}, {0.26f, 0.8f}, {0.4f, 0.92f}, {0, 0.92f}},
             p.Round(14));
  p.b.Paint(kGold, Surface::Neon);
  p.b.Turned({{0.41f, 0.88f}, {0.41f, 0.95f}}, p.Round(14));
  p.Touch({0, 0.46f, 0}, {0.7f, 0.92f, 0.7f});
}

void StandRing(Prop& p) {
  p.b.Paint(kDark);
  p.b.Turned({{1.15f, 0}, {1.05f, 0.07f}, {0, 0.07f}}, p.Round(24));
  p.b.Paint(kCyan, Surface::Lamp, 3);
  p.b.Turned({{0.98f, 0.08f}, {0.82f, 0.08f}}, p.Round(24));
}

void SaleSign(Prop& p) {
  p.b.Paint(kTrim);
  for (float x : {-0.62f, 0.62f}) p.Box({x, 1, 0}, {0.09f, 2, 0.09f}, 0.02f);
  p.b.Paint(kRed);
  p.Box({0, 1.45f, 0}, {1.3f, 0.95f, 0.08f}, 0.03f);
  Words(p, "FOR", {0, 1.5f, 0.05f}, 0.28f, kTrim);
  Words(p, "SALE", {0, 1.1f, 0.05f}, 0.28f, kTrim);
  p.Touch({0, 1, 0}, {1.34f, 2, 0.16f});
}

void HintMark(Prop& p) {
  p.b.Paint(kGold, Surface::Lamp, 3);
  p.b.Turned({{0, -0.16f}, {0.11f, 0.04f}, {0, 0.12f}}, 4);
}

void SaveSymbol(Prop& p) {
  p.b.Paint(kMoneyGreen, Surface::Lamp, 3);
  p.Prism({{-0.24f, -0.28f},
           {-0.24f, 0.04f},
           {-0.36f, 0.04f},
           {0, 0.36f},
           {0.36f, 0.04f},
           {0.24f, 0.04f},
           {0.24f, -0.28f}},
          -0.06f, 0.06f);
  p.b.Paint(kTrim, Surface::Lamp, 3);
  p.Box({0, -0.15f, 0}, {0.14f, 0.27f, 0.15f}, 0.01f);
}

void GarageSymbol(Prop& p) {
  p.b.Paint(0x2E86AB, Surface::Lamp, 3);
  p.Box({}, {0.8f, 0.8f, 0.12f}, 0.05f);
  for (float yaw : {0.0f, 180.0f}) {
    auto side = p.b.At({}, yaw);
    Words(p, "P", {0, -0.24f, 0.07f}, 0.48f, kTrim);
  }
}

// --- what moves ---

void DoorLeaf(Prop& p) {
  Vec3 middle(kDoorway.x / 2, kDoorway.y / 2, 0), size(kDoorway.x, kDoorway.y, 0.09f);
  p.b.PaintWithTint();
  p.Box(middle, size, 0.015f);
  p.Box({middle.x, 0.65f, 0}, {0.85f, 0.75f, 0.13f}, 0.02f);
  p.b.Paint(kGlass, Surface::Glass, 90);
  p.Box({middle.x, 1.8f, 0}, {0.8f, 0.9f, 0.11f}, 0);
  p.b.Paint(kGold, Surface::Paint);
  p.b.Ball({kDoorway.x - 0.14f, 1.12f, 0}, {0.05f, 0.05f, 0.12f}, p.Round(8));
  p.Touch(middle, size + Vec3(2 * kDoorwaySlack, 0, 0));
}

void SlidingGate(Prop& p) {
  constexpr float kWidth = 3.2f, kHeight = 2.8f;
  p.b.Paint(kGold);
  for (float y : {0.15f, 1.3f, kHeight - 0.08f}) p.Box({0, y, 0}, {kWidth, 0.14f, 0.12f}, 0.02f);
  p.b.Paint(kDark);
  for (int i = -6; i <= 6; ++i)
    p.Rod({float(i) * 0.26f, 0.1f, 0}, {float(i) * 0.26f, kHeight - 0.05f, 0}, 0.035f);
  p.Touch({0, kHeight / 2, 0}, {kWidth, kHeight, 0.14f});
}

void LiftCar(Prop& p) {  // its floor is at 0; it is open in front and behind
  p.b.Paint(0xF3A712);
  p.Box({0, -0.12f, 0}, {kLiftWidth, 0.24f, kLiftDepth}, 0.03f);
  p.Draft::Touch({0, -0.12f, 0}, {kLiftWidth, 0.24f, kLiftDepth}, PartLayer::Ground);
  for (float side : {-1.0f, 1.0f}) {
    Vec3 middle(side * (kLiftWidth / 2 - 0.05f), 0.55f, 0), size(0.1f, 1.1f, kLiftDepth);
    p.Box(middle, size, 0.03f);
    p.Touch(middle, size);
  }
  p.b.Paint(kDark);
  p.Box({}, {kLiftWidth - 0.4f, 0.02f, kLiftDepth - 0.3f}, 0);
}

void ButtonPost(Prop& p) {
  p.b.Paint(kMetal);
  p.Box({0, 0.5f, 0}, {0.14f, 1, 0.14f}, 0.02f);
  p.b.Paint(kGold);
  p.Box({0, 1.2f, 0}, {0.36f, 0.44f, 0.22f}, 0.04f);
  p.Touch({0, 0.75f, 0}, {0.38f, 1.5f, 0.26f});
}

void ButtonCap(Prop& p) {
  p.b.Paint(kRed, Surface::Lamp, 3);
  auto forward = p.b.At({}, Quat::FromEuler(90, 0, 0));
  p.b.Turned({{0.11f, -0.02f}, {0.11f, 0.06f}, {0.08f, 0.09f}, {0, 0.09f}}, p.Round(12));
}

void Lever(Prop& p) {
  p.b.Paint(kDark);
  p.Rod({}, {0, 0, 0.22f}, 0.02f);
  p.b.Paint(kRed, Surface::Paint);
  p.b.Ball({0, 0, 0.24f}, {0.055f, 0.055f, 0.055f}, p.Round(8));
}

// --- ways into other features ---

void ScannerConsole(Prop& p) {
  p.b.Paint(kMetal);
  p.Box({0, 0.5f, 0}, {0.7f, 1, 0.36f}, 0.05f);
  p.Box({0, 1.5f, 0}, {1.76f, 1.06f, 0.14f}, 0.05f);
  p.b.Paint(kNavy);
  p.Box({0, 1.5f, 0.06f}, {1.62f, 0.92f, 0.04f}, 0);
  p.b.Paint(kCyan, Surface::Neon);
  p.Box({0, 0.85f, 0.18f}, {0.5f, 0.06f, 0.03f}, 0);
  p.Touch({0, 1, 0}, {1.76f, 2, 0.36f});
}

void ArcadeCabinet(Prop& p) {
  p.b.Paint(0x6C5B7B);
  p.Prism({{-0.4f, 0},
           {-0.4f, 1.9f},
           {0.3f, 1.9f},
           {0.3f, 1.65f},
           {0.05f, 1.6f},
           {0.1f, 1.1f},
           {0.45f, 0.98f},
           {0.35f, 0}},
          -0.42f, 0.42f);
  p.b.Paint(kCyan, Surface::Lamp, 3);
  p.Box({0, 1.35f, 0.09f}, {0.66f, 0.42f, 0.06f}, 0);
  Words(p, "PLAY", {0, 1.7f, 0.31f}, 0.15f, 0xFF5FA2);
  p.Touch({0, 0.95f, 0}, {0.84f, 1.9f, 0.85f});
}

void Wardrobe(Prop& p) {
  p.b.Paint(kWood);
  p.Box({0, 1.05f, 0}, {1.3f, 2.1f, 0.55f}, 0.04f);
  p.b.Paint(kGlass, Surface::Glass, 250);
  for (float x : {-0.31f, 0.31f}) p.Box({x, 1.1f, 0.28f}, {0.5f, 1.7f, 0.02f}, 0);
  p.Touch({0, 1.05f, 0}, {1.3f, 2.1f, 0.58f});
}

void EventBooth(Prop& p) {
  p.b.Paint(0xFF5FA2);
  p.Box({0, 0.9f, 0}, {1.8f, 1.8f, 1.8f}, 0.08f);
  p.b.Paint(kGold, Surface::Neon);
  p.Box({0, 0.9f, 0}, {1.84f, 1.84f, 0.3f}, 0.02f);
  p.Box({0, 0.9f, 0}, {0.3f, 1.84f, 1.84f}, 0.02f);
  for (float x : {-0.38f, 0.38f}) p.b.Ball({x, 2.08f, 0}, {0.4f, 0.3f, 0.18f}, p.Round(10));
  p.Touch({0, 0.9f, 0}, {1.84f, 1.8f, 1.84f});
}

WORLD_SHAPED_PROP("Cup", Cup, 0);
WORLD_SHAPED_PROP("Chest", Chest, 1);
WORLD_SHAPED_PROP("ChestLid", ChestLid, 1);
WORLD_SHAPED_PROP("Present", Present, 1);
WORLD_SHAPED_PROP("Key", Key, 1);
WORLD_SHAPED_PROP("Parcel", Parcel, 1);
WORLD_SHAPED_PROP("HealingPost", HealingPost, 1);
WORLD_SHAPED_PROP("HealingBox", HealingBox, 1);
WORLD_SHAPED_PROP("Counter", Counter, 1);
WORLD_SHAPED_PROP("Till", Till, 1);
WORLD_SHAPED_PROP("Plinth", Plinth, 1);
WORLD_SHAPED_PROP("StandRing", StandRing, 1);
WORLD_SHAPED_PROP("SaleSign", SaleSign, 1);
WORLD_SHAPED_PROP("HintMark", HintMark, 1);
WORLD_SHAPED_PROP("SaveSymbol", SaveSymbol, 1);
WORLD_SHAPED_PROP("GarageSymbol", GarageSymbol, 1);
WORLD_SHAPED_PROP("DoorLeaf", DoorLeaf, 1);
WORLD_SHAPED_PROP("SlidingGate", SlidingGate, 1);
WORLD_SHAPED_PROP("LiftCar", LiftCar, 1);
WORLD_SHAPED_PROP("ButtonPost", ButtonPost, 1);
WORLD_SHAPED_PROP("ButtonCap", ButtonCap, 1);
WORLD_SHAPED_PROP("Lever", Lever, 1);
WORLD_SHAPED_PROP("ScannerConsole", ScannerConsole, 1);
WORLD_SHAPED_PROP("ArcadeCabinet", ArcadeCabinet, 1);
WORLD_SHAPED_PROP("Wardrobe", Wardrobe, 1);
WORLD_SHAPED_PROP("EventBooth", EventBooth, 1);

}  // namespace
}  // namespace world
