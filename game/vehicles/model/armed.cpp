// Vehicles that carry guns. content/vehicles/armaments.json says where their shots leave.

#include "game/vehicles/model/bodywork.h"

namespace vehicles {

using engine::Surface;
using engine::Vec3;

namespace {

constexpr uint32_t kOlive = 0x6F8456, kDarkOlive = 0x55663F;
constexpr uint32_t kDark = 0x39435A, kWarhead = 0xE23D3D;

// All thicknesses follow the radius: 0.04 gives 0.052 at the breech and, from near, a block of
// 0.112 by 0.112 by 0.16 at the mouth.
void Barrel(Bodywork& w, Vec3 breech, float length, float radius) {
  Vec3 mouth = breech + Vec3::Forward() * length;
  w.b.Paint(kDark, Surface::Metal);
  w.b.Rod(breech, mouth, radius * 1.3f, radius, w.IsNear() ? 6 : 3);
  if (w.IsNear()) w.Box(mouth, Vec3(2.8f, 2.8f, 4) * radius, 0);
}

// A box from whose front the tips of two rockets look out.
void RocketPod(Bodywork& w, Vec3 center, Vec3 size) {
  w.b.Paint(kDarkOlive);
  w.Box(center, size, 0.04f);
  if (!w.IsNear()) return;
  w.b.Paint(kWarhead);
  // Tips stay inside the box: at a width of 0.42 they sit 0.105 off the middle with a radius of
  // 0.084, which reaches 0.189 of the 0.21 to the side.
  for (float side : {-0.25f, 0.25f}) {
    Vec3 foot = center + Vec3(side * size.x, 0, size.z / 2);
    w.b.Rod(foot, foot + Vec3::Forward() * 0.2f, size.x * 0.2f, 0, 5);
  }
}

}  // namespace

void Marauder(Bodywork& w) {  // the army's off-roader, with a gun and rockets on its roof
  w.color = kOlive;
  w.wheelRadius = 0.43f, w.wheelWidth = 0.34f;
  w.Car({.length = 4.35f,
         .width = 1.96f,
         .sill = 0.52f,
         .belt = 1.28f,
         .round = 0.12f,
         .hood = 0.04f,
         .tail = 0,
         .cabin = 2.5f,
         .cabinAt = -0.35f,
         .roof = 1.88f,
         .windscreen = 0.36f,
         .rearWindow = 0.3f,
         .frontAxle = 1.36f,
         .rearAxle = -1.32f,
         .sideWindowsBehind = false});
  // Set before the return for the far body, so that the turret's place is known at each level of
  // detail.
  w.turret = Vec3(0, 1.9f, -0.4f);
  w.Begin(BodyPart::Turret);
  if (w.IsFar()) return;
  w.PaintBody();
  w.Box({0, 2.05f, -0.4f}, {0.56f, 0.36f, 0.8f}, 0, {0.8f, 0.8f});
  Barrel(w, {0, 2.1f, -0.1f}, 0.95f, 0.04f);
  for (float side : {-0.5f, 0.5f}) RocketPod(w, {side, 2.1f, -0.4f}, {0.42f, 0.24f, 0.8f});
}

void ChinGun(Bodywork& w) {
  w.turret = Vec3(0, 0.36f, 1.85f);
  w.Begin(BodyPart::Turret);
  w.b.Paint(kDark, Surface::Metal);
  // Centred on the turret's own point, so the ball stays in place however the gun turns.
  w.b.Ball(w.turret, {0.22f, 0.22f, 0.22f}, 8);
  Barrel(w, w.turret, 0.85f, 0.04f);
}

void ArmyChopper(Bodywork& w) {  // stub wings with a rocket pod each
  w.color = kOlive;
  Dragonfly(w);
  if (w.IsFar()) return;
  // Dragonfly may have left another part begun; the wings belong to the shell.
  w.Begin(BodyPart::Shell);
  w.PaintBody();
  w.Box({0, 1.15f, -0.2f}, {3.3f, 0.1f, 0.7f});
  for (float side : {-1.4f, 1.4f}) RocketPod(w, {side, 0.92f, -0.1f}, {0.52f, 0.34f, 1.3f});
  // Comes last because it begins the turret: whatever was added after it would count as part of
  // that.
  ChinGun(w);
}

}  // namespace vehicles
