// The six kinds of garbage and what pets leave, each built round its middle and larger than life, so that a thumb can aim at it.

#include "engine/content/content.h"
#include "engine/model/mesh_builder.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "game/minigames/jobs/dumpsters/dumpster_view.h"

namespace minigames {
namespace {

using engine::MeshBuilder;
using engine::Node;
using engine::Quat;
using engine::Surface;
using engine::Vec3;

// All collide as boxes, so nothing rolls out of the yard. Above 4 kg a new piece would hurt whom it falls on.
void Finish(Node& node, MeshBuilder& b, Vec3 size, float kilograms) {
  // Shared last step of the builders: it takes the finished mesh out of b and gives the node its
  // body. The collider is a plain box of the given size, whatever the mesh looks like.
  node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerDynamics);
  node.AddComponent<engine::MeshRenderer>(engine::Model::Make(b.Take(), {.simplify = false}));
  node.AddComponent<engine::BoxCollider>(size).SetMaterial({.friction = 0.8f});
  auto& body = node.AddComponent<engine::RigidBody>(kilograms);
  body.SetAngularDrag(1);
  // Continuous collision keeps a small, fast piece from passing through thin ground between two
  // physics steps.
  body.SetContinuous(true);
  node.AddComponent<GarbageView>();
}

void Bag(Node& node) {
  MeshBuilder b;
  b.Paint(0x3D4654, Surface::Paint);
  b.Blob({0, -0.04f, 0}, {0.3f, 0.26f, 0.28f}, 2, 0.16f, 0.5f);
  // Points are radius and height, spun round the upright axis. The neck is narrowest, 0.04, at
  // height 0.26, just where the ring below bulges to 0.07 and so shows 0.03 proud of it.
  b.Turned({{0.12f, 0.14f}, {0.04f, 0.26f}, {0.13f, 0.37f}, {0, 0.33f}}, 7);
  b.Paint(0xFFC531);
  b.Turned({{0.04f, 0.23f}, {0.07f, 0.26f}, {0.04f, 0.29f}}, 8);
  Finish(node, b, {0.5f, 0.52f, 0.5f}, 3);
}

void Box(Node& node) {
  MeshBuilder b;
  b.Paint(0xC99A62);
  b.Box({}, {0.54f, 0.38f, 0.42f}, 0.015f);
  for (float side : {-1.0f, 1.0f}) {
    // The hinge sits on the top edge, at half the height (0.19) and half the depth (0.21). The
    // flaps point opposite ways, so their angles need opposite signs to open to the same side.
    auto flap = b.At({0, 0.19f, side * 0.21f}, Quat::FromEuler(side > 0 ? 35 : -12, 0, 0));
    b.Box({0, 0, side * -0.1f}, {0.52f, 0.015f, 0.2f}, 0);
  }
  b.Paint(0xF7F3E8);
  // At 0.428 deep against the box's 0.42, the label stands 0.004 out at front and back, which
  // keeps the faces from flickering through each other. The tape below does the same.
  b.Box({0.1f, -0.04f, 0}, {0.2f, 0.13f, 0.428f}, 0);
  b.Paint(0x8A6244);
  b.Box({}, {0.548f, 0.384f, 0.08f}, 0);
  Finish(node, b, {0.54f, 0.38f, 0.42f}, 2);
}

void Bottle(Node& node) {
  MeshBuilder b;
  // The profile is built upright and this frame lays it along z, which is why the collider is
  // longest there. The frame must last until the final part is drawn.
  auto lying = b.At({}, Quat::FromEuler(90, 0, 0));
  b.Paint(0x4C9468, Surface::Paint);
  b.Turned({{0, -0.32f}, {0.11f, -0.32f}, {0.12f, -0.29f}, {0.12f, 0.06f}, {0.045f, 0.18f}, {0.045f, 0.3f}},
           10, true);
  b.Paint(0xF2E3C6);
  b.Turned({{0.124f, -0.2f}, {0.124f, 0}}, 10, true);
  b.Paint(0xE23D3D);
  b.Turned({{0.055f, 0.28f}, {0.055f, 0.33f}, {0, 0.33f}}, 10);
  Finish(node, b, {0.24f, 0.24f, 0.64f}, 1);
}

void Can(Node& node) {
  MeshBuilder b;
  b.Paint(0xB8C4DC, Surface::Paint);
  // After the rim the profile turns inward and down to 0.1, so the open can shows a hollow 0.1
  // deep.
  b.Turned({{0, -0.2f}, {0.16f, -0.2f}, {0.16f, 0.2f}, {0.14f, 0.2f}, {0.14f, 0.1f}, {0, 0.1f}}, 12);
  {
    // Hinged at the back of the rim. The disc is moved by its own radius, 0.14, so that its edge
    // meets the hinge; the braces end the tilted frame before the bands are drawn.
    auto lid = b.At({0, 0.2f, -0.15f}, Quat::FromEuler(-55, 0, 0));
    b.Ball({0, 0, 0.14f}, {0.14f, 0.008f, 0.14f}, 10);
  }
  b.Paint(0xE4572E);
  // Each band lies just outside the last surface: 0.16 for the can, 0.165 here, 0.169 for the
  // next.
  b.Turned({{0.165f, -0.15f}, {0.165f, 0.15f}}, 12, true);
  b.Paint(0xF7F3E8);
  b.Turned({{0.169f, -0.04f}, {0.169f, 0.04f}}, 12, true);
  Finish(node, b, {0.3f, 0.4f, 0.3f}, 1);
}

void Tyre(Node& node) {
  MeshBuilder b;
  b.Paint(0x34343F);
  // The last point repeats the first, which closes the ring and leaves a hole of radius 0.18.
  b.Turned({{0.18f, -0.08f},
            {0.22f, -0.11f},
            {0.3f, -0.11f},
            {0.35f, -0.06f},
            {0.35f, 0.06f},
            {0.3f, 0.11f},
            {0.22f, 0.11f},
            {0.18f, 0.08f},
            {0.18f, -0.08f}},
           16);
  // Steps of 22.5 degrees give 16 treads, as many as the ring has segments.
  for (float yaw = 0; yaw < 360; yaw += 22.5f) {
    auto tread = b.At({}, yaw);
    b.Bar({0, 0, 0.35f}, {0.07f, 0.14f, 0.04f});
  }
  b.Paint(0xE3DACA);
  b.Turned({{0.27f, 0.113f}, {0.23f, 0.113f}}, 16);
  Finish(node, b, {0.62f, 0.3f, 0.62f}, 4);  // as flat as it looks, it would sink through the street
}

void Television(Node& node) {
  MeshBuilder b;
  b.Paint(0x8C4A3B);
  b.Box({}, {0.58f, 0.44f, 0.4f}, 0.04f);
  b.Paint(0x7FB2CF, Surface::Paint);
  b.Box({0.06f, 0, 0.19f}, {0.38f, 0.33f, 0.05f}, 0.02f);
  b.Paint(0x14203A);
  // The glass ends at 0.19 + 0.025 = 0.215, so the cracks start 0.001 in front of it. Each is 0.13
  // long and stays within the pane.
  const Vec3 hole(0.1f, 0.03f, 0.216f);
  for (float turn : {10.0f, 75.0f, 160.0f, 215.0f, 290.0f})
    b.Rod(hole, hole + Quat::FromEuler(0, 0, turn) * Vec3(0.13f, 0, 0), 0.018f, 0.002f, 4);
  b.Paint(0xE3DACA);
  for (float y : {0.1f, 0.0f}) b.Ball({-0.21f, y, 0.2f}, Vec3::One() * 0.03f, 6);
  b.Tube({{0, 0.22f, 0}, {-0.18f, 0.48f, 0}}, {0.01f}, 4);
  b.Tube({{0, 0.22f, 0}, {0.1f, 0.38f, 0}, {0.24f, 0.34f, 0.05f}}, {0.01f}, 4);
  Finish(node, b, {0.58f, 0.44f, 0.4f}, 4);
}

void Droppings(Node& node) {
  MeshBuilder b;
  b.Paint(0x8C5A3A, Surface::Paint);
  // The radius shrinks and swells again, 0.12 to 0.13 for one, so a single profile looks like
  // stacked coils.
  b.Turned({{0, -0.09f},
            {0.15f, -0.08f},
            {0.16f, -0.03f},
            {0.12f, 0},
            {0.13f, 0.03f},
            {0.09f, 0.07f},
            {0.08f, 0.1f},
            {0.03f, 0.15f},
            {0, 0.2f}},
           10, true);
  Finish(node, b, {0.28f, 0.2f, 0.28f}, 1);
}

ENGINE_TEMPLATE("garbage/droppings", Droppings);
ENGINE_TEMPLATE("garbage/bag", Bag);
ENGINE_TEMPLATE("garbage/box", Box);
ENGINE_TEMPLATE("garbage/bottle", Bottle);
ENGINE_TEMPLATE("garbage/can", Can);
ENGINE_TEMPLATE("garbage/tyre", Tyre);
ENGINE_TEMPLATE("garbage/television", Television);

}  // namespace
}  // namespace minigames
