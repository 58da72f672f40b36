#pragma once
// What a product or a gift holds, as lists show it.

#include <memory>
#include <string>
#include <vector>

#include "game/core/assets/icon_source.h"
#include "game/core/base/forward.h"

namespace state {
enum class ItemRarity : int;
}

namespace shop {

class DiscountGiftItemData;
struct ProductLotData;

class IPresentableProduct {
 public:
  virtual ~IPresentableProduct() = default;
  virtual bool IsLegendary() const = 0;
  virtual bool IsHiddenContent() const = 0;
  virtual int GetCount() const = 0;
  virtual std::string GetTitle() const = 0;
  virtual core::IconSource GetIcon() const = 0;
  virtual state::ItemRarity GetRarity() const = 0;
  virtual engine::Asset* GetMainItem() const = 0;
  virtual engine::Asset* GetExtraItem() const = 0;
  virtual int GetMainItemCount() const = 0;
  virtual int GetExtraItemCount() const = 0;
  virtual void SetMainItemCount(int count) = 0;
  virtual void SetExtraItemCount(int count) = 0;
};

class PresentableProductFactory {
 public:
  using List = std::vector<std::unique_ptr<IPresentableProduct>>;
  List Create(const std::vector<ProductLotData>& lots) const;  // without the hidden ones
  List Create(const std::vector<DiscountGiftItemData*>& gifts) const;
};

}  // namespace shop
