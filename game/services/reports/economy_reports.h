#pragma once
// Money, gold and tokens with the balance after each change, the shop, offers, rent, gifts and the upgrades' steps.

#include "game/services/reports/event_family.h"

namespace services {

enum class Currency { Soft, Hard, Token };
// Money, gold or tokens that he has got, or paid when below 0.
void LogTransaction(AnalyticsProvider& provider, const state::InventoryMachine& inventory,
                    const std::string& title, int amount, Currency currency);

// Nothing without a sale.
std::vector<Param> SaleParams(shop::DiscountOfferProvider& offers);

struct AnalyticsLinks;
std::unique_ptr<EventFamily> MakeEconomyReports(AnalyticsProvider& provider, const AnalyticsLinks& links);

}  // namespace services
