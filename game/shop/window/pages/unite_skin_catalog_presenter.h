#pragma once
// The wardrobe: the player's own figure wears what he looks at, and keeps on what he owns.

#include "game/shop/window/pages/unite_catalog_presenter.h"
#include "game/shop/window/pages/unite_content_presenter.h"

namespace shop {

class UniteSkinCatalogPresenter : public UniteCatalogPresenter {
 public:
  UniteSkinCatalogPresenter(const ShopWindowLinks& links, UniteCatalogComponent& view);

  engine::Event<const ProductItemData&> OnUseEvent;  // he has put it on

  void Hide() override;
  void Select(const ProductItemData* product) override;  // null: what he wears
  bool IsSkinUsed(const ProductItemData& product) const;

 protected:
  bool IsListed(const ProductItemData& product) const override;
  void RefreshTile(UniteProductItem& tile, const ProductItemData& product) override;
  void OnSelected(const ProductItemData& product) override;
  void ShowState(const ProductItemData& product) override;
  void OnAct() override;

 private:
  engine::Task<> Dress(const ProductItemData& product);
  void PutOn(const ProductItemData& product);

  UniteContentPresenter _content;
};

}  // namespace shop
