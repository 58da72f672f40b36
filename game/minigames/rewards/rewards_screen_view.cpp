/*
 * Lays out the screen in code and adds the rows that depend on the order. Build puts the view
 * component on the root, and the helpers above it store the nodes that are needed later in its
 * fields while they are built. AddOrderReward, AddPlusSign and AddLevel append to the containers
 * kept there, so Build must have run first. Pictures and lock colours are left to the caller.
 */
#include "game/minigames/rewards/rewards_screen_view.h"

#include "engine/content/content.h"
#include "engine/feedback/feedback.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/new_to_fingers.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/numbers.h"
#include "game/core/text/word_ids.h"
#include "game/ui/widgets/ribbon.h"

namespace minigames {

namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using Align = engine::LayoutGroup::Align;
using engine::Node;
using engine::Place;
using View = MiniGameRewardsScreenView;

// Between its side paddings the window has 1240 - 2 * 46 = 1148, which is exactly seven steps of
// 164. Change kWidth or kStepWidth alone, and a step is cut at the edge.
constexpr float kWidth = 1240, kStepWidth = 164, kCardHeight = 156, kNumberSize = 56, kScoreHeight = 32;
constexpr float kBarHeight = 20, kGap = 8, kRewardHeight = 216;

// The title starts at 200, where the mascot ends: 24 from the left and 176 wide.
make::Element Header(View& view) {
  return make::Element("Header")
      .Size(880, 112)
      .At(Place::Top, 0, -56)
      .With(ui::Ribbon(ui::RibbonColors::kSuccess, 32),
            make::Picture("Mascot", 176, 176).At(Place::LeftBottom, 24, 6).Keep(view.mascotImage),
            make::Title("", "shout")
                .Fill({200, 0, 48, 0})
                .Align(Place::Center)
                .OneLine(32)
                .Keep(view.professionTitleText));
}

make::Element Ladder(View& view) {
  // The bar runs through the middle of the number tags. Below it lie the score's 32, a gap of 8
  // and half of what a tag is taller than the bar, (56 - 20) / 2 = 18, together 58. Half a step,
  // 82, at the sides puts its ends at the centres of the first and last number.
  auto bar = make::Bar("Progress")
                 .Edge(Place::Bottom, kBarHeight,
                       {kStepWidth / 2, kScoreHeight + kGap + (kNumberSize - kBarHeight) / 2})
                 .Keep(view.progressSlider);
  auto steps = make::Row(0).With(bar, make::Row(0).Named("Levels").Keep(view.levelsContainer));
  // As high as one column of AddLevel: card 156, number 56, score 32 and two gaps of 8 make 260.
  return make::Scroll("Ladder", steps, true)
      .Height(kCardHeight + kNumberSize + kScoreHeight + 2 * kGap)
      .Keep(view.pageScrollRect);
}

make::Element Experience(View& view) {
  return make::Row(8)
      .Named("Experience")
      .Along(Align::Center)
      .With(make::Icon("star", 44).Tint("accent"),
            make::Text("", "number").Named("Xp").Keep(view.currentXpValueText))
      .Keep(view.currentXpValueContainer);
}

make::Element Buttons(View& view) {
  auto multiply =
      make::Button("Multiply", "", "advert", "film").Keep(view.multiplyButton).Do([&view](Node& button) {
        // The button makes its own label, so there is no element to keep, and the label is looked
        // up in the node.
        view.multiplyValueText = button.GetFirstBelow<engine::Label>(true);
      });
  auto go = pieces::WordButton("Continue", core::WordIDs::settings_continue, "primary").Width(400);
  return make::Row(32)
      .Named("Buttons")
      .Fill()
      .Along(Align::Center)
      .Component<core::NewToFingers>()
      .Keep(view.buttons)
      .With(multiply, core::WithKey(go, "AcceptCall").Keep(view.continueButton));
}

ENGINE_TEMPLATE(View::kTemplate, View::Build);

}  // namespace

// Can be called again when the level is unlocked: the lock is hidden and the reward gets the
// default colour back. The background is the caller's choice in both cases.
void MiniGameLevelRewardItemView::SetLocked(bool locked, engine::Color background) {
  _isLocked = locked;
  backgroundImage->color = background;
  rewardLockerImageGo->SetActive(locked);
  rewardImage->color = locked ? engine::Color::Hex(0x8C98B4) : engine::Color();
}

void View::Build(Node& root) {
  auto& view = root.AddComponent<View>();
  auto rewards = make::Row(16).Named("Rewards").Height(kRewardHeight).Along(Align::Center);
  auto close = make::IconButton("Close", "close", "danger").At(Place::RightTop, -24, -24);
  auto window = make::Panel("Window", "window").Width(kWidth).Center(0, -32).Pad({46, 88, 46, 32}).Gap(20);
  window.With(Header(view), rewards.Keep(view.orderRewardsContainer), Experience(view), Ladder(view),
              make::Element("Footer").Height(core::ScreenPlan::kTouchSize).With(Buttons(view)),
              close.Keep(view.closeButton));
  make::Screen("OrderRewards", core::CanvasOrder::kWindows)
      .Component<engine::CanvasGroup>()
      .Component<core::FreesCursor>()
      .Keep(view.canvasGroup)
      .With(make::Shade(), window)
      .Build(root);

  auto sound = [&root](const char* key) { return &root.AddComponent<engine::FeedbackPlayer>(key); };
  view.screenShowFeedback = sound("ui/mission_won");
  view.orderShowFeedback = sound("ui/cash");
  view.slideFeedback = sound("ui/wipe_in");
  view.sliderCountFeedback = sound("jobs/counting");
  view.unlockFeedback = sound("jobs/level");
}

View::MiniGameOrderRewardItemView View::AddOrderReward(const std::string& title, int count) {
  MiniGameOrderRewardItemView item;
  // Keep fills item while Build runs, so the card has to be built before item is returned. The
  // outer element holds a fixed place in the row, and the plate inside it is handed out as
  // content.
  auto card = pieces::Plate("Content", "well").Fill().Pad(16).Gap(4).Across(Align::Center).Keep(item.content);
  card.With(make::Text(title, "muted").OneLine(18), make::Picture("Icon", 88, 88).Keep(item.iconImage),
            make::Text(core::Number(count), "number").Named("Value"));
  make::Element("Reward").Size(208, kRewardHeight).With(card).Build(*orderRewardsContainer);
  return item;
}

Node& View::AddPlusSign() {
  engine::Ref<Node> sign;
  make::Element("Plus")
      .Size(48, kRewardHeight)
      .With(make::Icon("plus", 48).Tint("accent").Center().Keep(sign))
      .Build(*orderRewardsContainer);
  return *sign;
}

MiniGameLevelRewardItemView* View::AddLevel(int level, int score) {
  auto card =
      pieces::Plate("Card", "card").Size(kStepWidth - 16, kCardHeight).Pad(8).Gap(0).Across(Align::Center);
  card.With(make::Icon("money", 100).Named("Reward"), make::Text("", "card title").Named("Multiplier"),
            make::Icon("lock", 32).Named("Lock").At(Place::RightTop, 6, 6));
  // The parts are found by the names given above, so a name changed there must be changed here
  // too.
  card.Do([](Node& node) {
    auto& item = node.AddComponent<MiniGameLevelRewardItemView>();
    item.backgroundImage = node.Require<engine::Image>();
    item.rewardImage = node.Find("Reward")->Require<engine::Image>();
    item.multiplierText = node.Find("Multiplier")->Require<engine::Label>();
    item.rewardLockerImageGo = node.Find("Lock");
  });
  auto number = pieces::Plate("Number", "tag").Size(kNumberSize, kNumberSize);
  number.With(make::Text(std::to_string(level), "card title").Fill().Align(Place::Center));
  // Level 1 gets an empty space as high as a card, which keeps its number in line with the others.
  // Its card is not built, so no item component exists and the search at the end returns null. The
  // score is only printed: xp stays 0 until the caller sets it.
  bool isFirst = level == 1;
  return make::Column(kGap)
      .Named("Level" + std::to_string(level))
      .Width(kStepWidth)
      .Across(Align::Center)
      .With(isFirst ? make::Space(kCardHeight) : card, number,
            make::Text(isFirst ? "" : core::Number(score), "small").Named("Score").Height(kScoreHeight))
      .Build(*levelsContainer)
      .GetFirstBelow<MiniGameLevelRewardItemView>(true);
}

}  // namespace minigames
