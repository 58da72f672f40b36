#pragma once
// The pieces that the game's screens are made of, on top of engine/ui/make.h.
//
//   make::Screen("Gifts", CanvasOrder::kWindows).With(
//       make::Shade(),
//       pieces::Window("Window", WordIDs::app_gifts, 1200, _close).With(
//           pieces::Tabs("Tabs", {{"Daily", WordIDs::gifts_day}, {"Shop", WordIDs::shop_title}}).Keep(_tabs),
//           pieces::ItemCard("First").Keep(_card),
//           pieces::PriceButton("Buy").Keep(_price)))

#include <string>
#include <vector>

#include "engine/ui/make.h"
#include "game/core/base/forward.h"
#include "game/core/screens/pieces/item_card_view.h"
#include "game/core/screens/pieces/options_widget.h"
#include "game/core/screens/pieces/price_button_view.h"
#include "game/core/screens/pieces/tab_bar.h"

namespace core::pieces {

using engine::make::Element;

// Both follow the player's language.
Element Word(WordIDs word, const std::string& style = "text");
Element WordButton(std::string name, WordIDs word, const std::string& style = "normal",
                   const std::string& icon = {});

// A panel in the middle of the screen, with a title and a button named "Close". What is added goes below.
Element Window(std::string name, WordIDs title, float width, engine::Ref<engine::Button>& close);

// A panel that only shows: fingers pass through it.
Element Plate(std::string name, const std::string& style = "hud");
// A coloured disc with a white icon on it.
Element Badge(const std::string& icon, const std::string& color, float size);
// A bar with its badge at the left end, as on the display. Keep its engine::Slider.
Element Gauge(std::string name, const std::string& icon, const std::string& color, float width,
              float height = 28);
// The cap of a key. Who plays with a gamepad sees the button that does the same there, and a thumb sees none.
Element KeyHint(const std::string& key);
Element KeyHint(const std::string& key, const std::string& padButton);

// < value >. Keep its OptionsWidget.
Element Options(std::string name, const Element& value);

struct Tab {
  std::string name;
  WordIDs word;
  std::string icon = {};  // with a picture it is a large one
};
// Keep its TabBar. In a page they lie in the head, or from four on in a column at the left: see PageTabs.
Element Tabs(std::string name, const std::vector<Tab>& tabs, bool inColumn = false);

// A picture with a name and a note, to be pressed. Keep its ItemCardView. The words take so much of its height.
Element ItemCard(std::string name, float width = 240, float height = 288, float wordsHeight = 88);
// The same on a shelf: its picture and one line, chosen with the left thumb. The name stands beside the button.
Element ShelfCard(std::string name, float width = 208, float height = 208);

// Keep its PriceButtonView, or its engine::Button.
Element PriceButton(std::string name, const std::string& style = "confirm");
// The one thing to press on a page, under the right thumb, with Enter. Keep its PriceButtonView.
Element ActButton(std::string name, float width = 416, float height = 128);

}  // namespace core::pieces
