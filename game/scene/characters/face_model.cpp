#include "game/scene/characters/face_model.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/catalogues.h"
#include "game/npc/model/outfit.h"
#include "game/npc/model/skeleton.h"
#include "game/scene/characters/face.h"

namespace scene {
namespace {

using engine::MeshBuilder;
using engine::Node;
using engine::Quat;

constexpr uint32_t kInk = 0x2B2A3A, kMouth = 0x6E2A2A, kTeeth = 0xF7F3E8;
constexpr float kReach = 13;  // metres; beyond it figures have no such detail

// All of it in the figure's rest pose; the skin takes the tint.
void ClosedEyes(MeshBuilder& b) {
  for (float side : {-1.0f, 1.0f}) {
    b.PaintWithTint(engine::Surface::Skin);
    b.Ball({side * 0.054f, 1.628f, 0.131f}, {0.033f, 0.04f, 0.024f}, 8);
    b.Paint(kInk);
    auto lashes = b.At({side * 0.054f, 1.62f, 0.148f}, Quat::Yaw(side * 12));
    b.Bar({}, {0.052f, 0.009f, 0.016f});
  }
}

void AngryFace(MeshBuilder& b) {
  for (float side : {-1.0f, 1.0f}) {
    b.PaintWithTint(engine::Surface::Skin);
    b.Ball({side * 0.054f, 1.676f, 0.133f}, {0.047f, 0.03f, 0.021f}, 8);  // hides the friendly brow
    b.Paint(kInk);
    auto brow = b.At({side * 0.052f, 1.662f, 0.15f}, Quat::FromEuler(0, side * 12, side * 26));
    b.Bar({}, {0.072f, 0.02f, 0.016f});
  }
  b.Paint(kMouth);
  b.Ball({0, 1.548f, 0.131f}, {0.044f, 0.022f, 0.015f}, 8);
  b.Paint(kTeeth);
  b.Bar({0, 1.554f, 0.141f}, {0.05f, 0.011f, 0.012f});
}

engine::ModelRef MakeOnHead(void (*draw)(MeshBuilder&)) {
  MeshBuilder b;
  auto head = b.At(-npc::RestPosition(npc::Bone::Head));
  draw(b);
  return engine::Model::Make(b.Get(), {.distance = kReach, .simplify = false});
}

engine::MeshRenderer& AddLook(Node& face, const engine::ModelRef& model, engine::Color skin) {
  auto& renderer = face.AddComponent<engine::MeshRenderer>(model, skin);
  renderer.castsShadow = false;
  return renderer;
}

}  // namespace

Face& AddFace(npc::Skeleton& skeleton, const npc::Outfit& outfit, core::FaceType type) {
  static const engine::ModelRef& closed = *new engine::ModelRef(MakeOnHead(ClosedEyes));
  static const engine::ModelRef& angry = *new engine::ModelRef(MakeOnHead(AngryFace));
  Node& node = Node::Build("Face", &skeleton.Get(npc::Bone::Head), [&](Node& made) {
    made.SetLocalPosition({0, 0, Face::kSetBack / outfit.height});
    auto& face = made.AddComponent<Face>();
    face.facesCatalog = &engine::TheContent().Require<core::FacesCatalog>("catalogues/faces");
    face.faceType = type;
    face.closedEyesMesh = AddLook(made, closed, outfit.skin);
    face.rageMesh = AddLook(made, angry, outfit.skin);
  });
  return node.Require<Face>();
}

}  // namespace scene
