// What lies at the water: quays, jetties, landings, and the ship that is moored there.

#include "game/world/models/districts/solids.h"

namespace world {
namespace {

constexpr float kDeck = 6;        // m over the water
constexpr float kQuayTop = 1.2f;  // m over the water
constexpr float kQuayGap = 1.2f;  // m between the ship's left side and the quay

// Keeps people aboard.
void Railing(House& h, Vec3 from, Vec3 to) {
  const Vec3 way = (to - from).Normalized(), out = Vec3(way.z, 0, -way.x) * 0.05f;
  h.TouchHull({from - out, from + out, to - out, to + out, from - out + Vec3(0, 1.1f, 0),
               from + out + Vec3(0, 1.1f, 0), to - out + Vec3(0, 1.1f, 0), to + out + Vec3(0, 1.1f, 0)},
              PartLayer::SecondaryBuildings);
  if (h.IsFar()) return;
  h.b.Paint(kTrim);
  for (float height : {0.55f, 1.1f}) h.Rod(from + Vec3(0, height, 0), to + Vec3(0, height, 0), 0.05f, 3);
  const int posts = std::max(1, int((to - from).Length() / 4));
  for (int i = 0; i <= posts && h.IsNear(); ++i)
    h.b.Bar(Vec3::Lerp(from, to, float(i) / float(posts)) + Vec3(0, 0.55f, 0), {0.1f, 1.1f, 0.1f});
}

// From the quay up to the deck's edge at `top`, with a light to find it by.
void Gangway(House& h, Vec3 top) {
  constexpr float kRun = 9, kHalfWidth = 1;
  const Vec3 foot(top.x - kRun, kQuayTop + 0.05f, top.z), rise = top - foot;
  const float length = rise.Length();
  auto place = h.b.At((foot + top) / 2, Quat::FromEuler(0, 0, std::atan2(rise.y, kRun) * engine::kRadToDeg));
  h.b.Paint(kSteel);
  Solid(h, {0, -0.1f, 0}, {length, 0.2f, 2 * kHalfWidth}, PartLayer::Ground);
  for (float side : {-kHalfWidth, kHalfWidth}) {
    h.Touch({0, 0.5f, side}, {length, 1, 0.08f});
    if (h.IsFar()) continue;
    h.b.Paint(kSignalYellow);
    for (float height : {0.5f, 1.0f})
      h.Rod({-length / 2, height, side}, {length / 2, height, side}, 0.04f, 3);
    for (float x = -length / 2; x <= length / 2 + 0.1f; x += length / 5) {
      h.b.Paint(kSignalYellow);
      h.b.Bar({x, 0.5f, side}, {0.07f, 1, 0.07f});
      Bulb(h, {x, 1.1f, side}, kLampLight, 0.1f, 0.9f);
    }
  }
  h.b.Paint(kMetal);
  for (float x = -length / 2 + 0.4f; x < length / 2 && h.IsNear(); x += 0.5f)
    h.b.Bar({x, 0.01f, 0}, {0.07f, 0.05f, 2 * kHalfWidth - 0.2f});
  h.Light({-length / 2, 2, 0}, kLampLight, 1, 5);
}

// From the deck down to a bollard of the quay.
void Mooring(House& h, Vec3 from, float bollard) {
  if (h.IsFar()) return;
  const Vec3 to(-h.width / 2 - kQuayGap - 1.1f, kQuayTop + 0.3f, bollard);
  h.b.Paint(0xCDB79A);
  h.b.Tube({from, Vec3::Lerp(from, to, 0.5f) - Vec3(0, 0.7f, 0), to}, {0.08f}, h.Round(5));
}

// Moored for good with a quay on its left; it stands on the waterline with its bow in front.
void Ship(House& h) {
  constexpr float deck = kDeck;
  float x = h.width / 2, z = h.depth / 2, bow = z - h.width;
  engine::Outline hull = {{-x * 0.8f, -z}, {x * 0.8f, -z},     {x, -z + 6}, {x, bow},    {x * 0.6f, z - 8},
                          {0, z},          {-x * 0.6f, z - 8}, {-x, bow},   {-x, -z + 6}};
  h.b.Paint(0x8C4A3B);
  h.b.Extrude(hull, -4, 1.2f);
  h.b.Paint(h.accent);
  h.b.Extrude(hull, 1.2f, deck - 0.7f);
  h.b.Paint(kTrim);
  h.b.Extrude(hull, deck - 0.7f, deck);
  h.b.Paint(kRoofFlat);
  h.b.Polygon(engine::Inset(hull, 0.6f), deck + 0.08f);
  std::vector<Vec3> solid;
  for (Vec2 corner : hull) solid.insert(solid.end(), {{corner.x, -4, corner.y}, {corner.x, deck, corner.y}});
  h.TouchHull(solid, PartLayer::Ground);
  h.b.Paint(kTrim, Surface::FarWindows, 10);
  Solid(h, {0, deck + 6.5f, -z + 14}, {h.width - 4, 13, 10}, PartLayer::ImportantBuildings);
  h.b.Paint(kTrim);
  h.Box({0, deck + 14.2f, -z + 15}, {h.width + 1, 2.8f, 7}, 0.15f);
  h.b.Paint(kGlass, Surface::Glass, 10);
  h.Box({0, deck + 14.5f, -z + 15}, {h.width + 1.1f, 1.1f, 7.1f}, 0);
  h.b.Paint(kSignalRed);
  Lathe(h, {0, deck, -z + 6}, {{2.2f, 0}, {1.9f, 19}, {0, 19}}, 10);
  Bulb(h, {0, deck + 17, -z + 15}, kLampLight, 0.4f, 5);
  for (float at = -z + 30; at < bow; at += kContainer.z + 1) {
    int high = h.choose.Range(1, 4);
    for (int i = 0; i < 6 * high; ++i) {
      Container(h, {(float(i % 6) - 2.5f) * kContainer.x, deck + float(i / 6) * kContainer.y, at},
                kFreight[h.choose.Range(0, 6)], false);
    }
    h.Touch({0, deck + float(high) * kContainer.y / 2, at},
            {6 * kContainer.x, float(high) * kContainer.y, kContainer.z});
  }

  // Where people come aboard: between the bridge and the freight.
  const float door = -z + 21.5f, edge = x - 0.1f;
  h.LeaveGroundLit();
  Gangway(h, {-x, deck + 0.1f, door});
  Railing(h, {-edge, deck, -z + 6}, {-edge, deck, door - 1});
  Railing(h, {-edge, deck, door + 1}, {-edge, deck, bow});
  Railing(h, {edge, deck, -z + 6}, {edge, deck, bow});
  Railing(h, {-edge * 0.8f, deck, -z + 0.1f}, {edge * 0.8f, deck, -z + 0.1f});
  for (float side : {-edge, edge}) {
    Railing(h, {side * 0.8f, deck, -z + 0.1f}, {side, deck, -z + 6});
    Railing(h, {side, deck, bow}, {side * 0.6f, deck, z - 8});
    Railing(h, {side * 0.6f, deck, z - 8}, {0, deck, z - 0.1f});
  }
  Mooring(h, {-x * 0.55f, deck, z - 7}, z + 2.5f);
  Mooring(h, {-x, deck, bow - 4}, bow - 11.5f);
  Mooring(h, {-x, deck, -z + 8}, -z + 15.5f);
  Mooring(h, {-x * 0.8f, deck, -z + 0.5f}, -z - 2.5f);
  for (float side : {-1.0f, 1.0f}) {
    for (float at = -z + 10; at < bow; at += 18) {  // lamps that light deck, hull and quay
      h.b.Paint(kMetal);
      if (!h.IsFar()) h.Rod({side * edge, deck, at}, {side * edge, deck + 3.6f, at}, 0.06f, 4);
      Bulb(h, {side * edge, deck + 3.7f, at}, kLampLight, 0.22f, 2.6f);
      h.Light({side * (x + 1.5f), 4, at}, kLampLight, 0.9f, 7);
    }
    if (h.IsFar()) continue;
    auto hull = h.b.At({side * x, 0, 0}, side * 90);
    for (float at = -z + 8; at < bow; at += at < -z + 26 ? 2.5f : 9)
      h.Glass(-side * at, 4.1f, 0.7f, 0.7f, 0.04f);
    h.Lettering(h.order.sign, -side * (bow - 14), 1.9f, 1.7f, kTrim, Surface::Matte, 0.06f);
  }
}

// A wall that stands in deep water, with its edge at the front. Its deck is at the height of its place.
void Quay(House& h) {
  constexpr float kDown = 7;
  const float edge = h.depth / 2;
  h.LeaveGroundLit();
  h.b.Paint(0xBDB6AC, Surface::Pavement, 1);
  h.b.Box({0, -kDown / 2, 0}, {h.width, kDown, h.depth}, 0);
  h.Touch({0, -kDown / 2, 0}, {h.width, kDown, h.depth}, PartLayer::Ground);
  if (!h.IsFar()) {
    h.b.Paint(kSignalYellow);
    h.b.Box({0, -0.13f, edge - 0.2f}, {h.width, 0.3f, 0.46f}, 0);
  }
  for (float x = -h.width / 2 + 4.5f; x < h.width / 2; x += 9) {
    h.Touch({x, 0.28f, edge - 1.1f}, {0.45f, 0.56f, 0.45f}, PartLayer::Props);
    if (h.IsFar()) continue;
    h.b.Paint(kDark);
    Lathe(h, {x, 0, edge - 1.1f}, {{0.22f, 0}, {0.18f, 0.35f}, {0.32f, 0.42f}, {0.3f, 0.52f}, {0, 0.58f}}, 8);
    auto fender = h.b.At({x + 3, -0.72f, edge}, Quat::FromEuler(90, 0, 0));
    Lathe(h, {}, {{0.45f, 0}, {0.45f, 0.2f}, {0.22f, 0.2f}, {0.22f, 0}}, 10);
  }
}

void Jetty(House& h) {
  h.LeaveGroundLit();
  h.b.Paint(kWood);
  Solid(h, {0, -0.2f, 0}, {h.width, 0.4f, h.depth}, PartLayer::Ground);
  // Its beams reach down to the water: a boat would else sail under it, with its driver's head in the planks.
  h.b.Paint(kDarkWood);
  Solid(h, {0, -0.75f, 0}, {h.width - 0.3f, 0.7f, h.depth - 0.3f}, PartLayer::SecondaryBuildings);
  for (float z = -h.depth / 2 + 0.5f; z < h.depth / 2 && !h.IsFar(); z += 9) {
    h.b.Paint(kDarkWood);
    for (float x : {-h.width / 2, h.width / 2}) Lathe(h, {x, -6, z}, {{0.2f, 0}, {0.2f, 6.9f}, {0, 7}}, 6);
    Bulb(h, {h.width / 2, 1.1f, z}, kLampLight, 0.14f, 1.5f);
    h.Light({h.width / 2 - 0.5f, 1.1f, z}, kLampLight, 0.7f, 4);
  }
}

// Lies low at a quay's edge, with steps down to it; boats wait in front of it. The sign is for those on land.
void Landing(House& h) {
  constexpr float kDown = 0.75f, kStep = 0.19f, kTread = 0.4f;
  const float x = h.width / 2, z = h.depth / 2;
  h.LeaveGroundLit();
  h.b.Paint(kWood);
  Solid(h, {0, -0.2f, 0}, {h.width, 0.4f, h.depth}, PartLayer::Ground);
  for (int i = 0; i < 3; ++i) {
    const float top = kDown - kStep * float(i + 1);
    Solid(h, {-x + 1.5f, top / 2, -z + kTread * (float(i) + 0.5f)}, {3, top, kTread}, PartLayer::Ground);
  }
  h.b.Paint(kSignalYellow);
  for (float side : {-x + 0.05f, -x + 2.95f}) {  // handrails, seen from the quay
    const Vec3 top(side, kDown, -z - 0.2f), foot(side, 0, -z + 3 * kTread);
    for (Vec3 post : {top, foot}) Solid(h, post + Vec3(0, 0.5f, 0), {0.09f, 1, 0.09f});
    if (!h.IsFar()) h.Rod(top + Vec3(0, 1, 0), foot + Vec3(0, 1, 0), 0.05f, 5);
  }
  h.b.Paint(kDarkWood);
  Solid(h, {0, -0.85f, 0}, {h.width - 0.3f, 0.9f, h.depth - 0.3f});
  for (float side : {-x + 0.3f, x - 0.3f}) {
    h.b.Paint(kDarkWood);
    Solid(h, {side, -2, z - 0.3f}, {0.35f, 6.4f, 0.35f});
    Bulb(h, {side, 1.4f, z - 0.3f}, kLampLight, 0.17f, 1.8f);
    h.Light({side, 1.4f, z - 1}, kLampLight, 0.8f, 4.5f);
  }
  const float board = MeshBuilder::LettersWidth(h.order.sign, 0.6f) + 0.8f;
  auto land = h.b.At({x - board / 2, kDown, -z - 0.3f}, 180);
  h.b.Paint(kMetal);
  for (float side : {-board / 2 + 0.2f, board / 2 - 0.2f}) Solid(h, {side, 1.5f, 0}, {0.12f, 3, 0.12f});
  h.b.Paint(h.accent);
  h.Box({0, 2.7f, 0}, {board, 1, 0.14f}, 0.04f);
  h.Sign(0, 2.4f, 0.6f, h.neon, 0.1f);
  auto water = h.b.At({}, 180);
  h.Lettering(h.order.sign, 0, 2.4f, 0.6f, h.neon, Surface::Neon, 0.1f);
}

WORLD_HOUSE("Ship", Ship);
WORLD_HOUSE("Quay", Quay);
WORLD_HOUSE("Jetty", Jetty);
WORLD_HOUSE("Landing", Landing);

}  // namespace
}  // namespace world
