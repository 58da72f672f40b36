// What stands about on quays and in the yards behind warehouses.

#include "game/world/models/districts/solids.h"

namespace world {
namespace {

constexpr uint32_t kTyre = 0x2E3442, kCarton = 0xC9A06C, kSack = 0xD9C7A0;

void Pallet(Draft& d, float y) {
  d.b.Paint(kWood);
  if (!d.IsNear()) return d.b.Bar({0, y + 0.07f, 0}, {1.3f, 0.14f, 1.3f});
  // Three bearers along z, and with each of them three boards: x * 0.3 shifts these by -0.165, 0
  // and 0.165, so the nine boards are spread about evenly from -0.665 to 0.665.
  for (float x : {-0.55f, 0.0f, 0.55f}) {
    d.b.Bar({x, y + 0.05f, 0}, {0.12f, 0.1f, 1.3f});
    for (float z : {-0.5f, 0.0f, 0.5f}) d.b.Bar({0, y + 0.12f, z + x * 0.3f}, {1.3f, 0.04f, 0.15f});
  }
}

// Cartons, sacks, barrels, or only more pallets.
void Pallets(Prop& p) {
  // Follows the top of the load: the cartons reach 1.02 + 0.285, about 1.3, and the other three
  // loads end near 1.05. Whoever changes a stack must change this too, for the box at the end.
  float height = 1.3f;
  Pallet(p, 0);
  switch (p.order.variant) {
    case 0:
      for (int i = 0; i < 8; ++i) {
        p.b.Paint(Blend(kCarton, kTrim, p.choose.Range(0.0f, 0.25f)));
        p.Box({i & 1 ? 0.31f : -0.31f, i < 4 ? 0.44f : 1.02f, i & 2 ? 0.31f : -0.31f}, {0.6f, 0.57f, 0.6f},
              0.02f);
      }
      break;
    case 1:
      for (int i = 0; i < 6; ++i) {
        p.b.Paint(Blend(kSack, kWood, p.choose.Range(0.0f, 0.3f)));
        p.Box({0, 0.3f + 0.3f * float(i / 2), i & 1 ? 0.32f : -0.32f}, {1.2f, 0.32f, 0.62f}, 0.12f);
      }
      height = 1.05f;
      break;
    case 2:
      p.b.Paint(kBright[p.choose.Range(0, 4)]);
      for (int i = 0; i < 4; ++i)
        Lathe(p, {i & 1 ? 0.31f : -0.31f, 0.14f, i & 2 ? 0.31f : -0.31f},
              {{0.29f, 0}, {0.29f, 0.9f}, {0, 0.9f}}, 10);
      height = 1.05f;
      break;
    default:
      // From 1, as the lowest pallet is already drawn: seven in all, the topmost at 0.9.
      for (int i = 1; i < 7; ++i) Pallet(p, 0.15f * float(i));
      height = 1.05f;
  }
  p.Touch({0, height / 2, 0}, {1.3f, height, 1.3f});
}

// Its fork points forwards.
void Forklift(Prop& p) {
  p.b.Paint(kTyre);
  for (int i = 0; i < 4 && !p.IsFar(); ++i) {
    // The turn about z lays the axle along x. With a radius of 0.3 at a height of 0.3 the wheels
    // just touch the ground.
    auto wheel = p.b.At({i & 1 ? 0.5f : -0.5f, 0.3f, i & 2 ? 0.6f : -0.7f}, Quat::FromEuler(0, 0, 90));
    Lathe(p, {}, {{0, -0.1f}, {0.3f, -0.1f}, {0.3f, 0.1f}, {0, 0.1f}}, 10);
  }
  p.b.Paint(0xF3A712);
  p.Box({0, 0.65f, -0.1f}, {1.1f, 0.7f, 2}, 0.1f);
  p.Box({0, 1.1f, -0.8f}, {1, 0.4f, 0.6f}, 0.12f);
  p.b.Paint(kDark);
  p.Box({0, 1.1f, -0.2f}, {0.5f, 0.2f, 0.5f}, 0.05f);
  for (float x : {-0.48f, 0.48f}) {
    p.Rod({x, 1, -0.9f}, {x, 2.1f, -0.7f}, 0.035f, 4);
    p.Rod({x, 1, 0.8f}, {x, 2.1f, 0.5f}, 0.035f, 4);
    p.b.Bar({x * 0.7f, 1.25f, 1}, {0.1f, 2.4f, 0.14f});
    p.b.Bar({x * 0.6f, 0.12f, 1.6f}, {0.13f, 0.05f, 1.1f});
  }
  p.Box({0, 2.1f, -0.1f}, {1.1f, 0.07f, 1.4f}, 0.03f);
  // Ends at z = 1.1; the fork reaches 1.6 + 0.55 = 2.15 and so sticks out of the box.
  p.Touch({0, 1.05f, 0}, {1.1f, 2.1f, 2.2f});
}

// A ring to throw to whoever has fallen in; it hangs towards the front.
void LifeRing(Prop& p) {
  p.b.Paint(kTrim);
  p.Rod({0, 0, 0}, {0, 1.5f, 0}, 0.06f, 6);
  p.Box({0, 1.3f, 0.03f}, {0.9f, 0.9f, 0.06f}, 0.02f);
  p.Post(0.1f, 1.7f);
  auto ring = p.b.At({0, 1.3f, 0.12f}, Quat::FromEuler(90, 0, 0));
  constexpr int kPieces = 8;
  // Straight rods from corner to corner stand in for the circle. corner(8) falls on corner(0)
  // again, which closes the ring.
  for (int i = 0; i < kPieces && !p.IsFar(); ++i) {
    auto corner = [](int k) {
      const float a = float(k) * 2 * engine::kPi / kPieces;
      return Vec3(std::cos(a) * 0.31f, 0, std::sin(a) * 0.31f);
    };
    p.b.Paint(i & 1 ? kTrim : kSignalRed);
    p.b.Rod(corner(i), corner(i + 1), 0.08f, 0.08f, p.Round(8));
  }
}

// Variants 0 to 2 are the cases in Pallets, and 3 falls to its default.
WORLD_SHAPED_PROP("Pallets", Pallets, 4);
WORLD_SHAPED_PROP("Forklift", Forklift, 1);
WORLD_SHAPED_PROP("LifeRing", LifeRing, 1);

}  // namespace
}  // namespace world
