#pragma once
// The buttons of a cinematic.

#include "engine/base/event.h"
#include "engine/scene/node.h"

namespace scene {
class TimelineHandler;
}

namespace story {

class IntroSceneScreen : public engine::Component {
 public:
  static IntroSceneScreen& Build(engine::Node& root);

  engine::Event<> OnSkipEvent;

  void ShowSkip() { _button->SetActive(true); }
  void Skip();

 private:
  engine::Ref<engine::Node> _button;
};

// Going on after a pause, and stepping between markers; each shows only while it can be done.
void AddTimelineControls(engine::Node& root, scene::TimelineHandler& handler);

}  // namespace story
