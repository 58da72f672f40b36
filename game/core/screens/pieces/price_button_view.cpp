#include "game/core/screens/pieces/price_button_view.h"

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
  if (currency == Currency::Money) return button->label->SetText(Strings::FormatMoney(amount));
  button->label->SetText(
      fmt::format("<sprite={}> {}", currency == Currency::Gold ? "gold" : "token", amount));
}

void PriceButtonView::SetAffordable(bool affordable) {
  button->SetStyle(engine::TheLook().Button(affordable ? _style : "too dear"));
}

}  // namespace core
