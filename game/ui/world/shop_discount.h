#pragma once
// The two prices on a shop's sign: what it costs, and above it a dearer one that is crossed out.

#include "engine/ui/make.h"
#include "game/core/base/forward.h"

namespace scene {
class PaycheckHandler;
}

namespace ui {

class ShopDiscount : public engine::Component {
 public:
  static constexpr float FakePriceMultiplier = 1.2f;
  // A sheet, 0.9 m wide, that is read from behind its node's forward.
  static engine::make::Element Make(const state::PurchasableObject& item);

  explicit ShopDiscount(const state::PurchasableObject* item) : _item(*item) {}
  void UpdateDiscountAvailability(bool available);
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  const state::PurchasableObject& _item;
  engine::Ref<scene::PaycheckHandler> _paycheck;
};

}  // namespace ui
