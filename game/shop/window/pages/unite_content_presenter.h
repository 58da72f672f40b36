#pragma once
// Lists what a product holds, as small cards.

#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/assets/icon_scope.h"
#include "game/shop/catalogue/presentable_product.h"

namespace shop {

class UniteOfferContentItem;

class UniteContentPresenter : public engine::Tracked {
 public:
  using List = PresentableProductFactory::List;
  explicit UniteContentPresenter(engine::Node& content, engine::Node* extra = nullptr)
      : _content(content), _extra(extra) {}

  engine::Event<const IPresentableProduct&> OnItemSelectedEvent;

  void Populate(List products);
  void PopulateExtraSection(List products);  // gifts on top
  void SelectFirst();
  void DisposeView();

 private:
  void Add(engine::Node& parent, const IPresentableProduct& product);
  void AddCard(engine::Node& parent, const IPresentableProduct& product, const core::IconSource& icon,
               int count);
  void OnItemSelected(UniteOfferContentItem& item);

  engine::Ref<engine::Node> _content, _extra;
  List _products, _extras;
  std::vector<engine::Ref<UniteOfferContentItem>> _items;
  core::IconScope _icons{"ShopContent"};
};

}  // namespace shop
