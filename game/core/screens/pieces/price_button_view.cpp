/*
 * Shows a price, an advert or another text on a button and decides what a press does. The setters
 * go through Show, which puts the button back to affordable and without a price, so SetAffordable
 * has to follow them. A press then either leads to OnBuyEvent, by way of AskIfDear, or shakes the
 * label and fires OnTooDearEvent.
 */
#include "game/core/screens/pieces/price_button_view.h"

#include <fmt/core.h>

#include <cmath>

#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "game/core/screens/windows/dear_question.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"

namespace core {

PriceButtonView::PriceButtonView(engine::Button& button, std::string style)
    : button(button), _style(std::move(style)) {}

void PriceButtonView::OnCreated() { button->OnClick.Add(this, &PriceButtonView::OnClick); }

static std::string Digits(int amount) { return Number(amount); }

std::string PriceButtonView::Text(int amount, Currency currency) {
  if (amount <= 0) return Ln::Get(WordIDs::free);
  // In the order of Currency, whose value is the index: a new currency needs its sprite at the
  // same place.
  constexpr const char* kSprites[] = {"money", "gold", "token", "family/skin_coin"};
  return fmt::format("<sprite={}> {}", kSprites[int(currency)], Digits(amount));
}

void PriceButtonView::SetPrice(int amount, Currency currency, int before) {
  std::string text = Text(amount, currency);
  // The old price appears only when it is higher: 45000 before 31500 is struck out, while the
  // default 0 adds nothing.
  if (before > amount) text = fmt::format("<size=65%><s>{}</s></size> {}", Digits(before), text);
  Show(std::move(text), _style);
  // Must follow Show, which sets the price to 0.
  _price = amount, _currency = currency;
}

void PriceButtonView::SetAdverts(int watched, int needed) {
  Show(needed > 1 ? fmt::format("<sprite=film> {}/{}", watched, needed) : "<sprite=film>", "advert");
}

void PriceButtonView::SetForAdvert(const std::string& text) { Show("<sprite=film> " + text, "advert"); }

void PriceButtonView::SetOwned(std::string text) { Show(std::move(text), "confirm"); }
void PriceButtonView::SetText(std::string text) { Show(std::move(text), _style); }

void PriceButtonView::Show(std::string text, const std::string& style) {
  _isAffordable = true;
  _price = 0;
  button->label->SetText(std::move(text));
  button->SetStyle(engine::TheLook().Button(style));
}

void PriceButtonView::SetAffordable(bool affordable) {
  _isAffordable = affordable;
  button->SetStyle(engine::TheLook().Button(affordable ? _style : "too dear"));
}

void PriceButtonView::OnClick() {
  if (_isAffordable) {
    // The answer may come when the button has gone, so the callback holds a Ref and checks it.
    return AskIfDear(asksIfDear ? _price : 0, _currency, [self = engine::Ref(*this)] {
      if (self) self->OnBuyEvent();
    });
  }
  if (OnTooDearEvent.IsEmpty()) return;    // his payment will tell him
  constexpr float kWay = 14, kSwings = 3;  // units
  // A press during a shake is dropped. Otherwise the label's resting place would be read in
  // mid-swing, and it would stay askew.
  if (!_shaking.IsOver()) return;
  auto& label = button->label->GetNode();
  const engine::Vec3 rest = label.LocalPosition();
  auto shake = [&label, rest](float share) {
    // Three swings that fade out: about 12.8 units at the first peak, and 0 at the end, so the
    // label comes to rest where it was.
    const float way = std::sin(share * kSwings * 2 * engine::kPi) * kWay * (1 - share);
    label.SetLocalPosition(rest + engine::Vec3(way, 0, 0));
  };
  _shaking = engine::TheTweens().Run(
      this, shake, {.duration = 0.35f, .ease = engine::ease::Linear, .unscaled = true, .onComplete = [this] {
                      if (GetNode().IsActive()) OnTooDearEvent();  // its page may close in this very frame
                    }});
}

}  // namespace core
