// Where people work: towers, the hotel, warehouses.

#include "game/world/models/house.h"

namespace world {
namespace {

// Wide windows between pillars; far below 62 triangles each, since a tower has hundreds.
void TowerWall(House& h, const Wall& wall, uint32_t pillars) {
  float top = h.Top();
  // Starts above the ground floor, which the callers fill with ShopFront; a house of one floor
  // gets no windows here.
  for (int floor = 1; floor < h.order.floors; ++floor) {
    // With storeys of 3.2 m and a ground floor of 4.1 m, the first row runs from 4.85 to 6.77 m
    // and the next begins at 8.05 m.
    float y = h.Floor(floor) + 0.75f, tall = h.storey * 0.6f;
    if (h.IsNear()) {
      // The panes leave 6% of a step open between them, 0.17 m at a step of 2.8 m. The pillars
      // below are 0.34 m wide and stand further out, so they cover the gap.
      for (int i = 0; i < wall.columns; ++i) h.Glass(wall.At(i), y, wall.step * 0.94f, tall, h.kApart);
      h.b.Paint(kTrim);
      h.b.Bar({0, y - 0.07f, 0.09f}, {wall.length - 0.7f, 0.14f, 0.18f});
      h.b.Panel({-wall.length / 2 + 0.35f, y + tall, h.kApart}, {wall.length - 0.7f, 0, 0}, {0, 0.1f, 0},
                {0, 0, 1});
    } else {  // from afar, a few lit and dark stretches
      for (int i = 0; i < 3; ++i) {
        // On a wall of 20 m each stretch is 6.37 m long. Together they end 0.45 m before either
        // corner.
        float part = (wall.length - 0.9f) / 3;
        h.Glass(float(i - 1) * part, y, part, tall);
      }
    }
  }
  h.b.Paint(pillars);
  // One pillar more than there are columns, since they stand on the edges between them: 4 columns
  // with a step of 5 m give -10, -5, 0, 5 and 10.
  for (int i = 0; i <= wall.columns; ++i) {
    float x = wall.At(i) - wall.step / 2;
    if (h.IsNear()) {
      h.b.Bar({x, (h.ground + top) / 2, 0.13f}, {0.34f, top - h.ground, 0.26f});
    } else {
      // Panel starts from a corner where Bar takes the middle, hence the 0.17. At twice kApart the
      // flat pillar keeps the needed distance even from panes that are themselves kApart from the
      // wall.
      h.b.Panel({x - 0.17f, h.ground, 2 * h.kApart}, {0.34f, 0, 0}, {0, top - h.ground, 0}, {0, 0, 1});
    }
  }
}

void NeonEdges(House& h) {
  float top = h.Top(), x = h.width / 2 + 0.3f, z = h.depth / 2 + 0.3f;
  int n = h.IsNear() ? 5 : 3;
  h.b.Paint(h.neon, Surface::Neon);
  for (int i = 0; i < 4; ++i) {
    // Bit 0 of i chooses left or right, bit 1 back or front. From far away 0 and 3 remain, which
    // are diagonally opposite.
    Vec3 foot(i & 1 ? x : -x, h.ground, i & 2 ? z : -z);
    if (h.IsFar() && (i == 1 || i == 2)) continue;  // by night two of them draw the skyline
    float thick = h.IsFar() ? 0.3f : 0.07f;
    h.b.Rod(foot, {foot.x, top - 0.3f, foot.z}, thick, thick, n);
    if (h.IsFar()) continue;
    for (float y = h.ground; y < top; y += 2.6f) h.Glow({foot.x, y, foot.z}, h.neon, 0.2f, 1.8f);
  }
  if (h.IsFar()) return;
  h.b.Paint(0x42D9E8, Surface::Neon);
  // Listed in order round the house, unlike the feet above, so that each rod joins neighbours and
  // the last one closes the ring.
  Vec3 corners[4] = {{-x, h.ground, -z}, {x, h.ground, -z}, {x, h.ground, z}, {-x, h.ground, z}};
  for (int i = 0; i < 4; ++i) h.b.Rod(corners[i], corners[(i + 1) & 3], 0.06f, 0.06f, n);
  for (int i = -1; i <= 1; ++i) {
    h.Light({float(i) * x * 0.7f, 2, z + 1.7f}, 0x42D9E8, 0.4f, 3.5f);
    h.Glow({float(i) * x * 0.7f, 5, z}, i ? h.neon : 0x42D9E8, 0.8f, 0, true);
  }
}

// Its name on the roof, and again over the door.
void Signs(House& h, float height) {
  if (h.order.sign.empty()) return;
  // The width at height 1 scales with the height, so this is the tallest lettering that leaves
  // half a metre free at each end. A sign 10 m wide at height 1 on a house of 20 m comes down from
  // 2.4 to 1.9 m.
  height = std::min(height, (h.width - 1) / MeshBuilder::LettersWidth(h.order.sign, 1));
  float top = h.Top() + 0.9f;
  {
    // The placement lasts as long as this object; the braces end it before the one for the roof
    // begins.
    auto door = h.b.At({0, 0, h.depth / 2}, 0);
    h.Sign(0, h.ground + 0.4f, 0.95f, h.neon, 0.45f);
    if (!h.IsFar()) {  // a dark board, or the letters drown in the lit windows behind them
      h.b.Paint(kDark);
      h.b.Bar({0, h.ground + 0.88f, 0.3f},
              {MeshBuilder::LettersWidth(h.order.sign, 0.95f) + 0.7f, 1.4f, 0.1f});
    }
  }
  auto front = h.b.At({0, 0, h.depth / 2 - 0.2f}, 0);
  h.Sign(0, top + 0.4f, height, h.neon, 0.1f);
  if (!h.IsNear()) return;
  // Measured with the reduced height, so the four struts stay behind the letters, at an eighth and
  // three eighths of the length to either side.
  float length = MeshBuilder::LettersWidth(h.order.sign, height);
  h.b.Paint(kMetal);
  for (int i = 0; i < 4; ++i) {
    float x = (float(i) - 1.5f) * length / 4;
    h.b.Rod({x, top - 0.6f, -0.1f}, {x, top + height, -0.12f}, 0.05f, 0.05f, 4);
  }
}

constexpr float kAwning = 3.3f,
                kHalfAwning = 2.6f;  // m: where it leaves the wall over the door; half its length

void Tower(House& h) {
  int style = h.choose.Range(0, 4);
  // The chance is drawn first, even if a sign decides the matter. Swapping the two would skip the
  // draw for towers with a sign and shift whatever is drawn from h.choose afterwards.
  bool neon = h.choose.Chance(0.5f) || !h.order.sign.empty(), slim = h.order.floors >= 12;
  uint32_t pillars = style == 0 ? kTrim : style == 1 ? h.accent : Blend(h.wall, h.accent, 0.4f);
  h.Walls();
  h.Band(0, 0.8f, 0.1f, kStone);
  h.Band(h.ground - 0.1f, 0.4f, 0.3f, kTrim);
  h.ForEachWall(slim ? 3.4f : 2.8f, [&](const Wall& wall) {
    h.ShopFront(wall, 3.6f, wall.IsFront());
    TowerWall(h, wall, pillars);
    if (wall.IsFront()) h.Awning(-kHalfAwning, kHalfAwning, kAwning, h.accent, kTrim);
  });
  // Outside ForEachWall, which does nothing from far away; the touches have to be the same in
  // every level.
  h.TouchAwning(0, 2 * kHalfAwning, kAwning);
  if (neon) NeonEdges(h);
  h.Cornice(false);
  if (slim) {  // a smaller top on the big one
    float top = h.Top() + 0.3f;
    h.FlatRoof(false);
    for (int i = 0; i < 2; ++i) {
      float size = i ? 0.4f : 0.65f;
      h.b.Paint(h.IsFar() ? h.wall : i ? kTrim : h.wall, h.IsFar() ? Surface::FarWindows : Surface::Matte);
      // The lower box reaches from top to top + 4.4 and the upper one from top + 4 to top + 8.4.
      // They overlap, and the mast starts 0.2 m inside the upper one, so no gap can show.
      h.Box({0, top + 2.2f + 4 * float(i), 0}, {h.width * size, 4.4f, h.depth * size}, 0.12f);
    }
    h.b.Paint(kDark);
    h.b.Rod({0, top + 8.2f, 0}, {0, top + 15, 0}, 0.14f, 0.04f, h.IsNear() ? 5 : 3);
    h.b.Paint(0xE23D3D, Surface::Lamp, 3);
    if (!h.IsFar()) h.b.Ball({0, top + 15, 0}, {0.25f, 0.25f, 0.25f}, 6);
    // Also from far away, where the ball itself is left out.
    h.Glow({0, top + 15, 0}, 0xE23D3D, 0.6f, 3);
  } else {
    h.FlatRoof();
  }
  Signs(h, slim ? 3.4f : 2.4f);
}

void Hotel(House& h) {
  h.Walls();
  h.Band(0, 0.8f, 0.1f, kStone);
  h.Band(h.ground - 0.1f, 0.4f, 0.35f, kTrim);
  h.ForEachWall(3, [&](const Wall& wall) {
    h.ShopFront(wall, 3.6f, wall.IsFront());
    TowerWall(h, wall, kTrim);
    if (wall.IsFront()) h.Awning(-kHalfAwning, kHalfAwning, kAwning, h.accent, kTrim);
  });
  h.TouchAwning(0, 2 * kHalfAwning, kAwning);
  // Every hotel has neon, with or without a sign; a tower leaves it to chance.
  NeonEdges(h);
  h.Cornice();
  h.FlatRoof();
  Signs(h, 2.4f);
}

void Warehouse(House& h) {
  int style = h.choose.Range(0, 3);  // 0 gable, 1 saw teeth, 2 round
  // Has to come before Top() and Walls(), as the heights of the floors are worked out from these
  // two. Two floors give 5 + 2.6 + 0.35 = 7.95 m.
  h.storey = 2.6f, h.ground = 5;
  float top = h.Top(), z = h.depth / 2, x = h.width / 2;
  uint32_t brick = Blend(h.wall, 0xB5705A, style == 1 ? 0.6f : 0.15f), rib = Blend(brick, kDark, 0.16f);
  h.Walls(0.1f, h.IsFar() ? 0 : brick);
  h.Band(0, 1.0f, 0.12f, kStone);
  if (!h.IsFar()) {
    h.b.Paint(brick);
    // A shell of brick 0.05 m outside the walls, from 1 m up to the top, which leaves the stone
    // band at the foot free.
    h.Box({0, (top + 1) / 2, 0}, {h.width + 0.1f, top - 1, h.depth + 0.1f}, 0.05f);
  }
  h.ForEachWall(4.6f, [&](const Wall& wall) {
    h.b.Paint(rib);
    for (int i = 0; i <= wall.columns; ++i)
      h.b.Bar({wall.At(i) - wall.step / 2, top / 2, 0.13f}, {0.3f, top, 0.26f});
    for (int i = 0; i < wall.columns; ++i) {
      float at = wall.At(i);
      // Gates take every second column of the front. The door gets the middle column only if no
      // gate is there: 3 columns give gates at 0 and 2 and the door at 1; with 4 the middle one is
      // 2, a gate, and there is no door. A single column gets just the door.
      if (wall.IsFront() && i % 2 == 0 && wall.columns > 1) {  // gates for lorries
        h.b.Paint(h.accent == kTrim ? kGreen : h.accent);
        h.b.Bar({at, 1.9f, 0.1f}, {3.4f, 3.8f, 0.16f});
        h.b.Paint(Blend(h.accent, kDark, 0.3f));
        for (int k = 1; k < 6 && h.IsNear(); ++k) {
          // Five ribs, 0.01 m in front of the gate, whose face is at 0.18.
          h.b.Panel({at - 1.65f, 0.62f * float(k), 0.19f}, {3.3f, 0, 0}, {0, 0.06f, 0}, {0, 0, 1});
        }
        h.b.Paint(0xFFC531);
        for (float side : {-1.85f, 1.85f}) {
          if (h.IsNear()) h.b.Bar({at + side, 0.55f, 0.35f}, {0.16f, 1.1f, 0.16f});
        }
        h.Light({at, 3.4f, 1.4f}, kLampLight, 0.6f, 4);
      } else if (wall.IsFront() && i == wall.columns / 2) {
        h.Door(at, 1.1f, 2.3f, kMetal);
      }
      if (wall.side == 2 && i == wall.columns / 2) {  // over the yard
        // Stays 0.6 m below the lower edge of the high windows on a low house, and at 5.2 m on a
        // tall one.
        const float lamp = std::min(top - 2.3f, 5.2f);
        h.b.Paint(kMetal);
        h.b.Bar({at, lamp + 0.2f, 0.35f}, {0.1f, 0.1f, 0.7f});
        h.b.Paint(0xFFF0C8, Surface::Lamp);
        h.b.Bar({at, lamp, 0.6f}, {0.5f, 0.16f, 0.4f});
        h.Light({at, 4, 2.4f}, kLampLight, 0.9f, 6);
        h.Glow({at, lamp, 0.7f}, kWarm, 0.5f, 2.2f);
      }
      for (int k = 0; k < 2; ++k) {
        // Two panes of 1.3 m with 0.2 m between them, 2.8 m in all; the sill below is 3 m long.
        h.Glass(at + (float(k) - 0.5f) * 1.5f, top - 1.7f, 1.3f, 0.95f, 0.1f);
      }
      if (h.IsNear()) {
        h.b.Paint(kTrim);
        h.b.Bar({at, top - 1.75f, 0.1f}, {3, 0.1f, 0.2f});
      }
    }
    if (wall.IsFront())
      h.Lettering(std::to_string(1 + h.order.seed % 40), x - 1.6f, 4.1f, 1.1f, kTrim, Surface::Matte, 0.16f);
  });
  h.b.Paint(Blend(h.roof, 0xB7C0C4, 0.45f));
  if (style == 1) {
    // About one tooth for every 7 m, but at least two: 30 m give 4 teeth of 7.5 m.
    int teeth = std::max(2, int(h.width / 7));
    float step = h.width / float(teeth);
    // RoofPrism draws its outline out along the builder's x. The quarter turn lays that along the
    // depth of the house, so the teeth follow each other across its width.
    auto turned = h.b.At({0, top, 0}, 90);
    for (int i = 0; i < teeth; ++i) {
      float from = -x + step * float(i);
      // Painted again for each tooth, because the glass of the one before has changed the paint.
      h.b.Paint(Blend(h.roof, 0xB7C0C4, 0.45f));
      h.RoofPrism({{from, 0}, {from + step, 0}, {from, 2.2f}}, -z - 0.1f, z + 0.1f);
      if (h.IsFar()) continue;
      h.b.Paint(kGlass, Surface::Glass, 30 + i * 40);
      // Lies 0.03 m in front of the upright face of the tooth and covers it from 0.4 to 1.8 m of
      // its 2.2 m.
      h.b.Panel({-z + 0.6f, 0.4f, from - 0.03f}, {2 * z - 1.2f, 0, 0}, {0, 1.4f, 0}, {0, 0, -1});
    }
  } else if (style == 2) {
    engine::Outline arch;
    int steps = h.IsNear() ? 10 : 5;
    for (int i = 0; i <= steps; ++i) {
      // Half an ellipse from one eave over the top to the other, counter-clockwise like the teeth.
      // Ten steps put a point right at the crown, 2.6 m up; five have none there and reach only
      // 2.47 m.
      float angle = engine::kPi * float(i) / float(steps);
      arch.push_back({std::cos(angle) * (z + 0.3f), std::sin(angle) * 2.6f});
    }
    auto up = h.b.At({0, top, 0}, 0);
    h.RoofPrism(arch, -x - 0.3f, x + 0.3f);
  } else {
    h.GableRoof(2.4f, 0.4f);
  }
}

WORLD_HOUSE("Tower", Tower);
WORLD_HOUSE("Hotel", Hotel);
WORLD_HOUSE("Warehouse", Warehouse);

}  // namespace
}  // namespace world
