// What stands about in the works' yard, on the airport's apron and in the fort.

#include "game/world/models/districts/solids.h"

namespace world {
namespace {

constexpr uint32_t kTyre = 0x2E3442, kMelt = 0xFF7A2E, kOlive = 0x6F7A52, kSacking = 0xC7B384;

// Both wheels of an axle, which runs along x.
void Axle(Draft& d, float z, float halfTrack, float radius) {
  if (d.IsFar()) return;
  d.b.Paint(kTyre);
  for (float x : {-halfTrack, halfTrack}) {
    // A lathe turns its profile around y, so the wheel is rolled by 90 degrees to lie along the
    // axle. Its centre is one radius up, which puts the tread on the ground.
    auto wheel = d.b.At({x, radius, z}, Quat::FromEuler(0, 0, 90));
    Lathe(d, {}, {{0, -0.15f}, {radius, -0.15f}, {radius, 0.15f}, {0, 0.15f}}, 10);
  }
}

// On the ground, from x0 to x1 and z0 to z1.
void Stripe(Draft& d, float x0, float z0, float x1, float z1, float height = 0.03f) {
  // The small height keeps the paint out of the plane of the ground at y = 0, where the two would
  // flicker.
  d.b.Panel({x0, height, z0}, {x1 - x0, 0, 0}, {0, 0, z1 - z0}, Vec3::Up());
}

// --- the works ---

// Twelve metres along z, sunk in so that cars roll over them.
void Rails(Prop& p) {
  p.b.Paint(kDarkWood);
  // Twelve sleepers start at -5.7, -4.7 and so on to 5.3. The last ends at 5.7, so a piece laid 12
  // m further on continues the same 1 m rhythm.
  for (float z = -5.7f; z < 6 && !p.IsFar(); z += 1) Stripe(p, -1.3f, z, 1.3f, z + 0.4f);
  p.b.Paint(kSteel);
  for (float x : {-0.85f, 0.85f}) p.b.Box({x, 0.04f, 0}, {0.14f, 0.08f, 12}, 0);
}

// A hopper of ore, or a ladle of molten iron.
void Wagon(Prop& p) {
  constexpr float kLength = 8, kFloor = 1.2f;
  // The half track of 0.85 m is that of the rails in Rails; change both together.
  for (float z : {-2.8f, 2.8f}) Axle(p, z, 0.85f, 0.5f);
  p.b.Paint(kSignalYellow);
  p.Box({0, kFloor - 0.15f, 0}, {2.5f, 0.3f, kLength});
  if (p.order.variant == 0) {
    p.b.Paint(kRust);
    // The last argument scales the top face: the hopper widens from 2.1 m to 2.73 m.
    p.Box({0, kFloor + 0.9f, 0}, {2.1f, 1.8f, kLength - 1.6f}, 0.08f, {1.3f, 1.15f});
    p.b.Paint(0x8C4A3B);
    // The ore's foot is 2.4 m wide and starts 5 cm below the rim, so it stays inside the hopper
    // and shows no gap. Its top narrows to a ridge of 0.48 m.
    p.Box({0, kFloor + 2.1f, 0}, {2.4f, 0.7f, kLength - 1}, 0, {0.2f, 0.7f});
  } else {
    p.b.Paint(kMetal);
    for (float z : {-2.2f, 2.2f}) p.Box({0, kFloor + 0.8f, z}, {1.6f, 1.6f, 1.6f}, 0.08f, {0.4f, 1});
    p.b.Paint(kDark);
    // The profile goes up the outside, over the lip and down to a radius of 1.35 m at a height of
    // 2 m, which is just where the melt begins.
    Lathe(p, {0, kFloor, 0}, {{0.8f, 0}, {1.4f, 0.7f}, {1.6f, 2.2f}, {1.4f, 2.2f}, {1.35f, 2}}, 12);
    p.b.Paint(kMelt, Surface::Neon);
    Lathe(p, {0, kFloor + 2, 0}, {{1.35f, 0}, {0, 0.3f}}, 12);
    p.Glow({0, kFloor + 2.5f, 0}, kMelt, 0.5f, 6);
    p.Light({0, 3, 0}, kMelt, 1.2f, 4.5f);
  }
  // Prop::Touch hides the base's method and would put the box in the Props layer, so the base is
  // named in order to choose another layer.
  p.Draft::Touch({0, 1.6f, 0}, {2.5f, 3.2f, kLength}, PartLayer::SecondaryBuildings);
}

// Three rolls of sheet steel, one on top of the other two.
void SteelCoils(Prop& p) {
  // The coils have a radius of 1 m. The lower two touch each other, and the upper one is about
  // 1.97 m from both centres, so it rests on them, sunk in by a few centimetres.
  for (Vec3 at : {Vec3(0, 1, -1), Vec3(0, 1, 1), Vec3(0, 2.7f, 0)}) {
    auto lying = p.b.At(at, Quat::FromEuler(0, 0, 90));
    p.b.Paint(kSteel);
    // The last point repeats the first, which closes the ring and gives the coil an inner wall
    // around its hole.
    Lathe(p, {}, {{0.4f, -0.9f}, {1, -0.9f}, {1, 0.9f}, {0.4f, 0.9f}, {0.4f, -0.9f}}, 14);
    p.b.Paint(kBright[1]);
    // The strap is 2 cm wider than the coil, so that it does not share its surface.
    if (p.IsNear()) Lathe(p, {}, {{1.02f, -0.12f}, {1.02f, 0.12f}}, 14);
  }
  p.Draft::Touch({0, 1, 0}, {1.8f, 2, 4}, PartLayer::SecondaryBuildings);
  p.Draft::Touch({0, 2.8f, 0}, {1.8f, 1.6f, 1.8f}, PartLayer::SecondaryBuildings);
}

// Along z, on two sleepers.
void Girders(Prop& p) {
  p.b.Paint(kDarkWood);
  for (float z : {-3.0f, 3.0f}) p.b.Box({0, 0.15f, z}, {3.2f, 0.3f, 0.4f}, 0);
  for (int i = 0; i < 6; ++i) {
    // The shift is drawn before anything depends on the level, so each girder lies in the same
    // place in all of them. The lower layer begins at 0.3 m, on top of the sleepers.
    const Vec3 at(float(i % 3 - 1), i < 3 ? 0.55f : 1.1f, p.choose.Range(-0.4f, 0.4f));
    p.b.Paint(Blend(p.order.variant ? kRust : kMetal, kTrim, 0.1f * float(i % 2)));
    // From near by this is only the thin web and the flanges follow; further off one solid box of
    // the full width stands for all three.
    p.b.Box(at, {p.IsNear() ? 0.12f : 0.7f, 0.5f, 9}, 0);
    if (!p.IsNear()) continue;
    for (float y : {-0.22f, 0.22f}) p.b.Box(at + Vec3(0, y, 0), {0.7f, 0.08f, 9}, 0);
  }
  p.Draft::Touch({0, 0.68f, 0}, {2.8f, 1.36f, 9}, PartLayer::SecondaryBuildings);
}

// --- the apron ---

// Where an aircraft parks with its nose along z: a line to follow, a bar to stop at, and the corners of its room.
void StandMarking(Prop& p) {
  constexpr float kHalf = 9, kCorner = 4;
  p.b.Paint(kSignalYellow);
  Stripe(p, -0.2f, -kHalf, 0.2f, kHalf);
  Stripe(p, -2.5f, -kHalf - 0.5f, 2.5f, -kHalf);
  p.b.Paint(kSignalRed);
  for (int i = 0; i < 4; ++i) {
    auto corner = p.b.At({}, float(i) * 90);
    // The second stroke stops where the first begins, so the corner is not painted twice in one
    // plane.
    Stripe(p, kHalf - kCorner, kHalf - 0.35f, kHalf, kHalf);
    Stripe(p, kHalf - 0.35f, kHalf - kCorner, kHalf, kHalf - 0.35f);
  }
}

// Twelve metres along z.
void TaxiLine(Prop& p) {
  p.b.Paint(kSignalYellow);
  Stripe(p, -0.2f, -6, 0.2f, 6);
  p.b.Paint(kDark);  // yellow alone is lost on pale concrete
  // The dark edges run from -0.45 to -0.2 and from 0.2 to 0.45, flush with the yellow line and
  // without overlap.
  for (float x : {-0.45f, 0.2f}) Stripe(p, x, -6, x + 0.25f, 6);
}

// Parked for good, nose to the front; its wings are as wide as the house.
void Airliner(House& h) {
  constexpr float kAxis = 3.9f, kRadius = 2.1f;
  const float z = h.depth / 2, x = h.width / 2;
  h.LeaveGroundLit();
  h.b.Paint(kTrim);
  h.b.Tube({{0, kAxis + 1.1f, -z},
            {0, kAxis, -z * 0.5f},
            {0, kAxis, z - 6},
            {0, kAxis - 0.15f, z - 3},
            {0, kAxis - 0.6f, z - 1}},
           {0.5f, kRadius, kRadius, kRadius * 0.88f, 1}, h.Round(18));
  // The box runs from 3.5 m before the tail's end to 1.5 m before the nose's, and leaves out the
  // thin ends of the hull.
  h.Touch({0, kAxis, 1}, {kRadius * 1.8f, kRadius * 2, h.depth - 5});
  h.b.Paint(h.accent);
  h.Prism({{-z + 7, kAxis + 1.2f}, {-z + 1.5f, kAxis + 7}, {-z - 0.6f, kAxis + 7}, {-z + 0.8f, kAxis + 1.2f}},
          -0.25f, 0.25f);
  for (float side : {-1.0f, 1.0f}) {
    auto wing = [&](float span, float front, float back, float sweep, float height) {
      // The corners are given as x and z. With front 4, back -3 and sweep 7.5 the wing is 7 m deep
      // at the root and 2 m at the tip, from -5.5 to -3.5.
      engine::Outline outline = {
          {0, back}, {side * span, back - sweep / 3}, {side * span, front - sweep}, {0, front}};
      // Mirroring turns the order of the corners round; reversing them gives both wings the same
      // winding.
      if (side < 0) std::ranges::reverse(outline);
      h.b.Paint(kSteel);
      h.b.Extrude(outline, height, height + 0.35f, 0, {}, true);
    };
    wing(x, 4, -3, 7.5f, kAxis - 1);
    wing(x * 0.36f, -z + 4.5f, -z + 1, 3, kAxis + 0.9f);
    h.Touch({side * x / 2, kAxis - 0.8f, -2}, {x, 0.35f, 3.5f});
    // The wing has left its own colour behind, so the accent has to be set again for the engine.
    h.b.Paint(h.accent);
    h.b.Capsule({side * 5.5f, 1.9f, 0.5f}, {side * 5.5f, 1.9f, 2.6f}, 0.85f, 1.05f, h.Round(12));
    h.Touch({side * 5.5f, 1.5f, 1.6f}, {1.9f, 3, 3.8f});
    if (h.IsFar()) continue;
    // The box is sunk into the hull and stands out by about 2 cm at its widest.
    h.b.Box({side * (kRadius - 0.06f), kAxis - 0.3f, 1}, {0.16f, 0.35f, h.depth * 0.55f}, 0);
    h.b.Paint(kGlass, Surface::Glass, 10);
    // The windows keep to the stretch where the hull has its full radius; beyond z - 6 it narrows
    // and they would float beside it.
    for (float at = -z * 0.45f; at < z - 6; at += 1.4f)
      h.b.Box({side * (kRadius - 0.12f), kAxis + 0.55f, at}, {0.16f, 0.55f, 0.6f}, 0);
    // One tip is red and the other green, like the navigation lights of aircraft.
    Bulb(h, {side * x, kAxis - 0.6f, -4}, side < 0 ? kSignalRed : 0x4FE0C0, 0.18f, 2);
  }
  if (h.IsFar()) return;
  h.b.Paint(kDark);
  h.b.Ball({0, kAxis + 0.7f, z - 2.7f}, {1.4f, 0.6f, 1.35f}, h.Round(12));
  for (Vec3 foot : {Vec3(-2.4f, 0.5f, -1.5f), Vec3(2.4f, 0.5f, -1.5f), Vec3(0, 0.5f, z - 5)}) {
    h.b.Paint(kMetal);
    h.Rod(foot, foot + Vec3(0, kAxis - 1.4f, 0), 0.18f);
    // Axle lifts the wheels by their own radius, so it is placed on the ground and not at the
    // foot's height.
    auto leg = h.b.At(foot.Flat(), 0);
    Axle(h, 0, 0.35f, 0.55f);
  }
}

// Along z.
void BaggageCart(Prop& p) {
  for (float z : {-1.0f, 1.0f}) Axle(p, z, 0.75f, 0.25f);
  p.b.Paint(kSignalYellow);
  p.Box({0, 0.58f, 0}, {1.6f, 0.16f, 3});
  for (float z : {-1.45f, 1.45f}) p.Box({0, 1.1f, z}, {1.6f, 0.9f, 0.1f});
  for (int i = 0; i < 9 && !p.IsFar(); ++i) {
    p.b.Paint(kBright[p.choose.Range(0, 4)]);
    // The first six fill the deck without a clash, since i & 1 picks the column and i % 3 the row.
    // The last three lie on top, each shifted at random.
    const float x = i < 6 ? (i & 1 ? 0.37f : -0.37f) : p.choose.Range(-0.3f, 0.3f);
    p.Box({x, i < 6 ? 0.88f : 1.3f, float(i % 3 - 1) * 0.9f}, {0.66f, 0.42f, 0.8f}, 0.07f);
  }
  p.Touch({0, 0.78f, 0}, {1.6f, 1.56f, 3});
}

// --- the fort ---

// A breastwork along x.
void Sandbags(Prop& p) {
  // Colliders are recorded in the far level, so this has to come before the return.
  p.Touch({0, 0.5f, 0}, {5, 1, 0.7f});
  if (p.IsFar()) return;
  for (int row = 0; row < 3; ++row) {
    // Rows of five, four and five bags: the middle one starts half a bag further in, so that the
    // joints are covered.
    for (float x = row & 1 ? -1.5f : -2; x < 2.1f; x += 1) {
      p.b.Paint(Blend(kSacking, kOlive, p.choose.Range(0.0f, 0.35f)));
      p.Box({x, 0.17f + 0.32f * float(row), 0}, {0.98f, 0.34f, 0.7f}, 0.12f);
    }
  }
}

void SupplyStack(Prop& p) {
  for (int i = 0; i < 5; ++i) {
    // Three crates stand at -1.3, 0 and 1.3, and two lie above their joints at -0.65 and 0.65.
    const Vec3 at(i < 3 ? float(i - 1) * 1.3f : (float(i) - 3.5f) * 1.3f, i < 3 ? 0.5f : 1.5f, 0);
    p.b.Paint(Blend(kOlive, kDark, p.choose.Range(0.0f, 0.3f)));
    p.Box(at, {1.24f, 0.98f, 2});
    p.b.Paint(kSignalYellow);
    if (p.IsNear()) p.b.Box(at, {0.6f, 0.2f, 2.04f}, 0);
  }
  // One box per layer, so that the collider has the same step as the stack.
  p.Touch({0, 0.5f, 0}, {3.9f, 1, 2});
  p.Touch({0, 1.5f, 0}, {2.6f, 1, 2});
}

WORLD_HOUSE("Airliner", Airliner);
WORLD_SHAPED_PROP("Rails", Rails, 1);
WORLD_SHAPED_PROP("Wagon", Wagon, 2);
WORLD_SHAPED_PROP("SteelCoils", SteelCoils, 1);
WORLD_SHAPED_PROP("Girders", Girders, 2);
WORLD_SHAPED_PROP("StandMarking", StandMarking, 1);
WORLD_SHAPED_PROP("TaxiLine", TaxiLine, 1);
// The variant only seeds choose: it changes the colours of the luggage and how the top three
// pieces lie.
WORLD_SHAPED_PROP("BaggageCart", BaggageCart, 3);
WORLD_SHAPED_PROP("Sandbags", Sandbags, 1);
WORLD_SHAPED_PROP("SupplyStack", SupplyStack, 1);

}  // namespace
}  // namespace world
