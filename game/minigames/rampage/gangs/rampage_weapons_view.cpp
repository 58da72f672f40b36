#include "game/minigames/rampage/gangs/rampage_weapons_view.h"

#include "engine/content/content.h"
#include "game/core/screens/new_to_fingers.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/price_button_view.h"
#include "game/core/screens/pieces/reward_card.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/windows/page.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/state/modes/player_states.h"
#include "game/ui/widgets/balances.h"

namespace minigames {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::PagePlan;
using core::WordIDs;
using engine::Place;
using Align = engine::LayoutGroup::Align;

static make::Element Offer(const char* name, const char* key, RampageWeaponsScreenView::Tile& tile) {
  return make::Column(20)
      .Named(name)
      .Across(Align::Center)
      .Keep(tile.root)
      .With(make::Title("", "heading")
                .Named("Title")
                .Width(400)
                .Align(Place::Center)
                .OneLine(26)
                .Keep(tile.title),
            pieces::RewardCard("Card", 280).Keep(tile.card),
            core::WithKey(pieces::PriceButton(std::string(name) + "Button"), key).Keep(tile.button));
}

void RampageWeaponsScreenView::Build(engine::Node& node) {
  auto& view = node.AddComponent<RampageWeaponsScreenView>();
  auto offers =
      make::Row(48).Center().Along(Align::Center).Across(Align::End).Component<core::NewToFingers>();
  offers.With(Offer("BuyWeapon", "AcceptCall", view.soft), Offer("RentWeapon", "Choice1", view.reward),
              Offer("SuperPower", "Choice2", view.power));
  auto packs = make::Column(28)
                   .Named("Packs")
                   .Center()
                   .Across(Align::Center)
                   .Hidden()
                   .Keep(view.PurchasePage.root)
                   .With(make::Title(core::Ln::Get(WordIDs::rampage_too_dear), "heading"),
                         make::Row(24).Named("Products").Keep(view.PurchasePage.ProductsTransform),
                         pieces::WordButton("PacksBack", WordIDs::button_close, "normal")
                             .Component<core::PressedByKey>(std::string("Menu"))
                             .Keep(view.PurchasePage.CloseButton));
  pieces::Page("RampageWeapons", {.player = state::PlayerPauseType::RampageWeaponsScreen, .time = true})
      .With(pieces::Sky(), make::Layer("Weapons").Keep(view.weaponsPage).With(offers), packs,
            pieces::Head(core::Ln::Get(WordIDs::rampage_get_ready), view.CloseButton,
                         ui::Balances({ui::BalanceOf::Money})))
      .Build(node);
}
ENGINE_TEMPLATE("RampageWeaponsScreen", RampageWeaponsScreenView::Build);

}  // namespace minigames
