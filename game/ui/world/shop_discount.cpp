#include "game/ui/world/shop_discount.h"

#include "game/core/screens/pieces.h"
#include "game/core/text/strings.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/state/inventory/items.h"

namespace ui {

namespace make = engine::make;
using engine::Place;

make::Element ShopDiscount::Make(const state::PurchasableObject& item) {
  return make::Sheet("PriceSign", 300, 160, 0.003f)
      .With(core::pieces::Plate("Sign", "name tag").Fill(),
            make::Text("", "heading")
                .Named("MaxPrice")
                .Tint("danger")
                .Edge(Place::Top, 64, 12)
                .Align(Place::Center),
            make::Title("")
                .Named("MinPrice")
                .FontSize(68)
                .Tint("panel")
                .Edge(Place::Bottom, 88, 8)
                .Align(Place::Center)
                .OneLine(32))
      .Component<ShopDiscount>(&item);
}

void ShopDiscount::OnEnabled() {
  if (auto* game = scene::GamePlayHandler::Instance) _paycheck = game->PaycheckHandler;
  if (_paycheck)
    _paycheck->OnDiscountAvailabilityChangedEvent.Add(this, &ShopDiscount::UpdateDiscountAvailability);
  UpdateDiscountAvailability(_paycheck && _paycheck->IsDiscountAvailable());
}

void ShopDiscount::OnDisabled() {
  if (_paycheck)
    _paycheck->OnDiscountAvailabilityChangedEvent.Remove(this, &ShopDiscount::UpdateDiscountAvailability);
}

void ShopDiscount::UpdateDiscountAvailability(bool available) {
  constexpr float kRounding = 0.01f;  // or 100 would come to 121
  bool isCheaper = available && _item.hasDiscount;
  const int price = _paycheck ? _paycheck->GetPrice(_item) : _item.price;
  isCheaper = isCheaper && _item.discountPrice < price;
  const int now = isCheaper ? _item.discountPrice : price;
  const int before =
      now < _item.price ? _item.price : int(std::ceil(float(price) * FakePriceMultiplier - kRounding));
  GetNode().Find("MinPrice")->Require<engine::Label>().SetText(core::Strings::FormatMoney(now));
  GetNode()
      .Find("MaxPrice")
      ->Require<engine::Label>()
      .SetText("<s>" + core::Strings::FormatMoney(before) + "</s>");
}

}  // namespace ui
