#pragma once

#include "engine/base/event.h"
#include "game/core/time/date_time.h"

namespace passes {

class IQuestTracker;

// Not built yet: there are no daily quests, so no reward is taken and none is skipped.
class DailyQuestsController : public engine::Tracked {
 public:
  engine::Event<> OnQuestsRewardReceivedEvent;
  engine::Event<IQuestTracker*> OnItemRewardReceivedEvent;
  engine::Event<IQuestTracker*> OnItemSkippedEvent;

  bool IsEventActionActive() const { return true; }  // so that the collector can be played
  core::TimeSpan GetRemainingTime() const { return {}; }

  void Dispose() {}
};

}  // namespace passes
