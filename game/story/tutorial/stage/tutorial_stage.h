#pragma once
// All that a scene holds for tutorials: the things that stand in it, the tips, and what each step does
// (content/story/tutorial.json).

#include "engine/content/content.h"
#include "game/story/tutorial/stage/tutorial_tip.h"
#include "game/story/tutorial/tutorial_handler.h"

namespace story {

class TutorialStage : public engine::Asset {
 public:
  struct Thing {
    std::string name;
    engine::Vec3 position;  // its y counts from the ground
    engine::Vec3 rotation;  // degrees
    engine::Template* source = nullptr;
    bool hidden = false;
    std::vector<Part<TutorialPart>> parts;  // below it
    void Fields(engine::Archive& a);
  };
  struct Step {
    TutorialStepData* step = nullptr;
    std::vector<Part<TutorialAction>> actions;
    std::vector<Part<TutorialTracker>> trackers;
    void Fields(engine::Archive& a);
  };

  std::vector<Thing> things;
  std::vector<TipData> tips;
  std::vector<Part<TutorialPart>> shared;  // for steps to use, and for cues to call
  std::vector<Step> steps;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

  TutorialHandler& Build(engine::Node& root, const std::function<float(engine::Vec2)>& groundHeight) const;
};

}  // namespace story
