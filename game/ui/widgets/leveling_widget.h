#pragma once
// The player's level in one job, with a bar of its experience.

#include "engine/ui/make.h"
#include "game/core/screens/subscriptions.h"
#include "game/minigames/mastery_levels.h"

namespace ui {

class AnimatedSlider;

class LevelingWidget : public engine::Component {
 public:
  static engine::make::Element Make(minigames::LevelType levelType, float width);

  // Until it has the levels, the three calls below do nothing.
  void Init(minigames::IMasteryLevels& levels) { _levels = levels; }
  void InitValues();
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  void ShowTexts(const minigames::LevelModel& level);

  minigames::LevelType _levelType{};
  engine::Ref<AnimatedSlider> _slider;
  engine::Ref<engine::Label> _levelText, _xpText;
  engine::Ref<minigames::IMasteryLevels> _levels;
  core::Subscriptions _listening;
};

}  // namespace ui
