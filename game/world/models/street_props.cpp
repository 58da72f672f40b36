// What stands on the pavement. The street lies at +z.

#include "game/world/models/draft.h"

namespace world {
namespace {

// Builds street furniture, one function per kind, with the front towards +z. BreaksAs, where used,
// names the way a prop breaks and comes first; then Paint and shape calls follow, with fewer parts
// the further away the viewer is. Touch shapes, lights and glows stand outside the detail checks,
// so a prop blocks and shines alike at all distances. Thin layers such as posters and letters are
// stacked a few millimetres apart to keep them from flickering. Frames made by p.b.At last until
// their scope ends, and the macros at the end tie the names to the builders.
void StreetLamp(Prop& p) {
  p.BreaksAs("post");
  p.b.Paint(0x3F5F6B);
  if (p.IsFar()) {
    // From afar two bars do for the pole and the arm; the lit glass is left out, while the light
    // and glow below remain.
    p.b.Bar({0, 2.6f, 0}, {0.13f, 5.2f, 0.13f});
    p.b.Bar({0, 5.2f, 0.9f}, {0.26f, 0.14f, 1.6f});
  } else {
    int n = p.Round(9);
    p.b.Turned({{0.17f, 0}, {0.17f, 0.3f}, {0.12f, 0.42f}, {0.075f, 0.55f}, {0.055f, 4.7f}}, n);
    p.b.Tube({{0, 4.7f, 0}, {0, 5.0f, 0.1f}, {0, 5.17f, 0.4f}, {0, 5.2f, 1.1f}}, {0.055f, 0.05f, 0.045f},
             p.Round(6), false);
    p.Box({0, 5.2f, 1.35f}, {0.42f, 0.17f, 0.85f}, 0.06f, {0.7f, 0.8f});
    p.b.Paint(0xFFF0C8, Surface::Lamp);
    // The glass reaches 6 cm below the housing, whose underside is at 5.115 m, so it can be seen
    // from the street.
    p.Box({0, 5.1f, 1.38f}, {0.3f, 0.09f, 0.64f}, 0.03f);
    p.b.Paint(0xF3A712);
    if (p.IsNear()) p.b.Turned({{0.085f, 2.6f}, {0.085f, 2.72f}}, n);
  }
  p.Post(0.12f, 5);
  p.Light({0, 5.1f, 1.38f}, kLampLight, 1, 5.2f);
  p.Glow({0, 5.05f, 1.38f}, 0xFFC478, 0.55f, 3.4f, true);
}

void Bench(Prop& p) {
  p.BreaksAs("planks");
  p.b.Paint(kGreen);
  for (float side : {-0.75f, 0.75f}) {
    p.Box({side, 0.22f, 0}, {0.08f, 0.44f, 0.5f}, 0.02f);
    p.Box({side, 0.68f, -0.24f}, {0.08f, 0.5f, 0.08f}, 0.02f);
  }
  p.b.Paint(kWood);
  if (p.IsNear()) {
    // Three slats cover nearly the same area as the single bar used further away, so the outline
    // hardly changes when the detail switches. The back rest works the same way.
    for (int i = 0; i < 3; ++i) p.Box({0, 0.46f, -0.16f + 0.17f * float(i)}, {1.8f, 0.06f, 0.14f}, 0.02f);
    for (int i = 0; i < 2; ++i) p.Box({0, 0.66f + 0.17f * float(i), -0.27f}, {1.8f, 0.13f, 0.05f}, 0.02f);
  } else {
    p.b.Bar({0, 0.46f, 0}, {1.8f, 0.06f, 0.5f});
    p.b.Bar({0, 0.75f, -0.27f}, {1.8f, 0.3f, 0.05f});
  }
  p.Touch({0, 0.25f, 0}, {1.8f, 0.5f, 0.5f});
  // The back rest has its own thin box; one box around everything would also fill the air above
  // the seat.
  p.Touch({0, 0.7f, -0.27f}, {1.8f, 0.4f, 0.08f});
}

void Bin(Prop& p) {
  p.BreaksAs("tin");
  int n = p.Round(12);
  p.b.Paint(kGreen);
  p.b.Turned({{0.22f, 0}, {0.26f, 0.8f}, {0.3f, 0.84f}, {0.3f, 0.92f}, {0.2f, 1.02f}, {0, 1.04f}}, n);
  p.b.Paint(kTrim);
  if (p.IsNear()) {
    // The bin widens upwards, and the band follows it: the wall has a radius of 0.245 at 0.5 m,
    // the band 0.249, so it stays just outside.
    p.b.Turned({{0.249f, 0.5f}, {0.256f, 0.62f}}, n);
    p.b.Paint(kDark);
    p.b.Box({0, 0.94f, 0.22f}, {0.3f, 0.09f, 0.14f}, 0.02f);
  }
  p.Touch({0, 0.5f, 0}, {0.55f, 1, 0.55f});
}

void Hydrant(Prop& p) {
  p.BreaksAs("post");
  int n = p.Round(10);
  p.b.Paint(0xE4572E);
  // Pairs of radius and height from the foot upwards; ending at radius 0 closes the cap.
  p.b.Turned({{0.2f, 0},
              {0.2f, 0.06f},
              {0.13f, 0.08f},
              {0.13f, 0.52f},
              {0.17f, 0.54f},
              {0.17f, 0.6f},
              {0.1f, 0.72f},
              {0, 0.76f}},
             n);
  if (p.IsNear()) {
    // The capsules start inside the body, so no seam shows. Their ends reach 0.27 m to the sides,
    // where the yellow caps at 0.26 m cover them.
    for (float side : {-1.0f, 1.0f}) p.b.Capsule({0, 0.42f, 0}, {side * 0.2f, 0.42f, 0}, 0.07f, 0.07f, 6);
    p.b.Capsule({0, 0.36f, 0}, {0, 0.36f, 0.19f}, 0.09f, 0.09f, 8);
    p.b.Paint(0xFFC531);
    p.b.Ball({0, 0.78f, 0}, {0.05f, 0.05f, 0.05f}, 6);
    for (float side : {-0.26f, 0.26f}) p.b.Ball({side, 0.42f, 0}, {0.03f, 0.06f, 0.06f}, 6);
  }
  p.Touch({0, 0.38f, 0}, {0.36f, 0.76f, 0.36f});
}

// The marked slab on which a dumpster stands.
void DumpsterBay(Prop& p) {
  p.b.Paint(0xF3A712);
  p.b.Slab({-2.1f, -1.4f, 4.2f, 2.8f}, 0.3f, -0.1f, 0.02f, 0);
  p.b.Paint(0x9C8F82);
  // Inset by 15 cm on all sides and 1.5 cm higher than the first slab, so what stays visible of
  // the yellow is a border. There is no touch shape: the bay is paint on the ground.
  p.b.Slab({-1.95f, -1.25f, 3.9f, 2.5f}, 0.2f, -0.1f, 0.035f, 0);
}

// Four metres of steel mesh.
void Fence(Prop& p) {
  p.BreaksAs("wire");
  p.b.Paint(kMetal);
  for (float y : {0.15f, 1.95f}) p.b.Bar({0, y, 0}, {4, 0.07f, 0.07f});
  // Posts stand at the left end and in the middle. The right end has none, because a further piece
  // set 4 m along x brings the post for that spot.
  for (float x : {-2.0f, 0.0f}) p.b.Bar({x, 1, 0}, {0.1f, 2.1f, 0.1f});
  if (p.IsNear()) {
    // Nineteen upright wires, 0.2 m apart, and five level ones below, 0.3 m apart. Both loops
    // leave out the outer edges, where rails or posts already are.
    for (int i = 1; i < 20; ++i) {
      float x = -2 + 0.2f * float(i);
      p.b.Sheet({x - 0.012f, 0.15f, 0}, {x + 0.012f, 0.15f, 0}, {x + 0.012f, 1.95f, 0},
                {x - 0.012f, 1.95f, 0});
    }
    for (int i = 1; i < 6; ++i) {
      float y = 0.15f + 0.3f * float(i);
      p.b.Sheet({-2, y - 0.012f, 0}, {2, y - 0.012f, 0}, {2, y + 0.012f, 0}, {-2, y + 0.012f, 0});
    }
  }
  p.Touch({0, 1, 0}, {4, 2, 0.12f});
}

// Two metres of boards. A car goes through it.
void WoodFence(Prop& p) {
  p.BreaksAs("pickets");
  p.b.Paint(kTrim);
  for (float y : {0.35f, 0.85f}) p.b.Bar({0, y, -0.03f}, {2, 0.09f, 0.05f});
  // Eight boards near by and in the middle distance; far away a solid panel replaces them, drawn
  // after the loop.
  int boards = p.IsFar() ? 0 : 8;
  for (int i = 0; i < boards; ++i) {
    // The first and last boards sit half a step, 0.125 m, from the ends, so pieces placed every 2
    // m continue the rhythm without a wider gap.
    float x = -0.875f + 0.25f * float(i);
    p.Box({x, 0.53f, 0.02f}, {0.15f, 1.06f, 0.05f}, 0.015f, {0.55f, 1});
  }
  if (p.IsFar()) p.b.Bar({0, 0.55f, 0}, {2, 1, 0.05f});
  p.Touch({0, 0.54f, 0}, {2, 1.06f, 0.1f});
}

void TrafficLight(Prop& p) {
  p.BreaksAs("post");
  p.b.Paint(kDark);
  int n = p.Round(8);
  // This and the next line exclude each other: a turned pole with a foot up to the middle
  // distance, a plain bar beyond.
  if (!p.IsFar()) p.b.Turned({{0.14f, 0}, {0.14f, 0.3f}, {0.07f, 0.4f}, {0.06f, 3.3f}}, n);
  if (p.IsFar()) p.b.Bar({0, 1.6f, 0}, {0.12f, 3.2f, 0.12f});
  p.Box({0, 3.1f, 0.08f}, {0.36f, 1.02f, 0.28f}, 0.07f);
  const uint32_t colors[] = {0x6B3036, 0x6E5527, 0x58B947};  // by day, too, only the green one may look lit
  for (int i = 0; i < 3 && !p.IsFar(); ++i) {
    // Lenses at 3.42, 3.11 and 2.80 m from the top down. The green one is last, and the glow
    // further down sits at its height.
    float y = 3.42f - 0.31f * float(i);
    p.b.Paint(colors[i], Surface::Lamp, i == 2 ? 3 : 4);
    p.b.Ball({0, y, 0.2f}, {0.11f, 0.11f, 0.06f}, p.Round(10));
    if (!p.IsNear()) continue;
    p.b.Paint(kDark);
    // Tips the turning axis from upright to forward, so the half circles below become a hood 16 cm
    // deep over the lens.
    auto place = p.b.At({0, y, 0.2f}, Quat::FromEuler(90, 0, 0));
    p.b.Turned({{0.14f, 0}, {0.14f, 0.16f}}, 8, false, 180, 360);
    // The inside of the hood: a slightly smaller radius with the heights in reverse order, which
    // turns the surface inwards. Without it the hood would have a face on its outer side alone.
    p.b.Turned({{0.135f, 0.16f}, {0.135f, 0}}, 8, false, 180, 360);
  }
  p.Glow({0, 2.8f, 0.28f}, 0x58B947, 0.5f, 0.9f);
  p.Post(0.1f, 3.4f);
}

void StreetSign(Prop& p) {
  p.BreaksAs("post");
  p.b.Paint(0xB8BEC6);
  p.Rod({0, 0, 0}, {0, 2.7f, 0}, 0.035f, 6);
  // Swaps y and z, so flat outlines stand upright on the pole at 2.4 m and their thickness grows
  // towards the street.
  auto face = p.b.At(engine::Matrix::FromAxes({1, 0, 0}, {0, 0, 1}, {0, 1, 0}, {0, 2.4f, 0.04f}));
  // A regular polygon with r measured to the corners and turn in degrees. 22.5 gives the octagon a
  // level top, 45 lays the square on its side, and 270 points the triangle down. Signs are made of
  // a large disc with a smaller one standing 1 cm further out, so the rest shows as a rim.
  auto disc = [&](uint32_t color, float r, int corners, float out, float turn) {
    engine::Outline outline;
    for (int i = 0; i < corners; ++i) {
      float angle = (float(i) * 360 / float(corners) + turn) * engine::kDegToRad;
      outline.push_back({std::cos(angle) * r, std::sin(angle) * r});
    }
    p.b.Paint(color);
    // The large discs pass 0.02 and get true, those at 0.03 get false; another thickness may land
    // on the wrong side of this test.
    p.b.Extrude(outline, 0, out, 0, {}, out < 0.03f);
  };
  int variant = p.order.variant % 4;
  // Letters appear near by only. The second swap of y and z cancels the one in face, so the text
  // stands upright again; 0.04 puts it in front of the 0.03 disc. The callers pass about minus
  // half the letter height as y to centre the text. They must also set the paint first.
  auto read = [&](const char* text, float height, float y) {
    if (!p.IsNear()) return;
    auto up = p.b.At(engine::Matrix::FromAxes({1, 0, 0}, {0, 0, 1}, {0, 1, 0}, {0, 0.04f, y}));
    p.b.Letters(text, height, height * 0.09f, 0);
  };
  if (variant == 0) {  // stop
    disc(kTrim, 0.37f, 8, 0.02f, 22.5f);
    disc(0xE23D3D, 0.33f, 8, 0.03f, 22.5f);
    p.b.Paint(kTrim);
    read("STOP", 0.19f, -0.1f);
  } else if (variant == 1) {  // parking
    disc(0x2F5FD0, 0.42f, 4, 0.02f, 45);
    p.b.Paint(kTrim);
    read("P", 0.38f, -0.19f);
  } else if (variant == 2) {  // give way
    disc(0xE23D3D, 0.42f, 3, 0.02f, 270);
    // This sign bears no text, so the two triangles are all of it.
    disc(kTrim, 0.28f, 3, 0.03f, 270);
  } else {  // speed
    disc(0xE23D3D, 0.34f, p.Round(20), 0.02f, 0);
    disc(kTrim, 0.26f, p.Round(20), 0.03f, 0);
    p.b.Paint(kDark);
    read("50", 0.22f, -0.11f);
  }
  p.Post(0.05f, 2.7f);
}

void BusStop(Prop& p) {
  p.BreaksAs("shelter");
  p.b.Paint(0x3F5F6B);
  // Bit 0 of i chooses the side and bit 1 the front or back: i = 3 gives the post at x = 1.9, z =
  // 0.5.
  for (int i = 0; i < 4; ++i)
    p.Box({i & 1 ? 1.9f : -1.9f, 1.25f, i & 2 ? 0.5f : -0.7f}, {0.09f, 2.5f, 0.09f}, 0.02f);
  p.Box({0, 2.56f, -0.05f}, {4.2f, 0.14f, 1.8f}, 0.05f);
  p.b.Paint(kGlass, Surface::Glass, 254);
  p.b.Sheet({-1.85f, 0.25f, -0.7f}, {1.85f, 0.25f, -0.7f}, {1.85f, 2.3f, -0.7f}, {-1.85f, 2.3f, -0.7f});
  p.b.Paint(kWood);
  p.Box({-0.5f, 0.47f, -0.4f}, {2.4f, 0.07f, 0.42f}, 0.02f);
  p.b.Paint(kMetal);
  for (float x : {-1.5f, 0.5f}) p.b.Bar({x, 0.22f, -0.4f}, {0.08f, 0.44f, 0.3f});
  // A lit poster at the side.
  p.b.Paint(kTrim, Surface::Lamp, 3);
  // The poster's inner face is at x = 1.84; the coloured panels below lie at 1.835 and 1.83,
  // facing the people who wait.
  p.Box({1.9f, 1.3f, -0.1f}, {0.12f, 1.7f, 1.1f}, 0.02f);
  if (p.IsNear()) {
    p.b.Paint(0x42B8C9);
    p.b.Panel({1.835f, 0.55f, -0.6f}, {0, 0, 1}, {0, 0.7f, 0}, {-1, 0, 0});
    p.b.Paint(0xFFC531);
    p.b.Panel({1.83f, 1.35f, -0.35f}, {0, 0, 0.5f}, {0, 0.5f, 0}, {-1, 0, 0});
    p.b.Paint(0x2F5FD0);
    // The stop sign stands outside the shelter, to the left, and is drawn near by only. It has no
    // touch shape.
    p.b.Rod({-2.3f, 0, 0.5f}, {-2.3f, 2.9f, 0.5f}, 0.04f, 0.04f, 6);
    p.b.Box({-2.3f, 2.75f, 0.5f}, {0.6f, 0.6f, 0.06f}, 0.02f);
    p.b.Paint(kTrim);
    auto face = p.b.At({-2.3f, 2.57f, 0.54f}, 0);
    p.b.Letters("BUS", 0.2f, 0.018f, 0);
  }
  p.Light({0, 2.2f, 0.4f}, 0xFFF3D0, 0.6f, 3);
  p.Glow({1.8f, 1.3f, 0}, 0xFFF3D0, 0.25f, 2.4f, true);
  // Three boxes: the glass at the back, the poster wall and the bench. The front and the left side
  // stay open, so one can walk in.
  p.Touch({0, 1.25f, -0.7f}, {3.9f, 2.5f, 0.1f});
  p.Touch({1.9f, 1.25f, -0.1f}, {0.12f, 2.5f, 1.2f});
  p.Touch({-0.5f, 0.25f, -0.4f}, {2.4f, 0.5f, 0.42f});
}

void Bollard(Prop& p) {
  int n = p.Round(10);
  p.b.Paint(0x3F5F6B);
  // The body ends at 0.74 m and the cap starts at 0.84 m. The yellow band below bridges the gap,
  // overlapping both by a centimetre or two; moving one means moving the others.
  p.b.Turned({{0.12f, 0}, {0.1f, 0.1f}, {0.085f, 0.74f}}, n);
  p.b.Turned({{0.1f, 0.84f}, {0.07f, 0.93f}, {0, 0.95f}}, n, true);
  p.b.Paint(0xF3A712);
  p.b.Turned({{0.1f, 0.72f}, {0.1f, 0.85f}}, n);
  p.Touch({0, 0.47f, 0}, {0.2f, 0.94f, 0.2f});
}

void MailBox(Prop& p) {
  p.BreaksAs("tin");
  uint32_t color = p.order.variant % 2 ? 0xFFC531 : 0x2F5FD0;
  p.b.Paint(color);
  p.Box({0, 0.75f, 0}, {0.6f, 0.8f, 0.5f}, 0.05f);
  engine::Outline arch;
  // Seven points make a half oval for the lid, 30 degrees apart. Its half width of 0.25 equals
  // half the depth of the box, and it starts at 1.14 m, 1 cm inside the box, so no slit opens
  // between them.
  for (int i = 0; i <= 6; ++i) {
    float angle = engine::kPi * float(i) / 6;
    arch.push_back({std::cos(angle) * 0.25f, 1.14f + std::sin(angle) * 0.2f});
  }
  p.Prism(arch, -0.3f, 0.3f);
  if (!p.IsFar()) {
    for (int i = 0; i < 4; ++i)
      p.b.Bar({i & 1 ? 0.24f : -0.24f, 0.18f, i & 2 ? 0.18f : -0.18f}, {0.07f, 0.36f, 0.07f});
    p.b.Paint(kDark);
    // The slot and the label lie 5 mm in front of the face at z = 0.25.
    p.b.Panel({-0.2f, 1.0f, 0.255f}, {0.4f, 0, 0}, {0, 0.06f, 0}, {0, 0, 1});
    p.b.Paint(kTrim);
    p.b.Panel({-0.14f, 0.62f, 0.255f}, {0.28f, 0, 0}, {0, 0.2f, 0}, {0, 0, 1});
  }
  p.Touch({0, 0.68f, 0}, {0.6f, 1.36f, 0.5f});
}

void Kiosk(Prop& p) {
  uint32_t color = kBright[p.order.variant % 4];
  p.b.Paint(color);
  p.Box({0, 0.55f, 0}, {2.6f, 1.1f, 2}, 0.08f);
  p.b.Paint(kTrim);
  p.Box({0, 1.14f, 0.25f}, {2.8f, 0.1f, 2.3f}, 0.03f);
  // The same bit pattern as in the bus shelter: bit 0 for left or right, bit 1 for front or back.
  for (int i = 0; i < 4; ++i)
    p.b.Bar({i & 1 ? 1.22f : -1.22f, 1.75f, i & 2 ? 0.9f : -0.9f}, {0.14f, 1.3f, 0.14f});
  p.b.Paint(Blend(color, kTrim, 0.5f));
  p.b.Bar({0, 1.75f, -0.93f}, {2.4f, 1.2f, 0.08f});
  p.b.Paint(kTrim);
  p.Box({0, 2.45f, 0}, {2.9f, 0.16f, 2.5f}, 0.04f);
  p.b.Paint(color);
  p.Box({0, 2.85f, 0}, {2.6f, 0.7f, 2.2f}, 0.08f, {0.35f, 0.3f});
  if (p.IsNear()) {
    for (int i = 0; i < 6; ++i) {  // striped roof edge, and what there is to buy
      p.b.Paint(i & 1 ? kTrim : color);
      // Six strips of 0.45 m run from -1.35 to 1.35 m. The same x places an item on the counter,
      // whose top is at 1.19 m, and a poster 1 cm before the back wall.
      float x = -1.35f + 0.45f * float(i);
      p.b.Sheet({x, 2.4f, 1.28f}, {x + 0.45f, 2.4f, 1.28f}, {x + 0.45f, 2.1f, 1.36f}, {x, 2.1f, 1.36f});
      p.b.Paint(kBright[i % 4]);
      p.b.Box({x + 0.3f, 1.3f, 0.7f}, {0.26f, 0.22f, 0.2f}, 0.03f);
      p.b.Panel({x + 0.12f, 1.45f, -0.88f}, {0.34f, 0, 0}, {0, 0.5f, 0}, {0, 0, 1});
    }
    // A cone of ice cream on the roof.
    p.b.Paint(0xE0A45C);
    // The rod widens upwards from 0.04 to 0.3, which makes it a cone standing on its tip.
    p.b.Rod({0, 3.1f, 0}, {0, 3.9f, 0}, 0.04f, 0.3f, 8);
    const uint32_t ice[] = {0xF7A9BC, 0xF7F3E8, 0x9BD8C0};
    for (int i = 0; i < 3; ++i) {
      p.b.Paint(ice[i]);
      // Two scoops side by side at 4.02 m, and the third centred on top of them at 4.28 m.
      p.b.Ball({i == 2 ? 0 : i ? 0.14f : -0.14f, i == 2 ? 4.28f : 4.02f, 0}, {0.26f, 0.24f, 0.26f}, 8);
    }
  }
  p.Light({0, 2.2f, 1.2f}, kLampLight, 0.8f, 3.5f);
  p.Glow({0, 2.2f, 1}, kWarm, 0.4f, 1.6f, true);
  // One solid box up to 2.6 m, the open counter included, so nobody can get or reach inside.
  p.Touch({0, 1.3f, 0}, {2.6f, 2.6f, 2});
}

void Vending(Prop& p) {
  uint32_t color = p.order.variant % 2 ? 0x2E86AB : 0xE4572E;
  p.b.Paint(color);
  p.Box({0, 0.95f, 0}, {0.95f, 1.9f, 0.75f}, 0.05f);
  p.b.Paint(0xD7F0F2, Surface::Lamp, 3);
  // The layers on the front go in steps of 5 mm: the case ends at 0.375, the lit pane is at 0.38
  // and the goods at 0.385.
  if (!p.IsFar()) p.b.Panel({-0.4f, 0.65f, 0.38f}, {0.56f, 0, 0}, {0, 1.1f, 0}, {0, 0, 1});
  for (int i = 0; i < 12 && p.IsNear(); ++i) {
    // Mixes column and row so that neighbours differ: the rows read 0 3 2, then 2 1 0, then 0 3 2
    // again, and no colour meets itself sideways or upwards.
    p.b.Paint(kBright[(i * 3 + i / 3) % 4]);
    p.b.Panel({-0.35f + 0.17f * float(i % 3), 0.72f + 0.26f * float(i / 3), 0.385f}, {0.11f, 0, 0},
              {0, 0.18f, 0}, {0, 0, 1});
  }
  p.b.Paint(kDark);
  if (p.IsNear()) {
    p.b.Panel({-0.4f, 0.22f, 0.38f}, {0.56f, 0, 0}, {0, 0.26f, 0}, {0, 0, 1});
    p.b.Panel({0.22f, 1.1f, 0.38f}, {0.18f, 0, 0}, {0, 0.3f, 0}, {0, 0, 1});
  }
  p.Light({0, 1.2f, 0.9f}, 0xBFEFFF, 0.5f, 1.8f);
  p.Glow({0, 1.2f, 0.45f}, 0xBFEFFF, 0.25f, 1.6f, true);
  p.Touch({0, 0.95f, 0}, {0.95f, 1.9f, 0.75f});
}

void Billboard(Prop& p) {
  // One index picks both the ground colour and the words, so the two lists must keep the same
  // length and order.
  int variant = p.order.variant % 3;
  const uint32_t ground[] = {0x42B8C9, 0xFF8C61, 0x6C5B7B};
  const char* const words[] = {"SUNSET BEACH", "PIZZA NOW", "FAST CARS"};
  p.b.Paint(kMetal);
  for (float x : {-2.2f, 2.2f}) p.Rod({x, 0, 0}, {x, 3.4f, 0}, 0.12f, 6);
  p.b.Paint(kTrim);
  p.Box({0, 5, 0}, {7.4f, 3.5f, 0.3f}, 0.06f);
  p.b.Paint(ground[variant]);
  p.b.Panel({-3.5f, 3.45f, 0.16f}, {7, 0, 0}, {0, 3.1f, 0}, {0, 0, 1});
  if (!p.IsFar()) {
    p.b.Paint(0xFFC531);
    // Swaps y and z to stand the flat disc upright. At 0.17 it lies between the picture at 0.16
    // and the letters at 0.18.
    auto sun = p.b.At(engine::Matrix::FromAxes({1, 0, 0}, {0, 0, 1}, {0, 1, 0}, {-1.8f, 5.2f, 0.17f}));
    p.b.Turned({{0.9f, 0}, {0, 0.01f}}, p.Round(20));
  }
  if (!p.IsFar()) {
    p.b.Paint(kTrim);
    auto text = p.b.At({0, 3.75f, 0.18f}, 0);
    p.b.Letters(words[variant], 0.72f, 0.07f, 0);
  }
  p.Light({0, 3, 2}, kLampLight, 0.6f, 4);
  // Just the two posts can be touched; the way under the board stays free.
  for (float x : {-2.2f, 2.2f}) p.Touch({x, 1.7f, 0}, {0.24f, 3.4f, 0.24f});
}

void JobBoard(Prop& p) {
  p.b.Paint(0x3F5F6B);
  for (float x : {-1.05f, 1.05f}) p.Box({x, 1.2f, 0}, {0.12f, 2.4f, 0.12f}, 0.02f);
  p.b.Paint(kWood);
  p.Box({0, 1.6f, 0}, {2, 1.2f, 0.08f}, 0.02f);
  const uint32_t papers[] = {kTrim, 0xFFC531, 0xA9C4DA, 0xF7A9BC, 0xB9D3C2};
  for (int i = 0; i < 5 && !p.IsFar(); ++i) {
    // (i * 2) % 3 runs 0, 2, 1, 0, 2, so the papers hang at uneven heights of 1.05, 1.33, 1.19,
    // 1.05 and 1.33 m. The tall second one ends at 1.88 m, just below the heading at 1.9 m.
    float x = -0.78f + 0.38f * float(i), y = 1.05f + 0.14f * float((i * 2) % 3),
          tall = i == 1 ? 0.55f : 0.42f;
    p.b.Paint(papers[i]);
    p.b.Panel({x - 0.14f, y, 0.05f}, {0.3f, 0, 0}, {0, tall, 0}, {0, 0, 1});
    if (!p.IsNear()) continue;
    p.b.Paint(kDark);
    // Three lines stand for writing, the middle one shorter, with a red pin near the top edge of
    // the sheet.
    for (int k = 0; k < 3; ++k)
      p.b.Panel({x - 0.1f, y + 0.1f + 0.08f * float(k), 0.055f}, {k == 1 ? 0.16f : 0.22f, 0, 0},
                {0, 0.025f, 0}, {0, 0, 1});
    p.b.Paint(0xE23D3D);
    p.b.Ball({x + 0.01f, y + tall - 0.04f, 0.06f}, {0.025f, 0.025f, 0.025f}, 5);
  }
  p.b.Paint(0xD9573A);
  p.Box({0, 2.42f, 0.08f}, {2.4f, 0.14f, 0.6f}, 0.03f);
  p.b.Paint(kTrim);
  if (p.IsNear()) {
    auto text = p.b.At({0, 1.9f, 0.06f}, 0);  // below its roof: it may stand under an awning
    p.b.Letters("JOBS", 0.24f, 0.028f, 4);
  }
  p.Light({0, 2.2f, 0.8f}, kLampLight, 0.6f, 2.5f);
  p.Touch({0, 1.2f, 0}, {2.2f, 2.4f, 0.2f});
}

void FlagPole(Prop& p) {
  p.BreaksAs("post");
  const uint32_t colors[] = {0x2E86AB, 0xFFC531, 0xE4572E};
  p.b.Paint(kTrim);
  if (p.IsFar()) p.b.Bar({0, 3.2f, 0}, {0.09f, 6.4f, 0.09f});
  if (!p.IsFar())
    p.b.Turned({{0.2f, 0}, {0.2f, 0.15f}, {0.06f, 0.2f}, {0.04f, 6.5f}, {0, 6.55f}}, p.Round(8));
  p.b.Paint(colors[p.order.variant % 3]);
  // Near by the cloth has five strips; otherwise one flat sheet is enough.
  int folds = p.IsNear() ? 5 : 1;
  for (int i = 0; i < folds; ++i) {  // the wind lifts it in waves
    // A point of the cloth at strip edge k: t goes from 0 at the pole to 1 at the free end, where
    // the cloth hangs 0.18 m lower. The sway is multiplied by t, so the edge at the pole stays in
    // place. Neighbouring strips ask for the same edge and therefore meet without a gap.
    auto at = [&](int k, float y) {
      float t = float(k) / float(folds);
      return Vec3(0.05f + 1.1f * t, y - 0.18f * t, p.IsNear() ? std::sin(t * 6) * 0.14f * t : 0);
    };
    p.b.Sheet(at(i, 6.3f), at(i + 1, 6.3f), at(i + 1, 4), at(i, 4));
  }
  p.Post(0.08f, 6.5f);
}

// The last number is 1 for builders that do not read order.variant; for the others it equals the
// modulus they use, such as 4 for StreetSign and 3 for Billboard.
WORLD_SHAPED_PROP("StreetLamp", StreetLamp, 1);
WORLD_SHAPED_PROP("Bench", Bench, 1);
WORLD_SHAPED_PROP("Bin", Bin, 1);
WORLD_SHAPED_PROP("Hydrant", Hydrant, 1);
WORLD_SHAPED_PROP("DumpsterBay", DumpsterBay, 1);
WORLD_SHAPED_PROP("Fence", Fence, 1);
WORLD_SHAPED_PROP("WoodFence", WoodFence, 1);
WORLD_SHAPED_PROP("TrafficLight", TrafficLight, 1);
WORLD_SHAPED_PROP("StreetSign", StreetSign, 4);
WORLD_SHAPED_PROP("BusStop", BusStop, 1);
WORLD_SHAPED_PROP("Bollard", Bollard, 1);
WORLD_SHAPED_PROP("MailBox", MailBox, 2);
WORLD_SHAPED_PROP("Kiosk", Kiosk, 4);
WORLD_SHAPED_PROP("Vending", Vending, 2);
WORLD_SHAPED_PROP("Billboard", Billboard, 3);
WORLD_SHAPED_PROP("JobBoard", JobBoard, 1);
WORLD_SHAPED_PROP("FlagPole", FlagPole, 3);

}  // namespace
}  // namespace world
