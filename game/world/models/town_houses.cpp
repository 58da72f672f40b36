// Where people live: town houses, flats and villas.

#include "game/world/models/house.h"
#include "game/world/models/things/walk_in.h"

namespace world {
namespace {

void TownHouse(House& h) {
  // The draws below are taken in turn, so adding, removing or reordering one changes those after
  // it. The upper bound is not drawn.
  int style = h.choose.Range(
      0, 5);  // 0 hip roof, 1 mansard, 2 gable to the street, 3 flat with a tank, 4 plain gable
  // With an accent equal to kTrim the first Chance is skipped altogether, and the draws for
  // balconies and tall windows move up by one.
  bool shutters = h.accent != kTrim && h.choose.Chance(0.65f), balconies = h.choose.Chance(0.6f);
  bool tall = h.choose.Chance(0.4f);  // French windows
  uint32_t trim = style == 3 ? Blend(h.wall, kTrim, 0.75f) : kTrim;
  h.Walls();
  h.Band(0, 0.75f, 0.1f, kStone);
  h.Band(h.ground - 0.24f, 0.24f, 0.14f, trim);
  h.Corners(Blend(h.wall, kTrim, 0.55f), h.ground);
  // Within the callback x runs along the wall and z points out of it, so the same code serves all
  // sides.
  h.ForEachWall(2.75f, [&](const Wall& wall) {
    for (int floor = 0; floor < h.order.floors; ++floor) {
      for (int i = 0; i < wall.columns; ++i) {
        float x = wall.At(i);
        if (floor == 0) {
          // With five columns the door is in column 2, the middle one; with four it is also in
          // column 2, the first of the right half.
          if (wall.IsFront() && i == wall.columns / 2) {
            h.Door(x, 1.2f, 2.5f, h.accent == kTrim ? kGreen : h.accent);
          } else {
            h.Window(x, 1.2f, 1.25f, 1.8f, {.trim = trim});
          }
          continue;
        }
        WindowLook look{.shutters = shutters ? h.accent : 0, .trim = trim};
        // Balconies go on odd floors of the even-numbered sides, in the middle column, and need a
        // wall of at least three columns.
        bool balcony =
            balconies && wall.columns >= 3 && i == wall.columns / 2 && floor % 2 == 1 && !(wall.side & 1);
        // A fixed pattern instead of a draw. On side 0, floor 1 has flowers in column 5 and floor
        // 2 in column 3, of kinds 2 and 1.
        if (!balcony && (i + floor * 2 + wall.side) % 6 == 1) look.flowers = 1 + (floor & 1);
        float y = h.Floor(floor);
        if (balcony) {
          h.Window(x, y + 0.2f, 1.25f, 2.3f, look);
          h.Balcony(x, y + 0.12f, 2.5f);
        } else {
          // French windows start lower but end at nearly the same height: 2.5 m above the floor
          // against 2.45 m.
          h.Window(x, y + (tall ? 0.45f : 0.75f), 1.15f, tall ? 2.05f : 1.7f, look);
        }
      }
    }
    if (wall.IsFront()) h.Pipe(wall.length / 2 - 0.75f);
  });
  h.Cornice(style != 4);
  switch (style) {
    case 0:
      h.HipRoof(2.7f);
      h.Dormers(2.7f);
      break;
    case 1: {
      // A mansard is two pieces: a steep lower roof that narrows only to 0.86 and 0.84 of its
      // size, and a flatter, darker cap over it.
      h.HipRoof(2.3f, 0.1f, {0.86f, 0.84f});
      h.Dormers(2.3f);
      h.b.Paint(Blend(h.roof, kDark, 0.15f));
      h.RoofBox({0, h.Top() + 3, 0}, {h.width * 0.9f, 0.9f, h.depth * 0.88f}, 0.06f, {0.5f, 0.5f});
      break;
    }
    case 2:
      h.GableRoof(h.width * 0.34f, 0.35f, false);
      break;
    case 3:
      h.FlatRoof();
      // Leaves the function, not just the switch, so a flat roof has no chimney.
      return;
    default:
      h.GableRoof(3, 0.45f);
      break;
  }
  h.Chimney({h.width * 0.28f, h.Top() + 1, -h.depth * 0.16f}, 3);
}

void Flats(House& h) {
  // modern decides most of the look: bands at each floor, coloured strips and balconies in the
  // accent, against one band, corners and windows with a cross.
  bool modern = h.choose.Chance(0.5f), laundry = h.choose.Chance(0.5f);
  uint32_t band = Blend(h.wall, kTrim, 0.6f), second = Blend(h.wall, h.accent, 0.35f);
  h.Walls();
  h.Band(0, 0.8f, 0.1f, kStone);
  if (modern) {
    for (int floor = 1; floor < h.order.floors; ++floor) h.Band(h.Floor(floor) - 0.1f, 0.2f, 0.08f, band);
  } else {
    h.Band(h.ground - 0.2f, 0.2f, 0.12f, band);
    h.Corners(band, 0.8f);
  }
  h.ForEachWall(3.1f, [&](const Wall& wall) {
    if (modern && !(wall.side & 1)) {  // a coloured strip holds the balconies together
      h.b.Paint(second);
      // Columns 1, 4, 7 and so on, the same ones that get balconies below. Change both together,
      // or the strips no longer run behind them.
      for (int i = 1; i < wall.columns; i += 3) {
        h.b.Bar({wall.At(i), (h.ground + h.Top()) / 2, 0.04f},
                {wall.step * 0.94f, h.Top() - h.ground - 0.3f, 0.08f});
      }
    }
    for (int floor = 0; floor < h.order.floors; ++floor) {
      float y = h.Floor(floor);
      for (int i = 0; i < wall.columns; ++i) {
        float x = wall.At(i);
        // The door comes first in this chain, and balconies need floor > 0, so the rest of the
        // ground floor gets plain windows even in the balcony columns.
        if (floor == 0 && wall.IsFront() && i == wall.columns / 2) {
          h.Door(x, 1.7f, 2.5f, h.accent == kTrim ? kGreen : h.accent);
          h.b.Paint(h.accent);
          h.Box({x, 3.3f, 0.7f}, {3, 0.16f, 1.4f}, 0.04f);
        } else if (floor > 0 && !(wall.side & 1) && i % 3 == 1) {
          // The strip stands 0.08 m out from the wall; window and balcony move forward by as much,
          // or the strip would cover the window.
          float out = modern ? 0.08f : 0;
          auto forward = h.b.At({0, 0, out}, 0);
          h.Window(x, y + 0.2f, 1.9f, 2.2f, {.trim = kTrim});
          h.Balcony(x, y + 0.12f, 2.7f, modern ? h.accent : kDark, modern);
          // Washing hangs on few balconies: on floor 1 the first is at column 4, on floor 4 at
          // column 1.
          if (laundry && h.IsNear() && (floor + i) % 4 == 1) {
            for (int k = 0; k < 4; ++k) {
              h.b.Paint(k == 1 ? kTrim : kBright[(k + floor) % 4]);
              float left = x - 1 + 0.5f * float(k);
              // The lower corners hang at unequal heights and a little further out than the upper
              // ones, so the cloth doesn't look like a board.
              h.b.Sheet({left, y + 1, 1.06f}, {left + 0.4f, y + 1, 1.06f}, {left + 0.42f, y + 0.35f, 1.12f},
                        {left, y + 0.3f, 1.1f});
            }
          }
        } else {
          h.Window(x, y + (floor ? 0.75f : 1.2f), modern ? 1.6f : 1.25f, 1.6f, {.cross = !modern});
          // Scattered by arithmetic, without a draw: on side 1, floor 1, column 2 gives 14 + 5 + 1
          // = 20, and 20 % 9 is 2.
          if (h.IsNear() && floor > 0 && (i * 7 + floor * 5 + wall.side) % 9 == 2) {  // cooling
            h.b.Paint(0xE3DACA);
            h.b.Bar({x + 0.35f, y + 0.4f, 0.2f}, {0.8f, 0.5f, 0.4f});
            h.b.Paint(kMetal);
            // The grille lies 0.005 m before the front of the box, so the two faces don't fight
            // for the same depth.
            h.b.Panel({x + 0.1f, y + 0.23f, 0.405f}, {0.34f, 0, 0}, {0, 0.34f, 0}, {0, 0, 1});
          }
        }
      }
    }
  });
  h.Cornice(false);
  h.FlatRoof();
}

// Posts, a roof and a step in front of the door.
void Porch(House& h, float width, float height) {
  // The roof starts 0.1 m inside the wall so that no slit shows, and its underside rests on the
  // posts at exactly height.
  float z = h.depth / 2;
  h.b.Paint(kStone);
  h.Box({0, 0.08f, z + 0.9f}, {width, 0.16f, 1.8f}, 0.03f);
  h.b.Paint(h.roof);
  h.Box({0, height + 0.2f, z + 0.95f}, {width + 0.3f, 0.4f, 2.1f}, 0.05f, {0.9f, 0.75f});
  // The roof is touched on the layer of awnings, apart from the posts. Those are touched even when
  // they are too far away to be drawn.
  h.Touch({0, height + 0.2f, z + 0.95f}, {width + 0.3f, 0.4f, 2.1f}, PartLayer::Awnings);
  for (float side : {-1.0f, 1.0f}) {
    Vec3 post(side * (width / 2 - 0.15f), height / 2, z + 1.65f);
    h.b.Paint(kTrim);
    if (!h.IsFar()) h.Box(post, {0.2f, height, 0.2f}, 0.03f);
    h.Touch(post, {0.2f, height, 0.2f});
  }
}

void Villa(House& h) {
  int style = h.choose.Range(0, 3);
  // Set before anything is built, since the walls, bands and floors that follow depend on them.
  h.ground = 3.3f, h.storey = 3;
  h.Walls();
  h.Band(0, 0.55f, 0.1f, kStone);
  if (h.order.floors > 1) h.Band(h.ground - 0.15f, 0.2f, 0.08f, kTrim);
  h.ForEachWall(3, [&](const Wall& wall) {
    for (int floor = 0; floor < h.order.floors; ++floor) {
      for (int i = 0; i < wall.columns; ++i) {
        float x = wall.At(i), y = h.Floor(floor);
        bool middle = i == wall.columns / 2;
        if (wall.IsFront() && middle && floor == 0) {
          h.Door(x, 1.2f, 2.3f, h.accent == kTrim ? kGreen : h.accent);
        } else if (wall.IsFront() && middle && style != 1) {
          // The door has taken this column on the ground floor, so this is about the floors above
          // it. Style 1 has ordinary windows here, and only style 0 adds a balcony.
          h.Window(x, y + 0.3f, 1.7f, 2, {});
          if (style == 0) h.Balcony(x, y + 0.2f, 2.8f, kTrim);
        } else {
          // Style 2 goes without shutters, as does a house whose accent is the trim colour.
          // Flowers stay on the ground floor, front and back, and alternate between kinds 1 and 2.
          h.Window(x, y + (floor ? 0.7f : 0.95f), 1.35f, 1.5f,
                   {.shutters = style == 2 || h.accent == kTrim ? 0 : h.accent,
                    .flowers = floor == 0 && !(wall.side & 1) ? 1 + i % 2 : 0});
        }
      }
    }
  });
  h.b.Paint(kTrim);
  h.Box({0, h.Top() + 0.15f, 0}, {h.width + 0.5f, 0.3f, h.depth + 0.5f}, 0.06f);
  // The porch roof ends at 2.85 + 0.4 = 3.25 m, just below the 3.3 m of the ground storey, and so
  // leaves the windows above free.
  Porch(h, 3.4f, 2.85f);
  if (style == 1) {
    h.GableRoof(h.depth * 0.32f, 0.6f);
  } else {
    h.HipRoof(2.3f, 0.7f, {0.3f, 0.25f});
  }
  h.Chimney({h.width * 0.26f, h.Top() + 0.6f, -h.depth * 0.12f}, 2.6f);
}

// Hangs on a wall: the sun over the sea, in this colour.
void SeaPicture(House& h, uint32_t sky) {
  constexpr float kWidth = 0.8f, kHeight = 1, kLow = 1.45f;  // m
  h.b.Paint(kDarkWood);
  // The layers are told apart by depth alone: frame up to 0.04, sky at 0.045, the flattened sun on
  // it, sea at 0.055. The sun's centre is 0.04 m above the sea's edge, so the sea hides its lower
  // part.
  h.b.Bar({0, kLow + kHeight / 2, 0.02f}, {kWidth + 0.1f, kHeight + 0.1f, 0.04f});
  h.b.Paint(sky);
  h.b.Panel({-kWidth / 2, kLow, 0.045f}, {kWidth, 0, 0}, {0, kHeight, 0}, {0, 0, 1});
  h.b.Paint(0xFFE2A0);
  h.b.Ball({0, kLow + kHeight * 0.42f, 0.045f}, {0.2f, 0.2f, 0.004f}, 10);
  h.b.Paint(0x1E6F9F);
  h.b.Panel({-kWidth / 2, kLow, 0.055f}, {kWidth, 0, 0}, {0, kHeight * 0.38f, 0}, {0, 0, 1});
}

// Its ground floor is one room, which can be walked into.
void Home(House& h) {
  h.ground = 4.1f;
  float front = h.depth / 2;
  float ceiling = h.ground - 0.2f;
  // Takes the place of h.Walls(), which the other houses here use: the ground floor has to stay
  // hollow.
  WalkInWalls(h, {h.width, h.depth}, ceiling);
  // One solid block from the ceiling to the top, so nobody can go upstairs. It is 0.02 m short at
  // both ends: with a ceiling at 3.9 m it starts at 3.92 m.
  Vec3 upstairs(0, (ceiling + h.Top()) / 2, 0), upstairsSize(h.width, h.Top() - ceiling - 0.04f, h.depth);
  h.b.Paint(h.wall, h.IsFar() ? Surface::FarWindows : Surface::Matte);
  h.Box(upstairs, upstairsSize, 0);
  h.Touch(upstairs, upstairsSize);
  h.LeaveGroundLit();
  for (float x : {-h.width / 4, h.width / 4}) h.Light({x, ceiling, 0}, kLampLight, 0.5f, 6);
  h.Band(h.ground - 0.2f, 0.22f, 0.1f, kTrim);
  h.Corners(Blend(h.wall, kTrim, 0.6f), 0.6f, 0.5f);
  h.ForEachWall(3.1f, [&](const Wall& wall) {
    for (int floor = 0; floor < h.order.floors; ++floor) {
      for (int i = 0; i < wall.columns; ++i) {
        float x = wall.At(i), y = h.Floor(floor);
        bool middle = wall.IsFront() && i == wall.columns / 2;
        // No h.Door here, because WalkInWalls has already left the opening; this column only gets
        // the lamp over it.
        if (middle && floor == 0) {
          h.b.Paint(0xFFE2A0, Surface::Lamp);
          h.b.Ball({x, 3.05f, 0.2f}, {0.12f, 0.14f, 0.12f}, 6);
          h.Light({x, 2.3f, 0.5f}, kLampLight, 0.5f, 2.2f);
          h.Glow({x, 3.05f, 0.3f}, kWarm, 0.4f, 0.9f);
        } else if (middle) {
          h.Window(x, y + 0.2f, 2.4f, 2.2f, {});
        } else {
          constexpr int kBack = 2;  // there stand the shelves and the kitchen
          if (floor == 0 && h.IsNear() && wall.side != kBack) {
            // Set on the inner face of the wall and turned round, so the window faces the room.
            // The placement ends with this block, and the outer window below is drawn from outside
            // again.
            auto inside = h.b.At({x, 0, -kWalkInWall}, 180);
            h.Window(0, 1.1f, 1.4f, 1.7f, {.fromInside = true});
          }
          // Pictures hang between the first two and the last two columns. On a front of three
          // columns the second spot is the middle one, which went to the lamp, so only one hangs
          // there.
          if (floor == 0 && h.IsNear() && wall.side != kBack && (i == 0 || i == wall.columns - 2)) {
            auto between = h.b.At({x + wall.step / 2, 0, -kWalkInWall}, 180);
            SeaPicture(h, kBright[(i + wall.side) % 4]);
          }
          h.Window(x, y + (floor ? 0.75f : 1.1f), 1.4f, 1.7f,
                   {.shutters = h.accent, .flowers = wall.IsFront() ? 1 + (i + floor) % 2 : 0});
        }
      }
    }
    if (wall.IsFront()) h.Balcony(0, h.ground, 4.6f, kTrim);
  });
  for (float side : {-1.0f, 1.0f}) {  // one passes between them and the wall
    // The posts under the balcony leave 0.84 m to the wall. They are drawn and touched at any
    // distance.
    Vec3 post(side * 2, h.ground / 2 - 0.1f, front + 0.92f), size(0.16f, h.ground - 0.2f, 0.16f);
    h.b.Paint(kTrim);
    h.Box(post, size, 0.03f);
    h.Touch(post, size);
  }
  if (h.IsNear()) {
    h.b.Paint(0xE4572E, Surface::Paint);
    // Only drawn, and only near: neither the box nor its post is touched.
    h.b.Box({3.2f, 1.15f, front + 1.5f}, {0.3f, 0.3f, 0.5f}, 0.05f);
    h.b.Paint(kDarkWood);
    h.b.Bar({3.2f, 0.5f, front + 1.5f}, {0.1f, 1, 0.1f});
  }
  h.b.Paint(kTrim);
  h.Box({0, h.Top() + 0.15f, 0}, {h.width + 0.6f, 0.3f, h.depth + 0.6f}, 0.06f);
  h.HipRoof(3, 0.7f, {0.45f, 0.3f});
  h.Dormers(2);
  h.Chimney({h.width * 0.3f, h.Top() + 0.8f, -h.depth * 0.15f}, 3);
}

WORLD_HOUSE("TownHouse", TownHouse);
WORLD_HOUSE("Flats", Flats);
WORLD_HOUSE("Villa", Villa);
WORLD_HOUSE("Home", Home);

}  // namespace
}  // namespace world
