#pragma once
// What can be chosen in the shop. Each tile keeps what it shows and tells when it is pressed.

#include <string>

#include "engine/base/event.h"
#include "engine/ui/make.h"
#include "game/core/screens/pieces/live_texts.h"

namespace core {
class ItemCardView;
}

namespace shop {

class IPresentableProduct;
class ProductItemData;

std::string ElementName(const ProductItemData& product);  // "revolver"

// A card on the shelf that sells something.
class UniteProductItem : public engine::Component {
 public:
  static engine::make::Element Make(std::string name);

  engine::Event<UniteProductItem&> OnClickEvent;
  engine::Ref<core::ItemCardView> card;
  engine::Ref<engine::Label> tag;              // how much one saves, or how many adverts it still takes
  engine::Ref<core::CountdownText> countdown;  // of an offer that ends
  engine::Ref<engine::Node> popular;           // a sign that many want it

  void Initialize(const ProductItemData& product) { _product = &product; }
  const ProductItemData* GetProduct() const { return _product; }
  void SetTag(const std::string& text);
  void SetSelected(bool selected);
  void OnClick();

 private:
  const ProductItemData* _product = nullptr;
};

// One of the things that a product holds.
class UniteOfferContentItem : public engine::Component {
 public:
  static constexpr float kSize = 150;
  static engine::make::Element Make(std::string name);

  engine::Event<UniteOfferContentItem&> OnClickEvent;
  void Initialize(const IPresentableProduct& product) { _product = &product; }
  const IPresentableProduct* GetPresentable() const { return _product; }
  void SetSelected(bool selected);
  void OnClick();

 private:
  const IPresentableProduct* _product = nullptr;
};

}  // namespace shop
