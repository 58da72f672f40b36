// The view of both screens at a podium: what is not covered belongs to the dream.

#include <cmath>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/make.h"
#include "engine/ui/ui.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/item_card_view.h"
#include "game/core/screens/pieces/price_button_view.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/text/word_ids.h"
#include "game/machines/dreams/inspection/dream_screen.h"
#include "game/state/inventory/items.h"
#include "game/ui/preview/unite_swipe_controller.h"
#include "game/ui/widgets/balances.h"

namespace machines {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::WordIDs;
using engine::Place;

// In canvas units, not pixels. kActWidth is both the column beside the cards and the button in it,
// and CardWidth takes it off the shelf.
constexpr float kPanelHeight = 300, kMargin = 24, kActWidth = 416;
constexpr float kCardHeight = 208, kCardWidth = 192, kCardGap = 12;

// As wide as it takes for whole cards to fill the shelf: a price that is cut off would be a riddle.
static float CardWidth() {
  // Dividing by the canvas scale turns the screen's pixels into the units of the constants above.
  const float screen = engine::TheUi().ScreenSize().x / engine::Canvas::Scale();
  // Three margins: one at either side of the panel and one between the cards and the column.
  const float shelf = screen - kActWidth - 3 * kMargin;
  // One gap more than there are makes every card cost its width plus a gap. A screen of 1920
  // leaves a shelf of 1432: 1444 / 204 is 7.07, so 7 cards fit, and 1444 / 7 - 12 makes each about
  // 194.3 wide. Cards grow from 192 and do not shrink below it; the shelf must have room for at
  // least one.
  return (shelf + kCardGap) / std::floor((shelf + kCardGap) / (kCardWidth + kCardGap)) - kCardGap;
}

// The name comes from the part of the key after the last slash, so items/sundae becomes
// Card:sundae, and the street tests tap cards by that name. A key without a slash is used whole.
core::ItemCardView& DreamMachineScreenView::AddCard(const state::ItemObject& vehicle, engine::Color color) {
  engine::Ref<core::ItemCardView> card;
  const std::string name = "Card:" + vehicle.Key().substr(vehicle.Key().rfind('/') + 1);
  pieces::ShelfCard(name, CardWidth(), kCardHeight).Keep(card).Build(*content);
  card->SetColor(color);
  _icons.Bind(card->icon, vehicle.Icon());
  return *card;
}

void DreamMachineScreenView::ClearCards() {
  for (auto& child : content->Children()) child->Destroy();
}

// A hidden panel covers nothing, and a screen without a height yet also gives 0 instead of a
// division by zero. A panel of 300 on a screen of 1200 gives 0.25, which the session gets each
// frame.
float DreamMachineScreenView::PanelScreenFraction() const {
  const float all = GetNode().Require<engine::Box>().ActualSize().y;
  return panel->GetNode().IsActive() && all > 0 ? engine::Clamp01(panel->ActualSize().y / all) : 0;
}

// The Keep calls fill the view's references while the tree is built, so the component has to be on
// the node first. The Menu key presses Close, and the screen later asks PressedByKey which of the
// two it was. The text for an empty shelf lies in the same panel as the cards.
static void BuildView(engine::Node& node, const char* name) {
  auto& view = node.AddComponent<DreamMachineScreenView>();
  make::Screen(name, core::CanvasOrder::kWindows)
      .Component<core::TakesMenuKey>()
      .With(make::Layer("Orbit")
                .Component<ui::UniteSwipeController>()
                .Keep(view.orbitInput)
                .Do([](engine::Node& orbit) { orbit.Require<engine::Box>().blocksTouches = true; }),
            pieces::WordButton("Close", WordIDs::button_close)
                .Height(112)
                .At(Place::LeftTop, kMargin, kMargin)
                .Component<core::PressedByKey>(std::string("Menu"))
                .Keep(view.closeButton),
            ui::Balances({ui::BalanceOf::Money}).At(Place::RightTop, kMargin, kMargin),
            make::Panel("Panel")
                .Edge(Place::Bottom, kPanelHeight)
                .Keep(view.panel)
                .With(make::Row(kMargin)
                          .Fill({kMargin, kMargin, kMargin, kMargin})
                          .With(make::Scroll(
                                    "Cards",
                                    make::Row(kCardGap).Height(kPanelHeight - 2 * kMargin).Keep(view.content),
                                    true)
                                    .Grow()
                                    .Height(kPanelHeight - 2 * kMargin),
                                make::Column(8).Width(kActWidth).With(
                                    make::Text("", "heading").OneLine(20).Keep(view.description),
                                    make::Text("", "small").Keep(view.message),
                                    pieces::WordButton("Retry", WordIDs::retry).Keep(view.retryButton),
                                    pieces::ActButton("Act", kActWidth, 112).Keep(view.actButton))),
                      make::Text("").Width(860).At(Place::Left, 2 * kMargin).Keep(view.emptyShelf)))
      .BuildOn(node);
}
// Both templates have the same layout and differ in the name of the screen alone, so a change in
// BuildView reaches choosing and selling alike.
ENGINE_TEMPLATE("DreamMachineCatalog", [](engine::Node& node) { BuildView(node, "DreamMachineCatalog"); });
ENGINE_TEMPLATE("DreamMachineTradeIn", [](engine::Node& node) { BuildView(node, "DreamMachineTradeIn"); });

}  // namespace machines
