#pragma once
// What is said about a payment.

#include <string>

#include "game/core/base/enums.h"

namespace scene {

struct PaymentInfo {
  core::PaymentService PaymentService = core::PaymentService::RepairHunter;
  core::PaymentType PaymentType = core::PaymentType::Simple;
  std::string PaymentTitle;  // empty: the service's name
};

struct Prices {
  int SimplePrice = 0, DiscountPrice = 0;  // money; the second with an advert
  bool HasDiscount = false;                // an advert is ready
};

// What an order of a job pays.
struct MiniGamePaymentCheck {
  int SoftAmount = 0, SoftBonus = 0;  // money
  int HardAmount = 0;                 // gold
  int TokenAmount = 0;
};

}  // namespace scene
