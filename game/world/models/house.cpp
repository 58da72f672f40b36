/*
 * Supplies the pieces from which a recipe puts a building together, and notes which of them are
 * solid. Build runs the recipe for each level of detail, and all runs fill the same Part. Pieces
 * on a wall are given in that wall's own frame, with x along it, y up and z outwards from its
 * face, while roofs start from Top(). Paint holds for whatever is drawn next, so the methods set
 * it before each change of material. Colliders are recorded in the far level only, so a Touch has
 * to come before any early return for that level.
 */
#include "game/world/models/house.h"
#include "game/world/models/wares.h"

namespace world {

// Awning draws by these and TouchAwning builds its box from them, so that what one sees and what
// one hits stay together.
constexpr float kAwningReach = 1.5f, kAwningDrop = 0.62f, kAwningHem = 0.3f;  // m, out from the wall and down

House::House(const BuildingOrder& order, Part& part, int level)
    : Draft(part, level, order.seed),
      order(order),
      width(order.size.x),
      depth(order.size.y),
      wall(Rgb(order.wall)),
      roof(Rgb(order.roof)),
      accent(Rgb(order.accent)),
      neon(Rgb(order.neon)),
      _windows(order.seed | 1) {}

Part House::Build(const BuildingOrder& order, void (*recipe)(House&)) {
  Part part;
  // An order for the far view alone skips the finer levels and leaves them empty. The far level is
  // made in both cases, because the colliders come from it.
  for (int level = order.farOnly ? kFar : kNear; level <= kFar; ++level) {
    House house(order, part, level);
    recipe(house);
    part.levels[level] = house.b.Take();
  }
  return part;
}

// --- body ---

void House::Walls(float bevel, uint32_t color) {
  float top = Top();
  // A colour of 0 stands for the house's own. From afar the windows are no shapes but part of the
  // surface, and the seed gives each house its own number from 0 to 249.
  b.Paint(color ? color : wall, IsFar() ? Surface::FarWindows : Surface::Matte,
          IsFar() ? int(order.seed % 250) : 0);
  Box({0, top / 2, 0}, {width, top, depth}, bevel);
  // A point that stays where it is shows that the builder has not been moved or turned. Only then
  // do these measures hold in the part's own axes. The bevel is taken off at both ends: 10 m with
  // a bevel of 0.1 m gives 9.8 m.
  if (b.Place().Point(Vec3::One()) == Vec3::One())
    _part.solidWalls = Vec3(width, top, depth) - Vec3::One() * (2 * bevel);
  bool big = order.floors >= 6 || width > 24;
  Touch({0, top / 2, 0}, {width, top, depth},
        big ? PartLayer::ImportantBuildings : PartLayer::SecondaryBuildings);
}

void House::Band(float y, float height, float out, uint32_t color) {
  if (IsFar()) return;
  // At the middle level a band that is flush or nearly so is pushed out by at least kApart, or it
  // would flicker against the wall.
  if (!IsNear()) out = std::max(out, kApart);
  b.Paint(color);
  // The bevel stays below a third of the height, so that thin bands keep a flat face.
  Box({0, y + height / 2, 0}, {width + 2 * out, height, depth + 2 * out}, std::min(0.08f, height * 0.3f));
}

void House::Corners(uint32_t color, float from, float size) {
  if (IsFar()) return;
  b.Paint(color);
  float height = Top() - from;
  for (int i = 0; i < 4; ++i) {
    // The two low bits of i pick the corner. The post is set in by 0.36 of its size, so 0.14 of it
    // stands out from both walls.
    Vec3 at((i & 1 ? 1.0f : -1.0f) * (width / 2 - size * 0.36f), from + height / 2,
            (i & 2 ? 1.0f : -1.0f) * (depth / 2 - size * 0.36f));
    Box(at, {size, height, size}, 0.05f);
  }
}

void House::Cornice(bool teeth) {
  float top = Top();
  // The teeth are too small to draw beyond the near level.
  if (IsNear() && teeth) {
    ForEachWall(1.25f, [&](const Wall& wall) {
      b.Paint(kTrim);
      for (int i = 0; i < wall.columns; ++i) b.Bar({wall.At(i), top - 0.32f, 0.13f}, {0.2f, 0.32f, 0.26f});
    });
  }
  Band(top - 0.18f, 0.26f, 0.22f, kTrim);
  b.Paint(kTrim);
  Box({0, top + 0.2f, 0}, {width + 0.8f, 0.26f, depth + 0.8f}, 0.07f);
}

Wall House::WallOf(int side, float spacing) const {
  Wall wall;
  wall.side = side;
  wall.length = side & 1 ? depth : width;
  // Leaves 0.4 m free at either end of the wall.
  float usable = wall.length - 0.8f;
  wall.columns = std::max(1, int(usable / spacing));
  // The door stands in the middle, so the front has an odd number of columns.
  if (side == 0 && wall.columns % 2 == 0)
    wall.columns += usable / float(wall.columns + 1) > spacing * 0.82f ? 1 : -1;
  // The step is stretched to fill the wall. At 10 m and a spacing of 2, 9.2 m are usable and give
  // 4 columns; the front takes 5, as their 1.84 m is more than 1.64. At 8.9 m a fifth would leave
  // only 1.62 m, so it takes 3 at 2.7 m.
  wall.step = usable / float(wall.columns);
  return wall;
}

int House::Variation() {
  // Each call moves the sequence on, so a window added early in a recipe changes the numbers of
  // all later ones. The upper bits are used because the low bits of such a generator repeat after
  // a few steps.
  _windows = _windows * 1664525u + 1013904223u;
  return int(_windows >> 16) % 250;
}

// --- on a wall ---

// A flat ring with outer edges. What lies behind it reaches under it, so that it needs no inner edges.
void House::Frame(float x, float y, float w, float h, float border, float out) {
  // x is the middle of the opening and y its lower edge; the border lies outside w and h.
  float x0 = x - w / 2, x1 = x + w / 2, y1 = y + h, o = border;
  Vec3 front(0, 0, 1);
  uint32_t inner[4], outer[4];
  const Vec2 corners[4] = {{x0, y}, {x1, y}, {x1, y1}, {x0, y1}};
  const Vec2 away[4] = {{-o, -o}, {o, -o}, {o, o}, {-o, o}};
  for (int i = 0; i < 4; ++i) {
    inner[i] = b.Point({corners[i].x, corners[i].y, out}, front);
    outer[i] = b.Point({corners[i].x + away[i].x, corners[i].y + away[i].y, out}, front);
  }
  // The & 3 leads from the last corner back to the first and closes the ring.
  for (int i = 0; i < 4; ++i) b.Quad(inner[i], inner[(i + 1) & 3], outer[(i + 1) & 3], outer[i]);
  // Left, right and top edges; the underside gets none.
  b.Panel({x0 - o, y - o, 0}, {0, 0, out}, {0, h + 2 * o, 0}, {-1, 0, 0});
  b.Panel({x1 + o, y - o, 0}, {0, 0, out}, {0, h + 2 * o, 0}, {1, 0, 0});
  b.Panel({x0 - o, y1 + o, 0}, {w + 2 * o, 0, 0}, {0, 0, out}, {0, 1, 0});
}

void House::Glass(float x, float y, float w, float h, float out, bool mayBeLit) {
  constexpr int kNeverLit = 255;
  // Drawn even when the pane stays dark, so that the panes after it keep their numbers. Near and
  // middle levels call this once per window, which gives a window the same number in both.
  int variation = Variation();
  // Variation stays below 250, so 255 cannot come up by chance.
  b.Paint(kGlass, Surface::Glass, mayBeLit ? variation : kNeverLit);
  b.Panel({x - w / 2, y, IsNear() ? out : std::max(out, kApart)}, {w, 0, 0}, {0, h, 0}, {0, 0, 1});
}

void House::Window(float x, float y, float w, float h, const WindowLook& look) {
  if (IsFar()) return;
  if (!IsNear()) {
    b.Paint(look.trim);
    // At the middle level the window is flat layers, trim at kApart and glass at twice that, so
    // that neither shares a plane with the wall or the other.
    b.Panel({x - w / 2 - 0.1f, y - 0.14f, kApart}, {w + 0.2f, 0, 0}, {0, h + 0.26f, 0}, {0, 0, 1});
    if (look.shutters) {
      b.Paint(look.shutters);
      // Each number is the left edge of a shutter. For w = 1 they start at x - 1.06 and x + 0.6,
      // and both end or begin right at the trim.
      for (float from : {x - w * 0.96f - 0.1f, x + w / 2 + 0.1f})
        b.Panel({from, y, kApart}, {w * 0.46f, 0, 0}, {0, h, 0}, {0, 0, 1});
    }
    Glass(x, y, w, h, 2 * kApart, !look.fromInside);
    return;
  }
  // The pane is wider than the opening by 5 cm a side, and the frame's border of 9 cm hides its
  // edge.
  Glass(x, y - 0.02f, w + 0.1f, h + 0.08f, 0.03f, !look.fromInside);
  b.Paint(look.trim);
  Frame(x, y, w, h, 0.09f, 0.11f);
  b.Bar({x, y - 0.08f, 0.12f}, {w + 0.38f, 0.12f, 0.24f});
  if (look.cross) {
    b.Panel({x - 0.03f, y, 0.06f}, {0.06f, 0, 0}, {0, h, 0}, {0, 0, 1});
    // Half a centimetre in front of the upright bar, so that the two do not flicker where they
    // cross.
    b.Panel({x - w / 2, y + h * 0.62f, 0.065f}, {w, 0, 0}, {0, 0.055f, 0}, {0, 0, 1});
  }
  if (look.shutters) {
    float leaf = w * 0.46f;
    for (float side : {-1.0f, 1.0f}) {
      // The 0.12 m clears the frame's border of 0.09 m.
      float middle = x + side * (w / 2 + 0.12f + leaf / 2);
      b.Paint(look.shutters);
      b.Bar({middle, y + h / 2, 0.035f}, {leaf, h + 0.06f, 0.07f});
      b.Paint(Blend(look.shutters, kDark, 0.22f));
      for (float part : {0.08f, 0.54f}) {
        // The two fields cover 0.08 to 0.46 and 0.54 to 0.92 of the height, 5 mm in front of the
        // leaf.
        b.Panel({middle - leaf * 0.34f, y + h * part, 0.075f}, {leaf * 0.68f, 0, 0}, {0, h * 0.38f, 0},
                {0, 0, 1});
      }
    }
  }
  if (look.flowers) {
    b.Paint(0x8C4A3B);
    b.Bar({x, y + 0.08f, 0.3f}, {w + 0.1f, 0.22f, 0.26f});
    b.Paint(kLeaves[0], Surface::Leaf);
    for (float side : {-0.27f, 0.27f}) {
      b.Blob({x + w * side, y + 0.22f, 0.3f}, {w * 0.29f, 0.15f, 0.17f}, 0, 0.1f, 0.3f);
    }
    // Any number but 0 plants the box: 1 gives red blossoms, others pink.
    b.Paint(look.flowers == 1 ? 0xE4572E : 0xF08CA0, Surface::Leaf);
    for (int i = 0; i < 5; ++i) {
      float side = i & 1 ? 1.0f : -1.0f;
      // Five blossoms, each in the middle of its fifth of the width, take turns between a lower
      // place in front and a higher one behind.
      b.Blob({x - w / 2 + w * (float(i) + 0.5f) / 5, y + 0.31f - side * 0.02f, 0.33f + side * 0.06f},
             {0.095f, 0.08f, 0.09f}, 0, 0.1f, 0.3f);
    }
  }
}

void House::Door(float x, float w, float h, uint32_t color, bool lamp) {
  if (IsFar()) return;
  b.Paint(kTrim);
  if (!IsNear()) {
    // Trim and leaf lie one kApart apart, so that the leaf covers the trim and leaves only its
    // border to see.
    b.Panel({x - w / 2 - 0.18f, 0, 2 * kApart}, {w + 0.36f, 0, 0}, {0, h + 0.2f, 0}, {0, 0, 1});
    b.Paint(color);
    b.Panel({x - w / 2, 0, 3 * kApart}, {w, 0, 0}, {0, h, 0}, {0, 0, 1});
    return;
  }
  Frame(x, 0.1f, w, h, 0.18f, 0.2f);
  b.Paint(color);
  b.Panel({x - w / 2 - 0.05f, 0.1f, 0.16f}, {w + 0.1f, 0, 0}, {0, h + 0.05f, 0},
          {0, 0, 1});                   // before any base
  b.Paint(Blend(color, kDark, 0.14f));  // in the door's own colour only its edge would show, as a broken line
  b.Bar({x, h * 0.27f, 0.16f}, {w * 0.64f, h * 0.3f, 0.06f});
  b.Paint(kGlass, Surface::Glass, 90);
  b.Panel({x - w * 0.31f, h * 0.5f, 0.18f}, {w * 0.62f, 0, 0}, {0, h * 0.42f, 0}, {0, 0, 1});
  b.Paint(0xFFC531, Surface::Paint);
  b.Ball({x + w * 0.4f, h * 0.45f, 0.21f}, {0.05f, 0.05f, 0.05f}, 6);
  b.Paint(kStone);
  b.Box({x, 0.05f, 0.45f}, {w + 0.7f, 0.14f, 0.9f}, 0.03f);
  if (!lamp) return;
  b.Paint(0xFFE2A0, Surface::Lamp);
  b.Ball({x, h + 0.55f, 0.24f}, {0.12f, 0.14f, 0.12f}, 6);
  Light({x, h - 0.2f, 0.5f}, kLampLight, 0.5f, 2.2f);
  Glow({x, h + 0.55f, 0.3f}, kWarm, 0.4f, 0.9f);
}

void House::ShopFront(const Wall& wall, float paneWidth, bool door) {
  if (IsFar()) return;
  float usable = wall.length - 0.9f;
  int panes = std::max(1, int(usable / paneWidth));
  // With a door the number of panes has to be odd, so that one of them is in the middle: of 5
  // panes it is number 2, whose x is 0.
  if (door && panes % 2 == 0) ++panes;
  float step = usable / float(panes);
  for (int i = 0; i < panes; ++i) {
    float x = (float(i) + 0.5f - float(panes) / 2) * step;
    if (door && i == panes / 2) {
      if (IsNear()) {  // glass beside the door
        b.Paint(kGlass, Surface::ShopGlass, int(Wares::None));
        b.Panel({x - step * 0.45f, 0.2f, 0.05f}, {step * 0.9f, 0, 0}, {0, 2.75f, 0}, {0, 0, 1});
      }
      Door(x, 1.25f, 2.45f, accent, false);
    } else {
      // Two things go into one number: a random part from 0 to 27, times kWaresCount, plus the
      // kind of wares. Dividing by kWaresCount gives back the first, the remainder the second.
      b.Paint(kGlass, Surface::ShopGlass, Variation() % 28 * kWaresCount + int(WaresOf(order.sign)));
      b.Panel({x - step * 0.45f, 0.78f, 0.12f}, {step * 0.9f, 0, 0}, {0, 2.15f, 0}, {0, 0, 1});
      if (IsNear()) {
        b.Paint(kTrim);
        b.Bar({x, 0.76f, 0.17f}, {step * 0.98f, 0.1f, 0.32f});
      }
    }
    Light({x, 1.5f, 1.3f}, 0xFFA850, 0.6f, 2.2f);
    Glow({x, 1.9f, 0.2f}, 0xFF9438, 0.45f, 0, true);
  }
  b.Paint(kTrim);
  // One post more than there are panes, so that both ends get one.
  for (int i = 0; i <= panes; ++i) {
    float x = (float(i) - float(panes) / 2) * step;
    if (IsNear()) b.Bar({x, 1.8f, 0.13f}, {0.16f, 2.5f, 0.24f});
  }
  if (IsNear()) b.Bar({0, 3.0f, 0.12f}, {usable, 0.14f, 0.22f});
}

void House::Awning(float x0, float x1, float y, uint32_t first, uint32_t second) {
  if (IsFar()) return;
  constexpr float reach = kAwningReach, drop = kAwningDrop, hem = kAwningHem;
  if (!IsNear()) {
    b.Paint(Blend(first, second, 0.3f));
    b.Sheet({x0, y, 0.05f}, {x1, y, 0.05f}, {x1, y - drop, reach}, {x0, y - drop, reach});
    return;
  }
  // Stripes are about 0.7 m wide and fill the length exactly: 5 m gives 7 of 0.71 m. There are at
  // least three.
  int stripes = std::max(3, int((x1 - x0) / 0.7f));
  float w = (x1 - x0) / float(stripes);
  for (int i = 0; i < stripes; ++i) {
    b.Paint(i & 1 ? second : first);
    float x = x0 + float(i) * w;
    b.Sheet({x, y, 0.05f}, {x + w, y, 0.05f}, {x + w, y - drop, reach}, {x, y - drop, reach});
    // The hem hangs in a round tongue.
    for (float side : {1.0f, -1.0f}) {
      // The tongue is made twice, facing out and facing in, with 4 mm to either side, so that it
      // can be seen from below the awning as well.
      Vec3 n(0, 0, side);
      float z = reach + 0.004f * side, low = y - drop;
      // Five points make the tongue: straight down for 0.6 of the hem, then to a tip in the middle
      // at its full length.
      uint32_t a = b.Point({x, low, z}, n), c = b.Point({x + w, low, z}, n),
               d = b.Point({x + w, low - hem * 0.6f, z}, n);
      uint32_t e = b.Point({x + w / 2, low - hem, z}, n), f = b.Point({x, low - hem * 0.6f, z}, n);
      b.Quad(a, c, d, f);
      b.Triangle(f, d, e);
    }
  }
  b.Paint(first);
  // The cheeks at both ends are triangles; the last point is given twice because a sheet takes
  // four.
  for (float x : {x0, x1})
    b.Sheet({x, y, 0.05f}, {x, y - drop, reach}, {x, y - drop, 0.05f}, {x, y - drop, 0.05f});
}

void House::TouchAwnings(float y) {
  // Sides 0, 1 and 3 only; the back gets no collider. The length is 0.7 m less than the wall.
  for (int side : {0, 1, 3}) TouchAwning(side, (side & 1 ? depth : width) - 0.7f, y);
}

void House::TouchAwning(int side, float length, float y) {
  // One bit per side, so 0b0010 leaves only side 1 open.
  if (!(order.openSides >> side & 1)) return;
  constexpr float kHeight = kAwningDrop + kAwningHem;
  float out = (side & 1 ? width : depth) / 2;
  // Moves the builder to the middle of that wall and turns it to face outwards, so that the box
  // can be given in the wall's frame.
  auto place = b.At(Quat::Yaw(float(side) * 90) * Vec3(0, 0, out), float(side) * 90);
  // The box hangs down from y by drop and hem together, 0.92 m, and reaches 1.5 m out.
  Touch({0, y - kHeight / 2, kAwningReach / 2}, {length, kHeight, kAwningReach}, PartLayer::Awnings);
}

void House::Balcony(float x, float y, float w, uint32_t rail, bool solid) {
  if (IsFar()) return;
  b.Paint(kTrim);
  b.Bar({x, y - 0.08f, 0.5f}, {w, 0.16f, 1});
  b.Paint(rail);
  if (!IsNear() || solid) {
    // A solid parapet is a sheet from the floor up. An open railing at the middle level keeps only
    // the strip of its handrail, from 0.86 to 0.94 m.
    float low = solid ? 0.05f : 0.86f;
    b.Sheet({x - w / 2, y + low, 0.98f}, {x + w / 2, y + low, 0.98f}, {x + w / 2, y + 0.94f, 0.98f},
            {x - w / 2, y + 0.94f, 0.98f});
    for (float side : {x - w / 2, x + w / 2})
      b.Sheet({side, y + low, 0}, {side, y + low, 0.98f}, {side, y + 0.94f, 0.98f}, {side, y + 0.94f, 0});
    return;
  }
  // For w = 3.2 this gives 10 gaps and so 11 bars, 0.31 m apart. It needs a w of at least 0.3 m,
  // since the loop divides by the number of gaps.
  int bars = int(w / 0.3f);
  for (int i = 0; i <= bars; ++i) {
    float at = x + (float(i) / float(bars) - 0.5f) * (w - 0.1f);
    b.Sheet({at - 0.02f, y, 0.95f}, {at + 0.02f, y, 0.95f}, {at + 0.02f, y + 0.9f, 0.95f},
            {at - 0.02f, y + 0.9f, 0.95f});
  }
  for (float side : {-1.0f, 1.0f}) {
    float at = x + side * (w / 2 - 0.05f);
    b.Sheet({at, y, 0.46f}, {at, y, 0.5f}, {at, y + 0.9f, 0.5f}, {at, y + 0.9f, 0.46f});
    b.Bar({at, y + 0.93f, 0.48f}, {0.06f, 0.07f, 0.96f});
  }
  b.Bar({x, y + 0.93f, 0.95f}, {w, 0.07f, 0.07f});
}

void House::Lettering(const std::string& text, float x, float y, float height, uint32_t color,
                      Surface surface, float out) {
  if (IsFar() || text.empty()) return;
  auto place = b.At({x, y, out}, 0);
  b.Paint(color, surface);
  b.Letters(text, height, height * (IsNear() ? 0.085f : 0.1f), IsNear() ? 4 : 0);
}

void House::Sign(float x, float y, float height, uint32_t color, float out) {
  if (order.sign.empty()) return;
  Lettering(order.sign, x, y, height, color, Surface::Neon, out);
  float length = MeshBuilder::LettersWidth(order.sign, height);
  // One glow for every 1.6 letter heights, spread evenly. A sign 9 m long and 1 m high gets 5, 1.8
  // m apart; each is 2.6 m in size, so they run together into one band.
  int glows = std::max(1, int(length / (height * 1.6f)));
  for (int i = 0; i < glows; ++i) {
    float at = x + (float(i) + 0.5f - float(glows) / 2) * length / float(glows);
    Glow({at, y + height / 2, out + 0.1f}, color, height > 1 ? 0.36f : 0.22f, height * 2.6f);
  }
  // Only a sign lower than 6 m throws light on the pavement.
  if (y < 6) Light({x, 1.5f, 1.6f}, color, 0.5f, 3.2f);
}

void House::Pipe(float x) {
  if (!IsNear()) return;
  b.Paint(Blend(wall, kMetal, 0.45f));
  b.Rod({x, 0.1f, 0.12f}, {x, Top() - 0.3f, 0.12f}, 0.06f, 0.06f, 5);
}

// --- roofs ---

void House::FlatRoof(bool things) {
  float top = Top() + 0.3f;
  // The box reaches from 0.05 m below the top of the walls to 0.35 m above it, which is exactly
  // the height of the floor drawn below.
  Touch({0, top - 0.15f, 0}, {width, 0.4f, depth}, PartLayer::Roofs);
  b.Paint(IsFar() ? kRoofFlat : kTrim);
  if (IsFar()) {
    Box({0, top, 0}, {width + 0.4f, 0.8f, depth + 0.4f});
    return;
  }
  // A parapet all round, and the floor behind it.
  for (float side : {-1.0f, 1.0f}) {
    Box({side * (width / 2 + 0.05f), top + 0.25f, 0}, {0.3f, 0.75f, depth + 0.4f}, 0.06f);
    Box({0, top + 0.25f, side * (depth / 2 + 0.05f)}, {width + 0.4f, 0.75f, 0.3f}, 0.06f);
  }
  b.Paint(kRoofFlat);
  b.Panel({-width / 2, top + 0.05f, -depth / 2}, {width, 0, 0}, {0, 0, depth}, {0, 1, 0});
  if (!things) return;
  // Each roof has some of these, each in its own corner.
  float x = width * 0.24f, z = depth * 0.2f;
  // Each of the four low bits stands for one thing: 5 gives the water tank and the cooling.
  // Drawing from 1 rules out a roof without any. None of them gets a collider.
  int drawn = choose.Range(1, 16);
  if (drawn & 1) {  // water tank
    auto place = b.At({x, top, z}, 0);
    int n = IsNear() ? 12 : 6;
    b.Paint(0x8C5A42);
    b.Turned({{1.1f, 1}, {1.2f, 1.1f}, {1.2f, 2.8f}, {1.3f, 2.85f}, {0, 3.6f}}, n);
    b.Paint(kDark);
    for (int i = 0; i < 4; ++i)
      b.Rod({i & 1 ? 0.7f : -0.7f, 0, i & 2 ? 0.7f : -0.7f},
            {i & 1 ? 0.7f : -0.7f, 1.1f, i & 2 ? 0.7f : -0.7f}, 0.07f, 0.07f, 3);
  }
  if (drawn & 2) {  // the stairs' little house
    b.Paint(Blend(wall, kTrim, 0.4f));
    Box({-x, top + 1.2f, z}, {2.6f, 2.4f, 2.6f}, 0.08f);
    b.Paint(accent);
    // 2 cm in front of the little house, whose face is at z + 1.3.
    b.Panel({-x - 0.45f, top + 0.1f, z + 1.32f}, {0.9f, 0, 0}, {0, 1.9f, 0}, {0, 0, 1});
  }
  if (drawn & 4) {  // cooling
    for (int i = 0; i < 2; ++i) {
      b.Paint(0xD7D3C6);
      Box({x - 1.7f * float(i), top + 0.6f, -z}, {1.3f, 1, 1.2f}, 0.06f);
      if (!IsNear()) continue;
      b.Paint(kMetal);
      auto place = b.At({x - 1.7f * float(i), top + 1.1f, -z}, 0);
      b.Turned({{0.45f, 0}, {0.45f, 0.08f}, {0, 0.05f}}, 10);
    }
  }
  if (drawn & 8) {  // antenna
    b.Paint(kDark);
    b.Rod({-x, top, -z}, {-x, top + 4.2f, -z}, 0.05f, 0.03f, 4);
    for (int i = 0; i < 3 && IsNear(); ++i) {
      float y = top + 2.9f + 0.5f * float(i), reach = 0.6f - 0.1f * float(i);
      b.Rod({-x - reach, y, -z}, {-x + reach, y, -z}, 0.025f, 0.025f, 3);
    }
  }
}

// Roofs lie on it, and are solid down to the walls.
constexpr float kCornice = 0.3f;  // m high

void House::RoofBox(Vec3 center, Vec3 size, float bevel, Vec2 top) {
  Box(center, size, bevel, top);
  std::vector<Vec3> corners;
  for (float x : {-size.x / 2, size.x / 2}) {
    for (float z : {-size.z / 2, size.z / 2}) {
      // The lower corners go down by the cornice, so that the hull closes the gap between walls
      // and roof.
      corners.push_back(center + Vec3(x, -size.y / 2 - kCornice, z));
      // The top's corners are scaled like those of the drawn box; a factor of 0 lets two fall
      // together into a ridge.
      corners.push_back(center + Vec3(x * top.x, size.y / 2, z * top.y));
    }
  }
  TouchHull(corners, PartLayer::Roofs);
}

void House::RoofPrism(const engine::Outline& outline, float x0, float x1) {
  Prism(outline, x0, x1);
  // What is touched is the convex hull of the outline, so any dent in it is filled.
  TouchPrism(outline, x0, x1);
}

void House::TouchPrism(const engine::Outline& outline, float x0, float x1) {
  std::vector<Vec3> corners;
  for (Vec2 corner : outline) {
    // The outline's x runs along z, as in Prism.
    for (float x : {x0, x1}) corners.emplace_back(x, corner.y, corner.x);
  }
  TouchHull(corners, PartLayer::Roofs);
}

void House::HipRoof(float height, float overhang, Vec2 top) {
  b.Paint(roof);
  RoofBox({0, Top() + 0.3f + height / 2, 0}, {width + 2 * overhang, height, depth + 2 * overhang}, 0.12f,
          top);
}

void House::GableRoof(float height, float overhang, bool ridgeAlongStreet) {
  auto turned = b.At({0, Top() + 0.3f, 0}, ridgeAlongStreet ? 0.0f : 90.0f);
  // With the ridge across the street the builder is turned by 90 degrees, so width and depth
  // change places: x always runs along the ridge here and z down the slope.
  float x = (ridgeAlongStreet ? width : depth) / 2, z = (ridgeAlongStreet ? depth : width) / 2;
  // The eaves carry on the slope beyond the wall. With a height of 4, half a depth of 5 and an
  // overhang of 0.5 they end 0.4 m lower.
  float down = height * overhang / z, thick = 0.28f;
  b.Paint(wall);
  if (!IsFar()) {  // up to the roof, or the sky shows between them
    Prism({{-z, -0.3f}, {z, -0.3f}, {z, -0.02f}, {0, height - 0.02f}, {-z, -0.02f}}, -x, x);
  }
  b.Paint(roof);
  const Vec2 left(-z - overhang, -down), right(z + overhang, -down), ridge(0, height), up(0, thick);
  // The roof is a bent slab, open below. Its own hull would not reach down to the walls, so the
  // collider is given separately.
  Prism({left, ridge, right, right + up, ridge + up, left + up}, -x - overhang, x + overhang);
  // It ends at the gables: bullets hit those, not the air below the overhang.
  TouchPrism({{-z, -kCornice}, {z, -kCornice}, right, right + up, ridge + up, left + up, left}, -x, x);
}

void House::Dormers(float roofHeight) {
  GoRound(4.2f, [&](const Wall& wall) {
    // The side walls get dormers only on a house that is clearly wider than deep: at 10 m width, a
    // depth of 8 m gets them and 9.5 m does not.
    if (wall.side & 1 && wall.length > width * 0.9f) return;
    auto up = b.At({0, Top() + 0.4f, 0.05f}, 0);
    for (int i = 0; i < wall.columns; ++i) {
      // The columns are drawn in towards the middle, so that the outer dormers keep clear of the
      // roof's ends. The size stops growing at a roof height of about 2.7 m.
      float x = wall.At(i) * 0.78f, size = std::min(1.7f, roofHeight * 0.62f);
      Touch({x, size * 0.6f, -1}, {1.8f, size * 1.2f, 2}, PartLayer::Roofs);
      if (IsFar()) continue;
      // The lambda's parameter hides the colour of the same name, hence the this.
      b.Paint(this->wall);
      Box({x, size * 0.55f, -1.05f}, {1.6f, size, 1.9f}, 0.05f);
      b.Paint(roof);
      Box({x, size * 1.05f + 0.2f, -1}, {2, 0.45f, 2.2f}, 0.06f, {0.5f, 0.95f});
      // The dormer's face is at -0.1, so this sets the window 2 cm in front of it.
      auto front = b.At({0, 0, -0.08f}, 0);
      Window(x, 0.42f, 0.95f, size * 0.62f);
    }
  });
}

void House::Chimney(Vec3 at, float height) {
  // at is the foot of the chimney, so the box is raised by half its height.
  Touch(at + Vec3(0, height / 2, 0), {0.8f, height, 0.8f}, PartLayer::Roofs);
  if (IsFar()) return;
  b.Paint(0xD98E73);
  Box(at + Vec3(0, height / 2, 0), {0.8f, height, 0.8f}, 0.05f);
  b.Paint(kDark);
  // The cap is 0.1 m wider on each side and starts 1 cm below the top, so that no gap shows.
  Box(at + Vec3(0, height + 0.08f, 0), {1, 0.18f, 1}, 0.04f);
}

}  // namespace world
