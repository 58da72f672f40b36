#pragma once
// The collector's book and the partner's codes.

#include <memory>

#include "game/services/reports/event_family.h"

namespace services {

struct AnalyticsLinks;
std::unique_ptr<EventFamily> MakeCommunityReports(AnalyticsProvider& provider, const AnalyticsLinks& links);

}  // namespace services
