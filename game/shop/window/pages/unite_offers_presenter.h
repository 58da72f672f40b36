#pragma once
// The page of offers: several things for one price, some of them only for a while.

#include "game/shop/window/pages/unite_catalog_presenter.h"
#include "game/shop/window/pages/unite_content_presenter.h"

namespace shop {

class UniteOffersPresenter : public UniteCatalogPresenter {
 public:
  UniteOffersPresenter(const ShopWindowLinks& links, UniteCatalogComponent& view);
  void SetSource(std::string source) { _source = std::move(source); }
  void Hide() override;

 protected:
  bool IsListed(const ProductItemData& product) const override;
  void FillTile(UniteProductItem& tile, const ProductItemData& product) override;
  void RefreshTile(UniteProductItem& tile, const ProductItemData& product) override;
  void OnSelected(const ProductItemData& product) override;

 private:
  void OnContentSelected(const IPresentableProduct& content);
  void OnNavigationButtonClicked();

  UniteContentPresenter _content;
  std::string _source;  // how the shop was opened
};

}  // namespace shop
