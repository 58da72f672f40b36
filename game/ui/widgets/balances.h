#pragma once
// What he has, in the head of a window as on the display; it follows the inventory, in a pause too.
//
//   pieces::Head(title, _close, ui::Balances({BalanceOf::Money, BalanceOf::Tokens}), tabs)

#include <vector>

#include "engine/ui/make.h"

namespace ui {

enum class BalanceOf { Money, Tokens, Gold };

// The first one is a little larger.
engine::make::Element Balances(const std::vector<BalanceOf>& items);
// One pill; the icon stands out over its left end. Its label has the name.
engine::make::Element Balance(const std::string& name, const std::string& icon, float height);

}  // namespace ui
