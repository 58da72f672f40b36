// What lies and stands on the sand.

#include "game/world/models/draft.h"

namespace world {
namespace {

constexpr uint32_t kSand = 0xF0DDA8, kBleached = 0xCDB79A;

// Blades that bend outwards from one root.
void Blades(Prop& p, Vec3 root, int count, float length, uint32_t color, uint32_t other) {
  // Full count near by, half in the middle distance, none far away: 11 blades become 5, then 0.
  int shown = p.IsNear() ? count : p.IsFar() ? 0 : count / 2;
  for (int i = 0; i < shown; ++i) {
    // Steps of 2.4 radians, about 137 degrees, keep following blades well apart for whatever
    // count, without a visible row. The random part shifts a blade by up to 0.6 of a step.
    float angle = (float(i) + p.b.random.Range(0.0f, 0.6f)) * 2.4f,
          size = length * p.b.random.Range(0.7f, 1.1f);
    Vec3 way(std::cos(angle), 0, std::sin(angle));
    p.b.Paint(i & 1 ? color : other, Surface::Leaf);
    // In the middle distance this value doubles to 0.06, which makes up for the halved number of
    // blades.
    p.b.Leaf(root + way * 0.05f, way, size * 0.45f, p.IsNear() ? 0.03f : 0.06f, size, size * 0.15f, 2);
  }
}

// A changing hut of coloured boards, as they stand in rows.
void BeachHut(Prop& p) {
  constexpr uint32_t colors[] = {0x2E86AB, 0xE4572E, 0x1F9E89, 0xF3A712};
  uint32_t color = colors[p.order.variant % 4];
  // Walls end at 2.1 m and the ridge is at 3.1 m; boards, roof and gable are all computed from
  // these four.
  constexpr float w = 2.3f, d = 2.2f, wall = 2.1f, top = 3.1f;
  p.b.Paint(kBleached);
  // The deck's upper face is at 0.1 m, where the walls begin. It reaches 1 m out in front of the
  // hut but 0.3 m behind it.
  p.Box({0, -0.2f, 0.35f}, {w + 0.3f, 0.6f, d + 1.3f}, 0.03f);
  p.b.Paint(kTrim);
  p.Prism({{-d / 2, 0.1f}, {d / 2, 0.1f}, {d / 2, wall}, {-d / 2, wall}}, -w / 2, w / 2);
  // The profile of a Prism lies across its length, so the quarter turn makes the gable triangle
  // span the width and run along the depth. This frame lives to the end of the function, which is
  // why back has to cancel it with a turn of -90.
  auto turned = p.b.At({}, 90);  // the gable looks out to the front
  p.Prism({{-w / 2, wall}, {w / 2, wall}, {0, top - 0.1f}}, -d / 2, d / 2);
  auto back = p.b.At({}, -90);
  if (!p.IsFar()) {
    p.b.Paint(color);
    for (int side = 0; side < 4; ++side) {  // every second board
      // Sides 0 and 2 are the gable ends, as wide as w and half of d away from the centre; the
      // other two swap these roles. The extra 0.01 lifts the boards off the wall.
      bool gable = side % 2 == 0;
      float length = gable ? w : d;
      auto place =
          p.b.At(Quat::Yaw(float(side) * 90) * Vec3(0, 0, (gable ? d : w) / 2 + 0.01f), float(side) * 90);
      for (int i = 0; i < 6; ++i) {
        // Six boards, each half as wide as its share of the wall, leave equal gaps that show the
        // white underneath.
        float x = length * ((float(i) + 0.5f) / 6 - 0.5f);
        // Boards on the gable grow towards the ridge. The outermost one, at x = -0.96, is about
        // 2.15 m tall, the one at x = -0.19 about 2.81 m; on the long sides all are 1.98 m.
        float height = wall - 0.12f + (gable ? (top - wall) * (1 - std::fabs(x) / (w / 2)) : 0);
        p.b.Bar({x, 0.1f + height / 2, 0}, {length / 12, height, 0.03f});
      }
    }
    p.b.Paint(Blend(color, kDark, 0.25f));
    p.Box({0, 1.02f, d / 2 + 0.03f}, {0.85f, 1.8f, 0.08f}, 0.02f);
    p.b.Paint(kTrim);
    if (p.IsNear()) {
      p.b.Ball({0.3f, 1, d / 2 + 0.1f}, {0.04f, 0.04f, 0.04f}, 6);
    }
  }
  p.b.Paint(color);
  for (float side : {-1.0f, 1.0f}) {
    // atan2(1, 1.15) is about 41 degrees. Dividing w / 2 by its cosine gives the length along the
    // slope, 1.52 m, and 0.25 is added for the overhang. FromEuler wants degrees and std::cos
    // radians, hence the conversion back.
    float slope = std::atan2(top - wall, w / 2) * engine::kRadToDeg;
    auto roof = p.b.At({side * w / 4, (wall + top) / 2 + 0.02f, 0.1f}, Quat::FromEuler(0, 0, -side * slope));
    // The shift of 0.06 moves more of the overhang to the eaves than to the ridge.
    p.Box({side * 0.06f, 0, 0}, {w / 2 / std::cos(slope / engine::kRadToDeg) + 0.25f, 0.09f, d + 0.7f},
          0.02f);
  }
  p.Touch({0, 1.2f, 0}, {w, 2.6f, d});
  // Matches the drawn deck exactly, so the porch in front of the hut has ground to stand on.
  p.Touch({0, -0.2f, 0.35f}, {w + 0.3f, 0.6f, d + 1.3f});
}

void BeachTowel(Prop& p) {
  // Two steps apart in a cycle of four, the colours cannot be the same entry: variant 3 takes
  // entries 3 and 1.
  uint32_t color = kBright[p.order.variant % 4], other = kBright[(p.order.variant + 2) % 4];
  p.b.Paint(color);
  p.b.Box({0, 0.02f, 0}, {0.95f, 0.05f, 1.9f}, 0);
  if (p.IsFar()) return;
  p.b.Paint(kTrim);
  // The stripes lie 3 mm above the cloth, whose top is at 0.045, so that the surfaces do not
  // flicker into each other.
  for (float z : {-0.7f, -0.5f, 0.5f, 0.7f})
    p.b.Panel({-0.475f, 0.048f, z}, {0.95f, 0, 0}, {0, 0, 0.1f}, {0, 1, 0});
  p.b.Paint(other);
  if (!p.IsNear()) return;
  // x also feeds the z offset, so one sandal lies a little ahead of the other.
  for (float x : {0.62f, 0.76f})
    p.b.Box({x, 0.03f, 0.55f + x * 0.2f}, {0.1f, 0.04f, 0.26f}, 0.01f);        // sandals
  p.b.Box({-0.72f, 0.14f, -0.6f}, {0.26f, 0.28f, 0.4f}, 0.05f, {0.8f, 0.8f});  // a bag
  p.b.Paint(kTrim);
  p.b.Box({0.15f, 0.06f, 0.1f}, {0.18f, 0.03f, 0.24f}, 0.005f);  // a book
}

void Driftwood(Prop& p) {
  p.b.Paint(kBleached);
  // Even variants are a lying log with a branch, odd ones a stump with four roots. They need
  // different touch boxes, so each branch sets its own.
  if (p.order.variant % 2 == 0) {
    p.b.Tube({{-1.3f, 0.1f, 0.1f}, {-0.4f, 0.17f, 0}, {0.5f, 0.14f, -0.1f}, {1.3f, 0.24f, 0}},
             {0.1f, 0.17f, 0.15f, 0.08f}, p.Round(8));
    if (!p.IsFar())
      p.b.Tube({{0.3f, 0.2f, -0.05f}, {0.6f, 0.5f, 0.2f}, {0.7f, 0.75f, 0.25f}}, {0.08f, 0.05f, 0.02f},
               p.Round(6));
    p.Touch({0, 0.15f, 0}, {2.4f, 0.3f, 0.3f});
  } else {
    p.b.Tube({{0, 0, 0}, {0.05f, 0.35f, 0}, {0.2f, 0.6f, 0.1f}}, {0.24f, 0.17f, 0.1f}, p.Round(8));
    for (int i = 0; i < 4 && !p.IsFar(); ++i) {
      float a = float(i) * 1.7f;
      // A root leaves the stump at 0.12 m, bends and ends 5 cm under the sand, so its tip is
      // hidden.
      p.b.Tube({{0, 0.12f, 0},
                {std::cos(a) * 0.45f, 0.14f, std::sin(a) * 0.45f},
                {std::cos(a) * 0.8f, -0.05f, std::sin(a) * 0.8f}},
               {0.1f, 0.07f, 0.03f}, p.Round(6));
    }
    p.Touch({0, 0.25f, 0}, {0.6f, 0.5f, 0.6f});
  }
}

void DuneGrass(Prop& p) {
  p.b.Paint(kSand, Surface::Sand);
  if (!p.IsFar()) p.b.Turned({{0.55f, -0.1f}, {0.35f, 0.06f}, {0, 0.1f}}, p.Round(8), true);
  Blades(p, {0, 0.05f, 0}, 16, 0.75f, 0xB5B46A, 0x8FA65A);
}

// A drift of sand with grass on its back, three metres across.
void Dune(Prop& p) {
  constexpr float height = 0.62f;
  p.b.Paint(kSand, Surface::Sand);
  // Pairs of radius and height, from the rim inwards. The rim is 0.3 m below ground, which hides
  // the edge on uneven sand.
  const std::vector<Vec2> side = {{3, -0.3f}, {2.2f, 0.08f}, {1.3f, 0.42f}, {0.6f, 0.58f}, {0, height}};
  {
    // Stretches the round profile into an oval, 4.5 m along x and 2.4 m along z from the centre.
    // The braces end the stretch before the grass is planted, otherwise the blades would be
    // distorted too.
    auto wide = p.b.At({}, Quat(), {1.5f, 1, 0.8f});
    p.b.Turned(side, p.Round(16), true);
  }
  if (!p.IsFar()) {
    for (int i = 0; i < 9; ++i) {
      float x = p.b.random.Range(-2.2f, 2.2f), z = p.b.random.Range(-0.8f, 0.8f);
      // Undoes the stretch to find the radius in the profile, and the next line follows the
      // profile in three pieces. At x = 1.5, z = 0 the radius is 1 and the height 0.486. Whoever
      // changes the profile or the scale has to change these numbers as well.
      float r = std::hypot(x / 1.5f, z / 0.8f);
      float y = r < 0.6f ? 0.58f : r < 1.3f ? 0.42f + (1.3f - r) * 0.22f : 0.42f - (r - 1.3f) * 0.37f;
      // Roots go 3 cm into the sand, which covers small errors of the height formula.
      Blades(p, {x, y - 0.03f, z}, 11, 0.7f, 0xB5B46A, 0x8FA65A);
    }
  }
  // Sixteen points give a simple mound with a flat top: a lower ring at profile radius 2.5, just
  // under the ground, and an upper one at radius 1 and 0.48 m, close to the drawn height there.
  // The factors 1.5 and 0.8 repeat the stretch above.
  std::vector<Vec3> hull;
  for (int i = 0; i < 8; ++i) {
    float a = float(i) * engine::kPi / 4, x = std::cos(a) * 1.5f, z = std::sin(a) * 0.8f;
    hull.push_back({x * 2.5f, -0.1f, z * 2.5f});
    hull.push_back({x * 1.0f, 0.48f, z * 1.0f});
  }
  p.TouchHull(hull, PartLayer::Ground);
}

// Striped cloth between sticks; it leans a little.
void Windbreak(Prop& p) {
  p.BreaksAs("pickets");
  // Seen from above: the second number is z, not height. The outer sticks stand half a metre
  // forward.
  constexpr Vec2 corners[] = {{-1.9f, 0.5f}, {-0.7f, 0}, {0.7f, 0}, {1.9f, 0.5f}};
  uint32_t color = kBright[p.order.variant % 4];
  for (int i = 0; i < 4; ++i) {
    p.b.Paint(kWood);
    p.Rod({corners[i].x, -0.3f, corners[i].y}, {corners[i].x, 1.15f, corners[i].y}, 0.025f, 5);
    // Four sticks hold three cloths; going on would read corners past its end.
    if (i == 3) break;
    for (int k = 0; k < 4; ++k) {
      Vec2 a = Vec2::Lerp(corners[i], corners[i + 1], float(k) / 4),
           b = Vec2::Lerp(corners[i], corners[i + 1], float(k + 1) / 4);
      // A cloth starts coloured and ends white, so the stripes keep alternating across the sticks.
      p.b.Paint(k & 1 ? kTrim : color);
      p.b.Sheet({a.x, 0.05f, a.y}, {b.x, 0.05f, b.y}, {b.x, 1.05f, b.y}, {a.x, 1.05f, a.y});
    }
  }
  // Covers the straight middle cloth, 1.4 m wide, and not the slanted ones.
  p.Touch({0, 0.5f, 0}, {1.4f, 1, 0.1f});
}

void Surfboard(Prop& p) {  // stuck in the sand
  p.BreaksAs("pickets");
  // The frame's origin is the middle of the board. With 1.1 m to either tip, the lower one ends
  // about 0.25 m under the sand. The touch box at the end is given in this leaning frame as well.
  auto lean = p.b.At({0, 0.85f, 0}, Quat::FromEuler(-8, 0, 5));
  p.b.Paint(kBright[p.order.variant % 4]);
  {
    engine::Outline board;
    int corners = p.Round(16);
    for (int i = 0; i < corners; ++i) {
      float a = float(i) * 2 * engine::kPi / float(corners), x = std::sin(a);
      // x to the power 1.5 with its sign kept, which draws the ends narrower than an ellipse: at
      // 45 degrees the half width is 0.16 instead of 0.19.
      board.push_back({0.27f * x * std::sqrt(std::fabs(x)), 1.1f * std::cos(a)});
    }
    // Turns the flat side to the front; the block ends the turn before the stripe is laid on.
    auto flat = p.b.At({}, 90);
    p.Prism(board, -0.04f, 0.04f);
  }
  p.b.Paint(kTrim);
  if (!p.IsFar()) p.b.Bar({0, 0, 0.04f}, {0.05f, 1.9f, 0.015f});
  p.Touch({0, 0, 0}, {0.4f, 2, 0.15f});
}

void BeachShower(Prop& p) {
  p.b.Paint(kBleached);
  p.Box({0, 0, 0}, {1.6f, 0.2f, 1.6f}, 0.02f);
  p.b.Paint(kDarkWood);
  for (int i = 0; i < 7 && p.IsNear(); ++i) p.b.Bar({0, 0.1f, -0.6f + 0.2f * float(i)}, {1.6f, 0.01f, 0.03f});
  p.b.Paint(0x1F9E89);
  p.Box({0, 1.2f, -0.5f}, {0.24f, 2.4f, 0.16f}, 0.03f);
  p.b.Paint(kTrim);
  p.Rod({0, 2.2f, -0.45f}, {0, 2.3f, -0.05f}, 0.03f, 6);
  p.Touch({0, 0, 0}, {1.6f, 0.2f, 1.6f});
  p.Touch({0, 1.2f, -0.5f}, {0.24f, 2.4f, 0.16f});
  // Opened after the touch boxes, since they would otherwise move along with the shower head.
  auto head = p.b.At(Vec3(0, 2.2f, -0.02f));
  p.b.Turned({{0.12f, 0}, {0.05f, 0.1f}}, p.Round(10));
}

// Two metres of a way over the sand.
void Boardwalk(Prop& p) {
  if (p.IsFar()) return;
  // Near by, seven planks 0.287 m apart with gaps of about 3 cm fill the two metres; further away
  // one slab covers the same length.
  for (int i = 0; i < (p.IsNear() ? 7 : 1); ++i) {
    p.b.Paint(i % 3 == 1 ? 0xB99A76 : 0xC7A883);
    float length = p.IsNear() ? 0.26f : 2;
    p.b.Box({0, 0, p.IsNear() ? -0.86f + 0.287f * float(i) : 0}, {1.9f, 0.12f, length},
            p.IsNear() ? 0.01f : 0);
  }
}

// Red and white, on the water; a rope joins it to the next one, eight metres along x.
void Buoy(Prop& p) {
  p.b.Paint(p.order.variant % 2 ? kTrim : 0xE4572E);
  p.b.Ball({0, 0.1f, 0}, {0.28f, 0.28f, 0.28f}, p.Round(12));
  if (p.IsFar()) return;
  p.b.Paint(kTrim);
  // The rope always runs 8 m towards +x, so buoys in a row must be spaced by exactly that to look
  // joined.
  p.b.Rod({0, 0.02f, 0}, {8, 0.02f, 0}, 0.025f, 0.025f, 3);
  p.b.Paint(0xE4572E);
  // Floats sit at 1 to 7 m; both ends are left free for the buoys.
  for (int i = 1; i < 8 && p.IsNear(); ++i) p.b.Ball({float(i), 0.03f, 0}, {0.09f, 0.07f, 0.07f}, 6);
}

void BeachFlag(Prop& p) {
  p.BreaksAs("post");
  p.b.Paint(kTrim);
  p.Rod({0, -0.3f, 0}, {0, 3.6f, 0}, 0.045f, 6);
  for (int i = 0; i < 2; ++i) {
    p.b.Paint(i ? 0xFFC531 : 0xE23D3D);
    float y = 3.5f - 0.45f * float(i);
    // Two sheets share the edge at x = 0.75, which gives the flag a bend. The second stripe begins
    // 0.45 m lower, where the first one ends at the pole.
    p.b.Sheet({0.04f, y, 0}, {0.75f, y - 0.06f, 0.12f}, {0.75f, y - 0.5f, 0.12f}, {0.04f, y - 0.45f, 0});
    p.b.Sheet({0.75f, y - 0.06f, 0.12f}, {1.4f, y - 0.02f, -0.05f}, {1.4f, y - 0.46f, -0.05f},
              {0.75f, y - 0.5f, 0.12f});
  }
  p.Post(0.06f, 3.6f);
}

// Stones, embers and logs to sit on.
void Campfire(Prop& p) {
  p.b.Paint(0x5A5048);
  p.b.Turned({{0.6f, 0}, {0, 0.06f}}, p.Round(12));
  p.b.Paint(0x9C8F82);
  for (int i = 0; i < 9 && !p.IsFar(); ++i) {
    // 0.698 radians is 40 degrees, so nine stones close the ring.
    float a = float(i) * 0.698f;
    p.b.Blob({std::cos(a) * 0.6f, 0.08f, std::sin(a) * 0.6f}, {0.16f, 0.13f, 0.14f}, 0, 0.2f, 0.9f);
  }
  p.b.Paint(kDarkWood);
  for (int i = 0; i < 4 && !p.IsFar(); ++i) {
    float a = float(i) * 1.57f + 0.4f;
    p.b.Rod({std::cos(a) * 0.42f, 0.05f, std::sin(a) * 0.42f}, {0, 0.48f, 0}, 0.05f, 0.04f, 5);
  }
  const uint32_t flames[] = {0xFF8A2B, 0xFFC531, 0xFFE08A};
  for (int i = 0; i < 3; ++i) {
    p.b.Paint(flames[i], Surface::Lamp, 3);
    // The flames shrink from radius 0.24 to 0.10 and from 0.72 to 0.44 m in height, slightly
    // shifted so they don't share an axis.
    float r = 0.24f - 0.07f * float(i);
    auto flame = p.b.At(Vec3(0.03f * float(i), 0.08f, -0.02f * float(i)));
    p.b.Turned({{r * 0.6f, 0}, {r, 0.12f}, {r * 0.55f, 0.36f}, {0, 0.72f - 0.14f * float(i)}}, p.Round(7),
               true);
  }
  for (int i = 0; i < 3; ++i) {
    // Turns the whole seat about the fire: logs at 20, 140 and 260 degrees, 1.7 m out. The touch
    // box inside the loop turns with it.
    auto place = p.b.At({}, float(i) * 120 + 20);
    p.b.Paint(kDarkWood);
    p.Rod({-0.8f, 0.2f, 1.7f}, {0.8f, 0.2f, 1.7f}, 0.19f, 9);
    p.b.Paint(kWood);
    for (float x : {-0.8f, 0.8f}) {
      // Lays a thin disc over the end of the log; the sign of the turn makes it face outwards on
      // both sides.
      auto end = p.b.At({x, 0.2f, 1.7f}, Quat::FromEuler(0, 0, x > 0 ? -90.0f : 90.0f));
      p.b.Turned({{0.19f, 0}, {0, 0.01f}}, p.Round(9));
    }
    p.Touch({0, 0.2f, 1.7f}, {1.6f, 0.4f, 0.36f});
  }
  p.Touch({0, 0.2f, 0}, {0.7f, 0.4f, 0.7f});
  p.Light({0, 0.6f, 0}, 0xFF9A4A, 1.1f, 6);
  p.Glow({0, 0.45f, 0}, 0xFF9A4A, 0.8f, 2.4f);
}

// A few shells and a starfish.
void Shells(Prop& p) {
  if (!p.IsNear()) return;
  for (int i = 0; i < 7; ++i) {
    auto place =
        p.b.At({p.b.random.Range(-1.2f, 1.2f), 0, p.b.random.Range(-1.2f, 1.2f)}, p.b.random.Range(0, 360));
    // The fourth piece is the starfish, five tapering arms 72 degrees apart; the others are shells
    // in two alternating tints.
    if (i == 3) {
      p.b.Paint(0xF07A5B);
      for (int k = 0; k < 5; ++k) {
        auto arm = p.b.At({}, float(k) * 72);
        p.b.Box({0, 0.02f, 0.08f}, {0.07f, 0.04f, 0.16f}, 0.01f, {0.5f, 0.9f});
      }
    } else {
      p.b.Paint(i & 1 ? 0xF7E6DA : 0xE9B9A6);
      p.b.Turned({{0.07f, 0}, {0.05f, 0.035f}, {0, 0.05f}}, 6, true);
    }
  }
}

// Where a builder reads order.variant, the last number equals its modulus; keep the two in step.
// DuneGrass, Dune and Shells never read it and owe their differences to p.b.random.
WORLD_SHAPED_PROP("BeachHut", BeachHut, 4);
WORLD_SHAPED_PROP("BeachTowel", BeachTowel, 4);
WORLD_SHAPED_PROP("Driftwood", Driftwood, 2);
WORLD_SHAPED_PROP("DuneGrass", DuneGrass, 3);
WORLD_SHAPED_PROP("Dune", Dune, 2);
WORLD_SHAPED_PROP("Windbreak", Windbreak, 4);
WORLD_SHAPED_PROP("Surfboard", Surfboard, 4);
WORLD_SHAPED_PROP("BeachShower", BeachShower, 1);
WORLD_SHAPED_PROP("Boardwalk", Boardwalk, 1);
WORLD_SHAPED_PROP("Buoy", Buoy, 2);
WORLD_SHAPED_PROP("BeachFlag", BeachFlag, 1);
WORLD_SHAPED_PROP("Campfire", Campfire, 1);
WORLD_SHAPED_PROP("Shells", Shells, 3);

}  // namespace
}  // namespace world
