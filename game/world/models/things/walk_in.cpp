/*
 * Builds the shells of houses people can enter, and three whole buildings made from them: a shed
 * with stairs, a walled yard and a viewing tower. Each shape exists twice, as something drawn and
 * as something touched, and the two may differ: doorways are wider to the touch, stairs are a ramp
 * and railings are full panels. The wall and railing helpers do their touching before they ask
 * IsFar, so a distant house loses drawn detail but can still be bumped into. What At returns is
 * kept in a local, and the placement holds until that local's scope ends.
 */
#include "game/world/models/things/walk_in.h"

#include "game/world/models/districts/solids.h"

namespace world {
namespace {

// Along x, outside at z = 0 and thick towards -z. It is touched so far short of its two ends.
void Wall(House& h, float x0, float x1, float y0, float y1, Vec2 shortBy = {}) {
  Vec3 middle((x0 + x1) / 2, (y0 + y1) / 2, -kWalkInWall / 2), size(x1 - x0, y1 - y0, kWalkInWall);
  // shortBy.x trims the x0 end and shortBy.y the x1 end, so the middle shifts by half their
  // difference. From -5 to -0.65 with {0, 0.3}, the touched part runs from -5 to -0.95. Negative
  // values lengthen it.
  h.Touch(middle + Vec3((shortBy.x - shortBy.y) / 2, 0, 0), size - Vec3(shortBy.x + shortBy.y, 0, 0));
  if (h.IsFar()) return;
  h.b.Paint(h.wall);
  h.Box(middle, size, 0);
  // A piece that starts above the ground, such as the one over a doorway, gets no stone foot.
  if (y0 > 0) return;
  h.b.Paint(kStone);
  h.Box({middle.x, 0.3f, middle.z}, {size.x + 0.04f, 0.6f, kWalkInWall + 0.12f}, 0);
}

// Each side is built along x and turned by a quarter more than the last; side 0 is the front and
// alone has the gap.
void Enclose(House& h, Vec2 size, float height, Vec2 gap) {
  for (int side = 0; side < 4; ++side) {
    // Front and back run the full width and own the corners, so the other two lose a wall's
    // thickness at each end: 13 m becomes 12.4 m.
    float yaw = float(side) * 90, half = (side & 1 ? size.y - 2 * kWalkInWall : size.x) / 2;
    auto place = h.b.At(Quat::Yaw(yaw) * Vec3(0, 0, (side & 1 ? size.x : size.y) / 2), yaw);
    if (side > 0) {
      Wall(h, -half, half, 0, height);
      continue;
    }
    // A gap as high as the wall is a gate: nothing goes above it and the touch keeps its drawn
    // width.
    const bool isDoorway = gap.y < height;
    const float slack = isDoorway ? kDoorwaySlack : 0;
    // The slack is taken from the ends next to the gap. A doorway 1.3 m wide is thus 1.9 m wide to
    // the touch.
    Wall(h, -half, -gap.x / 2, 0, height, {0, slack});
    Wall(h, gap.x / 2, half, 0, height, {slack, 0});
    // Here the slack is negative, so the touched piece grows by 0.3 m at both ends and fills what
    // the walls beside it gave up above the doorway.
    if (isDoorway) Wall(h, -gap.x / 2, gap.x / 2, gap.y, height, {-slack, -slack});
  }
  h.b.Paint(h.wall);
  if (h.IsFar()) h.Box({0, height / 2, 0}, {size.x, height, size.y});
}

// A room with stairs along its right wall, up to its flat roof. The room's middle lies 0.9 m to the left.
void Shed(House& h) {
  constexpr float kHeight = 3.2f, kStairs = 1.8f, kLanding = 1.5f;
  Vec2 room(h.width - kStairs, h.depth);
  float front = h.depth / 2;
  h.LeaveGroundLit();
  {
    auto middle = h.b.At({-kStairs / 2, 0, 0}, 0);
    // The walls stop at 2.95 m, where the roof slab begins; its top is then exactly kHeight, level
    // with the landing.
    WalkInWalls(h, room, kHeight - 0.25f);
    h.b.Paint(kRoofFlat);
    Solid(h, {0, kHeight - 0.125f, 0}, {room.x, 0.25f, room.y}, PartLayer::Ground);
    h.Light({0, 2.6f, 0}, kLampLight, 0.8f, 4);
    if (!h.IsFar()) {
      h.b.Paint(h.accent);
      // The roof has an edge at the front, back and left. The right stays open, as people step
      // onto it there from the landing.
      for (float side : {-1.0f, 1.0f}) h.Box({0, kHeight, side * front}, {room.x + 0.2f, 0.4f, 0.2f}, 0.04f);
      h.Box({-room.x / 2, kHeight, 0}, {0.2f, 0.4f, room.y}, 0.04f);
      auto wall = h.b.At({0, 0, front}, 0);
      for (float x : {-1.9f, 1.9f}) h.Window(x, 1.1f, 1, 1.1f, {.shutters = h.accent});
    }
  }
  float x0 = h.width / 2 - kStairs, x1 = h.width / 2, top = -front + kLanding, run = front - top;
  // To the touch the stairs are one wedge, rising from the front to the landing, so feet meet a
  // slope and no steps.
  h.TouchHull(
      {{x0, 0, front}, {x1, 0, front}, {x0, 0, top}, {x1, 0, top}, {x0, kHeight, top}, {x1, kHeight, top}},
      PartLayer::Ground);
  h.b.Paint(kStone);
  Solid(h, {(x0 + x1) / 2, kHeight / 2, -front + kLanding / 2}, {kStairs, kHeight, kLanding},
        PartLayer::Ground);
  constexpr int kSteps = 16;
  for (int i = 0; i < kSteps && !h.IsFar(); ++i) {
    // Each step is as high as the slope at its middle: the first 0.1 m, the last 3.1 m.
    float height = kHeight * (float(i) + 0.5f) / kSteps;
    h.b.Paint(i % 2 ? kStone : kTrim);
    h.Box({(x0 + x1) / 2, height / 2, front - run * (float(i) + 0.5f) / kSteps},
          {kStairs, height, run / kSteps}, 0);
  }
}

// Walls too high to jump over, with a gap of 3 m for a gate.
void WalledYard(House& h) {
  constexpr float kHeight = 3;
  h.LeaveGroundLit();
  Enclose(h, {h.width, h.depth}, kHeight, {3, kHeight});
  h.Light({0, 2.6f, h.depth / 2}, kLampLight, 0.8f, 5);
  if (h.IsFar()) return;
  h.b.Paint(h.accent);
  for (float side : {-1.0f, 1.0f}) {
    // The tops of the two pairs lie at 3.08 and 3.09 m, so they don't coincide where they cross at
    // the corners.
    h.Box({side * (h.width - kWalkInWall) / 2, kHeight, 0}, {0.5f, 0.16f, h.depth + 0.2f}, 0.03f);
    h.Box({0, kHeight, side * (h.depth - kWalkInWall) / 2}, {h.width + 0.2f, 0.18f, 0.5f}, 0.03f);
  }
  Bulb(h, {0, kHeight + 0.25f, h.depth / 2}, kLampLight, 0.16f, 1.4f);
}

// Along x, at the builder's place.
void Railing(Draft& d, float x0, float x1) {
  constexpr float kHeight = 1.15f;
  // One full panel, so nobody slips through between the rods.
  d.Touch({(x0 + x1) / 2, kHeight / 2, 0}, {x1 - x0, kHeight, 0.15f}, PartLayer::Props);
  if (d.IsFar()) return;
  d.b.Paint(kTrim);
  for (float y : {kHeight / 2, kHeight}) d.Rod({x0, y, 0}, {x1, y, 0}, 0.04f);
  for (float x : {x0, (x0 + x1) / 2, x1}) d.Rod({x, 0, 0}, {x, kHeight, 0}, 0.04f);
}

// A deck on legs, 14 m up, with the masts of a lift before it. Its ground is that of both.
void ViewingTower(House& h) {
  constexpr float kHeight = 14;
  // The square deck is flush with the back of the plot. With 8 m by 12 m it reaches from z = -6 to
  // 2, and the lift stands in front of it.
  float half = h.width / 2, middle = -h.depth / 2 + half;
  h.LeaveGroundLit();
  // Must come before the placement below, since its foot is given from the middle of the house and
  // not of the deck.
  LiftMasts(h, {0, 0, middle + half + kLiftDepth / 2}, kHeight);
  auto deck = h.b.At({0, 0, middle}, 0);
  h.b.Paint(h.accent);
  Solid(h, {0, kHeight - 0.2f, 0}, {h.width, 0.4f, h.width}, PartLayer::Ground);
  for (int side = 0; side < 4; ++side) {
    auto turned = h.b.At({}, float(side) * 90);
    float leg = half - 0.3f;
    h.b.Paint(kTrim);
    h.Touch({leg, kHeight / 2 - 0.2f, leg}, {0.35f, kHeight - 0.4f, 0.35f});
    h.Box({leg, kHeight / 2 - 0.2f, leg}, {0.35f, kHeight - 0.4f, 0.35f}, 0.03f);
    // Three crossed tiers, from 3, 6.5 and 10 m; the last ends at 13.5 m, just under the deck.
    for (float y = 3; y < kHeight - 3 && !h.IsFar(); y += 3.5f) {
      h.Rod({-leg, y, leg}, {leg, y + 3.5f, leg}, 0.06f);
      h.Rod({leg, y, leg}, {-leg, y + 3.5f, leg}, 0.06f);
    }
    Bulb(h, {leg, kHeight + 1.35f, leg}, kLampLight, 0.14f, 1.2f);
    auto edge = h.b.At({0, kHeight, half - 0.1f}, 0);
    if (side > 0) {
      Railing(h, -half, half);
    } else {
      Railing(h, -half, -kLiftWidth / 2);
      Railing(h, kLiftWidth / 2, half);
    }
  }
}

WORLD_HOUSE("Shed", Shed);
WORLD_HOUSE("WalledYard", WalledYard);
WORLD_HOUSE("ViewingTower", ViewingTower);

}  // namespace

void WalkInWalls(House& h, Vec2 size, float height) {
  Enclose(h, size, height, kDoorway);
  if (h.IsFar()) return;
  h.b.Paint(kWood);
  h.b.Panel({-size.x / 2, 0.03f, -size.y / 2}, {size.x, 0, 0}, {0, 0, size.y}, {0, 1, 0});
  h.b.Paint(kTrim);
  float z = (size.y - kWalkInWall) / 2, deep = kWalkInWall + 0.16f;
  for (float side : {-1.0f, 1.0f})
    h.Box({side * (kDoorway.x / 2 + 0.07f), kDoorway.y / 2, z}, {0.2f, kDoorway.y, deep}, 0.02f);
  h.Box({0, kDoorway.y + 0.07f, z}, {kDoorway.x + 0.34f, 0.2f, deep}, 0.02f);
  h.b.Paint(kStone);  // a doorstep, over the strip of lawn before the pavement
  h.Box({0, 0, size.y / 2 + 0.2f}, {kDoorway.x + 0.34f, 0.09f, 0.7f}, 0);
}

void LiftMasts(House& h, Vec3 foot, float travel) {
  // The inner faces of the masts stand 0.05 m clear of the car on each side.
  float height = travel + 2.6f, x = kLiftWidth / 2 + 0.2f;
  h.b.Paint(kSignalYellow);
  for (float side : {-1.0f, 1.0f}) Solid(h, foot + Vec3(side * x, height / 2, 0), {0.3f, height, 0.3f});
  if (!h.IsFar()) h.Box(foot + Vec3::Up() * height, {2 * x + 0.5f, 0.4f, 0.5f});
}

void RoundRailing(House& h, Vec3 middle, float radius) {
  constexpr int kSides = 20;
  // Half a side of a polygon drawn round the circle, so that neighbours meet at their ends: about
  // 1.58 m for a radius of 10 m. The front side must be longer than the lift is wide, which takes
  // a radius above 8.2 m.
  float half = radius * std::tan(180.0f / kSides * engine::kDegToRad);
  for (int side = 0; side < kSides; ++side) {
    float yaw = 360.0f * float(side) / kSides;
    auto edge = h.b.At(middle + Quat::Yaw(yaw) * Vec3(0, 0, radius), yaw);
    if (side > 0) {
      Railing(h, -half, half);
    } else {
      Railing(h, -half, -kLiftWidth / 2);
      Railing(h, kLiftWidth / 2, half);
    }
  }
}

}  // namespace world
