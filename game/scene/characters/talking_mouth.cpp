#include "game/scene/characters/talking_mouth.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"

namespace scene {
namespace {

engine::ModelRef MouthModel() {
  constexpr float kReach = 13;  // metres, as faces
  static const engine::ModelRef& model = *new engine::ModelRef([] {
    engine::MeshBuilder b;
    b.Paint(0x6E2A2A);
    b.Ball({}, {0.036f, 0.025f, 0.019f}, 10);
    b.Paint(0xE0707A);
    b.Ball({0, -0.012f, 0.005f}, {0.021f, 0.01f, 0.0165f}, 6);
    return engine::Model::Make(b.Get(), {.distance = kReach, .simplify = false});
  }());
  return model;
}

}  // namespace

TalkingMouth& TalkingMouth::Add(engine::Node& headBone) {
  engine::Node& node = engine::Node::Create("Mouth", &headBone);
  node.SetLocalPosition({0, 0.046f, 0.123f});
  node.AddComponent<engine::MeshRenderer>(MouthModel()).castsShadow = false;
  return node.AddComponent<TalkingMouth>();
}

engine::Routine TalkingMouth::Babble() {
  constexpr float kShut = 0.25f;  // below it the smile shows
  engine::Rng& random = engine::TheRandom();
  for (;;) {
    float open = random.Range(0.0f, 1.0f);
    GetNode().Require<engine::MeshRenderer>().SetEnabled(open > kShut);
    GetNode().SetLocalScale({1.1f - 0.25f * open, open, 1});
    co_yield engine::Wait::Seconds(random.Range(0.07f, 0.15f));
  }
}

}  // namespace scene
