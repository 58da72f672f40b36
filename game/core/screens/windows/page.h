#pragma once
// A window that fills the screen: a bright sky with one big thing in it. The left thumb chooses, the right one acts.
// Title, balances and the way out stand where the street has them, so nothing jumps when it opens.
//
//   pieces::Page("Pass", {.player = state::PlayerPauseType::Shop})
//       .With(pieces::Sky(), ...,
//             pieces::Head(Ln::Get(WordIDs::pass_title), _close, ui::Balances({BalanceOf::Tokens}),
//                          pieces::Tabs("Tabs", {{"Rewards", WordIDs::rewards, "gift"}, ...}).Keep(_tabs)),
//             pieces::ActButton("Take").At(Place::RightBottom, PagePlan::kEdge, PagePlan::kEdge).Keep(_take))
//       .Build(GetNode());
//
// While it is on it holds what WindowNeeds says, and the city behind it isn't drawn. Escape presses its "Close".

#include <string>

#include "engine/ui/make.h"
#include "game/core/screens/windows/window_hold.h"

namespace core {

// Units.
struct PagePlan {
  static constexpr float kEdge = 32;
  static constexpr float kHead = 152;  // where a page begins below its head
  static constexpr float kTabWidth = 212, kTabHeight = 124;
  static constexpr float kBesideTabs =
      kEdge + kTabWidth + 20;                        // and beside its tabs, when they stand at the left
  static constexpr float kAct = 416;                 // the right thumb's column
  static constexpr float kShelf = 208;               // a row of things at the lower edge,
  static constexpr float kAboveShelf = kShelf + 80;  // and what stands over it
};

// On what hides the whole street: its cameras stay, but draw nothing.
class RestsStreet : public engine::Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
};

namespace pieces {

using engine::make::Element;

Element Page(std::string name, const WindowNeeds& needs);
Element Sky();
// Up to three tabs lie in the head. More stand below it at the left: give them to the page, In PageTabs.
Element Head(const std::string& title, engine::Ref<engine::Button>& close,
             const Element& balances = Element("None").Size(0, 0),
             const Element& tabs = Element("None").Size(0, 0));
Element PageTabs(Element tabs);
// The page's column under the right thumb: what is chosen, what speaks for it, and the buttons.
Element About(const std::string& name, float up = PagePlan::kEdge);
// A line for it: a picture, a bar and a number.
Element Stat(const std::string& icon, const std::string& value, float share);

}  // namespace pieces
}  // namespace core
