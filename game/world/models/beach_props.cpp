// The beach, cafes, and what can be pushed over.

#include "game/vehicles/model/hull.h"
#include "game/world/models/draft.h"

namespace world {
namespace {

// A pole under a tent of equal wedges. Both counts, 6 and 8, are even, so trim and colour still
// alternate where the last wedge meets the first; an odd count would put two alike side by side.
void Canvas(Prop& p, uint32_t color, float radius) {
  p.b.Paint(kTrim);
  p.Rod({0, -0.3f, 0}, {0, 2.6f, 0}, 0.035f, 6);
  int gores = p.IsFar() ? 6 : 8;
  for (int i = 0; i < gores; ++i) {
    p.b.Paint(i & 1 ? color : kTrim);
    float turn = 360.0f / float(gores), from = float(i) * turn;
    p.b.Turned({{radius, 2.08f}, {0, 2.65f}}, 1, false, from, from + turn);
    if (p.IsFar()) continue;
    p.b.Paint(Blend(i & 1 ? color : kTrim, kDark, 0.12f));
    // Listed from the pole outwards, opposite to the top, so that it faces down. The two strips
    // after it are the hanging edge, seen from outside and from inside.
    p.b.Turned({{0, 2.62f}, {radius, 2.05f}}, 1, false, from, from + turn);
    p.b.Turned({{radius, 1.9f}, {radius, 2.08f}}, 1, false, from, from + turn);
    p.b.Turned({{radius - 0.01f, 2.08f}, {radius - 0.01f, 1.9f}}, 1, false, from, from + turn);
  }
}

// Draws only; the shape to bump into is left to TouchLounger. `place` and `back` hold their
// transforms until the function returns, so the back's coordinates count from its hinge, and the
// hinge's from `at` and `yaw`.
void LoungerAt(Prop& p, Vec3 at, float yaw, uint32_t cloth) {
  auto place = p.b.At(at, yaw);
  p.b.Paint(kTrim);
  p.Box({0, 0.3f, 0.3f}, {0.72f, 0.09f, 1.35f}, 0.03f);
  if (!p.IsFar()) {
    for (int i = 0; i < 4; ++i)
      p.b.Bar({i & 1 ? 0.3f : -0.3f, 0.13f, i & 2 ? 0.8f : -0.5f}, {0.06f, 0.36f, 0.06f});
  }
  p.b.Paint(cloth);
  // The seat's top is at 0.3 + 0.045 = 0.345, so the cloth lies 7 mm above it; in the same plane
  // the two would flicker.
  if (p.IsNear()) p.b.Panel({-0.28f, 0.352f, -0.2f}, {0.56f, 0, 0}, {0, 0, 1.1f}, {0, 1, 0});
  p.b.Paint(kTrim);
  // Hinged near the head end of the seat and leaning back by 38 degrees: the 0.8 m board ends
  // about 0.49 m further back, at z = -0.85, still within the box of TouchLounger.
  auto back = p.b.At({0, 0.32f, -0.36f}, Quat::FromEuler(-38, 0, 0));
  p.Box({0, 0.4f, 0}, {0.72f, 0.8f, 0.08f}, 0.03f);
  p.b.Paint(cloth);
  if (p.IsNear()) p.b.Panel({-0.28f, 0.05f, 0.045f}, {0.56f, 0, 0}, {0, 0.68f, 0}, {0, 0, 1});
}

// Apart from LoungerAt because Parasol needs this box even from far, where it does not draw the
// lounger.
void TouchLounger(Prop& p) { p.Touch({0, 0.25f, 0}, {0.72f, 0.5f, 1.8f}); }

void Parasol(Prop& p) {
  constexpr Vec3 kLounger(-1.45f, 0, 0.2f);
  constexpr float kLoungerTurn = 8;  // degrees
  p.BreaksAs("pickets");
  // The second colour is the next in the list and wraps round: variant 3 takes kBright[3] and
  // kBright[0]. So canvas and cloth differ in each variant.
  uint32_t color = kBright[p.order.variant % 4], other = kBright[(p.order.variant + 1) % 4];
  Canvas(p, color, 1.6f);
  if (!p.IsFar()) {
    LoungerAt(p, kLounger, kLoungerTurn, other);
    p.b.Paint(other);  // a towel, and a bag
    p.b.Box({1.5f, 0.03f, 0.2f}, {0.85f, 0.05f, 1.8f}, 0.02f);
    p.b.Paint(kTrim);
    if (p.IsNear()) p.b.Panel({1.1f, 0.06f, 0.5f}, {0.8f, 0, 0}, {0, 0, 0.18f}, {0, 1, 0});
    p.b.Paint(color);
    if (p.IsNear()) p.b.Box({0.75f, 0.17f, -0.6f}, {0.42f, 0.34f, 0.24f}, 0.06f, {0.8f, 0.6f});
  }
  p.Post(0.05f, 2.5f);
  // Outside the distance test above, so the shape is there at each level of detail. It repeats the
  // place and turn that LoungerAt got; if one changes alone, the box leaves the lounger.
  auto lounger = p.b.At(kLounger, kLoungerTurn);
  TouchLounger(p);
}

void Lounger(Prop& p) {
  p.BreaksAs("pickets");
  LoungerAt(p, {}, 0, kBright[p.order.variant % 4]);
  TouchLounger(p);
}

void CafeTable(Prop& p) {
  p.BreaksAs("slats");
  if (p.order.variant % 2 == 0) Canvas(p, 0xE4572E, 1.4f);
  p.b.Paint(kTrim);
  p.b.Turned({{0.47f, 0.74f}, {0.45f, 0.79f}, {0, 0.79f}}, p.Round(14));
  if (!p.IsFar()) p.b.Turned({{0.45f, 0.74f}, {0, 0.73f}}, p.Round(14));
  p.Rod({0, 0, 0}, {0, 0.74f, 0}, 0.045f, 6);
  for (int i = 0; i < 3 && !p.IsFar(); ++i) {
    // Chairs at 30, 150 and 270 degrees. Each is moved 0.85 m out and turned by the same angle, so
    // its own +z points away from the table and the backrest is on the outer side.
    auto place = p.b.At(Quat::Yaw(float(i) * 120 + 30) * Vec3(0, 0, 0.85f), float(i) * 120 + 30);
    p.b.Paint(0x1F9E89);
    p.Box({0, 0.45f, 0}, {0.44f, 0.06f, 0.42f}, 0.02f);
    p.Box({0, 0.76f, 0.2f}, {0.42f, 0.34f, 0.05f}, 0.02f);
    for (int k = 0; k < 4 && p.IsNear(); ++k) {
      // Bit 0 of k picks left or right, bit 1 front or rear. The rear legs go up to 0.6 to meet
      // the backrest, whose lower edge is at 0.76 - 0.17 = 0.59; the front ones stop at the seat.
      float x = k & 1 ? 0.18f : -0.18f, z = k & 2 ? 0.18f : -0.16f;
      p.b.Rod({x, 0, z}, {x, k & 2 ? 0.6f : 0.45f, z}, 0.022f, 0.022f, 3);
    }
  }
  if (p.IsNear()) {
    p.b.Paint(kTrim);
    for (float x : {-0.2f, 0.22f}) {
      auto cup = p.b.At(Vec3(x, 0.79f, x * 0.5f));
      p.b.Turned({{0.04f, 0}, {0.055f, 0.08f}, {0, 0.06f}}, 7);
    }
  }
  // Covers the table alone: it ends 0.45 m from the middle, while the chairs stand 0.85 m out.
  p.Touch({0, 0.4f, 0}, {0.9f, 0.8f, 0.9f});
}

void PicnicTable(Prop& p) {
  p.BreaksAs("planks");
  p.b.Paint(kWood);
  p.Box({0, 0.76f, 0}, {1.9f, 0.07f, 0.85f}, 0.02f);
  for (float z : {-0.75f, 0.75f}) p.Box({0, 0.45f, z}, {1.9f, 0.06f, 0.3f}, 0.02f);
  p.b.Paint(kDarkWood);
  for (float x : {-0.7f, 0.7f}) {
    for (float z : {-1.0f, 1.0f}) p.Rod({x, 0, z * 0.75f}, {x, 0.75f, z * 0.25f}, 0.05f, 4);
    p.b.Bar({x, 0.42f, 0}, {0.07f, 0.09f, 1.6f});
  }
  p.Touch({0, 0.4f, 0}, {1.9f, 0.8f, 0.85f});
}

void LifeguardTower(Prop& p) {
  constexpr float floor = 2.3f;
  p.b.Paint(kTrim);
  for (int i = 0; i < 4; ++i) {
    p.Rod({i & 1 ? 1.3f : -1.3f, -0.6f, i & 2 ? 1.2f : -1.2f},
          {i & 1 ? 1.0f : -1.0f, floor, i & 2 ? 0.9f : -0.9f}, 0.1f, 6);
  }
  p.b.Paint(0xE4572E);
  p.Box({0, floor + 0.08f, 0.3f}, {2.8f, 0.16f, 3.2f}, 0.04f);
  p.Box({0, floor + 1.1f, -0.25f}, {2, 1.95f, 1.7f}, 0.05f);
  p.b.Paint(kTrim);
  p.Box({0, floor + 2.3f, 0.1f}, {2.9f, 0.45f, 2.8f}, 0.06f, {0.6f, 0.6f});
  if (!p.IsFar()) {
    p.b.Paint(kGlass, Surface::Glass, 20);
    p.b.Panel({-0.75f, floor + 0.9f, 0.61f}, {1.5f, 0, 0}, {0, 0.85f, 0}, {0, 0, 1});
    p.b.Paint(kTrim);
    for (float x : {-1.35f, 1.35f}) {
      p.b.Bar({x, floor + 0.95f, 0.3f}, {0.07f, 0.07f, 3.2f});
      for (float z : {-1.25f, 0.3f, 1.85f}) p.b.Bar({x, floor + 0.5f, z}, {0.07f, 0.9f, 0.07f});
    }
    p.b.Rod({-0.5f, -0.3f, 3.2f}, {-0.5f, floor, 1.9f}, 0.05f, 0.05f, 4);  // the ladder
    p.b.Rod({0.5f, -0.3f, 3.2f}, {0.5f, floor, 1.9f}, 0.05f, 0.05f, 4);
    // The ladder's rails come in 1.3 m while they climb 2.6 m, and the rungs keep that slope: 0.4
    // up and 0.2 in each time, the last at y = 2.1, z = 2.0. Change one with the other.
    for (int i = 0; i < 6; ++i)
      p.b.Bar({0, 0.1f + 0.4f * float(i), 3.0f - 0.2f * float(i)}, {1, 0.06f, 0.12f});
  }
  if (p.IsNear()) {
    // A life belt, standing on its edge.
    auto belt = p.b.At({0.95f, floor + 0.62f, 0.7f}, Quat::FromEuler(90, 0, 0));
    for (int i = 0; i < 4; ++i) {
      p.b.Paint(i & 1 ? 0xE23D3D : kTrim);
      p.b.Turned({{0.18f, -0.06f}, {0.32f, -0.06f}, {0.36f, 0}, {0.32f, 0.06f}, {0.18f, 0.06f}}, 3, true,
                 float(i) * 90, float(i) * 90 + 90);
    }
  }
  p.Touch({0, floor + 0.08f, 0.3f}, {2.8f, 0.16f, 3.2f});
  p.Touch({0, floor + 1.1f, -0.25f}, {2, 2, 1.7f});
  // Upright boxes for leaning stilts: 1.15 and 1.05 are halfway between foot and top. They run
  // from -0.3 up to the floor at 2.3, and the space between the stilts stays open.
  for (int i = 0; i < 4; ++i)
    p.Touch({i & 1 ? 1.15f : -1.15f, 1, i & 2 ? 1.05f : -1.05f}, {0.25f, 2.6f, 0.25f});
}

void FoodStand(Prop& p) {
  p.b.Paint(0xD9573A);
  p.Box({0, 0.62f, 0}, {2.4f, 0.95f, 1.3f}, 0.05f);
  p.b.Paint(kTrim);
  p.Box({0, 1.13f, 0}, {2.6f, 0.08f, 1.6f}, 0.02f);
  for (int i = 0; i < 4; ++i)
    p.b.Bar({i & 1 ? 1.15f : -1.15f, 1.75f, i & 2 ? 0.65f : -0.65f}, {0.07f, 1.2f, 0.07f});
  int gores = 6;
  for (int i = 0; i < gores; ++i) {
    p.b.Paint(i & 1 ? kTrim : 0xFFC531);
    float x = -1.5f + 0.5f * float(i);
    p.b.Sheet({x, 2.3f, 1.1f}, {x + 0.5f, 2.3f, 1.1f}, {x + 0.5f, 2.75f, 0}, {x, 2.75f, 0});
    p.b.Sheet({x, 2.3f, -1.1f}, {x + 0.5f, 2.3f, -1.1f}, {x + 0.5f, 2.75f, 0}, {x, 2.75f, 0});
    if (p.IsNear())
      p.b.Sheet({x, 2.3f, 1.1f}, {x + 0.5f, 2.3f, 1.1f}, {x + 0.5f, 2.1f, 1.12f}, {x, 2.1f, 1.12f});
  }
  if (p.IsNear()) {
    p.b.Paint(kDark);
    for (float x : {-0.8f, 0.8f}) {
      // The quarter turn lays the axle along z. The profile is closed at one end only, which now
      // faces outwards; the open end is sunk into the cart, whose front is at z = 0.65.
      auto wheel = p.b.At({x, 0.28f, 0.66f}, Quat::FromEuler(90, 0, 0));
      p.b.Turned({{0.28f, -0.04f}, {0.28f, 0.04f}, {0, 0.05f}}, 12);
    }
    // A hot dog, bigger than hunger.
    p.b.Paint(0xE0A45C);
    p.b.Capsule({-0.7f, 2.95f, 0.1f}, {0.7f, 2.95f, 0.1f}, 0.2f, 0.2f, 8);
    p.b.Capsule({-0.7f, 2.95f, -0.14f}, {0.7f, 2.95f, -0.14f}, 0.2f, 0.2f, 8);
    p.b.Paint(0xB5482F);
    p.b.Capsule({-0.9f, 3.08f, -0.02f}, {0.9f, 3.08f, -0.02f}, 0.15f, 0.15f, 8);
    p.b.Paint(0xFFC531);
    // A zigzag of 11 points, 0.16 m apart. It swings between z = 0.05 and -0.09, so evenly about
    // the sausage's axis at -0.02, and its height of 3.22 is just under the sausage's top at 3.08
    // + 0.15 = 3.23.
    std::vector<Vec3> mustard;
    for (int i = 0; i <= 10; ++i)
      mustard.push_back({-0.8f + 0.16f * float(i), 3.22f, (i & 1 ? 0.05f : -0.09f)});
    p.b.Tube(mustard, {0.03f}, 4, false);
  }
  p.Light({0, 2, 1}, kLampLight, 0.7f, 3);
  p.Glow({0, 2.1f, 0}, kWarm, 0.35f, 1.4f, true);
  p.Touch({0, 0.6f, 0}, {2.6f, 1.2f, 1.6f});
}

void Podium(Prop& p) {
  int n = p.Round(32);
  p.b.Paint(kTrim);
  p.b.Turned({{3.4f, 0}, {3.4f, 0.2f}, {3.25f, 0.3f}, {0, 0.3f}}, n);
  p.b.Paint(0xFFC531, Surface::Neon);
  p.b.Turned({{3.45f, 0.08f}, {3.45f, 0.16f}}, n);
  if (!p.IsFar()) p.b.Turned({{3.0f, 0.31f}, {2.85f, 0.31f}}, n);
  p.Post(3.4f, 0.3f, PartLayer::Ground);  // one stands on it
  p.Light({0, 1, 0}, 0xFFC531, 0.5f, 4);
}

void RowBoat(Prop& p) {  // floats at 0
  vehicles::Hull(p.b,
                 {{-1.9f, 0.55f, 0.36f, 0.46f, -0.12f},
                  {-0.7f, 0.76f, 0.48f, 0.42f, -0.16f},
                  {0.6f, 0.72f, 0.42f, 0.44f, -0.14f},
                  {1.4f, 0.42f, 0.16f, 0.52f, -0.04f},
                  {2, 0, 0, 0.64f, 0.2f}},
                 kBright[p.order.variant % 4], kWood, 0.3f);
  // Added before the early returns, so the boat has its shape at each distance.
  p.Touch({0, 0.2f, 0}, {1.4f, 0.6f, 3.7f});
  if (p.IsFar()) return;
  p.b.Paint(kDarkWood);
  for (float z : {-1.0f, 0.1f}) p.Box({0, 0.32f, z}, {1.3f, 0.06f, 0.28f}, 0.02f);
  if (!p.IsNear()) return;
  for (float side : {-1.0f, 1.0f})
    p.b.Rod({side * 0.5f, 0.4f, -1.1f}, {side * 0.2f, 0.4f, 1.2f}, 0.03f, 0.03f, 5);
}

void Gull(Prop& p) {
  p.b.Paint(0xFDFBF4, Surface::Skin);
  if (p.IsFar()) return;
  p.b.Ball({0, 0.24f, 0}, {0.11f, 0.11f, 0.25f}, p.Round(8));
  p.b.Ball({0, 0.38f, 0.2f}, {0.075f, 0.08f, 0.09f}, p.Round(8));
  p.b.Paint(0x9AA3B2, Surface::Skin);
  for (float side : {-1.0f, 1.0f}) p.b.Ball({side * 0.08f, 0.27f, -0.06f}, {0.05f, 0.08f, 0.24f}, 6);
  p.b.Paint(0xF3A712);
  p.b.Rod({0, 0.37f, 0.27f}, {0, 0.34f, 0.38f}, 0.03f, 0.005f, 4);
  if (!p.IsNear()) return;
  for (float side : {-0.05f, 0.05f}) p.b.Rod({side, 0, 0.02f}, {side, 0.16f, 0}, 0.012f, 0.012f, 3);
  p.b.Paint(kDark);
  for (float side : {-0.065f, 0.065f}) p.b.Ball({side, 0.4f, 0.24f}, {0.013f, 0.015f, 0.015f}, 4);
}

// --- loose things --------------------------------------------------------------------------------------------

void Crate(Prop& p) {
  p.b.Paint(0xC9935F);
  p.Box({0, 0.4f, 0}, {0.74f, 0.74f, 0.74f}, 0.02f);
  p.b.Paint(0x9A6A42);
  for (int i = 0; i < 4 && !p.IsFar(); ++i) {
    // Each turn draws one side, and the corners are shared out: a side has both rails but only the
    // upright at its +x edge, as its neighbour's upright closes the other one.
    auto side = p.b.At({0, 0.4f, 0}, float(i) * 90);
    for (float y : {-0.35f, 0.35f}) p.b.Bar({0, y, 0.37f}, {0.8f, 0.1f, 0.06f});
    p.b.Bar({0.35f, 0, 0.37f}, {0.1f, 0.8f, 0.06f});
    if (!p.IsNear()) continue;
    p.b.Sheet({-0.35f, -0.3f, 0.385f}, {-0.27f, -0.35f, 0.385f}, {0.35f, 0.3f, 0.385f},
              {0.27f, 0.35f, 0.385f});
  }
  p.Touch({0, 0.4f, 0}, {0.8f, 0.8f, 0.8f});
  p.Loose(20);
}

void Barrel(Prop& p) {
  int n = p.Round(14);
  uint32_t color = p.order.variant % 2 ? 0x2E86AB : 0xE4572E;
  p.b.Paint(color);
  p.b.Turned({{0.3f, 0},
              {0.3f, 0.27f},
              {0.32f, 0.3f},
              {0.3f, 0.33f},
              {0.3f, 0.57f},
              {0.32f, 0.6f},
              {0.3f, 0.63f},
              {0.3f, 0.9f}},
             n);
  p.b.Paint(Blend(color, kDark, 0.3f));
  p.b.Turned({{0.3f, 0.9f}, {0.27f, 0.87f}, {0, 0.87f}}, n);
  p.Touch({0, 0.45f, 0}, {0.58f, 0.9f, 0.58f});
  p.Loose(30);
}

void CardboardBox(Prop& p) {
  p.b.Paint(0xD2A877);
  p.Box({0, 0.22f, 0}, {0.6f, 0.44f, 0.45f}, 0.01f);
  p.b.Paint(0xE8D3A8);
  if (p.IsNear()) {
    p.b.Panel({-0.3f, 0.442f, -0.04f}, {0.6f, 0, 0}, {0, 0, 0.08f}, {0, 1, 0});
    p.b.Panel({-0.04f, 0.3f, 0.227f}, {0.08f, 0, 0}, {0, 0.14f, 0}, {0, 0, 1});
  }
  p.Touch({0, 0.22f, 0}, {0.6f, 0.44f, 0.45f});
  p.Loose(4);
}

void TrafficCone(Prop& p) {
  int n = p.Round(10);
  p.b.Paint(0xF07A2B);
  p.Box({0, 0.02f, 0}, {0.42f, 0.04f, 0.42f}, 0.01f);
  // Three profiles for the sake of the colours: each starts at the very point where the one below
  // ends, such as {0.115, 0.28}. Move both, or the cone shows a gap.
  p.b.Turned({{0.16f, 0.04f}, {0.115f, 0.28f}}, n);
  p.b.Paint(kTrim);
  p.b.Turned({{0.115f, 0.28f}, {0.083f, 0.44f}}, n);
  p.b.Paint(0xF07A2B);
  p.b.Turned({{0.083f, 0.44f}, {0.04f, 0.66f}, {0, 0.67f}}, n);
  p.Touch({0, 0.33f, 0}, {0.36f, 0.66f, 0.36f});
  p.Loose(2);
}

void BeachBall(Prop& p) {
  const uint32_t colors[] = {0xE4572E, kTrim, 0xFFC531, kTrim, 0x2E86AB, kTrim};
  for (int i = 0; i < 6; ++i) {
    p.b.Paint(colors[i]);
    // Each stripe is 60 degrees of the ball, from pole to pole. Near, three steps per stripe make
    // 18 sides; otherwise one step leaves 6, the fewest that keep the stripes.
    p.b.Turned({{0, 0}, {0.14f, 0.06f}, {0.2f, 0.2f}, {0.14f, 0.34f}, {0, 0.4f}}, p.IsNear() ? 3 : 1, true,
               float(i) * 60, float(i) * 60 + 60);
  }
  p.Touch({0, 0.2f, 0}, {0.34f, 0.4f, 0.34f});
  p.Loose(0.5f, 0.25f);
}

void Tyres(Prop& p) {
  for (int i = 0; i < 3; ++i) {
    auto place = p.b.At(Vec3(i & 1 ? 0.04f : -0.02f, 0.2f * float(i), 0));
    p.b.Paint(Blend(0x2E3442, kMetal, 0.12f * float(i)));
    p.b.Turned({{0.2f, 0.02f}, {0.34f, 0}, {0.37f, 0.1f}, {0.34f, 0.2f}, {0.2f, 0.18f}, {0.2f, 0.02f}},
               p.Round(14), true);
  }
  p.Touch({0, 0.3f, 0}, {0.66f, 0.6f, 0.66f});
  p.Loose(24);
}

// It lies on its side, and sinks.
void Anchor(Prop& p) {
  p.b.Paint(0x39435A, Surface::Metal);
  p.Rod({0, 0.05f, -0.34f}, {0, 0.05f, 0.34f}, 0.04f);
  p.Rod({-0.18f, 0.05f, 0.24f}, {0.18f, 0.05f, 0.24f}, 0.03f);
  p.b.Ball({0, 0.05f, 0.38f}, {0.06f, 0.04f, 0.06f}, p.Round(8));
  // One radius for each of the five points, so keep the two lists equally long; the arms thin out
  // to 0.015 at their tips.
  p.b.Tube({{-0.28f, 0.05f, -0.1f},
            {-0.2f, 0.05f, -0.28f},
            {0, 0.05f, -0.36f},
            {0.2f, 0.05f, -0.28f},
            {0.28f, 0.05f, -0.1f}},
           {0.015f, 0.05f, 0.045f, 0.05f, 0.015f}, p.Round(6));
  p.Touch({0, 0.06f, 0}, {0.56f, 0.12f, 0.82f});
  p.Loose(15, 4);
}

// Keeps the wind from a cafe's table.
void GlassScreen(Prop& p) {
  p.BreaksAs("glass");
  p.b.Paint(0xA9D3E6, Surface::Paint);
  p.Box({0, 0.85f, 0}, {2.2f, 1.3f, 0.03f}, 0);
  p.b.Paint(kTrim);
  for (float x : {-1.13f, 1.13f}) p.Box({x, 0.78f, 0}, {0.07f, 1.56f, 0.07f}, 0.015f);
  p.Touch({0, 0.78f, 0}, {2.33f, 1.56f, 0.1f});
}

// The last number is how many variants there are, and must fit what the function does with
// `order.variant`: 4 where it picks from kBright, 2 for CafeTable and Barrel, 1 where the function
// ignores it.
WORLD_SHAPED_PROP("Anchor", Anchor, 1);
WORLD_SHAPED_PROP("GlassScreen", GlassScreen, 1);
WORLD_SHAPED_PROP("Parasol", Parasol, 4);
WORLD_SHAPED_PROP("Lounger", Lounger, 4);
WORLD_SHAPED_PROP("CafeTable", CafeTable, 2);
WORLD_SHAPED_PROP("PicnicTable", PicnicTable, 1);
WORLD_SHAPED_PROP("LifeguardTower", LifeguardTower, 1);
WORLD_SHAPED_PROP("FoodStand", FoodStand, 1);
WORLD_SHAPED_PROP("Podium", Podium, 1);
WORLD_SHAPED_PROP("RowBoat", RowBoat, 4);
WORLD_SHAPED_PROP("Gull", Gull, 1);
WORLD_SHAPED_PROP("Crate", Crate, 1);
WORLD_SHAPED_PROP("Barrel", Barrel, 2);
WORLD_SHAPED_PROP("CardboardBox", CardboardBox, 1);
WORLD_SHAPED_PROP("TrafficCone", TrafficCone, 1);
WORLD_SHAPED_PROP("BeachBall", BeachBall, 1);
WORLD_SHAPED_PROP("Tyres", Tyres, 1);

}  // namespace
}  // namespace world
