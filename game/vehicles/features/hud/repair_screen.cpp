/*
 * Offers to repair the vehicle, for money or for an advert, on a strip that pops in and fades out.
 * The owner creates it, sets the prices and calls Show and Hide; clicks go out as events, and
 * nothing here pays or repairs. The two animations work on the same strip, so each is stopped
 * before the other starts. The end of the fade switches the screen off and reports it closed.
 */
#include "game/vehicles/features/hud/repair_screen.h"

#include "engine/ui/canvas.h"
#include "engine/ui/finger_rules.h"
#include "game/core/screens/new_to_fingers.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/top_message.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/scene/payments/payment.h"
#include "game/ui/animation/shows.h"

namespace vehicles {

namespace make = engine::make;
namespace pieces = core::pieces;
using engine::Node;

RepairScreen& RepairScreen::Create() {
  Node& node = Node::Build("RepairScreen", nullptr, [](Node& root) {
    root.SetActive(false);
    root.AddComponent<RepairScreen>().Build();
  });
  return node.Require<RepairScreen>();
}

void RepairScreen::Build() {
  // The button is made with an empty text. Its label is looked up while it is built, so that
  // InitPrices can write the price into it.
  auto pay =
      make::Button("Repair", "", "confirm")
          .OnClick(this, [this] { OnSimpleButtonClicked(); })
          .Do([this](Node& button) { _repairSimplePrice = button.GetFirstBelow<engine::Label>(true); });
  auto watch = pieces::WordButton("RepairForFree", core::WordIDs::free, "primary", "film")
                   .OnClick(this, [this] { OnDiscountButtonClicked(); })
                   .Component<engine::PressedAtRest>()
                   .Keep(_repairDiscountButton);
  engine::Ref<Node> strip;
  make::Screen("Repair offer", core::CanvasOrder::kMenus)
      .Component<engine::CanvasGroup>()
      .Keep(_look)
      .With(
          core::ScreenPlan::kRepair(pieces::Plate("Strip", "panel"))
              .Pad({16, 12})
              .Component<core::KeepsMessagesLeft>()
              .Component<core::NewToFingers>()
              .With(make::Row(12)
                        .Across(engine::LayoutGroup::Align::Center)
                        .With(pieces::Badge("driving/wrench", "danger", 72),
                              pieces::Word(core::WordIDs::vehicle_repair, "heading").FontSize(34).OneLine(28),
                              core::WithKey(pay, "Repair"), watch))
              .Keep(strip))
      .Build(GetNode());
  _repairingShow = ui::shows::PopIn(*strip);
  _repairingHide = ui::shows::FadeOut(*strip);
  // The node is off before OnClosed goes out, so a listener that switches it on again is not
  // overruled here.
  _repairingHide->Events().onComplete.Add(this, [this] {
    GetNode().SetActive(false);
    OnClosed();
  });
}

void RepairScreen::InitPrices(const scene::Prices& prices) {
  _repairSimplePrice->SetText(core::Strings::FormatMoney(prices.SimplePrice));
  SetDiscountAvailable(prices.HasDiscount);
}

void RepairScreen::SetDiscountAvailable(bool available) { _repairDiscountButton->SetActive(available); }

// It would stick out from behind a window that leaves the street in sight, as that of a race.
void RepairScreen::OnUpdate() { _look->alpha = core::IsGameCovered() ? 0 : 1; }

void RepairScreen::Show() {
  // A fade that ran on would switch the node off at its end, under a strip that has just been
  // asked for.
  _repairingHide->Stop();
  ui::AniShorts::Restart(*_repairingShow);
}

// Returns while the strip is still fading; wait for OnClosed to know that it has gone.
void RepairScreen::Hide() {
  _repairingShow->Stop();
  ui::AniShorts::Restart(*_repairingHide);
}

}  // namespace vehicles
