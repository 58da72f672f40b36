#pragma once
// A page of things for sale: they lie on the shelf, and the chosen one stands on the stage with its price.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/core/assets/icon_scope.h"
#include "game/core/screens/subscriptions.h"
#include "game/shop/window/pages/unite_description_presenter.h"
#include "game/shop/window/shop_window_links.h"

namespace shop {

class UniteProductItem;

class UniteCatalogPresenter : public engine::Tracked {
 public:
  UniteCatalogPresenter(const ShopWindowLinks& links, UniteCatalogComponent& view)
      : _links(links), _view(view), _description(view, links.shop) {}
  virtual ~UniteCatalogPresenter();

  engine::Event<const ProductItemData&> OnBuyEvent, OnWatchEvent;

  void Show();
  virtual void Hide();
  virtual void Populate(const std::vector<ProductItemData*>& products);
  virtual void Select(const ProductItemData* product);  // null: whatever suits
  const ProductItemData* Selected() const { return _product; }

 protected:
  virtual bool IsListed(const ProductItemData&) const { return true; }
  virtual void FillTile(UniteProductItem& tile, const ProductItemData& product);
  virtual void RefreshTile(UniteProductItem& tile, const ProductItemData& product);
  virtual void OnSelected(const ProductItemData& product);  // shows what it holds
  virtual void ShowState(const ProductItemData&) {}         // on its button, more than price and possession
  virtual void OnAct();                                     // the button under the right thumb

  engine::Task<> ShowOnStage(const engine::Asset* thing, core::IconSource icon);
  void SelectTile(UniteProductItem& tile);
  UniteProductItem* TileOf(const ProductItemData* product) const;
  void RemoveTile(UniteProductItem& tile);
  void OnProductStateChanged(const ProductItemData& product);
  void Clear();

  ShopWindowLinks _links;
  UniteCatalogComponent& _view;
  UniteDescriptionPresenter _description;
  std::vector<engine::Ref<UniteProductItem>> _items;
  core::IconScope _icons{"ShopCatalog"};
  const ProductItemData* _product = nullptr;
  int _request = 0;  // the latest choice: whatever loads for an earlier one comes too late

 private:
  std::optional<double> _replacedAt;  // since another product has come up by itself; real time
  static engine::Task<> ScrollTo(engine::Ref<UniteProductItem> tile, engine::Ref<engine::ScrollView> scroll);
  core::Subscriptions _listening;
  bool _visible = false;
};

}  // namespace shop
