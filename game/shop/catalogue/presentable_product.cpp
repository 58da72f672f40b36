#include "game/shop/catalogue/presentable_product.h"

#include "game/core/text/ln.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/offers/discount_offer_group_data.h"
#include "game/state/inventory/items.h"

namespace shop {
namespace {

class Counted : public IPresentableProduct {
 public:
  void SetMainItemCount(int count) override { _mainCount = count; }
  void SetExtraItemCount(int count) override { _extraCount = count; }

 protected:
  int _mainCount = 0, _extraCount = 0;
};

class PresentableProductLotItem : public Counted {
 public:
  explicit PresentableProductLotItem(const ProductLotData& lot) : _lot(lot) {
    _mainCount = CountOf(lot.mainItem);
    _extraCount = CountOf(lot.extraItem);
  }
  bool IsLegendary() const override { return Main() && Main()->IsLegendary(); }
  bool IsHiddenContent() const override {
    auto* hidden = dynamic_cast<const state::IHiddenContent*>(Main());
    return hidden && hidden->IsHiddenContent();
  }
  int GetCount() const override { return _mainCount + _extraCount; }
  std::string GetTitle() const override { return _lot.Title(); }
  core::IconSource GetIcon() const override { return _lot.Icon(); }
  state::ItemRarity GetRarity() const override { return Main() ? Main()->rarity : state::ItemRarity::None; }
  engine::Asset* GetMainItem() const override { return Main(); }
  engine::Asset* GetExtraItem() const override { return _lot.extraItem ? _lot.extraItem->item : nullptr; }
  int GetMainItemCount() const override { return _mainCount; }
  int GetExtraItemCount() const override { return _extraCount; }

 private:
  static int CountOf(const state::PurchasableObject* entry) {
    return entry && entry->item && entry->item->IsConsumable() ? entry->count : 0;
  }
  state::ItemObject* Main() const { return _lot.mainItem ? _lot.mainItem->item : nullptr; }

  const ProductLotData& _lot;
};

class PresentableDiscountGiftItem : public Counted {
 public:
  explicit PresentableDiscountGiftItem(const DiscountGiftItemData& gift) : _gift(gift) {
    if (!gift.IsSingleItem()) return;
    _mainCount = gift.MainCount();
    _extraCount = gift.ExtraCount();
  }
  bool IsLegendary() const override { return _gift.Rarity() == state::ItemRarity::Legendary; }
  bool IsHiddenContent() const override { return false; }
  int GetCount() const override { return _extraCount < 1 ? _mainCount : _extraCount; }
  std::string GetTitle() const override { return core::Ln::Get(_gift.Title()); }
  core::IconSource GetIcon() const override { return _gift.Icon(); }
  state::ItemRarity GetRarity() const override { return _gift.Rarity(); }
  engine::Asset* GetMainItem() const override {
    return _gift.IsSingleItem() ? _gift.items.front().mainItem : nullptr;
  }
  engine::Asset* GetExtraItem() const override {
    return _gift.IsSingleItem() ? _gift.items.front().extraItem : nullptr;
  }
  int GetMainItemCount() const override { return _extraCount < 1 ? _mainCount : 0; }
  int GetExtraItemCount() const override { return _extraCount; }

 private:
  const DiscountGiftItemData& _gift;
};

}  // namespace

PresentableProductFactory::List PresentableProductFactory::Create(
    const std::vector<ProductLotData>& lots) const {
  List list;
  for (const ProductLotData& lot : lots) {
    if (!lot.hidden) list.push_back(std::make_unique<PresentableProductLotItem>(lot));
  }
  return list;
}
PresentableProductFactory::List PresentableProductFactory::Create(
    const std::vector<DiscountGiftItemData*>& gifts) const {
  List list;
  for (const DiscountGiftItemData* gift : gifts)
    list.push_back(std::make_unique<PresentableDiscountGiftItem>(*gift));
  return list;
}

}  // namespace shop
