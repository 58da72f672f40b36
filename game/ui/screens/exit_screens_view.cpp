// How the screens of hospital and prison are built, and how they join the scene.

#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/new_to_fingers.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/word_ids.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/ui/animation/shows.h"
#include "game/ui/screens/exit_screens.h"
#include "game/ui/screens/screen_row.h"
#include "game/ui/widgets/amount_text_observers.h"

namespace ui {
namespace {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::WordIDs;
using Align = engine::LayoutGroup::Align;
using core::WithKey;

// One way out: what it is, what it costs, and its button.
make::Element Option(WordIDs title, const make::Element& cost, const make::Element& button) {
  return make::Panel("Option", "well")
      .MinSize(400, 0)
      .Grow()
      .Pad(20)
      .Gap(8)
      .With(pieces::Word(title, "card title").Align(engine::Place::Center).OneLine(18),
            make::Element(cost).Height(72).Along(Align::Center), button);
}

make::Element Cost(const char* icon, const char* color, WordIDs words) {
  return make::Row(12).With(make::Icon(icon, 44).Tint(color), pieces::Word(words, "small"));
}

template <class Screen>
void InitExit(scene::GamePlayHandler& game, Screen& self) {
  self.Init({*game.PlayerMachine, *game.InventoryMachine, *game.PaycheckHandler, *game.EventMachine});
}
const ScreenRow<HospitalScreen> hospital("HospitalScreen", InitExit<HospitalScreen>);
const ScreenRow<PrisonScreen> prison("PrisonScreen", InitExit<PrisonScreen>);

}  // namespace

HospitalScreen& HospitalScreen::Build(engine::Node& node) {
  auto& self = node.AddComponent<HospitalScreen>();
  self.BuildView({"hud/cross", "danger", WordIDs::place_hospital, WordIDs::exit_hospital_fee});
  return self;
}

PrisonScreen& PrisonScreen::Build(engine::Node& node) {
  auto& self = node.AddComponent<PrisonScreen>();
  self.BuildView({"hud/handcuffs", "police", WordIDs::place_prison, WordIDs::exit_prison_fee});
  return self;
}

void ExitScreen::BuildView(const Look& look) {
  GetNode().SetActive(false);
  auto balance =
      pieces::Plate("Balance", "pill")
          .Pad({16, 4, 24, 4})
          .With(make::Row(12).With(
              make::Icon("money", 56),
              make::Text("", "number").Component<ItemAmountTextObserver>().Keep(_moneyObservable)));
  auto header = make::Row(20).With(pieces::Badge(look.icon, look.color, 72),
                                   pieces::Word(look.title, "title").OneLine(), make::Space(), balance);
  auto payment = Option(
      look.fee,
      make::Row(12).With(make::Icon("money", 72), make::Text("", "title").Named("Price").Keep(_priceText)),
      WithKey(pieces::WordButton("Pay", WordIDs::exit_pay, "confirm").OnClick(this, &ExitScreen::OnPayment),
              "AcceptCall"));
  auto escape = Option(WordIDs::exit_escape_title, Cost("heart", "danger", WordIDs::exit_escape_cost),
                       WithKey(pieces::WordButton("Escape", WordIDs::exit_escape, "primary", "run")
                                   .OnClick(this, &ExitScreen::OnEscape),
                               "RejectCall"));
  auto superpower = Option(WordIDs::exit_superpower, Cost("shield", "accent", WordIDs::exit_superpower_gain),
                           pieces::WordButton("Superpower", WordIDs::free, "advert", "film")
                               .OnClick(this, &ExitScreen::OnSuperpower));
  make::Screen("WayOut", core::CanvasOrder::kRespawn)
      .Component<core::FreesCursor>()
      .Component<core::NewToFingers>()
      .With(make::Panel("Window", "window")
                .At(engine::Place::Bottom, 0, 40)
                .MinSize(640, 0)
                .Pad(24)
                .Gap(16)
                .Keep(_window)
                .With(header, make::Row().With(payment, escape.Keep(_escapeContainer),
                                               superpower.Keep(_superpowerContainer))))
      .Build(GetNode());
  _priceColorRunnable = shows::Flash(*_priceText, engine::TheLook().ColorOf("danger"));
}

}  // namespace ui
