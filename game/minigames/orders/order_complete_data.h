#pragma once
// What everybody hears of an order that has been carried out: EventMachine::OnOrderComplete.

#include <string>

#include "game/core/base/enums.h"

namespace minigames {

struct AmbulanceOrder;
struct HunterOrder;
struct KitchenOrder;
struct Order;

struct OrderCompleteData {
  core::MiniGameType MiniGameType = core::MiniGameType::Kitchen;
  int Price = 0, Bonus = 0;  // money
  int Gold = 0, Token = 0;
  std::string BonusTitle;  // empty without a bonus
  int Stars = 0;

  static OrderCompleteData CreateFromOrder(const Order& order);  // the taxi's
  static OrderCompleteData CreateFromOrder(const AmbulanceOrder& order);
  static OrderCompleteData CreateFromOrder(const HunterOrder& order);
  static OrderCompleteData CreateFromOrder(const KitchenOrder& order);
};

}  // namespace minigames
