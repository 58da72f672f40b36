#include "game/profile/leveling/profile_leveling_rewards_screen_view.h"

#include "engine/content/content.h"
#include "engine/feedback/feedback.h"
#include "engine/ui/make.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/count_bar.h"
#include "game/core/screens/pieces/road.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/windows/page.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/state/modes/player_states.h"
#include "game/ui/widgets/balances.h"

namespace profile {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::PagePlan;
using core::WordIDs;
using engine::Place;
using Align = engine::LayoutGroup::Align;
using View = ProfileLevelingRewardsScreenView;

const engine::Color kSand = engine::Color::Hex(0xF0DDA8);

// The next big reward; a press leads to it.
make::Element Focus(View& view) {
  auto words = make::Column(4)
                   .Across(Align::Start)
                   .With(make::Text("", "hud small").Named("Level").Keep(view.focusLevel),
                         make::Text("", "hud").Named("Name").Width(280).OneLine(24).Keep(view.focusName));
  return make::Button("Focus", "", "hud")
      .Size(480, 144)
      .Pad({20, 8})
      .With(make::Row(20)
                .Fill({20, 8})
                .Along(Align::Start)
                .With(make::Picture("Icon", 112, 112).Keep(view.focusImage), words))
      .Keep(view.focusButton);
}

make::Element Rules(View& view) {
  return make::Layer("Info")
      .With(make::Shade(), pieces::Window("Rules", WordIDs::levels_rules, 1000, view.closeInfoButton)
                               .With(make::Column(12).Named("List").Keep(view.rules)))
      .Hidden()
      .Keep(view.info);
}

}  // namespace

void View::Build(engine::Node& node) {
  auto& view = node.AddComponent<View>();
  node.AddComponent<engine::FeedbackPlayer>("profile/level_up");
  auto fill = [&view](core::RoadStop& stop) { view.OnFillStop(stop); };
  constexpr float kRoadTop = PagePlan::kHead + 80, kRoadHeight = 420;
  auto sand = make::Picture("Sand", 0, 0).Fill({-400, kRoadTop + kRoadHeight - 24, -400, -400}).Tint(kSand);
  auto main = make::Layer("Main").Component<engine::CanvasGroup>().Keep(view.main);
  main.With(sand,
            pieces::Road("Levels", {.cardBelow = 0, .above = 112}, fill)
                .Edge(Place::Top, kRoadHeight, {0, kRoadTop, 0, 0})
                .Keep(view.road),
            pieces::Head(core::Ln::Get(WordIDs::levels_title), view.closeButton,
                         ui::Balances({ui::BalanceOf::Money, ui::BalanceOf::Tokens})),
            make::Row(24)
                .Named("Exp")
                .At(Place::LeftBottom, PagePlan::kEdge + 8, PagePlan::kEdge + 16)
                .With(pieces::CountBar("Progress", "star", "confirm", 480).Keep(view.exp),
                      make::IconButton("Rules", "info", "hud").Keep(view.infoButton),
                      make::IconButton("Shop", "cart", "hud").Keep(view.shopBalanceButton)),
            Focus(view).At(Place::RightBottom, PagePlan::kEdge, PagePlan::kEdge));
  pieces::Page("LevelRewards", {.player = state::PlayerPauseType::Shop})
      .With(pieces::Sky(), main, Rules(view))
      .Build(node);
  view.closeInfoButton->GetNode().AddComponent<core::PressedByKey>(std::string("Menu"));
}

void View::ShowRules(bool show) {
  info->SetActive(show);
  main->SetInteractable(!show);
}
ENGINE_TEMPLATE("ProfileLevelingRewardsScreen", View::Build);

engine::Image& View::AddRule(const std::string& description, const std::string& value) {
  auto& line = make::Row(24)
                   .Along(Align::Center)
                   .With(make::Picture("Icon", 56, 56), make::Text(description, "text").Grow(),
                         make::Text(value, "number").Tint("accent"))
                   .Build(*rules);
  return line.Find("Icon")->Require<engine::Image>();
}

}  // namespace profile
