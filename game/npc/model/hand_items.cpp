#include "game/npc/model/hand_items.h"

#include "engine/model/mesh_builder.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"

namespace npc {

using engine::MeshBuilder;
using engine::Surface;

namespace {

constexpr float kSeenUpTo = 40;  // m

void Phone(MeshBuilder& b) {
  b.Paint(0x39435A, Surface::Paint);
  b.Box({-0.03f, 0.04f, 0.05f}, {0.085f, 0.018f, 0.16f});
  b.Paint(0x8FD8F2, Surface::Lamp);
  b.Box({-0.03f, 0.05f, 0.05f}, {0.07f, 0.004f, 0.135f}, 0);
}

void Drink(MeshBuilder& b) {
  auto place = b.At(engine::Vec3(-0.045f, -0.06f, 0.02f));
  b.Paint(0xE4572E);
  b.Turned({{0, 0}, {0.034f, 0}, {0.048f, 0.16f}}, 10, true);
  b.Paint(0xF7F3E8);
  b.Turned({{0.048f, 0.16f}, {0.053f, 0.16f}, {0.05f, 0.18f}, {0, 0.185f}}, 10);
  b.Paint(0xFFC531);
  b.Rod({0, 0.18f, 0}, {0, 0.27f, -0.025f}, 0.006f, 0.006f);
}

// Open between both hands, the fold away from the reader.
void Newspaper(MeshBuilder& b) {
  for (float side : {-1.0f, 1.0f}) {
    auto page = b.At({-0.22f, 0.1f, 0.09f}, side * 16);
    b.Paint(0xF2EEE0);
    b.Box({side * 0.115f, 0, 0}, {0.23f, 0.34f, 0.006f}, 0);
    b.Paint(0x39435A);
    b.Box({side * 0.115f, 0.125f, 0}, {0.18f, 0.04f, 0.009f}, 0);
    b.Paint(side < 0 ? 0x2E86AB : 0xE6A78C);
    b.Box({side * 0.075f, 0.03f, 0}, {0.1f, 0.1f, 0.009f}, 0);
    b.Paint(0x9C9AA4);
    for (float y : {-0.06f, -0.095f, -0.13f}) b.Box({side * 0.115f, y, 0}, {0.18f, 0.012f, 0.009f}, 0);
  }
}

engine::ModelRef ModelOf(HandItem item) {
  constexpr void (*recipes[])(MeshBuilder&) = {Phone, Drink, Newspaper};
  static std::weak_ptr<const engine::Model> kept[std::size(recipes)];
  engine::ModelRef model = kept[size_t(item)].lock();
  if (model) return model;
  MeshBuilder b;
  recipes[size_t(item)](b);
  kept[size_t(item)] = model = engine::Model::Make(b.Take(), {.distance = kSeenUpTo, .simplify = false});
  return model;
}

}  // namespace

engine::Node& AddGrip(Skeleton& skeleton, const std::string& name) {
  engine::Node& grip = engine::Node::Create(name, &skeleton.Get(Bone::RightHand));
  grip.SetLocalPose(kPalm, engine::Quat::FromEuler(90, 0, 0));
  return grip;
}

engine::Node& AddHandItem(Skeleton& skeleton, HandItem item) {
  engine::Node& node = AddGrip(skeleton, engine::NameOf(item));
  node.SetActive(false);
  node.AddComponent<engine::MeshRenderer>(ModelOf(item));
  return node;
}

}  // namespace npc
