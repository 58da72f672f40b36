// The city's own houses: hospital, police, prison, school; the motel and the garages.

#include "game/world/models/house.h"

namespace world {
namespace {

// Rows of windows joined by light bands, as in schools and hospitals.
void Rows(House& h, const Wall& wall, int fromFloor) {
  // Runs inside ForEachWall, where x goes along the wall from its middle, y upwards and z out of
  // the wall.
  for (int floor = fromFloor; floor < h.order.floors; ++floor) {
    float y = h.Floor(floor) + (floor ? 0.8f : 1.2f), tall = 1.5f;
    for (int i = 0; i < wall.columns; ++i) h.Glass(wall.At(i), y, wall.step * 0.82f, tall, 0.05f);
    h.b.Paint(kTrim);
    if (h.IsNear()) {
      h.b.Bar({0, y - 0.08f, 0.1f}, {wall.length - 0.6f, 0.16f, 0.2f});
      h.b.Bar({0, y + tall + 0.05f, 0.07f}, {wall.length - 0.6f, 0.1f, 0.14f});
      for (int i = 0; i < wall.columns; ++i) {
        h.b.Panel({wall.At(i) - 0.03f, y, 0.07f}, {0.06f, 0, 0}, {0, tall, 0}, {0, 0, 1});
      }
    } else {
      // Further off one flat panel replaces the bars; kApart holds it off the wall, so that the
      // two do not flicker.
      h.b.Panel({-wall.length / 2 + 0.3f, y - 0.16f, h.kApart}, {wall.length - 0.6f, 0, 0}, {0, 0.16f, 0},
                {0, 0, 1});
    }
  }
}

// A roof on posts before the entrance.
void Canopy(House& h, float x, float width, uint32_t color) {
  // Works in the house's own axes with the front at z, so it must be called outside ForEachWall.
  float z = h.depth / 2;
  h.b.Paint(color);
  h.Box({x, 3.4f, z + 1}, {width, 0.5f, 2}, 0.08f);
  h.Touch({x, 3.4f, z + 1}, {width, 0.5f, 2}, PartLayer::Awnings);
  for (float side : {-1.0f, 1.0f}) {
    Vec3 post(x + side * (width / 2 - 0.3f), 1.6f, z + 1.75f);
    h.b.Paint(kTrim);
    // The posts are not drawn far off, yet their touch boxes below are set at every level.
    if (!h.IsFar()) h.Box(post, {0.28f, 3.2f, 0.28f}, 0.05f);
    h.Touch(post, {0.28f, 3.2f, 0.28f});
  }
  h.Light({x, 2.8f, z + 1.6f}, kLampLight, 0.9f, 4);
}

void RedCross(House& h, Vec3 at, float size, float out) {
  auto place = h.b.At(at, 0);
  h.b.Paint(0xE23D3D, Surface::Neon);
  h.b.Bar({0, 0, out / 2}, {size, size * 0.32f, out});
  h.b.Bar({0, 0, out / 2}, {size * 0.32f, size, out});
}

void Hospital(House& h) {
  float top = h.Top(), z = h.depth / 2;
  h.Walls();
  h.Band(0, 0.8f, 0.1f, 0x8FC7C0);
  for (int floor = 1; floor < h.order.floors; ++floor) h.Band(h.Floor(floor) - 0.05f, 0.22f, 0.06f, 0xB9DAD3);
  h.ForEachWall(3.1f, [&](const Wall& wall) {
    Rows(h, wall, 1);
    for (int i = 0; i < wall.columns; ++i) {
      // The three middle columns of the front stay free: with 9 columns these are 3, 4 and 5. At
      // about 3.1 each they make room for the glass, which is 8 wide.
      if (wall.IsFront() && std::abs(i - wall.columns / 2) <= 1) continue;
      h.Window(wall.At(i), 1.2f, 1.8f, 1.7f, {.cross = false});
    }
    if (!wall.IsFront()) return;
    h.b.Paint(kGlass, Surface::Glass, 20);
    h.b.Panel({-4, 0.8f, h.IsNear() ? 0.06f : h.kApart}, {8, 0, 0}, {0, 2.3f, 0}, {0, 0, 1});
    h.Door(0, 2.6f, 2.6f, 0x8FC7C0, false);
    // The canopy's edge is 2 in front of the wall, so 2.06 sets the letters just before it.
    h.Lettering("EMERGENCY", 0, 3.2f, 0.42f, kTrim, Surface::Neon, 2.06f);  // on the canopy
    h.Sign(0, top + 1.2f, 2.2f, h.neon, 0.2f);
    RedCross(h, {h.width * 0.36f, top - 3.4f, 0.05f}, 3.2f, 0.25f);
    h.Glow({h.width * 0.36f, top - 3.4f, 0.5f}, 0xE23D3D, 0.5f, 6, true);
  });
  Canopy(h, 0, 11, 0xE23D3D);
  h.Cornice(false);
  h.FlatRoof(false);
  // A helicopter could land here.
  if (h.IsFar()) return;
  float x = -h.width * 0.28f;
  int n = h.IsNear() ? 24 : 10;
  auto pad = h.b.At({x, top + 0.4f, 0}, 0);
  h.b.Paint(0x706E74);
  h.b.Turned({{6.6f, 0}, {6.4f, 0.5f}, {0, 0.5f}}, n);
  h.b.Paint(0xFFC531);
  // The layers rise by small steps, the pad's top at 0.5, the ring at 0.53 and the bars at 0.54,
  // so that none flickers through another.
  h.b.Turned({{6.1f, 0.53f}, {5.6f, 0.53f}}, n);
  h.b.Paint(kTrim);
  for (Vec3 bar : {Vec3(-1.4f, 0, 4), Vec3(1.4f, 0, 4), Vec3(0, 0, 0)}) {
    // Here z is just a mark that tells the two long strokes from the cross stroke; all three are
    // centred on z = 0. The cross stroke reaches 1.05 to both sides and so runs 0.05 into the long
    // ones, which begin at 1.0.
    float wide = bar.z > 0 ? 0.8f : 2.1f, tall = bar.z > 0 ? 4.0f : 0.8f;
    h.b.Panel({bar.x - wide / 2, 0.54f, -tall / 2}, {wide, 0, 0}, {0, 0, tall}, {0, 1, 0});
  }
  // The pad's shift is still in force, so this one adds to it: the box stands at 0.5 - 0.28 = 0.22
  // of the width, with its foot 0.4 above the top of the walls.
  auto back = h.b.At({h.width * 0.5f, 0, -z * 0.3f}, 0);
  h.b.Paint(0xD7E8E4);
  h.Box({0, 1.2f, 0}, {8, 2.4f, 6}, 0.08f);
}

void PoliceStation(House& h) {
  float top = h.Top();
  h.Walls();
  h.Band(0, 0.9f, 0.12f, kStone);
  h.Band(h.ground - 0.5f, 0.55f, 0.14f, h.accent);
  h.Corners(Blend(h.wall, kTrim, 0.6f), 0.9f);
  h.ForEachWall(3.2f, [&](const Wall& wall) {
    Rows(h, wall, 1);
    for (int i = 0; i < wall.columns; ++i) {
      float x = wall.At(i);
      bool middle = std::abs(i - wall.columns / 2) <= 1;
      // The door's columns come first. With 9 columns the middle takes 3 to 5, and the gates,
      // which would start at 5, get 6 to 8.
      if (wall.IsFront() && middle) continue;
      if (wall.IsFront() && i >= wall.columns - 4) {  // gates of the police cars
        h.b.Paint(kTrim);
        h.b.Bar({x, 1.5f, 0.09f}, {2.7f, 3, 0.14f});
        h.b.Paint(h.accent);
        for (int k = 0; k < 4 && h.IsNear(); ++k)
          h.b.Panel({x - 1.25f, 0.25f + 0.7f * float(k), 0.17f}, {2.5f, 0, 0}, {0, 0.12f, 0}, {0, 0, 1});
        continue;
      }
      h.Window(x, 1.3f, 1.6f, 1.6f, {.cross = true});
    }
    if (!wall.IsFront()) return;
    h.Door(0, 2.2f, 2.6f, h.accent, false);
    h.Sign(0, top + 1.2f, 2, h.neon, 0.2f);
    for (float side : {-2.3f, 2.3f}) {  // blue lamps beside the door
      h.b.Paint(0x5FA0FF, Surface::Lamp, 3);
      if (h.IsNear()) h.b.Ball({side, 2.5f, 0.35f}, {0.24f, 0.3f, 0.24f}, 8);
      h.Glow({side, 2.5f, 0.4f}, 0x2F5FD0, 0.9f, 2.2f, true);
      h.Light({side, 2, 1}, 0x2F5FD0, 0.6f, 3);
    }
    // The badge.
    auto badge = h.b.At(engine::Matrix::FromAxes({1, 0, 0}, {0, 0, 1}, {0, 1, 0}, {0, top - 2, 0.05f}));
    // The matrix above stands the shape upright: the outline's second axis points up and the
    // thickness goes out of the wall. Corners alternate between 1.35 and 0.8, so twelve make six
    // points, and the 90 degrees put one of them on top.
    engine::Outline star;
    for (int i = 0; i < 12; ++i) {
      float angle = (float(i) * 30 + 90) * engine::kDegToRad, r = i & 1 ? 0.8f : 1.35f;
      star.push_back({std::cos(angle) * r, std::sin(angle) * r});
    }
    h.b.Paint(0xFFC531, Surface::Paint);
    h.b.Extrude(star, 0, 0.25f);
  });
  Canopy(h, 0, 8, h.accent);
  h.Cornice(false);
  h.FlatRoof();
  if (h.IsFar()) return;
  h.b.Paint(kMetal);  // a mast with a dish
  h.b.Rod({h.width * 0.4f, top, 0}, {h.width * 0.4f, top + 9, 0}, 0.16f, 0.05f, h.IsNear() ? 5 : 3);
  h.b.Paint(kTrim);
  h.Box({h.width * 0.4f, top + 5, 0.3f}, {1.2f, 1.2f, 0.3f}, 0.14f);
}

void Prison(House& h) {
  float top = h.Top(), x = h.width / 2, z = h.depth / 2;
  h.Walls();
  h.Band(0, 1.4f, 0.25f, kStone);
  h.Band(top - 0.6f, 0.6f, 0.3f, h.accent);
  h.ForEachWall(3.3f, [&](const Wall& wall) {
    for (int floor = 0; floor < h.order.floors; ++floor) {
      for (int i = 0; i < wall.columns; ++i) {
        float at = wall.At(i), y = h.Floor(floor) + 1.5f;
        if (floor == 0 && wall.IsFront() && i == wall.columns / 2) {
          h.Door(at, 2.4f, 3, kDark);
          continue;
        }
        h.Window(at, y, 0.9f, 0.9f, {.cross = false, .trim = kStone});
        h.b.Paint(kDark);
        for (int k = -1; k <= 1 && h.IsNear(); ++k) {
          h.b.Panel({at + 0.26f * float(k) - 0.035f, y, 0.1f}, {0.07f, 0, 0}, {0, 0.9f, 0}, {0, 0, 1});
        }
      }
    }
  });
  h.FlatRoof(false);
  for (int i = 0; i < 4; ++i) {  // watch towers on the corners
    // Bit 0 of i picks the side and bit 1 the front or back, which gives the four corners. The
    // towers are 3.4 wide and set in by 0.6, so they overhang both walls by 1.1.
    Vec3 at(i & 1 ? x - 0.6f : -x + 0.6f, top, i & 2 ? z - 0.6f : -z + 0.6f);
    h.b.Paint(h.wall);
    h.Touch(at + Vec3(0, 1.5f, 0), {3.4f, 3.4f, 3.4f}, PartLayer::Roofs);
    h.Box(at + Vec3(0, 0.9f, 0), {3.4f, 2.2f, 3.4f}, 0.1f);
    h.b.Paint(kGlass, Surface::Glass, 20);
    h.Box(at + Vec3(0, 2.6f, 0), {2.8f, 1.2f, 2.8f}, 0);
    h.b.Paint(h.accent);
    h.RoofBox(at + Vec3(0, 3.6f, 0), {4, 0.9f, 4}, 0.08f, {0.3f, 0.3f});
    h.Glow(at + Vec3(0, 2.6f, 0), 0xFFF3D0, 0.6f, 4, true);
  }
  if (!h.IsNear()) return;
  h.b.Paint(kMetal);  // barbed wire
  for (int side = 0; side < 4; ++side) {
    // Even sides run along the width, odd ones along the depth. The wire stops 2 before each
    // corner; a tower reaches 2.3 in from it, so the ends are hidden. Both lengths must be well
    // above 4, as steps is a divisor below.
    float length = (side & 1 ? h.depth : h.width) - 4, out = side & 1 ? x : z;
    auto place = h.b.At(Quat::Yaw(float(side) * 90) * Vec3(0, top + 1, out), float(side) * 90);
    std::vector<Vec3> coil;
    int steps = int(length * 2.4f);
    for (int i = 0; i <= steps; ++i) {
      float angle = float(i) * 1.9f;
      coil.push_back({(float(i) / float(steps) - 0.5f) * length, 0.35f + std::sin(angle) * 0.35f,
                      std::cos(angle) * 0.35f});
    }
    h.b.Tube(coil, {0.03f}, 3, false);
  }
}

void School(House& h) {
  float top = h.Top();
  h.Walls();
  h.Band(0, 0.8f, 0.1f, kStone);
  h.Band(h.ground - 0.2f, 0.24f, 0.1f, kTrim);
  h.ForEachWall(3, [&](const Wall& wall) {
    Rows(h, wall, 0);
    if (!wall.IsFront()) return;
    h.Door(0, 2.2f, 2.6f, h.accent);
    h.Sign(0, h.ground + 0.1f, 0.8f, h.neon, 0.5f);
  });
  h.Cornice(false);
  h.HipRoof(3, 0.4f, {0.75f, 0.4f});
  h.b.Paint(h.wall);  // a tower with a clock
  // The tower's front lies at depth / 2 - 1.6 + 2, which is the depth / 2 + 0.4 where the clock is
  // set below; move both together.
  h.RoofBox({0, top + 2, h.depth / 2 - 1.6f}, {4, 5, 4}, 0.1f, {1, 1});
  h.b.Paint(h.roof);
  h.RoofBox({0, top + 5.6f, h.depth / 2 - 1.6f}, {4.6f, 2.4f, 4.6f}, 0.08f, {0.1f, 0.1f});
  if (h.IsFar()) return;
  auto clock =
      h.b.At(engine::Matrix::FromAxes({1, 0, 0}, {0, 0, 1}, {0, 1, 0}, {0, top + 2.8f, h.depth / 2 + 0.4f}));
  h.b.Paint(kTrim, Surface::Lamp);
  h.b.Turned({{1.3f, 0}, {1.3f, 0.1f}, {0, 0.1f}}, h.IsNear() ? 20 : 8);
  h.b.Paint(kDark);
  // In this frame y points out of the face and z up, so the long hand stands upright, and both
  // hands rest on the face at 0.1.
  h.b.Bar({0, 0.12f, 0.45f}, {0.12f, 0.04f, 0.9f});
  h.b.Bar({0.3f, 0.12f, 0}, {0.6f, 0.04f, 0.12f});
}

// Rooms in two rows, with a gallery before the upper one.
void Motel(House& h) {
  // Set before the calls below, so that those which read the heights find the motel's own.
  h.ground = 3.4f, h.storey = 3.1f;
  float top = h.Top(), z = h.depth / 2;
  h.Walls();
  h.Band(0, 0.5f, 0.08f, kStone);
  h.Band(h.ground - 0.12f, 0.2f, 0.06f, kTrim);
  h.ForEachWall(4.6f, [&](const Wall& wall) {
    if (!wall.IsFront()) {
      for (int floor = 0; floor < h.order.floors; ++floor) {
        for (int i = 0; i < wall.columns; ++i) h.Window(wall.At(i), h.Floor(floor) + 1.2f, 1.2f, 1.1f);
      }
      return;
    }
    for (int floor = 0; floor < h.order.floors; ++floor) {
      // Door takes no height, so the origin is moved up to the floor; the window heights below
      // count from there too.
      auto up = h.b.At({0, h.Floor(floor), 0}, 0);
      for (int i = 0; i < wall.columns; ++i) {
        h.Door(wall.At(i) - 1, 1, 2.2f, i & 1 ? h.accent : 0xF3A712, floor == 0 && i % 3 == 1);
        h.Window(wall.At(i) + 0.75f, 0.95f, 1.5f, 1.25f, {.cross = false});
      }
    }
    h.Sign(0, top + 0.9f, 1.9f, h.neon, 0.3f);
  });
  if (h.order.floors > 1 && !h.IsFar()) {
    h.b.Paint(kTrim);
    h.Box({0, h.ground - 0.08f, z + 0.8f}, {h.width, 0.16f, 1.6f}, 0.03f);
    // A width of 24 gives 5 gaps and so six posts, 4.74 apart. The same sum stands again in the
    // touch part below, and the two must be kept alike. The house must be at least 4.6 wide, as
    // posts is a divisor.
    int posts = int(h.width / 4.6f);
    for (int i = 0; i <= posts; ++i) {
      h.b.Bar({(float(i) / float(posts) - 0.5f) * (h.width - 0.3f), top / 2, z + 1.5f}, {0.14f, top, 0.14f});
    }
    h.b.Paint(h.accent);
    h.b.Bar({0, h.ground + 0.95f, z + 1.5f}, {h.width, 0.09f, 0.09f});
    int bars = h.IsNear() ? int(h.width / 0.5f) : 0;
    // Further off bars is 0, and the second test keeps the loop from running once with 0 / 0.
    for (int i = 0; i <= bars && bars > 0; ++i) {
      float x = (float(i) / float(bars) - 0.5f) * (h.width - 0.2f), y = h.ground;
      h.b.Sheet({x - 0.03f, y, z + 1.5f}, {x + 0.03f, y, z + 1.5f}, {x + 0.03f, y + 0.9f, z + 1.5f},
                {x - 0.03f, y + 0.9f, z + 1.5f});
    }
  }
  // The gallery can be touched at every level, also where it is not drawn.
  if (h.order.floors > 1) {
    h.Touch({0, h.ground - 0.08f, z + 0.8f}, {h.width, 0.16f, 1.6f}, PartLayer::Awnings);
    int posts = int(h.width / 4.6f);
    for (int i = 0; i <= posts; ++i) {
      h.Touch({(float(i) / float(posts) - 0.5f) * (h.width - 0.3f), top / 2, z + 1.5f}, {0.14f, top, 0.14f},
              PartLayer::Props);
    }
  }
  h.b.Paint(h.accent);
  // The roof is shifted forward: it ends 1.9 before the front wall, over the 1.6 of the gallery,
  // and 0.5 behind the back wall.
  h.Box({0, top + 0.2f, 0.7f}, {h.width + 0.8f, 0.36f, h.depth + 2.4f}, 0.08f);
  h.b.Paint(kRoofFlat);
  h.Box({0, top + 0.45f, 0}, {h.width - 0.6f, 0.2f, h.depth - 0.6f}, 0.02f);
}

void Garage(House& h) {
  float top = h.Top();
  h.Walls();
  h.Band(0, 0.5f, 0.08f, kStone);
  h.Corners(Blend(h.wall, kTrim, 0.55f), 0.5f, 0.5f);
  h.ForEachWall(3, [&](const Wall& wall) {
    if (!wall.IsFront()) {
      for (int i = 0; i < wall.columns; ++i) h.Window(wall.At(i), 1.6f, 1.2f, 1.1f);
      return;
    }
    // A gate of lamellae, with a yellow frame that says where to drive.
    float w = std::min(6.2f, wall.length - 1.6f);
    // The gate leaves at least 0.8 of wall on both sides, more than the 0.3 that the frame needs.
    h.b.Paint(0xFFC531);
    h.b.Bar({0, 3.35f, 0.12f}, {w + 0.6f, 0.3f, 0.24f});
    for (float side : {-1.0f, 1.0f}) h.b.Bar({side * (w / 2 + 0.15f), 1.6f, 0.12f}, {0.3f, 3.2f, 0.24f});
    int lamellae = h.IsNear() ? 8 : 1;
    for (int i = 0; i < lamellae; ++i) {
      float tall = 3.2f / float(lamellae);
      h.b.Paint(i & 1 ? Blend(h.accent, kTrim, 0.12f) : h.accent);
      // Near, the gate is cut into 8 strips of 0.4; the even ones tilt out by 0.03 at the top,
      // which gives the gate its ridges. Further off a single strip fills the 3.2.
      h.b.Panel({-w / 2, tall * float(i), 0.05f}, {w, 0, 0}, {0, tall, i & 1 ? 0.0f : 0.03f}, {0, 0, 1});
    }
    h.Lettering("GARAGE", 0, 3.62f, 0.5f, ReadableOn(h.wall, Blend(h.accent, kDark, 0.3f)), Surface::Neon,
                0.12f);
    for (float side : {-1.0f, 1.0f}) {
      h.b.Paint(0xFFF0C8, Surface::Lamp);
      if (h.IsNear()) h.b.Box({side * (w / 2 + 0.15f), 3.0f, 0.4f}, {0.3f, 0.25f, 0.3f}, 0.06f);
      h.Light({side * w / 3, 2.6f, 1.4f}, kLampLight, 0.8f, 3.4f);
      h.Glow({side * (w / 2 + 0.15f), 3.0f, 0.5f}, kWarm, 0.5f, 1.6f, side > 0);
    }
  });
  h.b.Paint(kTrim);
  h.Box({0, top + 0.15f, 0}, {h.width + 0.4f, 0.3f, h.depth + 0.4f}, 0.06f);
  h.HipRoof(1.6f, 0.3f, {0.55f, 0.4f});
}

WORLD_HOUSE("Hospital", Hospital);
WORLD_HOUSE("PoliceStation", PoliceStation);
WORLD_HOUSE("Prison", Prison);
WORLD_HOUSE("School", School);
WORLD_HOUSE("Motel", Motel);
WORLD_HOUSE("Garage", Garage);

}  // namespace
}  // namespace world
