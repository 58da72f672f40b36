/*
 * Builds a Ferris wheel from fixed legs, registered as a building part, and a rim and cabins that
 * turn each frame. OnCreated makes the nodes and calls Turn once, so that they are in place before
 * the first update; OnUpdate then advances the angle. The cabins are children of the wheel's node
 * and not of the rim, so they are carried round but stay upright.
 */
#include "game/world/city/landmarks/ferris_wheel.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/effects.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/world/city/parts.h"

namespace world {

using engine::MeshBuilder;
using engine::Node;
using engine::Surface;

namespace {

constexpr float kRadius = 17, kAxis = 21;  // metres
constexpr int kCabins = 16;
constexpr uint32_t kTrim = 0xF7F3E8;

// Counted from the x axis upwards, around the hub: 90 degrees gives (0, 17, 0).
Vec3 OnRim(float degrees, float radius = kRadius) {
  return {std::cos(degrees * engine::kDegToRad) * radius, std::sin(degrees * engine::kDegToRad) * radius, 0};
}

Part Legs(const BuildingOrder&) {
  Part part;
  part.isOpen = true;
  for (int level = 0; level < 3; ++level) {
    MeshBuilder b;
    b.Paint(kTrim, Surface::Paint);
    for (float side : {-1.0f, 1.0f}) {
      for (float foot : {-8.0f, 8.0f})
        b.Capsule({foot, 0, side * 3}, {0, kAxis, side * 1.6f}, 0.45f, 0.35f, level ? 4 : 6);
    }
    part.levels[level] = b.Take();
  }
  // Set in from the feet at 8, because the legs lean: 1.5 m up, a leg is at 8 - 8 * 1.5 / 21 =
  // 7.4.
  for (float side : {-3.0f, 3.0f}) {
    for (float foot : {-7.6f, 7.6f}) {
      part.colliders.push_back({.pose = {{foot, 1.5f, side}, {}}, .size = {1.2f, 3, 0.9f}});
    }
  }
  return part;
}
WORLD_BUILDING("FerrisWheel", Legs);

Mesh Rim(bool fine) {
  MeshBuilder b;
  int pieces = fine ? 32 : 16;
  for (float side : {-1.1f, 1.1f}) {
    Vec3 off(0, 0, side);
    for (int i = 0; i < pieces; ++i) {
      float step = 360 / float(pieces), from = float(i) * step;
      // Scaled to 32 pieces, so both meshes change colour at the same angles: two fine pieces or
      // one coarse piece, 22.5 degrees each.
      b.Paint(i * 32 / pieces % 4 < 2 ? 0xFF5FA2 : 0x42D9E8, Surface::Neon);
      b.Rod(OnRim(from) + off, OnRim(from + step) + off, 0.2f, 0.2f, fine ? 5 : 3);
    }
    b.Paint(kTrim, Surface::Paint);
    for (int i = 0; i < kCabins; ++i) b.Rod(off, OnRim(float(i) * 360 / kCabins) + off, 0.1f, 0.1f, 3);
  }
  b.Paint(0xFFC531, Surface::Neon);
  b.Ball({}, {1.3f, 1.3f, 1.9f}, fine ? 12 : 6);
  return b.Take();
}

Mesh Cabin(bool fine) {  // hangs from its origin
  MeshBuilder b;
  // Only the body takes the renderer's colour, so all cabins can share one model.
  b.PaintWithTint();
  b.RoundBox({0, -1.5f, 0}, {2, 1.1f, 1.9f}, 0.4f, fine ? 2 : 1);
  b.Paint(0xFFD98A, Surface::Glass, 20);
  b.Box({0, -0.75f, 0}, {1.7f, 0.8f, 1.6f}, fine ? 0.1f : 0);
  b.Paint(kTrim);
  b.Box({0, -0.3f, 0}, {2.1f, 0.2f, 2}, fine ? 0.05f : 0);
  return b.Take();
}

}  // namespace

void FerrisWheel::OnCreated() {
  _rim = &Node::Create("Rim", &GetNode());
  _rim->SetLocalPose({0, kAxis, 0}, {});
  _rim->AddComponent<engine::MeshRenderer>(engine::Model::Make({{Rim(true), 150}, {Rim(false), 3000}}));
  const uint32_t colors[] = {0xE4572E, 0xF3A712, 0x1F9E89, 0x2E86AB};
  engine::ModelRef cabin = engine::Model::Make({{Cabin(true), 80}, {Cabin(false), 1500}});
  for (int i = 0; i < kCabins; ++i) {
    Node& node = Node::Create("Cabin", &GetNode());
    node.AddComponent<engine::MeshRenderer>(cabin, Color::Hex(colors[i % 4]));
    node.AddComponent<engine::GlowSprite>(Color::Hex(i & 1 ? 0xFF5FA2 : 0x42D9E8) * 0.4f, 3.0f).streak =
        false;
    _cabins.push_back(&node);
  }
  Turn();
}

void FerrisWheel::OnUpdate() {
  // Wrapped at 360, since a float that kept growing would lose the small steps of a frame.
  // secondsPerTurn must not be 0.
  _angle = engine::Repeat(_angle + float(engine::TheClock().DeltaTime()) * 360 / secondsPerTurn, 360);
  Turn();
}

void FerrisWheel::Turn() {
  _rim->SetLocalRotation(Quat::AngleAxis(_angle, Vec3::Forward()));
  // Rim and cabins get the same angle, which keeps each cabin at the end of its spoke. At angle 0,
  // cabin 4 is at 90 degrees, 17 + 21 = 38 m up.
  for (int i = 0; i < kCabins; ++i) {
    _cabins[size_t(i)]->SetLocalPosition(OnRim(_angle + float(i) * 360 / kCabins) + Vec3(0, kAxis, 0));
  }
}

}  // namespace world
