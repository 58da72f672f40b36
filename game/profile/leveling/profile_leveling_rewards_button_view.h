#pragma once
// The level on the display: a star with its number, and a bar that says how far it is to the next one: "95/190".

#include "engine/base/event.h"
#include "engine/ui/make.h"

namespace profile {

class ProfileLevelingRewardsButtonView : public engine::Component {
 public:
  // Makes one of this button of the display.
  static ProfileLevelingRewardsButtonView& Build(engine::Node& button);

  engine::Event<bool> OnActiveChangedEvent;
  engine::Ref<engine::Slider> expSlider;
  engine::Ref<engine::Label> levelText, progressionText;

  void OnEnabled() override { OnActiveChangedEvent(true); }
  void OnDisabled() override { OnActiveChangedEvent(false); }
};

}  // namespace profile
