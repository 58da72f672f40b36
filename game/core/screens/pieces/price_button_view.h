#pragma once
// A button that shows what something costs. pieces::PriceButton builds it.

#include <string>

#include "engine/scene/component.h"

namespace engine {
class Button;
}

namespace core {

class PriceButtonView : public engine::Component {
 public:
  enum class Currency { Money, Gold, Tokens };

  PriceButtonView(engine::Button& button, std::string style);
  const engine::Ref<engine::Button> button;

  // Nothing to pay reads "Free".
  void SetPrice(int amount, Currency currency = Currency::Money);
  // Too dear, it turns grey but can still be pressed: the payment tells the player what is missing.
  void SetAffordable(bool affordable);

 private:
  std::string _style;
};

}  // namespace core
