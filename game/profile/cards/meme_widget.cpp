/*
 * Builds a hidden pill with an icon and a time label, and lets the hint controller's events drive
 * it: each time update shows it and rewrites the label, and the hide event puts it away.
 */
#include "game/profile/cards/meme_widget.h"

#include "game/core/screens/pieces.h"
#include "game/core/text/strings.h"
#include "game/profile/cards/memes_hint_controller.h"

namespace profile {

namespace make = engine::make;

make::Element MemeWidget::Make() {
  return core::pieces::Plate("CardHint", "pill")
      .Pad({12, 6, 20, 6})
      .With(
          make::Row(8).With(make::Icon("cards/card_lost_sock", 40), make::Text("", "message").Named("Time")))
      .Component<MemeWidget>()
      .Do([](engine::Node& node) {
        // Kept here, so that the listener needn't search the tree by name at each update.
        node.Require<MemeWidget>()._timerText = node.FindBelow("Time")->Require<engine::Label>();
      })
      .Hidden();
}

void MemeWidget::AddListeners() {
  // A hint without an end needs no clock: the map shows it.
  _listening.Add(_hints->OnHintTimeUpdatedEvent, [this](float seconds) {
    GetNode().SetActive(true);
    _timerText->SetText(core::Strings::GetRemainingTimeMS(seconds));
  });
  _listening.Add(_hints->OnHintHideEvent, [this] { GetNode().SetActive(false); });
}

}  // namespace profile
