#include "game/world/interactables/pickups/receive_screen.h"

#include <utility>

#include "engine/content/content.h"
#include "engine/feedback/feedback.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/word_ids.h"
#include "game/ui/animation/shows.h"
#include "game/ui/widgets/ribbon.h"

namespace world {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::WordIDs;
using engine::FeedbackPlayer;
using engine::Node;
using engine::Place;
using Align = engine::LayoutGroup::Align;

void FunGunsContentItem::OnEnabled() { button->OnClick.Add(this, &FunGunsContentItem::OnClick); }
void FunGunsContentItem::OnDisabled() {
  if (button) button->OnClick.Remove(this, &FunGunsContentItem::OnClick);
}

void FunGunsContentItem::OnClick() {
  if (_item) OnClickEvent(*this);
}

void FunGunsContentItem::SetSelected(bool selected) {
  if (std::exchange(_isSelected, selected) == selected) return;
  (selected ? deselectedState : selectedState)->Stop();
  (selected ? selectedState : deselectedState)->Run();
}

static void BuildCard(Node& node) {
  pieces::ItemCard("Card", 208, 288).BuildOn(node);
  auto& look = node.Require<core::ItemCardView>();
  auto& card = node.AddComponent<FunGunsContentItem>();
  card.button = look.button;
  card.background = look.backdrop;
  card.icon = look.icon;
  card.title = look.title;
  card.counter = look.note;
  card.counterContainer = look.note->GetNode();
  card.rays = ui::Rays(190, engine::Color::Hex(0xFFF3D0)).Center().Build(look.backdrop->GetNode());
  card.rays->SetSiblingIndex(0);
  look.frame->SetActive(true);
  card.selectedState = ui::shows::FadeIn(*look.frame);
  card.deselectedState = ui::shows::FadeOut(*look.frame);
  card.deselectedState->SetFinishState();
}
ENGINE_TEMPLATE("ui/fun_guns_card", BuildCard);

InteractivePickupReceiveScreen& InteractivePickupReceiveScreen::Build(Node& node) {
  node.SetActive(false);
  node.AddComponent<core::FreesCursor>();
  auto& purchases = node.AddComponent<FunGunsPurchasesScreen>();
  auto popIn = [](Node& window) { window.AddComponent<ui::AniAutoPlayer>(ui::shows::PopIn(window)); };
  make::Screen("ChestScreen", core::CanvasOrder::kWindows)
      .With(
          make::Shade(),
          make::Panel("Window", "window")
              .Center()
              .Pad(32)
              .Gap(32)
              .Across(Align::Center)
              .With(pieces::Word(WordIDs::chest_fun_guns, "title"),
                    make::Row().Named("Cards").Keep(purchases.list),
                    core::WithKey(
                        pieces::WordButton("Take", WordIDs::button_take, "primary", "check").MinSize(400, 0),
                        "AcceptCall")
                        .Keep(purchases.takeButton))
              .Do(popIn))
      .Build(node);

  auto& self = node.AddComponent<InteractivePickupReceiveScreen>();
  self._clickFeedback = node.AddComponent<FeedbackPlayer>("ui/stunt_tick");
  self._purchaseFeedback = node.AddComponent<FeedbackPlayer>("ui/cash");
  self._deficitFeedback = node.AddComponent<FeedbackPlayer>("ui/failure");
  self._confirmFeedback = node.AddComponent<FeedbackPlayer>("ui/success");
  return self;
}

void InteractivePickupReceiveScreen::PlayClickFeedback() { _clickFeedback->PlayFeedbacks(); }
void InteractivePickupReceiveScreen::PlayPurchaseFeedback() { _purchaseFeedback->PlayFeedbacks(); }
void InteractivePickupReceiveScreen::PlayDeficitFeedback() { _deficitFeedback->PlayFeedbacks(); }
void InteractivePickupReceiveScreen::PlayConfirmFeedback() { _confirmFeedback->PlayFeedbacks(); }

}  // namespace world
