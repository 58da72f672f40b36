#include "game/shop/window/pages/unite_content_presenter.h"

#include "game/core/screens/pieces.h"
#include "game/core/screens/pieces/rarity.h"
#include "game/core/screens/pieces/reward_card.h"
#include "game/core/text/strings.h"
#include "game/scene/objects/game_objects.h"
#include "game/shop/window/shop_tiles.h"
#include "game/state/inventory/items.h"

namespace shop {

void UniteContentPresenter::Populate(List products) {
  DisposeView();
  _icons.MarkOpened();
  _products = std::move(products);
  for (auto& product : _products) {
    if (!product->IsHiddenContent()) Add(*_content, *product);
  }
  _content->SetActive(true);
}

void UniteContentPresenter::PopulateExtraSection(List products) {
  if (!_extra || products.empty()) return;
  _extras = std::move(products);
  core::pieces::Badge("gift", "pink", 72).Build(*_extra);
  for (auto& product : _extras) {
    if (!product->IsHiddenContent()) Add(*_extra, *product);
  }
}

void UniteContentPresenter::Add(engine::Node& parent, const IPresentableProduct& product) {
  const auto* extra = dynamic_cast<const state::ItemObject*>(product.GetExtraItem());
  const int extras = extra ? product.GetExtraItemCount() : 0;
  AddCard(parent, product, product.GetIcon(), product.GetCount() - extras);
  if (extras > 0) AddCard(parent, product, extra->Icon(), extras);
}

void UniteContentPresenter::AddCard(engine::Node& parent, const IPresentableProduct& product,
                                    const core::IconSource& icon, int count) {
  engine::Node& node = UniteOfferContentItem::Make("Content").Build(parent);
  auto& card = node.Require<core::RewardCardView>();
  card.Set({.amount = count > 1 ? core::Strings::GetPositiveSignedCount(count) : "",
            .rarity = core::RarityOf(product.GetRarity())});
  _icons.Bind(card.icon, icon);
  auto& item = node.Require<UniteOfferContentItem>();
  item.Initialize(product);
  item.OnClickEvent.Add(this, &UniteContentPresenter::OnItemSelected);
  _items.push_back(item);
}

void UniteContentPresenter::SelectFirst() {
  if (!_items.empty() && _items.front()) OnItemSelected(*_items.front());
}

void UniteContentPresenter::OnItemSelected(UniteOfferContentItem& item) {
  for (auto& other : _items) {
    if (other) other->SetSelected(other == &item);
  }
  OnItemSelectedEvent(*item.GetPresentable());
}

void UniteContentPresenter::DisposeView() {
  _items.clear();
  if (_content) scene::GameObjects::DeleteChildren(*_content);
  if (_extra) scene::GameObjects::DeleteChildren(*_extra);
  _products.clear();
  _extras.clear();
}

}  // namespace shop
