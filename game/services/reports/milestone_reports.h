#pragma once
// Milestones of the whole game (kills, stunts, minutes, gifts, missions), votes, and the clicks and windows that features
// name.

#include "game/services/reports/event_family.h"

namespace services {

struct AnalyticsLinks;

class MilestoneReports final : public EventFamily {
 public:
  MilestoneReports(AnalyticsProvider& provider, const AnalyticsLinks& links);
  ~MilestoneReports() override;
  void AddListeners() override;

  // Only the second service hears of these. Nothing happens before the reports stand.
  static void LogLifetimeDailyGift(int day);
  static void LogLifetimeMissionComplete(const std::string& id);

 private:
  void LogCounter(const std::string& name, int count);
  void LogMinutes(const std::string& name, int minutes);
  void FollowClicks();

  const AnalyticsLinks& _links;
  std::string _lastFastTravelPlacement;
  static inline MilestoneReports* _instance = nullptr;
};

}  // namespace services
