#pragma once
// The passes and their quests of the day. Both passes tell the same; the season says which it is.

#include "game/services/reports/event_family.h"

namespace passes {
class PassProvider;
}

namespace services {

std::unique_ptr<EventFamily> MakePassReports(AnalyticsProvider& provider,
                                             const state::InventoryMachine& inventory,
                                             passes::PassProvider& pass);

}  // namespace services
