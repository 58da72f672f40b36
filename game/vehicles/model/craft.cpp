// What floats and flies. A boat's water line is at 0.

#include <cmath>

#include "game/vehicles/model/bodywork.h"
#include "game/vehicles/model/hull.h"

namespace vehicles {

using engine::Quat;
using engine::Surface;
using engine::Vec3;

namespace {

constexpr uint32_t kWhite = 0xF7F3E8, kDark = 0x39435A, kPane = 0x53718C, kSteel = 0x8A93A3, kTeak = 0xC98F5E,
                   kCushion = 0xF2E3C6, kPolice = 0x2F5FD0;

// Where the skipper sits, and what he holds.
void Helm(Bodywork& w, Vec3 hips) {
  w.driver = hips;
  w.eyes = hips + Vec3(0, 0.78f, 0.02f);
  w.steeringWheel = hips + Vec3(0, 0.4f, 0.46f);
}

void BoatSeat(Bodywork& w, Vec3 hips, float floor) {
  const float top = hips.y - 0.08f;
  w.Box({hips.x, (top + floor) / 2, hips.z}, {0.56f, top - floor, 0.5f}, 0.05f);
  w.Box({hips.x, hips.y + 0.18f, hips.z - 0.3f}, {0.56f, 0.56f, 0.13f}, 0.05f);
}

// It hangs on the stern.
void Outboard(Bodywork& w, float z) {
  w.motor = {0, 0.8f, z};
  w.rotors = {{{0, -0.3f, z - 0.16f}, 0.22f, false, true}};
  w.b.Paint(kDark);
  w.Box({0, 0.76f, z}, {0.46f, 0.52f, 0.5f}, 0.1f, {0.85f, 0.85f});
  if (!w.IsFar()) w.Box({0, 0.08f, z}, {0.14f, 0.95f, 0.22f}, 0.03f);
}

void Windscreen(Bodywork& w, Vec3 middle, Vec3 corner, float height) {
  const Vec3 up(0, height, -height * 0.6f);
  w.Begin(BodyPart::Glass);
  w.b.Paint(kPane, Surface::Glass, 255);
  for (Vec3 end : {corner, corner * Vec3(-1, 1, 1)})
    w.b.Sheet(middle, end, end * Vec3(0.9f, 1, 1) + up, middle + up);
  w.Begin(BodyPart::Shell);
}

void Canopy(Bodywork& w, Vec3 center, Vec3 size, float radius) {
  w.Begin(BodyPart::Glass);
  w.b.Paint(kPane, Surface::Glass, 255);
  w.b.RoundBox(center, size, radius, w.IsNear() ? 3 : 1);
  w.Begin(BodyPart::Shell);
}

// Read from both sides.
void SideLetters(Bodywork& w, const char* text, Vec3 right, float height) {
  if (!w.IsNear()) return;
  for (float side : {-1.0f, 1.0f}) {
    auto wall = w.b.At(right * Vec3(side, 1, 1), side * 90);
    w.b.Letters(text, height, height * 0.1f, 0);
  }
}

}  // namespace

void Gull(Bodywork& w) {  // the speedboat
  const std::vector<HullSection> hull = {{-2.7f, 1, 0.72f, 0.52f, -0.3f},
                                         {-0.6f, 1.05f, 0.74f, 0.55f, -0.32f},
                                         {0.7f, 0.97f, 0.58f, 0.6f, -0.29f},
                                         {1.9f, 0.62f, 0.24f, 0.73f, -0.12f},
                                         {2.75f, 0, 0, 0.86f, 0.3f}};
  w.boxes = {{{0, 0.13f, 0}, {2.1f, 0.86f, 5.4f}}};
  Helm(w, {-0.42f, 0.36f, -0.15f});
  w.bonnetView = {0, 1.25f, 1.3f};
  Hull(w.b, hull, 0, kTeak, 0.46f);
  Foredeck(w.b, std::span(hull).subspan(2), kWhite);
  Outboard(w, -2.9f);
  if (w.IsFar()) return;
  Windscreen(w, {0, 0.64f, 1.15f}, {0.88f, 0.6f, 0.7f}, 0.46f);
  w.b.Paint(kCushion);
  for (float x : {-0.42f, 0.42f}) BoatSeat(w, {x, 0.36f, -0.15f}, 0.08f);
  w.Box({0, 0.24f, -2.2f}, {1.6f, 0.34f, 0.6f}, 0.06f);
  w.b.Paint(kDark);
  w.Box({0, 0.42f, 0.58f}, {1.6f, 0.5f, 0.3f}, 0.06f);
  w.Lamp(LampSpot::Kind::Head, {0, 0.86f, 2.3f}, 0.6f);
}

void Puffin(Bodywork& w) {  // a tubby fishing boat with an awning
  const std::vector<HullSection> hull = {{-2.2f, 0.95f, 0.7f, 0.6f, -0.3f},
                                         {-0.3f, 1.1f, 0.8f, 0.6f, -0.34f},
                                         {1, 1, 0.62f, 0.68f, -0.3f},
                                         {1.8f, 0.62f, 0.28f, 0.8f, -0.2f},
                                         {2.3f, 0, 0, 0.95f, 0.1f}};
  w.boxes = {{{0, 0.15f, 0}, {2.2f, 0.9f, 4.5f}}};
  Helm(w, {-0.38f, 0.5f, -0.2f});
  w.bonnetView = {0, 1.4f, 1.4f};
  Hull(w.b, hull, 0, kTeak, 0.46f);
  Foredeck(w.b, std::span(hull).subspan(2), kTeak);
  Outboard(w, -2.4f);
  w.b.Paint(kWhite);
  w.Box({0, 1.95f, -0.1f}, {1.9f, 0.1f, 2}, 0.04f, {0.9f, 0.9f});
  if (w.IsFar()) return;
  w.Box({0, 0.52f, 0.55f}, {1.4f, 0.76f, 0.36f}, 0.06f);
  for (float x : {-0.38f, 0.38f}) BoatSeat(w, {x, 0.5f, -0.2f}, 0.14f);
  w.b.Paint(kSteel);
  for (float x : {-0.9f, 0.9f}) {
    for (float z : {-1.0f, 0.8f}) w.b.Rod({x * 1.08f, 0.55f, z}, {x, 1.92f, z}, 0.03f, 0.03f, 4);
  }
  w.b.Rod({0.7f, 0.3f, -1.7f}, {1.1f, 2.4f, -2.9f}, 0.025f, 0.008f, 4);  // a fishing rod
  w.b.Paint(0xE4572E);
  w.Box({-0.35f, 0.34f, -1.6f}, {0.7f, 0.4f, 0.5f}, 0.04f);
  w.Lamp(LampSpot::Kind::Head, {0, 2.08f, 0.8f}, 0.6f);
}

void PoliceLaunch(Bodywork& w) {  // a flat deck behind a wheelhouse
  constexpr float deck = 0.62f;
  w.color = 0xF1F2F5;
  w.boxes = {{{0, 0.13f, 0}, {2.8f, 0.98f, 7.6f}}, {{0, 1.5f, 1.5f}, {1.8f, 1.76f, 1.3f}}};
  Helm(w, {-0.4f, 1.05f, 0.25f});
  w.bonnetView = {0, 1.6f, 2.5f};
  Hull(w.b,
       {{-3.8f, 1.35f, 1, 0.7f, -0.35f},
        {-0.5f, 1.4f, 1, 0.7f, -0.38f},
        {1.6f, 1.28f, 0.7f, 0.7f, -0.33f},
        {2.9f, 0.78f, 0.3f, 0.74f, -0.15f},
        {3.8f, 0, 0, 0.85f, 0.35f}},
       kPolice, 0xA9B4C4, 0.7f - deck);
  Outboard(w, -4);
  w.PaintBody();
  w.Box({0, 1.02f, 1.5f}, {1.8f, 0.8f, 1.3f}, 0.08f);
  w.Box({0, 2.32f, 0.85f}, {1.9f, 0.12f, 2.3f}, 0.05f);
  w.Beacons(2.41f, 1, true);
  if (w.IsFar()) return;
  w.Begin(BodyPart::Glass);
  w.b.Paint(kPane, Surface::Glass, 255);
  w.Box({0, 1.84f, 1}, {1.7f, 0.86f, 2.2f}, 0.05f, {1, 0.85f});
  w.Begin(BodyPart::Shell);
  w.b.Paint(kPolice);
  SideLetters(w, "POLICE", {0.905f, 0.95f, 1.5f}, 0.19f);
  w.b.Paint(kDark);
  for (float x : {-0.4f, 0.4f}) BoatSeat(w, {x, 1.05f, 0.25f}, deck);
  w.b.Paint(kSteel, Surface::Metal);
  for (float side : {-1.0f, 1.0f}) {
    w.b.Rod({side * 0.85f, deck, -0.2f}, {side * 0.85f, 2.3f, -0.2f}, 0.035f, 0.035f, 4);
    w.b.Tube({{side * 1.33f, 0.7f, -0.6f},
              {side * 1.33f, 1.1f, -0.9f},
              {side * 1.3f, 1.1f, -3.6f},
              {side * 1.3f, 0.7f, -3.7f}},
             {0.03f}, 4, false);
  }
  w.Lamp(LampSpot::Kind::Head, {0, 2.5f, 1.9f}, 0.9f);
}

void Dragonfly(Bodywork& w) {  // the helicopter
  w.boxes = {
      {{0, 1.35f, 0.5f}, {1.9f, 1.9f, 3.4f}},
      {{0, 1.7f, -2.9f}, {0.5f, 0.7f, 3.6f}},
      // The skids reach up into the hull: thin ones would be caught below the ground after a hard landing.
      {{-0.85f, 0.7f, 0.2f}, {0.2f, 1.4f, 3.1f}},
      {{0.85f, 0.7f, 0.2f}, {0.2f, 1.4f, 3.1f}}};
  w.driver = {-0.36f, 0.95f, 0.98f};
  w.eyes = {-0.36f, 1.7f, 1.05f}, w.bonnetView = {0, 1, 2.2f}, w.motor = {0, 2.4f, -0.3f};
  w.rotors = {{{0, 2.75f, 0.2f}, 4.2f, true}, {{0.26f, 2.0f, -4.6f}, 0.75f, false}};
  w.PaintBody();
  if (w.IsFar()) {
    w.Box({0, 0.75f, 0.6f}, {1.7f, 0.6f, 2.8f});
    w.Box({0, 1.55f, -0.3f}, {1.7f, 1.4f, 1.4f}, 0, {0.75f, 0.8f});
    w.Box({0, 2.35f, 0.1f}, {0.7f, 0.4f, 1.4f});
    w.Box({0, 1.85f, -2.8f}, {0.35f, 0.35f, 3.8f});
    w.Box({0, 2.3f, -4.65f}, {0.1f, 1.1f, 0.6f});
    w.b.Paint(kPane, Surface::Glass, 255);
    w.Box({0, 1.5f, 1.15f}, {1.6f, 1.2f, 1.6f}, 0, {0.7f, 0.55f});
    w.b.Paint(kSteel);
    for (float side : {-0.85f, 0.85f}) w.Box({side, 0.08f, 0.2f}, {0.1f, 0.12f, 3.1f});
    w.Box({0, 0.3f, 0.3f}, {1.4f, 0.4f, 0.15f});
    return;
  }
  int steps = w.IsNear() ? 2 : 1;
  w.b.RoundBox({0, 1.35f, -0.2f}, {1.8f, 1.8f, 1.9f}, 0.5f, steps, [](Vec3 q) {
    float back = std::max(0.0f, -q.z / 0.95f);
    return Vec3(q.x * (1 - 0.4f * back * back), q.y * (1 - 0.2f * back * back) + 0.2f * back * back, q.z);
  });
  w.b.RoundBox({0, 0.72f, 0.9f}, {1.76f, 0.56f, 2.4f}, 0.27f, steps);
  w.b.Rod({0, 1.75f, -0.7f}, {0, 1.95f, -4.6f}, 0.3f, 0.12f, w.IsNear() ? 8 : 4);
  w.Box({0, 2.3f, -4.65f}, {0.1f, 1.1f, 0.6f}, 0.03f);
  w.Box({0, 1.95f, -4.0f}, {1.5f, 0.07f, 0.4f}, 0.02f);
  w.Box({0, 2.35f, 0.1f}, {0.8f, 0.5f, 1.6f}, 0.14f, {0.7f, 0.7f});
  Canopy(w, {0, 1.42f, 1.1f}, {1.68f, 1.5f, 1.9f}, 0.55f);
  w.b.Paint(kDark);
  w.Box({0, 1.1f, 1.68f}, {1, 0.3f, 0.24f}, 0.06f);
  w.b.Paint(kSteel);
  int n = w.IsNear() ? 6 : 3;
  w.b.Rod({0, 2.5f, 0.2f}, {0, 2.75f, 0.2f}, 0.09f, 0.09f, n);
  for (float side : {-0.85f, 0.85f}) {  // skids
    w.b.Tube({{side, 0.06f, -1.3f}, {side, 0.05f, 1.6f}, {side, 0.25f, 2}}, {0.05f}, n);
    for (float z : {-0.5f, 1.1f}) w.b.Rod({side, 0.06f, z}, {side * 0.6f, 0.75f, z}, 0.04f, 0.04f, n);
  }
  w.Lamp(LampSpot::Kind::Head, {0, 0.7f, 2.1f}, 0.8f);
}

void PoliceChopper(Bodywork& w) {
  w.color = kPolice;
  Dragonfly(w);
  if (w.IsFar()) return;
  w.SideStripe(kWhite, 0.885f, 0.6f, 0.24f, 0, 1.8f);
  w.b.Paint(kDark);
  SideLetters(w, "POLICE", {0.892f, 0.64f, 0.9f}, 0.16f);
  w.Beacons(2.26f, -0.85f, true);
  ChinGun(w);
}

void Pelican(Bodywork& w) {  // the plane
  w.boxes = {{{0, 1.35f, -0.4f}, {1.3f, 1.5f, 6.4f}}, {{0, 2.02f, 0.3f}, {9.4f, 0.14f, 1.4f}}};
  w.driver = {-0.2f, 1.05f, 0.35f};
  w.eyes = {-0.2f, 1.64f, 0.5f}, w.bonnetView = {0, 2.3f, 1.1f}, w.motor = {0, 1.8f, 2.1f};
  w.rotors = {{{0, 1.3f, 2.95f}, 1.05f, false, true}};
  int steps = w.IsNear() ? 2 : 1;
  w.wheelRadius = 0.26f, w.wheelWidth = 0.16f;
  w.wheels = {{{0, 0.26f, 2.0f}, true}, {{-1.1f, 0.26f, -0.6f}, false}, {{1.1f, 0.26f, -0.6f}, false}};
  w.PaintBody();
  if (w.IsFar()) {
    w.Box({0, 1.25f, 2.6f}, {0.8f, 0.8f, 0.4f});
    w.b.Rod({0, 1.25f, 2.7f}, {0, 1.3f, 0}, 0.55f, 0.68f, 5);
    w.b.Rod({0, 1.3f, 0}, {0, 1.6f, -3.6f}, 0.68f, 0.15f, 5);
    w.Box({0, 2.3f, -3.35f}, {0.12f, 1.4f, 0.9f}, 0, {1, 0.6f});
    w.b.Paint(kWhite);
    w.Box({0, 2.0f, 0.3f}, {9.6f, 0.16f, 1.45f});
    w.Box({0, 1.75f, -3.3f}, {3.2f, 0.1f, 0.8f});
    w.b.Paint(kSteel);
    for (const WheelSpot& wheel : w.wheels)
      w.b.Rod(wheel.center, wheel.center * Vec3(0.3f, 3.8f, 1), 0.06f, 0.06f, 3);
    return;
  }
  w.b.RoundBox({0, 1.3f, -0.4f}, {1.25f, 1.2f, 6.4f}, 0.5f, steps, [](Vec3 q) {
    float back = std::max(0.0f, -(q.z - 0.4f) / 3.6f);
    q.x *= 1 - 0.78f * back * back;
    q.y = q.y * (1 - 0.6f * back) + 0.34f * back;
    return q;
  });
  w.b.Paint(kWhite, Surface::Paint);
  w.Box({0, 2.0f, 0.3f}, {9.6f, 0.16f, 1.45f}, 0.06f);
  w.Box({0, 1.75f, -3.3f}, {3.2f, 0.1f, 0.8f}, 0.04f);
  w.b.Ball({0, 1.3f, 2.9f}, {0.17f, 0.17f, 0.28f}, w.IsNear() ? 8 : 4);
  w.PaintBody();
  w.Box({0, 2.3f, -3.35f}, {0.12f, 1.4f, 0.9f}, 0.04f, {1, 0.6f});
  for (float side : {-4.5f, 4.5f}) w.Box({side, 2.0f, 0.3f}, {0.7f, 0.18f, 1.48f}, 0.06f);
  w.b.Paint(kPane, Surface::Glass, 255);
  w.Box({0, 1.72f, 0.55f}, {1.1f, 0.55f, 1.7f}, 0.1f, {0.85f, 0.6f});
  if (w.IsNear()) {  // for the pilot's eyes only: the cowling before him, and the posts of his windscreen
    w.PaintBody();
    w.Box({0, 1.1f, 1.85f}, {0.9f, 0.4f, 1.5f}, 0.12f);
    w.b.Paint(kDark);
    w.Box({0, 1.18f, 1.08f}, {1, 0.3f, 0.1f}, 0.04f);
    for (float x : {-0.45f, 0.45f}) w.b.Rod({x, 1.25f, 1.2f}, {x * 0.9f, 1.95f, 0.95f}, 0.02f, 0.02f, 4);
  }
  w.b.Paint(kSteel);
  int n = w.IsNear() ? 5 : 3;
  for (float side : {-1.0f, 1.0f}) {
    w.b.Rod({side * 0.5f, 0.95f, 0.3f}, {side * 2.4f, 1.95f, 0.3f}, 0.05f, 0.05f, n);
    w.b.Rod({side * 0.3f, 1, -0.4f}, {side * 1.05f, 0.26f, -0.6f}, 0.05f, 0.05f, n);
  }
  w.b.Rod({0, 0.8f, 1.9f}, {0, 0.26f, 2.0f}, 0.05f, 0.05f, n);
}

void Jet(Bodywork& w) {
  w.boxes = {{{0, 1.45f, 0}, {1.4f, 1.1f, 9.4f}},
             {{0, 1.3f, -2}, {7.4f, 0.16f, 2.2f}},
             {{0, 2.5f, -3.7f}, {1.5f, 1, 1.2f}}};
  w.driver = {0, 1.36f, 1.6f};
  w.eyes = {0, 2.14f, 1.7f}, w.bonnetView = {0, 2, 3.6f}, w.motor = {0, 1.9f, -2.5f};
  w.exhausts = {{0, 1.4f, -4.7f}};
  w.wheelRadius = 0.28f, w.wheelWidth = 0.18f;
  w.wheels = {{{0, 0.28f, 2.8f}, true}, {{-1.3f, 0.28f, -1.4f}, false}, {{1.3f, 0.28f, -1.4f}, false}};
  w.PaintBody();
  w.b.Extrude({{-3.8f, -3.1f}, {3.8f, -3.1f}, {3.8f, -2.3f}, {0.5f, 1.2f}, {-0.5f, 1.2f}, {-3.8f, -2.3f}},
              1.23f, 1.37f, 0, {}, true);
  if (w.IsFar()) {
    w.b.Rod({0, 1.4f, -4.6f}, {0, 1.42f, 1}, 0.6f, 0.68f, 5);
    w.b.Rod({0, 1.42f, 1}, {0, 1.25f, 4.7f}, 0.68f, 0.05f, 5);
    for (float side : {-0.7f, 0.7f}) w.Box({side, 2.4f, -3.5f}, {0.1f, 1.4f, 1.3f}, 0, {1, 0.5f});
    for (const WheelSpot& wheel : w.wheels)
      w.b.Rod(wheel.center, wheel.center * Vec3(0.8f, 4.4f, 1), 0.06f, 0.06f, 3);
    w.b.Paint(kPane, Surface::Glass, 255);
    return w.Box({0, 2.1f, 1.7f}, {0.8f, 0.6f, 2}, 0, {0.5f, 0.5f});
  }
  const int n = w.IsNear() ? 10 : 6;
  w.b.Tube({{0, 1.4f, -4.3f}, {0, 1.42f, -2.5f}, {0, 1.42f, 1}, {0, 1.36f, 3}, {0, 1.3f, 3.9f}},
           {0.55f, 0.7f, 0.66f, 0.48f, 0.3f}, n);
  w.b.Extrude({{-2, -4.7f}, {2, -4.7f}, {2, -4.3f}, {0.4f, -3.3f}, {-0.4f, -3.3f}, {-2, -4.3f}}, 1.44f, 1.52f,
              0, {}, true);
  for (float side : {-1.0f, 1.0f}) {
    w.PaintBody();
    w.Box({side * 0.72f, 1.2f, 0}, {0.5f, 0.56f, 2.2f}, 0.1f);  // intakes
    auto fin = w.b.At({side * 0.42f, 1.7f, -3.3f}, Quat::FromEuler(-24, 0, side * -16));
    w.Box({0, 0.7f, 0}, {0.09f, 1.5f, 1.3f}, 0.03f, {1, 0.5f});
  }
  w.b.Paint(0xE23D3D, Surface::Paint);
  for (float side : {-3.85f, 3.85f}) w.b.Capsule({side, 1.3f, -3.2f}, {side, 1.3f, -1.6f}, 0.1f, 0.07f, 5);
  w.b.Paint(kDark);
  w.b.Rod({0, 1.3f, 3.88f}, {0, 1.24f, 4.8f}, 0.3f, 0.02f, n);
  w.b.Rod({0, 1.4f, -4.2f}, {0, 1.4f, -4.7f}, 0.52f, 0.42f, n);
  for (const WheelSpot& wheel : w.wheels)
    w.b.Rod(wheel.center, wheel.center * Vec3(0.8f, 4.4f, 1), 0.06f, 0.06f, 4);
  Canopy(w, {0, 2, 1.7f}, {0.8f, 0.96f, 2.1f}, 0.39f);
}

}  // namespace vehicles
