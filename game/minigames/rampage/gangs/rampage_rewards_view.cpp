#include "game/minigames/rampage/gangs/rampage_rewards_view.h"

#include "engine/content/content.h"
#include "engine/feedback/feedback.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/count_bar.h"
#include "game/core/screens/pieces/price_button_view.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/windows/page.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/state/modes/player_states.h"

namespace minigames {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::PagePlan;
using core::WordIDs;
using engine::Place;
using Align = engine::LayoutGroup::Align;

void RampageRewardsScreenView::Build(engine::Node& node) {
  auto& view = node.AddComponent<RampageRewardsScreenView>();
  node.AddComponent<engine::FeedbackPlayer>("rampage/ladder");
  auto reward = make::Column(12)
                    .Named("Reward")
                    .Across(Align::Center)
                    .Keep(view.Reward)
                    .With(make::Text(core::Ln::Get(WordIDs::rampage_leaves), "hud"),
                          pieces::RewardCard("RewardCard", 208).Keep(view.RewardCard),
                          make::Title("", "heading").Named("RewardTitle").Keep(view.RewardTitle));
  auto act = make::Column(20)
                 .Named("Act")
                 .Across(Align::End)
                 .At(Place::RightBottom, PagePlan::kEdge, PagePlan::kEdge)
                 .With(core::WithKey(pieces::WordButton("ShowRampage", WordIDs::rampage_show_way, "normal"),
                                     "Caller")
                           .Keep(view.NavigationButton),
                       pieces::ActButton("Continue").Keep(view.ContinueButton));
  pieces::Page("RampageRewards", {.player = state::PlayerPauseType::RampageRewardsScreen})
      .With(pieces::Sky(),
            pieces::Road("Levels", {.cardBelow = 0, .who = "items/bat"}, {})
                .Edge(Place::Top, 400, {0, PagePlan::kHead + 24, 0, 0})
                .Keep(view.Levels),
            make::Row(56)
                .At(Place::LeftBottom, PagePlan::kEdge, PagePlan::kEdge)
                .Across(Align::End)
                .With(reward, pieces::CountBar("Progress", "skull", "danger", 620).Keep(view.Progress)),
            act, pieces::Head(core::Ln::Get(WordIDs::app_rampage), view.CloseButton))
      .Build(node);
}
ENGINE_TEMPLATE("RampageRewardsScreen", RampageRewardsScreenView::Build);

}  // namespace minigames
