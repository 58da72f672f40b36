#pragma once
// The level on the display: a star with its number, and a bar for the way to the next one. The count stands on the road.

#include "engine/base/event.h"
#include "engine/ui/make.h"

namespace profile {

class ProfileLevelingRewardsButtonView : public engine::Component {
 public:
  // Makes one of this button of the display.
  static ProfileLevelingRewardsButtonView& Build(engine::Node& button);

  engine::Event<bool> OnActiveChangedEvent;
  engine::Ref<engine::Slider> expSlider;
  engine::Ref<engine::Label> levelText;

  void OnEnabled() override { OnActiveChangedEvent(true); }
  void OnDisabled() override { OnActiveChangedEvent(false); }
};

}  // namespace profile
