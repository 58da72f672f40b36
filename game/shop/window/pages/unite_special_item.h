#pragma once
// A pack that is bought with one tap: its picture, how much is in it, and its price on the button. A dear one asks first.
// Every page that sells money or tokens uses it.
//
//   auto& tile = UniteSpecialItem::Make("Pack").Build(list).Require<UniteSpecialItem>();
//   tile.Initialize(product, &counters);
//   tile.Fill(shop, _icons);
//   tile.OnClickEvent.Add(this, &Page::Buy);

#include <string>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace core {
class IconScope;
}
namespace engine {
class Button;
class Image;
class Label;
namespace make {
class Element;
}
}  // namespace engine

namespace shop {

class DiscountInfoView;

class UniteSpecialItem : public engine::Component {
 public:
  static constexpr float kWidth = 288, kHeight = 400;  // units
  static engine::make::Element Make(std::string name);

  engine::Event<UniteSpecialItem&> OnClickEvent;
  void Initialize(ProductItemData& product, state::CountersProvider* counters);
  ProductItemData* GetProduct() const { return _product; }

  // The usual texts and pictures of a pack. One without an offer shows its own icon.
  void Fill(ShopProvider& shop, core::IconScope& icons);
  // With a wait the button is closed and tells how long; an empty text opens it again.
  void SetTimer(const std::string& text);
  void SetCounter(const std::string& text);  // "2/5"; may be empty

  engine::Ref<engine::Node> giftContainer, timerContainer;
  engine::Ref<engine::Label> timerText, counterText, titleText, priceText, oldPriceText, amountText;
  engine::Ref<DiscountInfoView> discount;
  engine::Ref<engine::Image> packIcon, packCurrencyIcon, priceCurrencyIcon;
  engine::Ref<engine::Button> buyButton;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnClick();
  void Watch();  // its badge has done its work

  ProductItemData* _product = nullptr;
  const ShopProvider* _shop = nullptr;  // that has filled it
  state::CountersProvider* _countersProvider = nullptr;
};

}  // namespace shop
