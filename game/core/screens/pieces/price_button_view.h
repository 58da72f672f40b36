#pragma once
// A button that shows what something costs, in the colour of the way to get it: yellow pays, purple watches adverts,
// green is his, grey is too dear. pieces::PriceButton builds it; pieces::ActButton is the big one under the right thumb.
//
//   _buy->SetPrice(31500, Currency::Money, 45000);        in a sale: the old price stands before it, struck out
//   _buy->SetAffordable(money >= 31500);
//   _buy->OnBuyEvent.Add(this, &Page::Buy);               only when he can afford it
//   _buy->OnTooDearEvent.Add(this, &Page::ShowBalance);   else it shakes and leads there

#include <string>

#include "engine/anim/tween.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace engine {
class Button;
}

namespace core {

class PriceButtonView : public engine::Component {
 public:
  enum class Currency { Money, Gold, Tokens, SkinCoins };

  PriceButtonView(engine::Button& button, std::string style);
  const engine::Ref<engine::Button> button;
  engine::Event<> OnBuyEvent;
  engine::Event<> OnTooDearEvent;  // leads to the page that sells what is missing

  // Nothing to pay reads "Free".
  void SetPrice(int amount, Currency currency = Currency::Money, int before = 0);
  void SetAdverts(int watched, int needed);
  void SetForAdvert(const std::string& text);  // what one advert brings
  // It is his already: what he can do with it, as "Put on".
  void SetOwned(std::string text);
  void SetText(std::string text);  // anything else that is pressed next
  // Too dear, it turns grey but can still be pressed: it tells the player what is missing.
  void SetAffordable(bool affordable);
  bool IsAffordable() const { return _isAffordable; }
  // More than half of what he has is asked once. Off where the page asks by itself, or is a question already.
  bool asksIfDear = true;

  static std::string Text(int amount, Currency currency);

  void OnCreated() override;

 private:
  void Show(std::string text, const std::string& style);
  void OnClick();

  std::string _style;
  bool _isAffordable = true;
  int _price = 0;
  Currency _currency = Currency::Money;
  engine::Tween _shaking;
};

}  // namespace core
