/*
 * Lays out the upgrades screen and registers it as a template. Build first adds the view
 * component, then describes the two pages, the tabs and the head, whose Keep calls tie the made
 * widgets to the fields of the view. Both pages start hidden, and the presenter shows one of them.
 * Tabs and icons come from the progression provider, so the provider container must exist before
 * the template is built.
 */
#include "game/pets/upgrades/progression_screen_view.h"

#include "engine/content/content.h"
#include "engine/feedback/feedback.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/count_bar.h"
#include "game/core/screens/pieces/road.h"
#include "game/core/screens/windows/page.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/pets/upgrades/upgrade_page_plan.h"
#include "game/state/modes/player_states.h"
#include "game/ui/preview/preview_page.h"
#include "game/ui/widgets/balances.h"

namespace pets {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::PagePlan;
using core::WordIDs;
using engine::Node;
using engine::Place;
using Align = engine::LayoutGroup::Align;

// The rows for the trees and the earnings are made without children; only their nodes are kept, as
// places to fill later.
static make::Element HubPage(ProgressionHubView& view) {
  // The field is taken by reference, since it is the view's own member that has to receive the
  // node, not a copy of it.
  auto row = [](const char* name, engine::Ref<Node>& field) { return make::Row(20).Named(name).Keep(field); };
  return make::Layer("Hub").Hidden().Keep(view.page).With(
      pieces::Sky(),
      make::Column(28)
          .Fill({PagePlan::kBesideTabs, PagePlan::kHead, PagePlan::kEdge, PagePlan::kEdge})
          .Along(Align::Center)
          .Across(Align::Center)
          .With(pieces::Word(WordIDs::upgrades_tokens_today, "hud"),
                pieces::CountBar("Goal", "token", "confirm", 720, 52).Keep(view.TokensGoal),
                row("Trees", view.ProgressionsTransform), make::Space(12),
                pieces::Word(WordIDs::upgrades_earn_more, "hud"), row("Earnings", view.EarningsTransform)));
}

// Name and step text start empty, and the road and the column of variants get no entries here. The
// upgrade button and the earn button are both laid out; which of them applies is not decided here.
static make::Element UpgradePage(ProgressionUpgradeView& view) {
  auto about = make::Column(14)
                   .Named("About")
                   .Width(PagePlan::kAct)
                   .At(Place::RightBottom, PagePlan::kEdge, UpgradePagePlan::kAboveRoad)
                   .Across(Align::Start)
                   .With(make::Title("", "shout").Named("Name").OneLine(36).Keep(view.Name),
                         make::Text("", "hud small").Named("Step").Width(PagePlan::kAct).Keep(view.Step),
                         pieces::ActButton("Upgrade").Keep(view.Action),
                         pieces::WordButton("Earn", WordIDs::upgrades_earn_more, "normal", "token")
                             .Size(PagePlan::kAct, 104)
                             .Keep(view.EarnButton));
  return make::Layer("Upgrades")
      .Hidden()
      .Keep(view.page)
      .With(ui::PreviewPage::Stage(*core::ProviderContainer::Instance->PreviewProvider,
                                   UpgradePagePlan::kTaken),
            pieces::Road("Road",
                         {.step = 240,
                          .cardAbove = UpgradePagePlan::kStep,
                          .cardBelow = 0,
                          .above = 16,
                          .width = 60,
                          .ground = 400},
                         nullptr)
                .Edge(Place::Bottom, UpgradePagePlan::kRoad)
                .Keep(view.Road),
            make::Column(10)
                .Named("Variants")
                .At(Place::LeftTop, PagePlan::kBesideTabs, PagePlan::kHead)
                .Keep(view.ItemsTransform),
            about);
}

void ProgressionScreenView::Build(Node& node) {
  const auto& progression = *core::ProviderContainer::Instance->ProgressionProvider;
  const ProgressionServiceData& data = progression.GetData();
  // Added before the layout is described, because the pages take references to its fields.
  auto& view = node.AddComponent<ProgressionScreenView>();
  // The order is a contract with the presenter, which reads index 0 as the hub and subtracts 1
  // from the others to find the tree.
  std::vector<pieces::Tab> tabs{{"HubTab", data.HubTabTitle, "token"}};
  for (const ProgressionData* tree : progression.GetTypes())
    tabs.push_back({std::string(engine::NameOf(tree->Type)) + "Tab", tree->Name, "pet"});
  auto balance =
      make::Row(24)
          .Across(Align::Center)
          .With(make::IconButton("BuyTokens", "plus", "primary").Size(104, 104).Keep(view.PurchaseButton),
                ui::Balances({ui::BalanceOf::Tokens}));
  pieces::Page("Progression", {.player = state::PlayerPauseType::Shop})
      .With(UpgradePage(view.Upgrade), HubPage(view.Hub),
            pieces::PageTabs(pieces::Tabs("Tabs", tabs, true).Keep(view.Tabs)),
            pieces::Head(core::Ln::Get(WordIDs::progression_menu_title), view.CloseButton, balance))
      .Build(node);
  // Runs after Build, when view.Tabs points at the finished bar. Tree 0 takes child 1, so the
  // hub's tab at child 0 keeps its token icon. Each tab must have a descendant named Icon, as the
  // result of Find is used without a test.
  for (int i = 0; i < int(progression.GetTypes().size()); ++i) {
    Node& tab = view.Tabs->GetNode().Child(i + 1);
    tab.Find("Icon")->Require<engine::Image>().SetSprite(progression.GetTypes()[size_t(i)]->Icon);
  }
  // Four players of one type sit on the same node, so they are told apart by these fields and not
  // by looking up the component.
  view.ConfirmFeedback = node.AddComponent<engine::FeedbackPlayer>("ui/success");
  view.DeficitFeedback = node.AddComponent<engine::FeedbackPlayer>("ui/failure");
  view.PartFeedback = node.AddComponent<engine::FeedbackPlayer>("ui/part");
  view.DoneFeedback = node.AddComponent<engine::FeedbackPlayer>("ui/model_done");
}
// The presenter's constructor asks the object pool for the template by this same name.
ENGINE_TEMPLATE(ProgressionScreenView::kTemplate, ProgressionScreenView::Build);

}  // namespace pets
