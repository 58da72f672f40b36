#pragma once
// What old vehicles are worth, and how far the money goes towards a dream. All amounts are money.

#include <optional>

namespace core {
enum class CurrencyType : int;
}

namespace machines {

struct DreamMachineProgress {
  int Accumulated = 0;    // credit and money, the price at most
  int PurchasePrice = 0;  // what is still to be paid
  int Missing = 0;
  bool CanPurchase() const { return Missing == 0; }
  bool operator==(const DreamMachineProgress&) const = default;
};

struct TradeInSplit {
  int Credit = 0;  // as much as the dream still takes
  int Wallet = 0;  // the rest
};

// Each gives nothing for values that make no sense.
struct DreamMachineEconomy {
  static std::optional<int> TryGetTradeInValue(int shopPrice, core::CurrencyType currency, int softPerToken,
                                               int pricePercent);
  static std::optional<DreamMachineProgress> TryGetProgress(int fixedPrice, int balance, int tradeInCredit);
  static std::optional<TradeInSplit> TrySplitTradeIn(int fixedPrice, int tradeInCredit, int valuation);
};

}  // namespace machines
