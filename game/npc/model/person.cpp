#include "game/npc/model/person.h"

#include <unordered_map>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/npc/model/body_motions.h"
#include "game/npc/model/skirt.h"

namespace npc {

namespace {

// People who wear the same share their mesh for as long as one of them is there.
engine::ModelRef SharedModel(const Outfit& outfit) {
  static auto& models = *new std::unordered_map<std::string, std::weak_ptr<const engine::Model>>;
  if (outfit.Key().empty()) return MakeFigureModel(outfit);
  auto& kept = models[outfit.Key()];
  engine::ModelRef model = kept.lock();
  if (!model) kept = model = MakeFigureModel(outfit);
  return model;
}

}  // namespace

Person AddPerson(engine::Node& node, const Outfit& outfit, const BodyMotions* motions) {
  engine::Node& body = engine::Node::Create("Figure", &node);
  Person person;
  person.node = &node;
  person.skeleton = &body.AddComponent<Skeleton>();
  person.skeleton->Build();
  person.renderer = &AddClothes(*person.skeleton, SharedModel(outfit));
  person.renderer->contactShade = 0.42f;
  body.SetLocalScale({outfit.height, outfit.height, outfit.height});
  if (!motions) motions = engine::TheContent().Find<BodyMotions>("motions/people");
  person.animator = &node.AddComponent<PersonAnimator>(node.AddComponent<engine::MotionPlayer>(motions));
  return person;
}

Person MakePerson(engine::Node* parent, const Outfit& outfit) {
  return AddPerson(engine::Node::Create("Person", parent), outfit);
}

engine::SkinnedRenderer& AddClothes(Skeleton& skeleton, engine::ModelRef model) {
  engine::Node& node = engine::Node::Create("Clothes", &skeleton.GetNode());
  auto& renderer = node.AddComponent<engine::SkinnedRenderer>(std::move(model));
  auto& skirt = skeleton.GetNode().Require<Skirt>();
  std::vector<engine::Ref<engine::Node>> bones = skeleton.All();
  bones.insert(bones.end(), skirt.Bones().begin(), skirt.Bones().end());
  skirt.Rest();
  skeleton.InRestPose([&] { renderer.SetBones(bones); });
  return renderer;
}

}  // namespace npc
