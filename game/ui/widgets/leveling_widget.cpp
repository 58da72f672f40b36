/*
 * Builds a row with level and experience texts above a bar, and fills them for one job type. Make
 * finds the parts and stores them, Init hands over the levels, InitValues shows the present state
 * and AddListeners follows later changes. Both of these read one LevelModel for the bar and the
 * texts, so the two agree.
 */
#include "game/ui/widgets/leveling_widget.h"

#include "game/core/text/strings.h"
#include "game/ui/widgets/animated_slider.h"

namespace ui {

namespace make = engine::make;

make::Element LevelingWidget::Make(minigames::LevelType levelType, float width) {
  auto texts = make::Row(4).With(make::Text("", "tag").Named("Level").Grow().OneLine(20),
                                 make::Text("", "small").Named("Xp").OneLine());
  return make::Column(2)
      .Named("Mastery")
      .Width(width)
      .With(texts, make::Bar("Experience").Size(width, 12).Component<AnimatedSlider>())
      .Do([levelType](engine::Node& node) {
        // The names looked up here are those given to the texts above; a renaming has to be made
        // in both places.
        auto& self = node.AddComponent<LevelingWidget>();
        self._levelType = levelType;
        self._slider = node.GetFirstBelow<AnimatedSlider>(true);
        self._levelText = node.FindBelow("Level")->Require<engine::Label>();
        self._xpText = node.FindBelow("Xp")->Require<engine::Label>();
      });
}

void LevelingWidget::InitValues() {
  if (!_levels) return;
  minigames::LevelModel level = _levels->GetLevel(_levelType);
  _slider->InitValue(level.Percent);
  ShowTexts(level);
}

void LevelingWidget::AddListeners() {
  if (!_levels) return;
  // The callback holds this, and the subscription lasts until RemoveListeners clears it.
  _listening.Add(_levels->OnLevelChanged,
                 [this](minigames::LevelType type, const minigames::LevelModel& level) {
                   // The event brings the type with it, so a change in another job must not reach
                   // this bar.
                   if (type != _levelType) return;
                   _slider->SetValue(level.Percent);
                   ShowTexts(level);
                 });
}

void LevelingWidget::ShowTexts(const minigames::LevelModel& level) {
  _levelText->SetText(core::Strings::GetLevel(level.Level));
  constexpr float kNarrow = 320;  // units; there both would be too small to read
  // A box 300 wide gets the short counter, one of exactly 320 the longer text. The width is read
  // on each call, so a resize shows with the next change of level.
  const bool isNarrow = GetNode().Require<engine::Box>().Size().x < kNarrow;
  _xpText->SetText(isNarrow ? core::Strings::GetCounter(level.Xp, level.RequiredXp)
                            : core::Strings::GetXp(level.Xp, level.RequiredXp));
}

}  // namespace ui
