#include "game/weapons/model/workbench.h"

namespace weapons::model {
namespace {

constexpr uint32_t kOlive = 0x6B8F4E;
const Quat kAboutZ = Quat::FromEuler(90, 0, 0);

void FrontGrip(Workbench& b, float z, float top) {
  b.Paint(kDark);
  b.Capsule({0, top, z}, {0, top - 11, z}, 2.1f, 2.3f, 6);
  b.SetLeft({{0, top - 7, z}});
}

// A tube fills the view, so one aims along its side.
void SideSight(Workbench& b, float y, float z) {
  constexpr float kOut = -11;
  b.Paint(kSlate);
  b.Rod({-4, y - 5, z}, {kOut + 1.5f, y - 2.2f, z}, 0.7f, 0.5f, 5);
  b.Paint(kYellow);
  b.Ring({kOut, y, z}, kAboutZ, 2.6f, 0.7f, 12);
  b.Paint(kRed, Surface::Lamp, 3);
  b.Rod({kOut, y - 2.6f, z}, {kOut, y, z}, 0.2f, 0.08f, 4);
  b.SetSight({kOut, y, z});
}

void RocketLauncher(Workbench& b) {
  b.PistolGrip(kDark);
  b.Paint(kOlive, Surface::Paint);
  b.Barrel({{5.4f, -30}, {5.4f, 38}}, 11, 12);
  b.Paint(kSlate);
  b.Barrel({{0, -28}, {7, -38}, {7.8f, -38}, {5.4f, -29}}, 11, 12);
  b.Barrel({{5.4f, 36}, {6.8f, 37.5f}, {6.8f, 43}, {5, 43}, {0, 34}}, 11, 12);
  b.Paint(kYellow);
  for (float z : {4.0f, 28.0f}) b.Barrel({{5.4f, z}, {5.8f, z}, {5.8f, z + 3}, {5.4f, z + 3}}, 11, 12);
  FrontGrip(b, 22, 6);
  SideSight(b, 18, 10);
  b.SetMuzzle({0, 11, 42});
}

void FireworkLauncher(Workbench& b) {
  b.PistolGrip(kPurple);
  for (int i = 0; i < 6; ++i) {
    float z = -22 + 9 * float(i);
    b.Paint(i % 2 ? kCream : kPink, Surface::Paint);
    b.Barrel({{4.6f, z}, {4.6f, z + 9}}, 10.4f, 10);
  }
  b.Paint(kGold, Surface::Metal);
  b.Barrel({{0, -26}, {3, -25}, {5.2f, -22}, {4.6f, -21}}, 10.4f, 10);
  b.Barrel({{4.6f, 31}, {5.4f, 35}, {8.4f, 41}, {7.4f, 41}, {0, 30}}, 10.4f, 10);
  for (float side : {-1.0f, 1.0f}) {  // spare ones
    b.Paint(side < 0 ? kTeal : kYellow);
    b.Barrel({{0, 12}, {1.6f, 12}, {1.6f, 22}, {2.3f, 22}, {0, 27}}, 8, 6, side * 5.8f);
  }
  FrontGrip(b, 20, 6);
  SideSight(b, 17, 8);
  b.SetMuzzle({0, 10.4f, 39});
}

void BalloonGun(Workbench& b) {
  b.PistolGrip(kSlate);
  b.Paint(kPurple, Surface::Paint);
  b.Barrel({{0, -9}, {3.4f, -8}, {5, -5}, {5, 12}, {3, 16}, {3, 19}}, 9.6f, 12);
  b.Paint(kGold, Surface::Metal);
  b.Barrel({{3, 18}, {6.2f, 24}, {5.4f, 24}, {0, 19}}, 9.6f, 12);
  b.Tube({{0, 15, 2}, {0, 17, 7}, {0, 15.5f, 12}, {0, 13, 13.5f}}, {0.6f}, 5);
  b.SetMuzzle({0, 9.6f, 27});
  b.SetLeft({{-1.6f, -5.5f, 1.4f}});

  b.BeginPart("Tank", {0, 14, -1});
  b.Paint(0x42D9E8, Surface::Paint);
  b.Ball({0, 16.5f, -1}, {3.6f, 3.6f, 4.6f}, 10);
}

void Crossbow(Workbench& b) {
  b.PistolGrip(kDark);
  b.Paint(kWood, Surface::Paint);
  b.Plank({{-6, 4}, {38, 5.4f}, {40, 9}, {-6, 9}, {-24, 7}, {-24, -2}, {-21, -2}}, 4.4f);
  b.Paint(kRed, Surface::Paint);
  for (float side : {-1.0f, 1.0f})
    b.Tube({{0, 8, 37}, {side * 10, 8.6f, 35.5f}, {side * 19, 9.4f, 31}, {side * 25, 10, 25}},
           {2, 1.7f, 1.3f, 1}, 6);
  b.Paint(kSteel, Surface::Metal);
  b.Box({0, 7.4f, 37}, {6, 4.6f, 4}, 0.6f);
  b.Box({0, 10.4f, 0}, {3.6f, 3.2f, 6}, 0.5f);
  b.Ring({0, 10.4f, 36}, kAboutZ, 2.4f, 0.7f, 8);
  b.Sights(14.2f, -1, 11.8f, 36, 12.8f);
  b.SetMuzzle({0, 10, 24});
  b.SetLeft({{0, 5, 22}, Vec3::Forward()});

  b.BeginPart("String", {0, 10, 25});  // let go by scaling it flat
  b.Paint(kCream);
  for (float side : {-1.0f, 1.0f}) b.Rod({side * 25, 10, 25}, {0, 10, 4}, 0.3f, 0.3f, 4);
}

// --- what they fire ---

void Fins(Workbench& b, int count, const Outline& fin, float width) {
  for (int i = 0; i < count; ++i) {
    auto place = b.At({}, Quat::AngleAxis(180 + 360.0f * float(i) / float(count), Vec3::Forward()));
    b.Plank(fin, width);
  }
}

void Rocket(Workbench& b) {
  b.Paint(kCream);
  b.Barrel({{0, -22}, {2.4f, -22}, {3.4f, -18}, {3.4f, 0}}, 0);
  b.Paint(kRed, Surface::Paint);
  b.Barrel({{3.4f, 0}, {5.6f, 4}, {5.6f, 9}, {3.4f, 16}, {0, 21}}, 0);
  Fins(b, 4, {{-22, 2}, {-22, 5}, {-17, 5}, {-12, 2}}, 0.8f);
}

void Firework(Workbench& b) {
  b.Paint(kPaleWood);
  b.Rod({0, -2, -40}, {0, -2, -8}, 0.5f, 0.5f, 4);
  for (int i = 0; i < 4; ++i) {
    float z = -12 + 5 * float(i);
    b.Paint(i % 2 ? kCream : kBlue);
    b.Barrel({{0, z}, {3.4f, z}, {3.4f, z + 5}}, 0);
  }
  b.Paint(kRed, Surface::Paint);
  b.Barrel({{0, 8}, {5, 8}, {0, 19}}, 0);
}

void Bolt(Workbench& b) {
  b.Paint(kPaleWood);
  b.Rod({0, 0, -20}, {0, 0, 16}, 0.6f, 0.6f, 6);
  b.Paint(kBright, Surface::Metal);
  b.Barrel({{0, 15}, {1.6f, 16}, {0, 22}}, 0, 6);
  b.Paint(kYellow);
  Fins(b, 3, {{-20, 0.3f}, {-21, 2.6f}, {-16, 2.6f}, {-12, 0.3f}}, 0.4f);
}

void Coin(Workbench& b) {
  b.Paint(kGold, Surface::Metal);
  b.Barrel({{0, -0.7f}, {7, -0.7f}, {7, -1.2f}, {9, -1.2f}, {9, 1.2f}, {7, 1.2f}, {7, 0.7f}, {0, 0.7f}}, 0,
           12);
  b.Paint(0xFFF0A8, Surface::Lamp, 3);
  b.Box({}, {2, 8, 2.2f}, 0.4f);
}

// Its string is tied at the origin.
void Balloon(Workbench& b) {
  b.Paint(kCream);
  b.Tube({{0, 0, 0}, {1, 14, 0}, {-1, 28, 0}, {0, 42, 0}}, {0.4f}, 4, false);
  b.PaintWithTint();
  b.Turned({{0, 39}, {3, 39}, {1.4f, 43}, {12, 51}, {23, 66}, {27, 80}, {24, 94}, {14, 105}, {0, 109}}, 14,
           true);
}

void BalloonBomb(Workbench& b) {
  b.Paint(kPink, Surface::Paint);
  b.Ball({}, {6.4f, 6.4f, 7.4f}, 12);
  b.Barrel({{0, -9.6f}, {1.8f, -9.6f}, {0.8f, -7}}, 0, 6);
}

}  // namespace

Recipes LauncherRecipes() {
  return {{"rocket_launcher", RocketLauncher},
          {"firework_launcher", FireworkLauncher},
          {"balloon_gun", BalloonGun},
          {"crossbow", Crossbow},
          {"rocket", Rocket},
          {"firework", Firework},
          {"bolt", Bolt},
          {"coin", Coin},
          {"balloon", Balloon},
          {"balloon_bomb", BalloonBomb}};
}

}  // namespace weapons::model
