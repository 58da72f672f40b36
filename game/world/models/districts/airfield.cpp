// The terminal, the airport and the fort.

#include "game/world/models/districts/solids.h"

namespace world {
namespace {

// Half an ellipse over the width, as an outline for a prism.
engine::Outline Arch(float half, float foot, float rise, int steps) {
  engine::Outline outline;
  // Both ends are included, so it yields steps + 1 points, from the right foot over the top to the
  // left one: Arch(10, 2, 4, 2) gives (10, 2), (0, 6) and (-10, 2). `steps` must not be 0, as the
  // angle is divided by it.
  for (int i = 0; i <= steps; ++i) {
    float angle = engine::kPi * float(i) / float(steps);
    outline.push_back({half * std::cos(angle), foot + rise * std::sin(angle)});
  }
  return outline;
}

// Glass between white posts, under a row of vaults.
void TerminalHall(House& h) {
  h.ground = 9;
  float top = h.Top();
  h.Walls();
  h.Band(0, 0.5f, 0.15f, kStone);
  h.ForEachWall(5, [&](const Wall& wall) {
    for (int i = 0; i < wall.columns; ++i) {
      h.b.Paint(kGlass, Surface::Glass, 10);
      h.b.Panel({wall.At(i) - wall.step / 2, 0.5f, 0.04f}, {wall.step, 0, 0}, {0, top - 1.5f, 0}, {0, 0, 1});
      h.b.Paint(kTrim);
      h.b.Bar({wall.At(i) - wall.step / 2, top / 2, 0.2f}, {0.35f, top, 0.4f});
      if (wall.side % 2 == 0 && i % 6 == 2) h.Door(wall.At(i), 2.8f, 2.8f, h.accent);
      h.Light({wall.At(i), 2, 2}, kLampLight, 0.5f, 4);
    }
    h.b.Paint(h.accent);
    h.b.Bar({0, 4.2f, 0.8f}, {wall.length, 0.4f, 1.6f});
    if (wall.side % 2 == 0) h.Sign(0, 4.5f, 3, h.neon, 1.3f);
  });
  // As many vaults as fit at 24 m or more, sharing the width evenly: 60 m gives 2 of 30 m, centred
  // at -15 and 15. A hall narrower than 24 m still gets one.
  int vaults = std::max(1, int(h.width / 24));
  float span = h.width / float(vaults);
  for (int i = 0; i < vaults; ++i) {
    auto place = h.b.At({(float(i) + 0.5f) * span - h.width / 2, 0, 0}, 90);
    h.b.Paint(i & 1 ? h.accent : kTrim);
    h.RoofPrism(Arch(span / 2, top, 5, h.Round(15)), -h.depth / 2 - 2, h.depth / 2 + 2);
  }
}

void ControlTower(House& h) {
  constexpr float cabin = 26;
  float r = h.width / 2;
  h.b.Paint(kTrim);
  Lathe(h, {}, {{r, 0}, {r, 4}, {r * 0.55f, 5}, {r * 0.45f, cabin - 3}, {r, cabin}}, 8);
  h.b.Paint(kGlass, Surface::Glass, 10);
  Lathe(h, {0, cabin, 0}, {{r, 0}, {r * 1.2f, 3.4f}}, 8);
  StripedLathe(h, {0, cabin + 3.4f, 0}, {{0, 0}, {r * 1.3f, 0}, {r * 1.3f, 0.9f}, {0, 2}}, 8, kSignalRed,
               kTrim);
  h.b.Paint(kMetal);
  h.Rod({0, cabin + 5, 0}, {0, cabin + 10, 0}, 0.15f);
  h.Box({0, cabin + 8, 0}, {4, 0.9f, 0.25f});
  Bulb(h, {0, cabin + 10, 0}, 0x4FE0C0, 0.4f, 6);
  // Three simple rounds instead of the true outline: the base, the narrow shaft, and the cabin,
  // whose 4.3 m are 3.4 of glass and 0.9 of roof edge.
  TouchRound(h, {}, r, 4);
  TouchRound(h, {}, r * 0.55f, cabin);
  TouchRound(h, {0, cabin, 0}, r * 1.2f, 4.3f);
}

// A vault of sheet metal with a gate in front. Small ones are barracks.
void Hangar(House& h) {
  float x = h.width / 2, z = h.depth / 2, rise = h.width * 0.4f;
  {
    // Prism runs along its own x, so this quarter turn makes the vault run from back to front. The
    // block ends the turn: the hull, the gate and the lights below are given in unturned
    // coordinates.
    auto along = h.b.At({}, 90);
    h.b.Paint(h.wall);
    h.Prism(Arch(x, 0, rise, h.Round(18)), -z, z);
    h.b.Paint(h.roof);
    for (int i = 0; i <= 4 && !h.IsFar(); ++i) {
      float at = -z + 0.4f + (h.depth - 0.8f) * float(i) / 4;
      h.Prism(Arch(x + 0.25f, 0, rise + 0.25f, h.Round(18)), at - 0.3f, at + 0.3f);
    }
  }
  // Seven points of a coarse arch at both ends, 14 in all, whatever the distance. The hull over
  // them is one solid body, so nobody gets inside.
  std::vector<Vec3> hull;
  for (Vec2 p : Arch(x, 0, rise, 6)) hull.insert(hull.end(), {{p.x, p.y, -z}, {p.x, p.y, z}});
  h.TouchHull(hull, PartLayer::ImportantBuildings);
  auto front = h.b.At({0, 0, z}, 0);
  // For a width of 20, x is 10 and rise is 8: the leaves are centred at -4.95, -1.65, 1.65 and
  // 4.95, each 3.2 wide, with gaps of 0.1 between them.
  for (int i = 0; i < 4; ++i) {
    h.b.Paint(i & 1 ? h.accent : Blend(h.accent, kDark, 0.18f));
    h.b.Bar({(float(i) - 1.5f) * x * 0.33f, rise * 0.31f, 0.1f}, {x * 0.32f, rise * 0.62f, 0.2f});
  }
  h.Lettering(h.order.sign, 0, rise * 0.68f, rise * 0.18f, kTrim, Surface::Matte, 0.1f);
  Bulb(h, {x * 0.72f, rise * 0.5f, 0.2f}, kLampLight, 0.25f, 2.5f);
  h.Light({0, 3, 4}, kLampLight, 0.9f, 6);
}

// Along x, with battlements.
void FortWall(House& h) {
  constexpr float height = 5;
  h.b.Paint(h.wall);
  Solid(h, {0, height / 2, 0}, {h.width, height, h.depth}, PartLayer::ImportantBuildings);
  h.Band(0, 1, 0.15f, Blend(h.wall, kDark, 0.2f));
  h.b.Paint(Blend(h.wall, kTrim, 0.3f));
  for (float x = -h.width / 2 + 1; x < h.width / 2 && !h.IsFar(); x += 3.4f) {
    h.b.Box({x, height + 0.4f, 0}, {1.8f, 0.9f, h.depth + 0.3f}, 0);
  }
}

// A guard stands on its floor, 7 m up.
void WatchTower(House& h) {
  constexpr float floor = 7;
  h.LeaveGroundLit();
  float r = h.width / 2 - 0.2f;
  for (int i = 0; i < 4; ++i) {
    // Each quarter turn adds one corner post, one brace and one parapet, so four passes close the
    // square without doubling a post.
    auto side = h.b.At({}, float(i) * 90);
    h.b.Paint(kDarkWood);
    Solid(h, {r, (floor + 3) / 2, r}, {0.35f, floor + 3, 0.35f});
    if (!h.IsFar()) h.Rod({-r, 2.4f, r}, {r, floor - 0.4f, r}, 0.1f, 4);
    h.b.Paint(h.wall);
    Solid(h, {0, floor + 0.45f, r}, {2 * r, 0.9f, 0.15f});
  }
  // Centred half its thickness lower, so that its upper face is at exactly 7 m.
  Solid(h, {0, floor - 0.15f, 0}, {h.width, 0.3f, h.width}, PartLayer::Ground);
  h.b.Paint(h.roof);
  h.RoofBox({0, floor + 3.7f, 0}, {h.width + 1, 1.4f, h.width + 1}, 0, {0.1f, 0.1f});
  Bulb(h, {0, floor + 2.8f, 0}, 0xF5FBFA, 0.25f, 4);
  h.Light({0, 5, 0}, 0xF5FBFA, 0.9f, 6);
}

void RunwayLight(Prop& p) {
  uint32_t color = p.order.variant ? 0x4FE0C0 : kLampLight;
  p.b.Paint(kSignalYellow);
  p.Rod({}, {0, 0.25f, 0}, 0.08f, 4);
  Bulb(p, {0, 0.32f, 0}, color, 0.14f, 2.4f);
  p.Light({0, 0.6f, 0}, color, 0.5f, 2);
}

// Both pads share the letter and bring their own ring. The crossbar ends at 1.6, right where the
// uprights begin; all three lie at 0.03, so an overlap would flicker.
void MarkLandingPlace(Prop& p, const std::vector<Vec2>& ring) {
  p.b.Paint(kSignalYellow);
  Lathe(p, {}, ring, 24);
  p.b.Paint(kTrim);
  for (float x : {-2.0f, 2.0f}) p.b.Panel({x - 0.4f, 0.03f, -3}, {0.8f, 0, 0}, {0, 0, 6}, Vec3::Up());
  p.b.Panel({-1.6f, 0.03f, -0.4f}, {3.2f, 0, 0}, {0, 0, 0.8f}, Vec3::Up());
}

void Helipad(Prop& p) { MarkLandingPlace(p, {{7, 0.03f}, {6.4f, 0.035f}}); }
// Its ring is a rim that stands out of the sloping sand all round.
void BeachHelipad(Prop& p) {
  MarkLandingPlace(p, {{7.04f, -0.3f}, {7, 0.12f}, {6.4f, 0.12f}, {6.36f, -0.3f}});
}

void Windsock(Prop& p) {
  p.BreaksAs("post");
  p.b.Paint(kTrim);
  p.Rod({}, {0, 6, 0}, 0.07f);
  for (int i = 0; i < 4; ++i) {
    // The sag grows with the square of k: the tip, k = 4, is at x = 2.8 and 0.64 m lower. Each
    // piece ends with the radius at which the next begins, from 0.45 down to 0.17.
    auto at = [](int k) { return Vec3(0.7f * float(k), 5.8f - 0.04f * float(k * k), 0); };
    p.b.Paint(i & 1 ? kTrim : 0xE4572E);
    p.b.Rod(at(i), at(i + 1), 0.45f - 0.07f * float(i), 0.38f - 0.07f * float(i), p.Round(9));
  }
  p.Post(0.1f, 6);
}

WORLD_HOUSE("TerminalHall", TerminalHall);
WORLD_HOUSE("ControlTower", ControlTower);
WORLD_HOUSE("Hangar", Hangar);
WORLD_HOUSE("FortWall", FortWall);
WORLD_HOUSE("WatchTower", WatchTower);
WORLD_SHAPED_PROP("RunwayLight", RunwayLight, 2);
WORLD_SHAPED_PROP("Helipad", Helipad, 1);
WORLD_SHAPED_PROP("BeachHelipad", BeachHelipad, 1);
WORLD_SHAPED_PROP("Windsock", Windsock, 1);

}  // namespace
}  // namespace world
