/*
 * Builds what is swung or thrown, and the bare fists, out of simple shapes on a Workbench. Turned
 * takes pairs of radius and height and spins them round the upright axis; a placement from At
 * moves and turns what is built while its variable lives. What is thrown also sets its grip with
 * SetThrown, the mines through MineCase, while the swung ones stand round the origin with the
 * handle there. Fuse and MineCase are shared pieces, on which a recipe puts its own. HandRecipes
 * hands the functions out by name.
 */
#include "game/weapons/model/workbench.h"

namespace weapons::model {
namespace {

constexpr Grip kUnderBall{{1.5f, -6, -1.5f}};
// 8 to the side and 8 back is 11.3 from the middle, just outside the rim of 11 that MineCase
// builds.
constexpr Grip kAtRim{{8, -2.5f, -8}, {-0.7f, 0.3f, 0.6f}};

// --- what is swung ---

void Fists(Workbench& b) {
  // No shape is built: the hands themselves are the weapon, so only their places are set.
  b.SetRight({{}, {-0.95f, 0.3f, 0}});
  b.SetLeft({{-40, -1, 3}, {0.95f, 0.3f, 0}});
}

void Bat(Workbench& b) {
  b.Paint(kPaleWood, Surface::Paint);
  b.Turned({{0, -18},
            {3.2f, -17.5f},
            {3.2f, -15.8f},
            {1.9f, -15},
            {1.9f, 9},
            {2.5f, 20},
            {4.2f, 36},
            {4.7f, 52},
            {3.6f, 56},
            {0, 57}},
           12, true);
  b.Paint(kRed);
  b.Turned({{1.9f, -15}, {2.2f, -14.6f}, {2.2f, 9}, {1.9f, 9.6f}}, 12);
  for (float y : {38.0f, 43.0f}) {
    // The bat grows from 4.2 at 36 to 4.7 at 52, about 0.03 for each step of height: 4.26 at 38
    // and 4.41 at 43. The band ends on this same radius, a little under the wood, which is wider
    // by then, so no gap is left.
    const float wood = 4.2f + (y - 36) * 0.03f;  // it widens there
    b.Turned({{wood, y}, {wood + 0.3f, y + 0.2f}, {wood + 0.4f, y + 2.4f}, {wood, y + 2.6f}}, 12, true);
  }
  b.SetLeft({{0, -10, 0}});
}

void Baton(Workbench& b) {  // of the police
  b.Paint(0x2B2F45, Surface::Paint);
  b.Turned({{0, -12},
            {2.6f, -11.5f},
            {2.6f, -10},
            {1.9f, -9.5f},
            {1.9f, 8},
            {3, 8.5f},
            {3, 10},
            {2.2f, 10.5f},
            {2.4f, 44},
            {0, 46}},
           10, true);
}

void FryingPan(Workbench& b) {
  b.Paint(kOrange, Surface::Paint);
  b.Capsule({0, -8, 0}, {0, 11, 0}, 2.2f, 1.8f, 8);
  b.Paint(kSteel, Surface::Metal);
  b.Box({0, 15, 0}, {2.6f, 9, 1.2f}, 0.3f);
  auto place = b.At({0, 32, 2}, Quat::FromEuler(-90, 0, 0));  // its inside looks at him
  b.Paint(kOrange, Surface::Paint);
  b.Turned({{0, -1}, {11, -1}, {14.6f, 3.4f}, {13.6f, 3.4f}}, 18);
  b.Paint(kDark);
  // The dark inside starts at the point where the orange shell ended, 13.6 and 3.4, so that the
  // rim has no gap.
  b.Turned({{13.6f, 3.4f}, {10.6f, 0}, {0, 0}}, 18);
  b.Paint(kCream);
  // The bottom of the pan is at height 0 here, so the lower half of the egg sinks into it and the
  // upper half lies flat on it.
  b.Ball({-0.5f, 0, 0}, {7.4f, 0.8f, 6.2f}, 10);
  b.Paint(kGold, Surface::Paint);
  b.Ball({0.6f, 0.6f, 0.8f}, {2.8f, 1.6f, 2.8f}, 8);
}

// --- what is thrown ---

void Fuse(Workbench& b, float y) {
  b.Paint(kSteel, Surface::Metal);
  // y is a little below the top of the body, so that the block sinks in: for the grenade it starts
  // at 5.4, while the ball reaches 6.4.
  b.Box({0, y + 1, 0}, {3.2f, 3.2f, 3.2f}, 0.5f);
  b.Tube({{0, y + 2.6f, 0}, {4, y + 1.8f, 0}, {6.4f, y - 3, 0}, {6.4f, y - 7, 0}}, {0.7f}, 4);
  b.Paint(kGold, Surface::Metal);
  b.Ring({-3.4f, y + 1, -1}, Quat::FromEuler(90, 0, 0), 2, 0.6f);
}

void Grenade(Workbench& b) {
  b.SetThrown(kUnderBall);
  b.Paint(0x5FA35B, Surface::Paint);
  b.Ball({}, {5.2f, 6.4f, 5.2f}, 12);
  b.Paint(0x3F7F4A);
  // At a height of 2.4 the ball measures 5.2 * sqrt(1 - (2.4 / 6.4)^2), about 4.8, which is the
  // radius of the rings. Move them and the radius must follow.
  for (float y : {-2.4f, 2.4f}) b.Ring({0, y, 0}, {}, 4.8f, 0.9f, 12);
  Fuse(b, 6);
}

void ZombieCapsule(Workbench& b) {
  b.SetThrown(kUnderBall);
  b.Paint(0xA6D44A, Surface::Lamp);
  b.Capsule({0, 0, 0}, {0, 4.6f, 0}, 4.4f, 4.4f, 12);
  b.Paint(0x8A63C9, Surface::Paint);
  b.Capsule({0, -4.6f, 0}, {0, 0, 0}, 4.5f, 4.5f, 12);
  b.Paint(kDark);
  // Covers the seam at height 0, where the rounded ends of the two halves reach into each other.
  b.Ring({}, {}, 4.7f, 1, 12);
  Fuse(b, 8.4f);
}

void DiscoGrenade(Workbench& b) {
  b.SetThrown(kUnderBall);
  constexpr int kRows = 6, kAround = 12;
  constexpr uint32_t kLights[] = {kPink, 0x42D9E8, kGold};
  // A point of the ball's outline, from the lower pole upwards: row 0 gives (0, -6.4), row 3 gives
  // (6.4, 0) and row 6 the upper pole.
  auto step = [](int row) {
    float angle = engine::kPi * float(row) / kRows;
    return Vec2(std::sin(angle), -std::cos(angle)) * 6.4f;
  };
  for (int row = 0; row < kRows; ++row) {
    for (int i = 0; i < kAround; ++i) {
      // One tile in three is a lamp, shifted by one from row to row: 0, 3, 6, 9 in row 0, then 1,
      // 4, 7, 10. So the lights wind round the ball and do not stand in columns.
      if ((i + row * 2) % 3 == 0) {
        // In row 0 the tiles 0, 3, 6 and 9 take the colours 0, 1, 2 and 0; the next row starts one
        // colour further.
        b.Paint(kLights[(i / 3 + row) % 3], Surface::Lamp, 3);
      } else {
        b.Paint((i + row) % 2 ? kBright : 0xCFC7E0, Surface::Metal);
      }
      // A single flat side between two rows, 30 degrees wide: tile 1 spans 30 to 60.
      b.Turned({step(row), step(row + 1)}, 1, false, 360.0f * float(i) / kAround,
               360.0f * float(i + 1) / kAround);
    }
  }
  Fuse(b, 6);
}

void Shuriken(Workbench& b) {
  b.SetThrown({{5, -3, -7}, {-0.6f, 0.8f, 0}});
  Outline star;
  for (int i = 0; i < 4; ++i) {
    // The tip, the shoulder and the notch of one blade. Four quarter turns make an outline of 12
    // points, which closes on itself.
    for (Vec3 corner : {Vec3(0, 0, 12), Vec3(3.8f, 0, 4.6f), Vec3(3.6f, 0, 2)}) {
      Vec3 at = Quat::Yaw(90.0f * float(i)) * corner;
      star.push_back({at.x, at.z});
    }
  }
  b.Paint(kBright, Surface::Paint);
  // The same half is built twice, the second time mirrored downwards, so both faces slope away
  // from the middle.
  for (float half : {1.0f, -1.0f}) {
    auto place = b.At({}, {}, {1, half, 1});
    b.Extrude(star, 0, 0.6f, 0.4f);
  }
  b.Paint(kPurple, Surface::Paint);
  b.Ring({}, {}, 2.6f, 2.2f, 18);
  b.Paint(kGold);
  b.Ball({}, {1.4f, 1, 1.4f}, 8);
}

void Pumpkin(Workbench& b) {
  b.SetThrown({{3, -10, -3}, {-0.9f, 0.3f, 0.3f}});
  for (int i = 0; i < 8; ++i) {
    auto place = b.At({}, 45.0f * float(i));
    // Eight ribs, an even number, so the two shades also alternate where the circle closes.
    b.Paint(i % 2 ? 0xF58A1F : 0xEE7A18);
    b.Ball({0, 0, 4.4f}, {4.6f, 7.6f, 5.4f}, 8);
  }
  b.Paint(0x4C9468);
  b.Tube({{0, 5, 0}, {0.3f, 9, 0}, {2, 11, 0}}, {1.8f, 1.2f, 1}, 6);
}

void MineCase(Workbench& b, uint32_t color) {
  b.SetThrown(kAtRim);
  b.Paint(kSlate);
  b.Turned({{0, -3}, {10, -3}, {11, -2}, {11, -0.5f}, {9.6f, 0}}, 14);
  b.Paint(color, Surface::Paint);
  // The lid begins where the dish ends, at 9.6 and height 0, and its flat top is at 3.2: what a
  // mine puts on it has to start below that.
  b.Turned({{9.6f, 0}, {8.6f, 2.2f}, {5, 3.2f}, {0, 3.2f}}, 14, true);
}

void ProximityMine(Workbench& b) {
  MineCase(b, kRed);
  b.Paint(kBright, Surface::Metal);
  for (int i = 0; i < 6; ++i) {
    auto place = b.At({}, 60.0f * float(i));
    b.Capsule({0, 1, 7}, {0, 4.4f, 9}, 1, 0.7f, 5);
  }
  b.Paint(0xFFE27A, Surface::Lamp, 3);
  b.Ball({0, 3.2f, 0}, {2.8f, 2.4f, 2.8f}, 8);
}

// A whoopee cushion.
void FartMine(Workbench& b) {
  MineCase(b, 0x8A6244);
  b.Paint(0xF08A8A, Surface::Paint);
  b.Ball({0, 4, 0}, {8, 3.6f, 8}, 12);
  b.Tube({{-6, 4, 0}, {-10, 4.6f, 0}, {-13, 5.6f, 0}}, {2.2f, 1.3f, 2.4f}, 6);
}

// A face that does not feel well.
void VomitMine(Workbench& b) {
  MineCase(b, kPurple);
  b.Paint(0xA6D44A, Surface::Paint);
  b.Ball({0, 4, 0}, {6.4f, 5.4f, 6.4f}, 10);
  for (float side : {-1.0f, 1.0f}) {
    // Painted anew in each pass, because the first one ends with the dark of the pupil.
    b.Paint(0xA6D44A, Surface::Paint);
    b.Ball({side * 4.2f, 4.4f, -3.8f}, {2.4f, 2.2f, 2.4f}, 6);
    b.Paint(kCream);
    b.Ball({side * 2.2f, 7.6f, -3.8f}, {1.6f, 1.6f, 1.6f}, 6);
    b.Paint(kDark);
    // The pupils sit nearer to the middle than the whites, 1.9 against 2.2, which makes it squint.
    // They reach -5.6 where the whites end at -5.4, so they are not swallowed.
    b.Ball({side * 1.9f, 8.1f, -5}, {0.6f, 0.6f, 0.6f}, 5);
  }
}

void RemoteMine(Workbench& b) {
  b.SetThrown({{7, -3, -7}});
  b.Paint(kOrange);
  // Sticks of radius 2.6 at a distance of 5 just overlap. Together they are 15.2 wide, and the
  // straps below, at 15.8, stand out by 0.3 on each side.
  for (float x : {-5.0f, 0.0f, 5.0f}) b.Barrel({{0, -10}, {2.6f, -10}, {2.6f, 10}, {0, 10}}, -0.4f, 8, x);
  b.Paint(kDark);
  for (float z : {-6.0f, 6.0f}) b.Box({0, -0.4f, z}, {15.8f, 5.6f, 2}, 1);
  b.Paint(kCream);
  b.Box({0, 3, 0}, {8, 2.4f, 7}, 0.5f);
  b.Paint(kSteel, Surface::Metal);
  b.Rod({-3, 4, 2.4f}, {-3, 12, 2.4f}, 0.35f, 0.25f, 4);
  b.Paint(kRed, Surface::Lamp, 3);
  b.Ball({1.4f, 4.2f, 0}, {1.4f, 1.2f, 1.4f}, 8);
  b.Ball({-3, 12, 2.4f}, {0.8f, 0.8f, 0.8f}, 6);
}

void Detonator(Workbench& b) {
  b.Paint(kSlate);
  b.Capsule({0, -5, 0}, {0, 5, 0}, 2.3f, 2.3f, 8);
  b.Paint(kYellow, Surface::Paint);
  b.Box({0, 7.6f, 0}, {7, 4, 7}, 0.9f);
  b.Paint(kSteel, Surface::Metal);
  b.Rod({2.4f, 9, 2.4f}, {2.4f, 20, 2.4f}, 0.35f, 0.25f, 4);
  b.Ball({2.4f, 20, 2.4f}, {0.7f, 0.7f, 0.7f}, 6);
  b.BeginPart("Button");
  b.Paint(kRed, Surface::Paint);
  // It starts at 9, inside the box whose top is at 9.6, so no gap shows below the button.
  b.Turned({{2.3f, 9}, {2.3f, 11.2f}, {1.6f, 12}, {0, 12.2f}}, 10, true);
}

}  // namespace

Recipes HandRecipes() {
  return {{"fists", Fists},
          {"bat", Bat},
          {"baton", Baton},
          {"frying_pan", FryingPan},
          {"grenade", Grenade},
          {"disco_grenade", DiscoGrenade},
          {"zombie_capsule", ZombieCapsule},
          {"shuriken", Shuriken},
          {"pumpkin", Pumpkin},
          {"proximity_mine", ProximityMine},
          {"fart_mine", FartMine},
          {"vomit_mine", VomitMine},
          {"remote_mine", RemoteMine},
          {"detonator", Detonator}};
}

}  // namespace weapons::model
