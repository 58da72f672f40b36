/*
 * Lists the categories as tabs and the things of the chosen one as cards, and passes taps on to
 * the owner. A click goes from the button to the view's OnClicked and on to Select, which marks
 * the choice before it calls the owner's handler. Choosing a tab destroys the old cards and builds
 * new ones, asking the owner for the state of each. Steps by key raise the same click events, so
 * they act like taps. Tabs and Shelf must have been built into a page before Init, which fills the
 * nodes that they keep.
 */
#include "game/skins/wardrobe/soft_shop.h"

#include <fmt/core.h>

#include <algorithm>

#include "engine/base/errors.h"
#include "game/core/screens/pieces.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"

namespace skins {

namespace make = engine::make;
using core::CurrencyType;
using engine::Node;

namespace {

constexpr float kGap = 12;

// Stops at the ends and does not wrap: among 5 entries, 4 and a step of 1 give 4. For an empty
// list the inner max keeps the upper bound at 0, as std::clamp must not get one below the lower
// bound.
template <class T>
int Stepped(const std::vector<engine::Ref<T>>& all, int from, int by) {
  return std::clamp(from + by, 0, std::max(int(all.size()) - 1, 0));
}

}  // namespace

// --- one tab -----------------------------------------------------------------------------------------------

void CategoryView::Init(CategoryDataProvider category) {
  // The provider has no default constructor, so a vector holds it. GetData takes its front, and is
  // valid only after this.
  _category = {std::move(category)};
  GetNode().Require<engine::Button>().OnClick.Add(this, &CategoryView::OnItemClicked);
}

void CategoryView::SetSelected(bool selected) {
  GetNode().Require<engine::Button>().SetStyle(engine::TheLook().Button(selected ? "chosen tab" : "tab"));
}

// --- one thing ---------------------------------------------------------------------------------------------

core::ItemCardView& ItemView::Card() { return GetNode().Require<core::ItemCardView>(); }

void ItemView::Init(ShopItemData data) {
  _data = std::move(data);
  Card().button->OnClick.Add(this, &ItemView::OnItemClicked);
  _icons.Bind(Card().icon, _data.Icon);
}

std::string ItemView::Price() const {
  switch (_data.Currency) {
    case CurrencyType::Soft:
      return core::PriceButtonView::Text(_data.Price, core::PriceButtonView::Currency::Money);
    case CurrencyType::Token:
      return core::PriceButtonView::Text(_data.Price, core::PriceButtonView::Currency::Tokens);
    case CurrencyType::Advert:
      return fmt::format("<sprite=film> {}/{}", _watched, _data.Price);
    default:
      throw engine::ArgumentError("The wardrobe takes money, tokens and adverts only.");
  }
}

void ItemView::SetSelected(bool selected) {
  _isSelected = selected;
  Card().SetSelected(selected);
}

void ItemView::SetWorn(bool worn) {
  _isWorn = worn;
  // Overwrites a lock sign too, so for a locked card SetState has to follow.
  Card().SetSign(worn ? core::ItemSign::Worn : core::ItemSign::None);
}

void ItemView::SetRewardsCount(int watched) {
  _watched = watched;
  if (_data.Currency == CurrencyType::Advert) Card().SetNote(Price());
}

void ItemView::SetState(bool locked, bool secret, bool catalogLocked, const std::string& name) {
  const bool isShut = catalogLocked || secret;
  Card().SetSign(isShut ? core::ItemSign::Locked : _isWorn ? core::ItemSign::Worn : core::ItemSign::None);
  // The first that applies wins: the catalogue's text, the question mark, the price, the word for
  // owned. A thing that is both locked and secret therefore hides its price.
  Card().SetNote(catalogLocked ? name
                 : secret      ? "?"
                 : locked      ? Price()
                               : core::Ln::Get(core::WordIDs::wardrobe_owned));
}

// --- all of it ---------------------------------------------------------------------------------------------

make::Element ShopView::Tabs(float cell) {
  return make::Grid(2, cell, cell, kGap).Named("Categories").Keep(_tabs);
}

make::Element ShopView::Shelf() {
  return make::Scroll("Shelf", make::Row(kGap).Named("Items").Pad({8, 12, 8, 0}).Keep(_items), true)
      .Keep(_scroll);
}

void ShopView::Init(const std::vector<CategoryDataProvider>& categories, ShopEventHandler& handler) {
  _handler = &handler;
  for (const CategoryDataProvider& category : categories) {
    const core::SpriteReference icon = category.GetIcon();
    Node& tab = make::Button("Category" + std::to_string(_categories.size() + 1), "", "tab")
                    .With(make::Picture("Picture", 72, 72).Center().Do([icon](Node& node) {
                      node.Require<engine::Image>().SetSprite(icon);
                    }))
                    .Build(*_tabs);
    auto& view = tab.AddComponent<CategoryView>();
    view.Init(category);
    view.OnClicked.Add(this, [this](CategoryView& clicked) { Select(clicked); });
    _categories.push_back(view);
  }
  // Opens the first tab, which already calls the owner's handlers. Without categories the shelf
  // stays empty.
  if (!_categories.empty()) Select(*_categories.front());
}

void ShopView::Select(CategoryView& category) {
  for (size_t i = 0; i < _categories.size(); ++i) {
    _categories[i]->SetSelected(_categories[i] == &category);
    if (_categories[i] == &category) _category = int(i);
  }
  // The owner puts the current look back here. Listing comes after it, since that may preview a
  // worn thing on the figure.
  if (_handler->OnSelectCategory) _handler->OnSelectCategory(category);
  List(category.GetData());
}

void ShopView::List(const CategoryDataProvider& category) {
  // The list is emptied before the cards are destroyed, so it holds none that are on their way
  // out.
  for (const auto& view : std::exchange(_views, {})) view->GetNode().Destroy();
  _scroll->StopMovement();
  _scroll->SetNormalized({0, 1});
  for (const ShopItemData& data : category.GetItems()) {
    auto& view = core::pieces::ShelfCard("Item" + std::to_string(_views.size() + 1))
                     .Build(*_items)
                     .AddComponent<ItemView>();
    view.OnClicked.Add(this, [this](ItemView& clicked) { Select(clicked); });
    view.Init(data);
    // Added before the owner is asked, because its answer may call MarkWorn, which goes through
    // `_views`.
    _views.push_back(view);
    if (_handler->OnUpdateItem) _handler->OnUpdateItem(view);
  }
}

void ShopView::Select(ItemView& item) {
  for (const auto& view : _views) view->SetSelected(view == &item);
  if (_handler->OnPutOnItem) _handler->OnPutOnItem(item);
}

void ShopView::MarkWorn(ItemView& item) {
  for (const auto& view : _views) {
    // Only cards that are worn are touched: SetWorn(false) on the others would wipe their lock
    // signs.
    if (view->IsWorn()) view->SetWorn(false);
  }
  item.SetWorn(true);
}

void ShopView::StepCategory(int by) {
  const int next = Stepped(_categories, _category, by);
  // At either end the step changes nothing, and the tab is not listed again.
  if (next != _category) _categories[size_t(next)]->OnItemClicked();
}

void ShopView::StepItem(int by) {
  const auto selected = std::ranges::find_if(_views, [](const auto& view) { return view->IsSelected(); });
  // With nothing selected the start is -1, so a step to the right gives 0, and one to the left
  // gives -2, which is raised to 0: both pick the first card.
  const int at = selected == _views.end() ? -1 : int(selected - _views.begin()),
            next = Stepped(_views, at, by);
  // The test for an empty shelf is needed as well: there `at` is -1 and `next` is 0, so they
  // differ although there is no card to take.
  if (next == at || _views.empty()) return;
  ItemView& item = *_views[size_t(next)];
  _scroll->ScrollTo(item.GetNode().Require<engine::Box>());
  item.OnItemClicked();
}

ItemView* ShopView::Find(const engine::Asset* content) const {
  // Searches only the cards now on the shelf, so content from another tab gives null.
  for (const auto& view : _views) {
    if (view && view->GetData().Content == content) return view.Get();
  }
  return nullptr;
}

}  // namespace skins
