#pragma once
// The screen of the upgrades: tabs at the left, and two pages of which one is shown. The thing turns in the middle, its
// steps lie on a road, the next one is bought with the right thumb.

#include "engine/ui/make.h"
#include "game/core/screens/windows/base_screen_view.h"

namespace core {
class CountBarView;
class PriceButtonView;
class RoadView;
class TabBar;
}  // namespace core
namespace engine {
class FeedbackPlayer;
}

namespace pets {

// Today's tokens, the trees, and the ways to earn more.
struct ProgressionHubView {
  engine::Ref<engine::Node> page, ProgressionsTransform, EarningsTransform;
  engine::Ref<core::CountBarView> TokensGoal;
};

// The variants of one tree, and the steps of the chosen one.
struct ProgressionUpgradeView {
  engine::Ref<engine::Node> page, ItemsTransform;
  engine::Ref<engine::Label> Name, Step;
  engine::Ref<core::RoadView> Road;
  engine::Ref<core::PriceButtonView> Action;
  engine::Ref<engine::Button> EarnButton;
};

class ProgressionScreenView : public core::BaseScreenView {
 public:
  static constexpr const char* kTemplate = "ui/progression_screen";
  static void Build(engine::Node& node);

  engine::Ref<engine::Button> CloseButton, PurchaseButton;
  engine::Ref<core::TabBar> Tabs;  // the first one is the hub's, then one for each tree
  ProgressionHubView Hub;
  ProgressionUpgradeView Upgrade;
  engine::Ref<engine::FeedbackPlayer> ConfirmFeedback, DeficitFeedback;
  engine::Ref<engine::FeedbackPlayer> PartFeedback, DoneFeedback;  // of what is built part by part
};

}  // namespace pets
