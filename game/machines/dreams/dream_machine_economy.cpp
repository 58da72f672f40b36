/*
 * Works out trade-in values, progress towards a price and the split of a trade between credit and
 * wallet. Each function checks its input first and keeps no state, so the results depend on the
 * arguments alone.
 */
#include "game/machines/dreams/dream_machine_economy.h"

#include <algorithm>
#include <cstdint>
#include <limits>

#include "game/core/base/enums.h"

namespace machines {

std::optional<int> DreamMachineEconomy::TryGetTradeInValue(int shopPrice, core::CurrencyType currency,
                                                           int softPerToken, int pricePercent) {
  if (pricePercent < 1 || pricePercent > 100 || shopPrice < 1) return std::nullopt;
  // Widened before the token rate is applied, as the product of two ints may not fit an int.
  int64_t price = shopPrice;
  if (currency == core::CurrencyType::Token) {
    if (softPerToken < 1) return std::nullopt;
    price *= softPerToken;
  } else if (currency != core::CurrencyType::Soft) {
    return std::nullopt;
  }
  // Split, so that no product leaves the range.
  const int64_t value = price / 100 * pricePercent + price % 100 * pricePercent / 100;
  // A price of 250 at 70 percent gives 140 + 35 = 175. A price of 1 at 50 percent rounds down to 0
  // and counts as no value.
  if (value < 1 || value > std::numeric_limits<int>::max()) return std::nullopt;
  return int(value);
}

std::optional<DreamMachineProgress> DreamMachineEconomy::TryGetProgress(int fixedPrice, int balance,
                                                                        int tradeInCredit) {
  if (fixedPrice < 1 || balance < 0 || tradeInCredit < 0 || tradeInCredit > fixedPrice) return std::nullopt;
  DreamMachineProgress progress;
  // With a price of 1000, a credit of 200 and a balance of 300, 500 is gathered, 800 is to be paid
  // and 500 is missing.
  progress.Accumulated = int(std::min<int64_t>(int64_t(tradeInCredit) + balance, fixedPrice));
  progress.PurchasePrice = fixedPrice - tradeInCredit;
  progress.Missing = std::max(0, progress.PurchasePrice - balance);
  return progress;
}

std::optional<TradeInSplit> DreamMachineEconomy::TrySplitTradeIn(int fixedPrice, int tradeInCredit,
                                                                 int valuation) {
  if (tradeInCredit < 0 || fixedPrice < 1 || tradeInCredit > fixedPrice || valuation < 1) return std::nullopt;
  // With a price of 1000 and a credit of 900, a vehicle worth 250 adds 100 to the credit and 150
  // to the wallet.
  const int credit = std::min(fixedPrice - tradeInCredit, valuation);
  return TradeInSplit{credit, valuation - credit};
}

}  // namespace machines
