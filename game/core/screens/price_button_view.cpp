#include "game/core/screens/price_button_view.h"

#include <fmt/core.h>

#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"

namespace core {

PriceButtonView::PriceButtonView(engine::Button& button, std::string style)
    : button(button), _style(std::move(style)) {}

void PriceButtonView::SetPrice(int amount, Currency currency) {
  if (amount <= 0) return button->label->SetText(Ln::Get(WordIDs::free));
  const char* sprite = currency == Currency::Money ? "money" : currency == Currency::Gold ? "gold" : "token";
  button->label->SetText(
      fmt::format("<sprite={}> {}", sprite, IntExtensions::ToSeparatedDigits(amount, 3, " ")));
}

void PriceButtonView::SetAffordable(bool affordable) {
  button->SetStyle(engine::TheLook().Button(affordable ? _style : "too dear"));
}

}  // namespace core
