// What floats and flies.

#include <cmath>

#include "game/vehicles/model/bodywork.h"
#include "game/vehicles/model/hull.h"

namespace vehicles {

using engine::Quat;
using engine::Surface;
using engine::Vec3;

namespace {

constexpr uint32_t kWhite = 0xF7F3E8, kDark = 0x39435A, kPane = 0x53718C, kSteel = 0x8A93A3;

}  // namespace

// The speedboat. Its water line is at 0.
void Gull(Bodywork& w) {
  constexpr float length = 5.4f, width = 2.1f;
  w.boxes = {{{0, 0.25f, 0}, {width, 1.1f, length}}};
  w.driver = {-0.42f, 0.42f, -0.25f};
  Hull(w.b,
       {{-2.7f, 1, 0.72f, 0.52f, -0.3f},
        {-0.6f, 1.05f, 0.74f, 0.55f, -0.32f},
        {0.9f, 0.95f, 0.55f, 0.62f, -0.28f},
        {1.9f, 0.62f, 0.24f, 0.73f, -0.12f},
        {2.75f, 0, 0, 0.86f, 0.3f}},
       0, 0xC98F5E, 0.07f);
  w.PaintBody();
  if (w.IsFar()) return;
  w.b.Paint(kPane, Surface::Glass, 255);
  for (float side : {-1.0f, 1.0f}) {
    w.b.Sheet({0, 0.58f, 0.95f}, {side * 0.82f, 0.58f, 0.5f}, {side * 0.72f, 1.05f, 0.25f},
              {0, 1.08f, 0.62f});
  }
  w.b.Paint(0xF2E3C6);
  for (float x : {-0.42f, 0.42f}) {
    w.Box({x, 0.68f, -0.35f}, {0.6f, 0.2f, 0.55f}, 0.06f);
    w.Box({x, 0.95f, -0.66f}, {0.6f, 0.5f, 0.14f}, 0.05f);
  }
  w.Box({0, 0.7f, -1.9f}, {1.5f, 0.24f, 0.6f}, 0.06f);
  w.b.Paint(kDark);
  w.Box({0, 0.72f, -2.85f}, {0.46f, 0.72f, 0.42f}, 0.08f);
  w.Box({0, 0.05f, -2.85f}, {0.16f, 0.9f, 0.22f}, 0.03f);
  if (!w.IsNear()) return;
  auto wheel = w.b.At({-0.42f, 0.86f, 0.2f}, Quat::FromEuler(-60, 0, 0));
  w.b.Turned({{0.17f, -0.02f}, {0.2f, 0}, {0.17f, 0.02f}, {0.15f, 0}, {0.17f, -0.02f}}, 10, true);
}

void Dragonfly(Bodywork& w) {  // the helicopter
  w.boxes = {{{0, 1.35f, 0.5f}, {1.9f, 1.9f, 3.4f}}, {{0, 1.7f, -2.9f}, {0.5f, 0.7f, 3.6f}}};
  w.driver = {-0.42f, 0.95f, 0.95f};
  w.rotors = {{{0, 2.75f, 0.2f}, 4.2f, true}, {{0.26f, 2.0f, -4.6f}, 0.75f, false}};
  w.PaintBody();
  if (w.IsFar()) {
    w.Box({0, 1.35f, 0.4f}, {1.7f, 1.7f, 3.1f});
    w.Box({0, 1.85f, -2.9f}, {0.35f, 0.4f, 3.8f});
    return;
  }
  int steps = w.IsNear() ? 2 : 1;
  w.b.RoundBox({0, 1.35f, 0.4f}, {1.8f, 1.8f, 3.2f}, 0.7f, steps, [](Vec3 q) {
    float back = std::max(0.0f, -q.z / 1.6f);
    q.x *= 1 - 0.45f * back * back;
    q.y += 0.3f * back * back;
    return q;
  });
  w.b.Rod({0, 1.75f, -0.7f}, {0, 1.95f, -4.6f}, 0.3f, 0.12f, w.IsNear() ? 8 : 4);
  w.Box({0, 2.3f, -4.65f}, {0.1f, 1.1f, 0.6f}, 0.03f);
  w.Box({0, 1.95f, -4.0f}, {1.5f, 0.07f, 0.4f}, 0.02f);
  w.Box({0, 2.35f, 0.1f}, {0.8f, 0.5f, 1.6f}, 0.14f, {0.7f, 0.7f});
  w.b.Paint(kPane, Surface::Glass, 255);
  w.b.RoundBox({0, 1.48f, 0.98f}, {1.72f, 1.35f, 2.15f}, 0.62f, steps, [](Vec3 q) { return q; });
  w.b.Paint(kSteel);
  int n = w.IsNear() ? 6 : 3;
  w.b.Rod({0, 2.5f, 0.2f}, {0, 2.75f, 0.2f}, 0.09f, 0.09f, n);
  for (float side : {-0.85f, 0.85f}) {  // skids
    w.b.Tube({{side, 0.06f, -1.3f}, {side, 0.05f, 1.6f}, {side, 0.25f, 2}}, {0.05f}, n);
    for (float z : {-0.5f, 1.1f}) w.b.Rod({side, 0.06f, z}, {side * 0.6f, 0.75f, z}, 0.04f, 0.04f, n);
  }
  w.Lamp(LampSpot::Kind::Head, {0, 0.62f, 1.8f});
}

void Pelican(Bodywork& w) {  // the plane
  w.boxes = {{{0, 1.35f, -0.4f}, {1.3f, 1.5f, 6.4f}}, {{0, 1.95f, 0.3f}, {9.4f, 0.2f, 1.4f}}};
  w.driver = {-0.28f, 1.05f, 0.35f};
  w.rotors = {{{0, 1.3f, 2.95f}, 1.05f, false, true}};
  int steps = w.IsNear() ? 2 : 1;
  w.wheelRadius = 0.26f, w.wheelWidth = 0.16f;
  w.wheels = {{{0, 0.26f, 2.0f}, true}, {{-0.95f, 0.26f, -0.1f}, false}, {{0.95f, 0.26f, -0.1f}, false}};
  w.PaintBody();
  if (w.IsFar()) {
    w.Box({0, 1.35f, -0.4f}, {0.9f, 0.9f, 6.4f});
    w.Box({0, 2.2f, -3.3f}, {0.1f, 1.2f, 0.8f});
    w.b.Paint(kWhite);
    w.Box({0, 2.0f, 0.3f}, {9.6f, 0.16f, 1.45f});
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
  w.PaintBody();
  w.Box({0, 2.3f, -3.35f}, {0.12f, 1.4f, 0.9f}, 0.04f, {1, 0.6f});
  for (float side : {-4.5f, 4.5f}) w.Box({side, 2.0f, 0.3f}, {0.7f, 0.18f, 1.48f}, 0.06f);
  w.b.Paint(kPane, Surface::Glass, 255);
  w.Box({0, 1.72f, 0.55f}, {1.1f, 0.55f, 1.7f}, 0.1f, {0.85f, 0.6f});
  w.b.Paint(kSteel);
  int n = w.IsNear() ? 5 : 3;
  for (float side : {-1.0f, 1.0f}) {
    w.b.Rod({side * 0.5f, 0.95f, 0.3f}, {side * 2.4f, 1.95f, 0.3f}, 0.05f, 0.05f, n);
    w.b.Rod({side * 0.4f, 0.8f, -0.1f}, {side * 0.9f, 0.26f, -0.1f}, 0.05f, 0.05f, n);
  }
  w.b.Rod({0, 0.8f, 1.9f}, {0, 0.26f, 2.0f}, 0.05f, 0.05f, n);
}

}  // namespace vehicles
