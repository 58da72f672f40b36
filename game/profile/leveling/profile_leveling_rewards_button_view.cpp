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
  auto& star = *button.Find("Icon");
  star.Require<engine::Image>().color = engine::TheLook().ColorOf("accent");
  star.Require<engine::Box>().SetSize({76, 76});
  star.Require<engine::Box>().SetPosition({0, 8});
  make::Text("", "heading")
      .Named("Level")
      .FontSize(30)
      .Tint("panel")
      .Size(56, 40)
      .Center(0, 6)
      .Align(Place::Center)
      .Keep(view.levelText)
      .Build(button);
  make::Bar("Progress", "confirm").Size(72, 10).At(Place::Bottom, 0, 12).Keep(view.expSlider).Build(button);
  return view;
}

}  // namespace profile
