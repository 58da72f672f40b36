/*
 * Builds the guns out of simple shapes, one recipe for each, all called with a Workbench. Z runs
 * along the barrel, y upwards and x to the side; outlines of planks are pairs of z and y, those of
 * barrels pairs of radius and z. Paint holds for the shapes that follow it, and BeginPart opens a
 * named part that takes in what comes after, so the order of calls decides both colour and what
 * moves together. The points for muzzle, left hand and sight are set by hand and must follow the
 * shapes when these change. GunRecipes hands the functions out by name.
 */
#include "game/weapons/model/workbench.h"

namespace weapons::model {
namespace {

constexpr Vec3 kAlongBarrel = Vec3::Forward();

void Pistol(Workbench& b) {
  b.PistolGrip(kDark);
  b.Paint(kSlate);
  b.Plank({{-4.5f, 5}, {-3, 4}, {16, 4.6f}, {17, 7.4f}, {-4.5f, 7.4f}}, 4.4f);
  b.Paint(kSteel, Surface::Metal);
  b.Pipe(10, 20, 1.5f, 9.4f);
  // The end of the pipe above, at height 9.4 and depth 20. The two must be changed together, or
  // shots begin beside the barrel.
  b.SetMuzzle({0, 9.4f, 20});
  b.SetLeft({{-1.6f, -5.5f, 1.4f}});

  b.BeginPart("Slide");
  b.Paint(kBlue, Surface::Paint);
  b.Plank({{-5, 7.2f}, {18, 7.2f}, {18.5f, 10.6f}, {17, 12}, {-3.6f, 12}, {-5, 10.6f}}, 4.8f);
  b.Paint(kCream);
  // Ridges 5 wide on a slide of 4.8 stand out by 0.1 on each side. At equal width the faces would
  // coincide and flicker.
  for (float z : {-2.4f, -0.6f, 1.2f}) b.Box({0, 9.4f, z}, {5, 2.8f, 0.7f}, 0.15f);
  b.Sights(13.4f, -2.6f, 11.8f, 15.6f, 11.8f);

  b.BeginPart("Magazine");
  b.Paint(kYellow);
  b.Plank({{-1.6f, 3},
           {2, 3},
           {1, -7.6f},
           {3, -7.6f},
           {3, -9.2f},
           {-4.8f, -9.2f},
           {-4.8f, -7.6f},
           {-3.2f, -7.6f}},
          3.4f);
}

void Revolver(Workbench& b) {
  b.PistolGrip(kRed);
  b.Paint(kBright, Surface::Paint);
  b.Plank({{-3.6f, 5}, {12, 4}, {13, 12.8f}, {0, 12.8f}, {-2.4f, 9.6f}}, 3);
  b.Box({0, 12.2f, 20}, {1.6f, 1.2f, 16}, 0.3f);
  b.Barrel({{0, 12}, {1.1f, 12}, {1.1f, 22}, {0, 22.6f}}, 7.2f, 6);
  b.Pipe(12, 29, 2, 10.2f);
  b.Paint(kSlate);
  b.Tube({{0, 9.5f, -1.5f}, {0, 11, -3.6f}, {0, 11.6f, -5.4f}}, {0.9f, 0.7f}, 5);
  b.Sights(14.4f, 1, 12.6f, 26.5f, 12.6f);
  b.SetMuzzle({0, 10.2f, 29});
  b.SetLeft({{-1.6f, -5.5f, 1.4f}});

  // The point is the middle of the drum: its height is 8.2, and 6.5 lies halfway between 2.6 and
  // 10.4. Away from that axis it would wobble as it turns.
  b.BeginPart("Drum", {0, 8.2f, 6.5f});
  b.Paint(kSlate, Surface::Metal);
  b.Barrel({{0, 2.6f}, {3.3f, 2.6f}, {3.9f, 3.4f}, {3.9f, 9.6f}, {3.3f, 10.4f}, {0, 10.4f}}, 8.2f, 12);
  b.Paint(kGold, Surface::Metal);
  for (int i = 0; i < 6; ++i) {
    // Six cartridges on a circle of 3 round the drum's axis: the first is at height 8.2 + 3 =
    // 11.2, the second at 9.7 and 2.6 to the side. They begin at 2.2, behind the drum's back at
    // 2.6, so that their ends show.
    Vec3 at = Quat::AngleAxis(60.0f * float(i), kAlongBarrel) * Vec3(0, 3, 0);
    b.Barrel({{0, 2.2f}, {1.15f, 2.2f}, {1.15f, 8.6f}}, 8.2f + at.y, 6, at.x);
  }
}

void Shotgun(Workbench& b) {
  b.PistolGrip(kWood);
  b.Paint(kWood, Surface::Paint);
  b.Plank({{-4, 9}, {-4, 4}, {-26, -4}, {-28, 5.5f}, {-12, 6.5f}}, 4.6f);
  b.Paint(kSlate, Surface::Paint);
  b.Plank({{-5, 4}, {19, 4}, {19, 12}, {0, 12}, {-5, 9}}, 5.4f);
  b.Paint(kRed);
  // The body reaches 2.7 to the side and the shells from 2.1 to 4.3, so they sit partly sunk in
  // it.
  for (float z : {4.0f, 7.0f, 10.0f}) b.Capsule({-3.2f, 6, z}, {-3.2f, 10, z}, 1.1f, 1.1f, 5);
  b.Paint(kSteel, Surface::Metal);
  b.Barrel({{0, 18}, {1.5f, 18}, {1.5f, 50}, {0, 51}}, 5.8f, 8);
  b.Pipe(18, 56, 2.3f, 9.8f);
  b.Sights(13.6f, 2, 11.8f, 53, 11.8f);
  b.SetMuzzle({0, 9.8f, 56});
  // The left hand holds the pump, which runs from 24 to 42.5, with 33 near its middle.
  b.SetLeft({{0, 4.6f, 33}, kAlongBarrel});

  b.BeginPart("Pump");
  b.Paint(kOrange, Surface::Paint);
  b.Barrel(
      {{0, 24}, {3.5f, 24.5f}, {3.5f, 26.5f}, {2.8f, 27.5f}, {2.8f, 39}, {3.5f, 40}, {3.5f, 42}, {0, 42.5f}},
      5.6f);
}

void Smg(Workbench& b) {
  b.PistolGrip(kDark);
  b.Paint(kYellow, Surface::Paint);
  b.Plank({{-8, 4}, {22, 4}, {25, 7}, {25, 12.6f}, {-6, 12.6f}, {-8, 10.6f}}, 5.8f);
  b.Paint(kDark);
  for (float z : {15.0f, 18.0f, 21.0f}) b.Box({0, 9.6f, z}, {6, 2.8f, 1.3f}, 0.3f);
  b.Paint(kSteel, Surface::Metal);
  b.Tube({{0, 7, -8}, {0, 7, -18}, {0, 5.5f, -20}, {0, -2, -20}}, {0.9f}, 5);
  b.Pipe(24, 33, 1.9f, 9);
  b.Sights(14.6f, -3, 12.4f, 22.5f, 12.4f);
  b.SetMuzzle({0, 9, 33});
  // This lies within the magazine below, a box round height -4 and depth 16: the left hand holds
  // the gun by it.
  b.SetLeft({{0, -3, 16}});

  b.BeginPart("Bolt");
  b.Paint(kBright, Surface::Metal);
  b.Capsule({0, 10, 8}, {-4.4f, 10, 8}, 0.8f, 1.1f, 6);
  b.BeginPart("Magazine");
  b.Paint(kSlate);
  b.Box({0, -4, 16}, {3.2f, 18, 4.4f}, 0.5f);
  b.Paint(kYellow);
  b.Box({0, -13, 16}, {3.8f, 1.4f, 5.2f}, 0.4f);
}

void Rifle(Workbench& b) {
  b.PistolGrip(kDark);
  b.Paint(kDark);
  b.Plank({{-6, 10}, {-6, 5}, {-16, 4}, {-25, -3}, {-27, -3}, {-27, 9}}, 4.2f);
  b.Paint(kGreen, Surface::Paint);
  b.Plank({{-7, 4}, {22, 4}, {22, 12.4f}, {-4, 12.4f}, {-7, 10}}, 5.4f);
  b.Plank({{24, 5}, {41, 6}, {41, 11.6f}, {24, 12.4f}}, 5.6f);
  b.Paint(kDark);
  for (float z : {28.0f, 32.0f, 36.0f}) b.Box({0, 10, z}, {5.8f, 1.2f, 2.4f}, 0.3f);
  b.Box({0, 12.8f, 8}, {2.6f, 1, 22}, 0.3f);
  b.Paint(kSteel, Surface::Metal);
  // It runs inside the body and bridges the gap between the two green planks, from 22 to 24, and
  // ends within the pipe that starts at 51.
  b.Barrel({{1.4f, 20}, {1.4f, 52}}, 9, 8);
  b.Plank({{43, 9}, {48, 9}, {47, 13.4f}, {45.4f, 13.4f}}, 1.6f);
  b.Pipe(51, 57, 2.1f, 9);
  b.Sights(15.2f, -1, 13, 46.2f, 13.2f);
  b.SetMuzzle({0, 9, 57});
  b.SetLeft({{0, 6, 32}, kAlongBarrel});

  b.BeginPart("Bolt");
  b.Paint(kBright, Surface::Metal);
  b.Capsule({0, 9.6f, 12}, {-4.2f, 9.6f, 12}, 0.8f, 1.1f, 6);
  b.BeginPart("Magazine");
  b.Paint(kSlate);
  b.Plank({{12, 5}, {19, 5}, {20, -2}, {24, -9}, {18, -12.5f}, {13.4f, -4}}, 3.4f);
}

// One really looks through it: a tube with a cross of wires.
void Scope(Workbench& b, float y) {
  b.Paint(kDark);
  b.Barrel({{3.1f, 0}, {3.6f, -4}, {4.2f, -4}}, y, 32);
  b.Barrel({{4.2f, -4}, {4.2f, 0}, {3.4f, 2}, {3.4f, 12}, {4.6f, 15}, {4.6f, 20}, {0, 19}}, y, 12);
  b.Paint(0x7FB2CF, Surface::Paint);
  b.Barrel({{0, 1.9f}, {3.4f, 1.9f}}, y, 12);
  b.Paint(kYellow);
  b.Ring({0, y, -3}, Quat::FromEuler(90, 0, 0), 4.2f, 0.8f, 16);
  b.Paint(kSlate);
  // These carry the scope. At a height of 17.4 they reach from 11.5 to 14.1, from inside the
  // barrel, whose top is at 12.3, to the tube, whose underside is at about 14.
  for (float z : {3.0f, 11.0f}) b.Box({0, y - 4.6f, z}, {2.4f, 2.6f, 2}, 0.3f);
  b.Paint(kDark);
  // The wires are so thin because the eye is only 3.8 behind them. At 3.2 they reach just past the
  // inner wall, which hides their ends.
  b.Rod({-3.2f, y, -0.2f}, {3.2f, y, -0.2f}, 0.014f, 0.014f, 3);
  b.Rod({0, y - 3.2f, -0.2f}, {0, y + 3.2f, -0.2f}, 0.014f, 0.014f, 3);
  b.Paint(kRed, Surface::Lamp, 3);
  // 0.1 nearer to the eye than the wires, so it covers their crossing.
  b.Ball({0, y, -0.3f}, {0.05f, 0.05f, 0.05f}, 5);
  b.SetSight({0, y, -4});
}

void Sniper(Workbench& b) {
  b.PistolGrip(kDark);
  b.Paint(kTeal, Surface::Paint);
  b.Plank({{-5, 4}, {40, 5}, {42, 9}, {-5, 9}, {-12, 7.6f}, {-28, 9}, {-28, -4}, {-24, -4}}, 5);
  b.Paint(kSlate, Surface::Metal);
  b.Barrel({{0, -3}, {2.3f, -3}, {2.3f, 18}, {1.5f, 20}, {1.2f, 66}}, 10, 8);
  for (float x : {-1.8f, 1.8f}) b.Capsule({x, 5, 39}, {x, 5.6f, 56}, 0.6f, 0.6f, 4);
  b.Pipe(65, 73, 2.1f, 10);
  // Before the first BeginPart, so that the scope stays with the body; further down it would move
  // with the bolt or the magazine.
  Scope(b, 17.4f);
  b.SetMuzzle({0, 10, 73});
  b.SetLeft({{0, 5, 30}, kAlongBarrel});

  b.BeginPart("Bolt", {0, 10, -1});
  b.Paint(kBright, Surface::Metal);
  b.Capsule({0, 10, -1}, {-6, 9, -1}, 0.6f, 1.3f, 6);
  b.BeginPart("Magazine");
  b.Paint(kDark);
  b.Box({0, 2, 15}, {3.4f, 8, 7}, 0.5f);
}

void Coinshooter(Workbench& b) {
  b.PistolGrip(0x8C4A3B);
  b.Paint(kGold, Surface::Paint);
  b.Plank({{-6, 4}, {18, 4}, {18, 13}, {-3, 13}, {-6, 10}}, 6.4f);
  b.Paint(kYellow, Surface::Metal);
  b.Barrel({{2.6f, 17}, {2.8f, 23}, {5.2f, 29}, {4.4f, 29}, {0, 21}}, 8, 12);
  b.Paint(0x58B947);
  for (float side : {-1.0f, 1.0f}) {
    // The side of the body is at 3.2, so the letters start 0.1 outside it, turned to face
    // outwards. The placement lasts as long as the variable, here one pass of the loop.
    auto place = b.At({side * 3.3f, 5.6f, 11}, side * 90);
    b.Letters("$", 5.6f, 0.5f, 4);
  }
  b.Sights(15.4f, -1.4f, 12.8f, 16.4f, 12.8f);
  b.SetMuzzle({0, 8, 29});
  b.SetLeft({{-1.6f, -5.5f, 1.4f}});

  b.BeginPart("Drum", {-4, 8.4f, 2});  // a wheel of coins on its side
  b.Paint(kYellow, Surface::Metal);
  // Upright by itself, the wheel is turned to lie against the left side, from -5 to -3, where it
  // dips 0.2 into the body. This placement holds to the end of the function, so shapes added below
  // are turned too.
  auto place = b.At({-4, 8.4f, 2}, Quat::FromEuler(0, 0, 90));
  b.Turned({{0, -1}, {4, -1}, {4, 1}, {3.2f, 1}, {3.2f, 0.6f}, {0, 0.6f}}, 10);
  b.Paint(kCream);
  b.Box({0, 0.8f, 0}, {5, 0.6f, 1.2f}, 0.2f);
}

}  // namespace

Recipes GunRecipes() {
  return {{"pistol", Pistol}, {"revolver", Revolver}, {"shotgun", Shotgun},        {"smg", Smg},
          {"rifle", Rifle},   {"sniper", Sniper},     {"coinshooter", Coinshooter}};
}

}  // namespace weapons::model
