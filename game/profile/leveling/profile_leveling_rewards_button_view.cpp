#include "game/profile/leveling/profile_leveling_rewards_button_view.h"

#include "engine/engine.h"
#include "engine/ui/controls.h"
#include "engine/ui/style.h"
#include "engine/ui/text/label.h"

namespace profile {

namespace make = engine::make;
using engine::Place;

ProfileLevelingRewardsButtonView& ProfileLevelingRewardsButtonView::Build(engine::Node& button) {
  auto& view = button.AddComponent<ProfileLevelingRewardsButtonView>();
  constexpr float kWidth = 136, kWords = 148;  // "479/480"
  button.Require<engine::Box>().SetSize({kWidth, 96});
  auto& star = *button.Find("Icon");
  star.Require<engine::Image>().color = engine::TheLook().ColorOf("accent");
  star.Require<engine::Box>().SetSize({68, 68});
  star.Require<engine::Box>().SetPosition({0, 22});
  make::Text("", "heading")
      .Named("Level")
      .FontSize(28)
      .Tint("panel")
      .Size(56, 40)
      .Center(0, 20)
      .Align(Place::Center)
      .Keep(view.levelText)
      .Build(button);
  make::Bar("Progress", "confirm")
      .Size(kWidth - 8, 28)
      .At(Place::Bottom, 0, 15)
      .Keep(view.expSlider)
      .Build(button);
  make::Text("", "hud small")
      .Named("Said")
      .FontSize(32)
      .Size(kWords, 44)
      .At(Place::Bottom, 0, 7)
      .Align(Place::Center)
      .OneLine(32)
      .Keep(view.progressionText)
      .Build(button);
  return view;
}

}  // namespace profile
