/*
 * Builds the money and token row, the card of a new order and a small icon with text. Each Make
 * assembles the elements and attaches its widget; the first two also look up the parts that their
 * setters fill later. The order card contains a rewards row and passes its amounts on to it.
 */
#include "game/ui/widgets/reward_widgets.h"

#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/text/strings.h"

namespace ui {

namespace make = engine::make;
using engine::Node;

make::Element SimpleRewardsWidget::Make(float fontSize) {
  // The name given to a half is the one by which the row finds its container below.
  auto amount = [=](const char* name, const char* icon, const char* color) {
    return make::Row(8).Named(name).With(make::Icon(icon, fontSize * 1.4f),
                                         make::Text("", "hud").FontSize(fontSize).Tint(color));
  };
  return make::Row(32)
      .Named("Rewards")
      .With(amount("Money", "money", "money"), amount("Tokens", "token", "text"))
      .Do([](Node& node) {
        auto& widget = node.AddComponent<SimpleRewardsWidget>();
        widget._money.container = node.Find("Money");
        widget._tokens.container = node.Find("Tokens");
      });
}

void SimpleRewardsWidget::Amount::Set(int value) {
  // The whole half goes, icon included, for zero and for negative amounts. A later positive amount
  // brings it back, even after HideRewardMoney or HideRewardToken.
  container->SetActive(value > 0);
  container->GetFirstBelow<engine::Label>(true)->SetText(core::Strings::GetPositiveSignedCount(value));
}

make::Element StartOrderInfoWidget::Make() {
  auto words = make::Column(8).Grow().With(make::Title("", "heading").OneLine(24),
                                           make::Text("", "small").Named("Description"),
                                           SimpleRewardsWidget::Make(32));
  return core::pieces::Plate("Order", "panel")
      .Width(640)
      .Pad(24)
      .With(make::Row(24).With(make::Picture("Picture", 112, 112), words))
      .Do([](Node& node) {
        auto& widget = node.AddComponent<StartOrderInfoWidget>();
        widget._iconImage = node.FindBelow("Picture")->Require<engine::Image>();
        widget._titleText = node.FindBelow("Title")->Require<engine::Label>();
        widget._descriptionText = node.FindBelow("Description")->Require<engine::Label>();
        widget._rewards = node.GetFirstBelow<SimpleRewardsWidget>(true);
      });
}

void StartOrderInfoWidget::OnEnabled() {
  auto& box = GetNode().Require<engine::Box>();
  // The wide value repeats the width in Make, so a card enabled again on a wide screen regains it.
  // The height is kept. A change of screen shape while the card is open waits for the next
  // enabling.
  box.SetSize({core::IsNarrowScreen() ? 540.0f : 640, box.Size().y});
}

make::Element IconTextWidget::Make(const std::string& icon) {
  // The label starts empty; SetText fills the first one found below this row.
  return make::Row(8).With(make::Icon(icon, 48), make::Text("", "number")).Component<IconTextWidget>();
}

}  // namespace ui
