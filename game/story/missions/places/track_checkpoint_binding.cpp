#include "game/story/missions/places/track_checkpoint_binding.h"

#include "engine/content/content.h"
#include "engine/model/mesh_builder.h"
#include "engine/physics/collider.h"
#include "engine/render/effects.h"
#include "engine/render/mesh_renderer.h"
#include "engine/ui/make.h"
#include "engine/ui/text/label.h"
#include "game/core/base/tags_layers.h"
#include "game/player/player_trigger.h"

namespace story {

using engine::MeshBuilder;
using engine::Node;
using engine::Vec3;

namespace {

constexpr float kHeight = 5.6f, kDepth = 2;  // metres; deep enough for a fast car's physics step
constexpr uint32_t kYellow = 0xFFC531, kWhite = 0xF7F3E8, kNight = 0x14203A;

Node& AddPart(Node& parent, const char* name, MeshBuilder& shape) {
  Node& part = Node::Create(name, &parent);
  part.AddComponent<engine::MeshRenderer>(
      engine::Model::Make(shape.Take(), {.distance = 350, .simplify = false}));
  return part;
}

// Striped like a beach pole, with a lamp on top. It stops nobody.
Node& AddPost(Node& gate, const char* name) {
  constexpr int kStripes = 7;
  MeshBuilder b;
  for (int i = 0; i < kStripes; ++i) {
    b.Paint(i % 2 ? kWhite : kYellow, engine::Surface::Paint);
    b.Rod({0, kHeight * float(i) / kStripes, 0}, {0, kHeight * float(i + 1) / kStripes, 0}, 0.3f, 0.3f, 10);
  }
  b.Paint(kYellow, engine::Surface::Lamp, 3);
  b.Ball({0, kHeight + 0.3f, 0}, {0.55f, 0.55f, 0.55f});
  Node& post = AddPart(gate, name, b);
  Node& lamp = Node::Create("Lamp", &post);
  lamp.SetLocalPosition({0, kHeight + 0.3f, 0});
  lamp.AddComponent<engine::GlowSprite>(engine::Color::Hex(kYellow, 0.5f), 1.8f, false);
  return post;
}

}  // namespace

void TrackCheckpointBinding::Build(Node& node) {
  auto& self = node.AddComponent<TrackCheckpointBinding>();
  self._leftPost = AddPost(node, "LeftPost");
  self._rightPost = AddPost(node, "RightPost");

  MeshBuilder beam;  // a metre wide, and stretched
  beam.Paint(kNight, engine::Surface::Paint);
  beam.Box({0, kHeight - 0.7f, 0}, {1, 1.2f, 0.12f}, 0.002f);
  beam.Paint(kYellow, engine::Surface::Lamp, 3);
  for (float y : {kHeight - 0.05f, kHeight - 1.35f}) beam.Box({0, y, 0}, {1, 0.14f, 0.18f}, 0.002f);
  beam.Box({0, 0.04f, 0}, {1, 0.04f, 0.5f}, 0.002f);
  self._beam = AddPart(node, "Beam", beam);

  self._titleObject = engine::make::Sheet("Title", 1000, 120)
                          .With(engine::make::Text("", "title")
                                    .FontSize(88)
                                    .Fill()
                                    .Align(engine::Place::Center)
                                    .OneLine()
                                    .Keep(self._title))
                          .Build(node);
  self._titleObject->SetLocalPosition({0, kHeight - 0.75f, -0.12f});

  self._sizeableTrigger = Node::Create("Trigger", &node);
  self._sizeableTrigger->layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerIgnoreRaycast);
  self._sizeableTrigger->AddComponent<engine::BoxCollider>(Vec3(1, kHeight, kDepth), Vec3(0, kHeight / 2, 0))
      .SetTrigger(true);
  self._playerTrigger = self._sizeableTrigger->AddComponent<player::PlayerTrigger>();
}

engine::Event<>& TrackCheckpointBinding::OnTriggerEnterEvent() const {
  return _playerTrigger->onTriggerEnter;
}

void TrackCheckpointBinding::SetTitle(const std::string& text) { _title->SetText(text); }

void TrackCheckpointBinding::SetWidth(float metres) {
  _leftPost->SetLocalPosition({-metres / 2, 0, 0});
  _rightPost->SetLocalPosition({metres / 2, 0, 0});
  _beam->SetLocalScale({metres, 1, 1});
  _sizeableTrigger->SetLocalScale({metres, 1, 1});
}

ENGINE_TEMPLATE("story/gate", TrackCheckpointBinding::Build);

}  // namespace story
