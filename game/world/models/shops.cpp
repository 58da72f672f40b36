// Where people buy: shops, the pizzeria, the arcade, the car shop.

#include "game/world/models/house.h"
#include "game/world/models/things/pizzeria.h"
#include "game/world/models/things/walk_in.h"
#include "game/world/models/wares.h"

namespace world {
namespace {

// Builds four kinds of shop from a House whose size, colours and dice are already set, and picks
// the goods that match a shop sign. A builder works outwards: walls or rooms, bands, then a lambda
// run per wall by ForEachWall, and at last cornice and roof. Inside the lambda x runs along the
// wall, y up and z out of it; side 2 is the yard, which gets a plain door in place of a shop
// front. Paint sets the colour for the shapes after it, so the order of calls matters. WaresOf
// stands apart and shares no state with the builders.
constexpr float kAwning = 3.16f;  // m, where it leaves the wall

// Starts at floor 1, because the callers fill the ground floor themselves; a house of one floor
// gets nothing here. The modulo scatters flower boxes: on side 0, floor 1 it picks column 5, on
// floor 2 column 3. Odd floors get flowers = 2, even ones 1.
void UpperFloors(House& h, const Wall& wall, const WindowLook& look) {
  for (int floor = 1; floor < h.order.floors; ++floor) {
    for (int i = 0; i < wall.columns; ++i) {
      WindowLook own = look;
      if ((i + floor * 2 + wall.side) % 6 == 1) own.flowers = 1 + (floor & 1);
      h.Window(wall.At(i), h.Floor(floor) + 0.75f, 1.2f, 1.7f, own);
    }
  }
}

// A sign board over the windows of the ground floor.
void Fascia(House& h, const Wall& wall) {
  // The board spans 3.145 to 4.095 m in height, so an awning at kAwning starts just above its
  // lower edge. Half its depth as the z offset sets its back flush with the wall.
  h.b.Paint(h.accent);
  h.Box({0, 3.62f, 0.14f}, {wall.length - 0.3f, 0.95f, 0.28f}, 0.05f);
}

void Shop(House& h) {
  // The three draws come from one generator in this order; moving or adding a draw changes what
  // the later ones get.
  int roof = h.choose.Range(0, 4);
  bool awning = h.choose.Chance(0.75f), shutters = h.choose.Chance(0.25f);
  // Keeps the two awning stripes apart: when the accent is already kTrim, the second colour falls
  // back to orange red.
  uint32_t second = h.accent == kTrim ? 0xE4572E : kTrim;
  h.Walls();
  h.Band(0, 0.8f, 0.1f, h.accent);
  h.Band(h.ground - 0.05f, 0.24f, 0.16f, kTrim);
  h.Corners(Blend(h.wall, kTrim, 0.55f), 0.8f);
  h.ForEachWall(2.9f, [&](const Wall& wall) {
    UpperFloors(h, wall, {.shutters = shutters ? h.accent : 0});
    if (wall.side == 2) {  // the yard
      // The middle column belongs to the door, and the loop below skips it so that no window lands
      // behind the door. With 5 columns that is column 2.
      const int door = wall.columns / 2;
      h.Door(wall.At(door), 1.1f, 2.3f, kMetal, false);
      for (int i = 0; i < wall.columns; ++i) {
        if (i != door) h.Window(wall.At(i), 1.3f, 1.2f, 1.5f);
      }
      // Leaves the lambda early, so the yard gets no shop front, sign board or awning.
      return h.Pipe(wall.length / 2 - 0.75f);
    }
    h.ShopFront(wall, 3.3f, wall.IsFront());
    Fascia(h, wall);
    if (awning) h.Awning(-wall.length / 2 + 0.35f, wall.length / 2 - 0.35f, kAwning, h.accent, second);
    if (wall.IsFront()) h.Sign(0, 3.34f, 0.56f, ReadableOn(h.accent, h.neon));
  });
  // Must use the same height as the awnings drawn above, and only run when they were drawn, or the
  // touch shapes and the picture part ways.
  if (awning) h.TouchAwnings(kAwning);
  h.Cornice();
  if (roof == 0) {
    // Roof, dormers and chimney all take the same 2.6; change them together.
    h.HipRoof(2.6f);
    h.Dormers(2.6f);
    h.Chimney({h.width * 0.3f, h.Top() + 1, -h.depth * 0.15f}, 2.6f);
  } else {
    h.FlatRoof();
  }
}

// Does not call h.Walls() as the other builders do; PizzeriaRooms comes first in its place, and
// the facade is then laid over it.
void Pizzeria(House& h) {
  float top = h.Top();
  PizzeriaRooms(h);
  h.Band(h.ground - 0.05f, 0.24f, 0.16f, 0x58B947);
  h.Corners(kTrim, 0.8f);
  h.ForEachWall(2.9f, [&](const Wall& wall) {
    UpperFloors(h, wall, {.shutters = 0x3F7F5A});
    if (wall.side == 2) return h.Door(0, 1.2f, 2.4f, kMetal);
    for (float side : {-1.0f, 1.0f}) {  // the doorway lies between the halves of the front
      // Works on a copy, since the sign board and awning below still need the full length. On a 12
      // m front with a 2 m doorway each half is 5 m long and centred at 3.5 m, which leaves the
      // middle 2 m open. Other walls subtract nothing, so their halves meet in the centre.
      Wall half = wall;
      half.length = (wall.length - (wall.IsFront() ? kDoorway.x : 0)) / 2;
      auto place = h.b.At({side * (wall.length - half.length) / 2, 0, 0}, 0);
      h.ShopFront(half, 3, false);
    }
    Fascia(h, wall);
    h.Awning(-wall.length / 2 + 0.35f, wall.length / 2 - 0.35f, kAwning, h.accent, kTrim);
    if (wall.IsFront()) h.Sign(0, 3.34f, 0.6f, h.neon);
  });
  h.TouchAwnings(kAwning);
  h.Cornice(false);
  h.FlatRoof(false);
  // A slice of pizza, as big as a car, stands on the roof.
  auto slice = h.b.At({0, top + 0.6f, h.depth / 2 - 1.4f}, 0);
  // The frame held by slice lasts to the end of the function: from here on y = 0 lies 0.6 m above
  // the house top, 1.4 m behind the front edge.
  h.b.Paint(kMetal);
  for (float x : {-0.7f, 0.7f}) {
    if (!h.IsFar()) h.b.Rod({x, 0, -0.2f}, {x, 1.8f, -0.2f}, 0.08f, 0.08f, 4);
  }
  // A triangle standing on its tip. The matrix swaps y and z, so the outline's second number
  // points up and the thickness runs along z. The call below gives 3.8 m across the top, 3.9 m of
  // height and 0.4 m of depth.
  auto wedge = [&](float width, float low, float high, float thick) {
    engine::Outline outline = {{0, low}, {width, high}, {-width, high}};
    auto up = h.b.At(engine::Matrix::FromAxes({1, 0, 0}, {0, 0, 1}, {0, 1, 0}));
    h.b.Extrude(outline, -thick, thick, 0, {}, true);
  };
  h.b.Paint(0xFFC531, Surface::Neon);
  wedge(1.9f, 0.5f, 4.4f, 0.2f);
  h.b.Paint(0xC98F5E);
  h.Box({0, 4.5f, 0}, {4.2f, 0.6f, 0.7f}, 0.2f);
  if (h.IsFar()) return;
  h.b.Paint(0xE23D3D, Surface::Neon);
  for (Vec2 at : {Vec2(-0.8f, 3.6f), Vec2(0.7f, 3.7f), Vec2(-0.1f, 2.7f), Vec2(0.5f, 2.2f), Vec2(0, 1.5f)}) {
    // Toppings sit on both faces: 0.22 is just outside the half thickness of 0.2, so the flat
    // balls stick out.
    for (float side : {-0.22f, 0.22f}) h.b.Ball({at.x, at.y, side}, {0.3f, 0.3f, 0.06f}, 8);
  }
  h.Glow({0, 3, 0.4f}, 0xFFC531, 0.4f, 6, true);
}

void ArcadeHall(House& h) {
  float top = h.Top();
  h.Walls();
  h.Band(0, 0.8f, 0.1f, kDark);
  h.ForEachWall(3.4f, [&](const Wall& wall) {
    if (wall.side == 2) return h.Door(0, 1.2f, 2.4f, kMetal);
    if (!wall.IsFront()) {
      // Side walls have windows on floor 1 alone; the ground floor stays closed.
      for (int i = 0; i < wall.columns; ++i)
        h.Window(wall.At(i), h.Floor(1) + 0.8f, 2, 1.4f, {.cross = false, .trim = h.neon});
      return;
    }
    h.ShopFront(wall, 3.6f, true);
    h.b.Paint(h.accent);
    h.Box({0, 5.6f, 0.25f}, {wall.length - 1, 3, 0.5f}, 0.12f);
    h.Sign(0, 4.75f, 1.6f, h.neon, 0.62f);
    // Neon frames and visitors from another world.
    if (!h.IsNear()) return;
    h.b.Paint(0x42D9E8, Surface::Neon);
    // Half the width of the neon frame; the posts, the rail and the five glows all hang on it.
    float x = wall.length / 2 - 0.65f;
    for (float side : {-x, x}) h.b.Rod({side, 0.8f, 0.3f}, {side, top - 0.4f, 0.3f}, 0.07f, 0.07f, 4);
    h.b.Rod({-x, 3.4f, 0.3f}, {x, 3.4f, 0.3f}, 0.07f, 0.07f, 4);
    for (int i = -2; i <= 2; ++i) h.Glow({float(i) * x / 2, 3.4f, 0.4f}, 0x42D9E8, 0.3f, 2.4f, i == 0);
    // Eight rows of eleven cells; the loop bounds below repeat these sizes by hand.
    static const char* const creature[] = {"00100000100", "00010001000", "00111111100", "01101110110",
                                           "11111111111", "10111111101", "10100000101", "00011011000"};
    for (float side : {-1.0f, 1.0f}) {
      h.b.Paint(side < 0 ? 0x4FE0C0 : 0xFFB347, Surface::Neon);
      for (int row = 0; row < 8; ++row) {
        for (int from = 0; from < 11; ++from) {
          if (creature[row][from] != '1') continue;
          // Joins a run of set cells into one panel. Row 3 has runs 1-2, 4-6 and 8-9, so three
          // panels stand in for seven. Setting from to the end of the run is fine with the loop's
          // own ++from: the cell it skips is either clear or past the row.
          int to = from;
          while (to < 11 && creature[row][to] == '1') ++to;  // one piece for neighbours
          // Subtracting 5.5 cells centres the 1.65 m wide figure on its spot. At z = 0.53 the
          // panels float 3 cm before the board, whose face is at 0.5.
          float left = side * (wall.length / 2 - 2.2f) + (float(from) - 5.5f) * 0.15f;
          h.b.Panel({left, 6.75f - 0.15f * float(row), 0.53f}, {0.15f * float(to - from), 0, 0},
                    {0, 0.15f, 0}, {0, 0, 1});
          from = to;
        }
      }
    }
  });
  h.Cornice(false);
  h.FlatRoof();
}

// One tall hall of glass under a roof like a wing.
void CarShop(House& h) {
  float top = h.Top(), x = h.width / 2, z = h.depth / 2;
  h.Walls();
  h.Band(0, 0.35f, 0.2f, kDark);
  h.Band(top - 1.1f, 1.0f, 0.25f, h.accent);
  h.ForEachWall(4, [&](const Wall& wall) {
    if (wall.side == 2) {
      // A window in every second column, set high above the door.
      for (int i = 0; i < wall.columns; i += 2) h.Window(wall.At(i), 4.6f, 2.4f, 1, {.cross = false});
      h.Door(0, 1.2f, 2.4f, kMetal);
      return;
    }
    for (int i = 0; i < wall.columns; ++i) {
      // Over the door the glass starts at 2.7 m instead of 0.4 m, with its height cut to match, so
      // all panes end at 5.9 m.
      bool door = wall.IsFront() && i == wall.columns / 2;
      constexpr int lit = 10;  // at night; all of them alike
      h.b.Paint(kGlass, Surface::Glass, lit);
      h.b.Panel({wall.At(i) - wall.step / 2, door ? 2.7f : 0.4f, 0.1f}, {wall.step, 0, 0},
                {0, door ? 3.2f : 5.5f, 0}, {0, 0, 1});
      if (door) h.Door(wall.At(i), 2.4f, 2.5f, h.accent, false);
      h.Light({wall.At(i), 2, 2}, 0xFFE2B0, 0.5f, 4);
      h.Glow({wall.At(i), 3, 0.2f}, 0xFFD9A0, 0.5f, 0, i % 2 == 0);
    }
    h.b.Paint(kTrim);
    // Runs one past the last column on purpose: posts stand on the left edge of a bay, and the
    // extra one closes the right end. wall.At has to accept that index.
    for (int i = 0; i <= wall.columns; ++i)
      h.b.Bar({wall.At(i) - wall.step / 2, 3.15f, 0.12f}, {0.18f, 5.6f, 0.24f});
    if (h.IsNear()) h.b.Bar({0, 3.1f, 0.1f}, {wall.length - 0.8f, 0.1f, 0.2f});
    if (wall.IsFront()) h.Sign(0, top + 1.1f, 2.4f, h.neon, 0.3f);
  });
  h.b.Paint(kTrim);
  // The slab overhangs 1.25 m at both sides. Shifted 1.2 m forward, it reaches 2.9 m past the
  // front and 0.5 m past the back.
  h.Box({0, top + 0.3f, 1.2f}, {h.width + 2.5f, 0.5f, h.depth + 3.4f}, 0.16f);
  if (!h.IsFar()) {
    h.b.Paint(kMetal);
    for (int i = 0; i < 4; ++i)
      h.b.Rod({(float(i) - 1.5f) * 2.4f, top + 0.5f, z + 0.1f},
              {(float(i) - 1.5f) * 2.4f, top + 3.4f, z + 0.1f}, 0.06f, 0.06f, 4);
    h.b.Paint(0xD7D3C6);
    for (int i = 0; i < 3; ++i)
      h.Box({-x * 0.6f + float(i) * x * 0.6f, top + 1, -z * 0.4f}, {2.4f, 1, 1.8f}, 0.06f);
  }
}

// The builders are local to this file, so these lines are what connects them with the outside; a
// new builder needs one too.
WORLD_HOUSE("Shop", Shop);
WORLD_HOUSE("Pizzeria", Pizzeria);
WORLD_HOUSE("ArcadeHall", ArcadeHall);
WORLD_HOUSE("CarShop", CarShop);

}  // namespace

// Compares the whole sign, case included, and takes the first match: "GAMES" gives Books, while
// "Games" falls through to Toys.
Wares WaresOf(std::string_view sign) {
  constexpr std::pair<std::string_view, Wares> trades[] = {
      {"BOOKS", Wares::Books},  {"GAMES", Wares::Books},         {"SHOES", Wares::Shoes},
      {"SURF", Wares::Shoes},   {"FRESH", Wares::Food},          {"BAKERY", Wares::Food},
      {"DELI", Wares::Food},    {"SUSHI", Wares::Food},          {"CAFE", Wares::Cups},
      {"TEA", Wares::Cups},     {"SALON", Wares::Cups},          {"PIZZA", Wares::Cups},
      {"BIKES", Wares::Rings},  {"MUSIC", Wares::Rings},         {"FLOWERS", Wares::Flowers},
      {"PHOTO", Wares::Rings},  {"SUNSET SHOP", Wares::Weapons}, {"MALL", Wares::Weapons},
      {"STORE", Wares::Weapons}};  // by their counters
  for (auto [trade, wares] : trades) {
    if (sign == trade) return wares;
  }
  // An empty sign means no goods, and an unlisted one still fills the shelves with toys.
  return sign.empty() ? Wares::None : Wares::Toys;
}

}  // namespace world
