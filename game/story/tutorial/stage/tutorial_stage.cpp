/*
 * Builds everything that tutorials need in a scene from one asset. The registered scene part
 * fetches that asset, builds it under a new root and hands the resulting handler to the game.
 * Build goes from things to tips, shared parts and steps, and the order matters, because an action
 * or tracker of a step may use a part that was made earlier.
 */
#include "game/story/tutorial/stage/tutorial_stage.h"

#include "engine/engine.h"
#include "game/core/screens/screen_plan.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/story/tutorial/tutorial_data.h"
#include "game/world/city/city.h"

ENGINE_ASSET(story::TutorialStage);

namespace story {
using engine::Node;

void TutorialStage::Thing::Fields(engine::Archive& a) {
  a("name", name)("position", position)("rotation", rotation)("template", source, engine::MayBeMissing)(
      "hidden", hidden)("parts", parts);
}

void TutorialStage::Step::Fields(engine::Archive& a) {
  a("step", step)("actions", actions)("trackers", trackers);
}

void TutorialStage::Fields(engine::Archive& a) {
  a("things", things)("tips", tips)("shared", shared)("steps", steps);
}

void TutorialStage::Check(const std::function<void(std::string)>& report) const {
  for (const Step& step : steps) {
    // Tested first, because the other branch reads the step's Id.
    if (!step.step) {
      report("has a bundle without a step");
    } else if (step.trackers.empty()) {
      report("\"" + step.step->Id() + "\" has no tracker, so it never ends");
    }
  }
}

TutorialHandler& TutorialStage::Build(Node& root,
                                      const std::function<float(engine::Vec2)>& groundHeight) const {
  for (const Thing& thing : things) {
    Node::Build(thing.name, &root, [&](Node& node) {
      // The ground height is added to the thing's own y: with ground at 3 and y at 0.5 it stands
      // at 3.5.
      engine::Vec3 ground(0, groundHeight({thing.position.x, thing.position.z}), 0);
      node.SetLocalPose(thing.position + ground, engine::Quat::FromEuler(thing.rotation));
      node.SetActive(!thing.hidden);
      if (thing.source) thing.source->build(node);
      for (const auto& part : thing.parts) part.Make(node);
    });
  }

  Node& canvas = engine::make::Screen("Tips", core::CanvasOrder::kMenus).Build(root);
  for (const TipData& tip : tips) TutorialTip::Build(canvas, tip);

  for (const auto& part : shared) part.Make(root);

  auto& handler = root.AddComponent<TutorialHandler>();
  // Taken by value, because MakeBelow stores the made part in the Part itself; the copy keeps this
  // const asset free of references into a scene.
  for (Step step : steps) {
    Node& node = Node::Create(step.step->Id(), &root);
    TutorialHandler::StepBundle& bundle = handler.Steps()[step.step];
    for (auto& action : step.actions) bundle.Actions.emplace_back(action.MakeBelow(node));
    for (auto& tracker : step.trackers) bundle.Trackers.emplace_back(tracker.MakeBelow(node));
  }
  return handler;
}

static const scene::ScenePart part("Tutorial", [](scene::SceneBuild& build) {
  const auto& stage = engine::TheContent().Require<TutorialStage>("tutorials/city_stage");
  build.game.TutorialHandler =
      &stage.Build(build.Add("Tutorial"), [&](engine::Vec2 at) { return build.city.GroundHeight(at); });
});

}  // namespace story
