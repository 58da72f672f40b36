// The two rooms that the player wakes up in. They are only ever watched, from their front.

#include "game/world/models/house.h"

namespace world {
namespace {

// Builds a hospital ward and a prison cell, with the origin in the middle of the floor and the
// back wall at z = -depth / 2. Both start with Shell, which lays the floor, puts up walls and
// lights and leaves the back wall to BackWall. The touch box of the player's bed or bunk is set
// next, at every level; the furniture follows at the near level alone. A shift made with At lasts
// as long as its result lives, so it ends with its scope.
constexpr float kHeight = 3.4f;  // metres
constexpr uint32_t kSteel = 0x8D9AA8, kLinen = 0xF7F3E8, kLampLight = 0xFFF0C8;

struct RoomLook {
  uint32_t floor, wall, band;  // the band runs round the foot of the walls
};

// A real hole in the back wall, so that the hour is seen through it.
struct Hole {
  Vec2 middle, size;
  float Left() const { return middle.x - size.x / 2; }
  float Right() const { return middle.x + size.x / 2; }
};

void BackWall(House& h, const std::vector<Hole>& holes) {
  constexpr float kThick = 0.3f, kFrame = 0.08f, kProud = 0.06f;
  // The back wall includes the thickness of the side walls, so that the corners are closed.
  const float inside = -h.depth / 2, half = h.width / 2 + kThick;
  auto piece = [&](float x0, float x1, float y0, float y1) {
    h.Box({(x0 + x1) / 2, (y0 + y1) / 2, inside - kThick / 2}, {x1 - x0, y1 - y0, kThick}, 0);
  };
  float from = -half;
  for (const Hole& hole : holes) {
    const float low = hole.middle.y - hole.size.y / 2, high = hole.middle.y + hole.size.y / 2;
    // Holes must come from left to right and must not overlap. Exchange hands out the right edge
    // of the last hole and stores this one's. In the ward the first hole goes from -3.55 to -2.05
    // and from 1.6 to 2.8 in height, so pieces stand left of it, below and above it, and the next
    // full piece starts at -2.05.
    piece(std::exchange(from, hole.Right()), hole.Left(), 0, kHeight);
    piece(hole.Left(), hole.Right(), 0, low);
    piece(hole.Left(), hole.Right(), high, kHeight);
  }
  // Closes the wall after the last hole; without holes this one piece is the whole wall.
  piece(from, half, 0, kHeight);
  h.b.Paint(kLinen);
  for (const Hole& hole : holes) {
    // The frame is 0.06 deeper than the wall and shifted so that it ends flush outside and stands
    // out into the room.
    const Vec3 at(hole.middle.x, hole.middle.y, inside + (kProud - kThick) / 2);
    for (float side : {-1.0f, 1.0f}) {
      h.Box(at + Vec3(side * hole.size.x / 2, 0, 0), {kFrame, hole.size.y + kFrame, kThick + kProud}, 0);
      h.Box(at + Vec3(0, side * hole.size.y / 2, 0), {hole.size.x, kFrame, kThick + kProud}, 0);
    }
  }
}

// The windows from left to right.
void Shell(House& h, RoomLook look, const std::vector<Hole>& windows) {
  float w = h.width, d = h.depth;
  h.b.Paint(look.floor, Surface::Pavement, 1);
  h.Box({0, -0.15f, 0}, {w + 0.6f, 0.3f, d + 0.6f}, 0);
  h.Touch({0, -0.15f, 0}, {w + 0.6f, 0.3f, d + 0.6f}, PartLayer::Ground);
  for (int side = 0; side < 4; ++side) {
    auto wall = h.b.At(Vec3(), float(side) * 90);
    float length = side % 2 ? d : w, out = (side % 2 ? w : d) / 2;
    h.b.Paint(look.wall);
    if (side == 0) {
      BackWall(h, windows);
    } else {
      h.Box({0, kHeight / 2, -out - 0.15f}, {length + 0.6f, kHeight, 0.3f}, 0);
    }
    h.b.Paint(look.band);
    // The band ends at 1.1 and its trim at 1.15, so a hole must begin higher; the lower edges here
    // are 1.6 and 1.95.
    h.b.Bar({0, 0.55f, -out + 0.01f}, {length, 1.1f, 0.02f});
    h.b.Paint(kLinen);
    // Without an upper side: at the height of the eye it would be a hairline that flickers.
    h.b.Panel({-length / 2, 1.09f, -out + 0.03f}, {length, 0, 0}, {0, 0.06f, 0}, {0, 0, 1});
  }
  for (float x : {-w / 4, w / 4}) {
    for (float z : {-d / 4, d / 4}) h.Light({x, kHeight, z}, kLampLight, 0.7f, 6);
  }
}

// Its head at z = -1; the mattress ends 0.62 m above the floor.
void Bed(House& h, uint32_t blanket, bool isMade) {
  h.b.Paint(kSteel);
  h.Box({0, 0.4f, 0}, {1.04f, 0.1f, 2.1f}, 0.03f);
  h.Box({0, 0.55f, -1.07f}, {1.08f, 1.1f, 0.07f}, 0.03f);
  h.Box({0, 0.39f, 1.07f}, {1.08f, 0.78f, 0.07f}, 0.03f);
  h.b.Paint(kLinen);
  h.Box({0, 0.53f, 0}, {0.98f, 0.18f, 2.04f}, 0.06f);
  h.Box({0, 0.65f, -0.76f}, {0.66f, 0.1f, 0.42f}, 0.05f);
  h.b.Paint(blanket);
  if (isMade) {
    h.Box({0, 0.56f, 0.3f}, {1.04f, 0.2f, 1.4f}, 0.06f);
  } else {
    // This blanket rises to 1.02, where the made one ends at 0.66, as if somebody lay under it.
    h.b.RoundBox({0, 0.72f, 0.45f}, {1.06f, 0.6f, 1.18f}, 0.18f);
  }
}

void Drip(House& h, Vec3 at) {
  h.b.Paint(kSteel);
  h.Rod(at, at + Vec3(0, 1.9f, 0), 0.018f);
  h.Rod(at + Vec3(-0.2f, 1.88f, 0), at + Vec3(0.2f, 1.88f, 0), 0.012f);
  h.Box(at + Vec3(0, 0.03f, 0), {0.4f, 0.06f, 0.4f}, 0.02f);
  h.b.Paint(0x8FD8EE);
  h.Box(at + Vec3(0.17f, 1.68f, 0), {0.15f, 0.28f, 0.06f}, 0.03f);
}

void Monitor(House& h, Vec3 at) {
  auto place = h.b.At(at);
  h.b.Paint(0xE8C9A0);
  h.Box({0, 0.4f, 0}, {0.56f, 0.8f, 0.5f}, 0.03f);
  h.b.Paint(kLinen);
  h.Box({0, 1.02f, 0}, {0.52f, 0.42f, 0.24f}, 0.04f);
  h.b.Paint(0x14203A);
  h.b.Bar({0, 1.02f, 0.12f}, {0.44f, 0.32f, 0.02f});
  h.b.Paint(0x4FE0C0, Surface::Lamp, 3);
  const Vec2 pulse[] = {{-0.2f, 1}, {-0.08f, 1}, {-0.03f, 1.13f}, {0.03f, 0.92f}, {0.07f, 1}, {0.2f, 1}};
  for (size_t i = 1; i < std::size(pulse); ++i) {
    h.Rod({pulse[i - 1].x, pulse[i - 1].y, 0.14f}, {pulse[i].x, pulse[i].y, 0.14f}, 0.008f, 4);
  }
}

void WardRoom(House& h) {
  constexpr float kBedsApart = 2.8f;
  constexpr Vec2 kWindow{1.5f, 1.2f};
  Shell(h, {.floor = 0xE3DACA, .wall = 0xEAF3EE, .band = 0x9FD4C8},
        {{{-kBedsApart, 2.2f}, kWindow}, {{kBedsApart, 2.2f}, kWindow}});
  float back = -h.depth / 2;
  // Its top, 0.62, is that of the mattress, so both must change together; the two other beds get
  // no touch box.
  h.Touch({0, 0.31f, back + 1.2f}, {1, 0.62f, 2}, PartLayer::Ground);  // his bed
  if (!h.IsNear()) return;
  for (int i = -1; i <= 1; ++i) {
    float x = float(i) * kBedsApart;
    Monitor(h, {x - 1, 0, back + 0.35f});
    auto place = h.b.At(Vec3(x, 0, back + 1.2f));
    Bed(h, i == 0 ? 0x2E86AB : 0x8FD0C8, i != 0);
  }
  Drip(h, {0.85f, 0, back + 0.4f});
  h.b.Paint(0xE23D3D);
  h.b.Bar({0, 2.1f, back + 0.03f}, {0.8f, 0.24f, 0.06f});
  // Set 0.005 further out than the first bar, so that the two fronts do not flicker where they
  // cross.
  h.b.Bar({0, 2.1f, back + 0.035f}, {0.24f, 0.8f, 0.06f});
}

void CellRoom(House& h) {
  Shell(h, {.floor = 0xBDB6AC, .wall = 0xCBD3DB, .band = 0x8497AB}, {{{0.2f, 2.25f}, {0.9f, 0.6f}}});
  float back = -h.depth / 2;
  h.Touch({0, 0.25f, back + 0.42f}, {2, 0.5f, 0.8f}, PartLayer::Ground);  // the bunk
  if (!h.IsNear()) return;
  h.b.Paint(0x5E6B78);
  h.Box({0, 0.33f, back + 0.42f}, {2.1f, 0.08f, 0.84f}, 0.02f);
  for (float x : {-1.0f, 1.0f}) h.Rod({x, 0.36f, back + 0.8f}, {x, 1.3f, back}, 0.015f);
  h.b.Paint(0xE3DACA);
  h.Box({0, 0.43f, back + 0.42f}, {2, 0.14f, 0.78f}, 0.05f);
  h.b.Paint(kLinen);
  h.Box({-0.72f, 0.54f, back + 0.4f}, {0.42f, 0.11f, 0.58f}, 0.05f);

  h.b.Paint(0x39435A);
  // The rods start and end 0.03 beyond the hole, which goes from 1.95 to 2.55, and stand at 0.09,
  // before the frame that reaches 0.06.
  for (int i = -1; i <= 2; ++i)
    h.Rod({0.1f + float(i) * 0.2f, 1.92f, back + 0.09f}, {0.1f + float(i) * 0.2f, 2.58f, back + 0.09f},
          0.018f);
  // Somebody has counted his days.
  for (int i = 0; i < 12; ++i) {
    // Every fifth mark crosses the four before it. For i = 4 the 2.5 leaves 1.5 steps, so x =
    // 1.26, the middle of the strokes from 1.35 to 1.17.
    bool crosses = i % 5 == 4;
    auto mark =
        h.b.At({1.35f - float(i - (crosses ? 2.5f : 0)) * 0.06f - float(i / 5) * 0.04f, 1.6f, back + 0.005f},
               Quat::FromEuler(0, 0, crosses ? 62 : 0));
    h.b.Bar({}, {0.014f, crosses ? 0.28f : 0.2f, 0.01f});
  }
  {
    // The braces end this shift, so that the bars below are again placed in the room's axes.
    auto toilet = h.b.At(Vec3(1.85f, 0, back + 0.45f));
    h.b.Paint(kLinen);
    h.b.Turned({{0.15f, 0}, {0.14f, 0.2f}, {0.25f, 0.42f}, {0.19f, 0.42f}, {0, 0.25f}}, 12, true);
    h.Box({0, 0.62f, -0.33f}, {0.46f, 0.44f, 0.2f}, 0.04f);
  }
  h.b.Paint(0x39435A);
  float bars = back + 2.6f;
  for (float x = -h.width / 2 + 0.15f; x < h.width / 2; x += 0.42f)
    h.Rod({x, 0, bars}, {x, kHeight, bars}, 0.02f, 8);
  for (float y : {0.12f, 2.5f}) h.Box({0, y, bars}, {h.width, 0.07f, 0.06f}, 0.01f);
}

WORLD_HOUSE("WardRoom", WardRoom);
WORLD_HOUSE("CellRoom", CellRoom);

}  // namespace
}  // namespace world
