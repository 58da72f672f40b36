#pragma once

#include "engine/base/event.h"

namespace passes {

class IQuestTracker;

// Not built yet: there are no daily quests, so no reward is taken and none is skipped.
class DailyQuestsController : public engine::Tracked {
 public:
  engine::Event<> OnQuestsRewardReceivedEvent;
  engine::Event<IQuestTracker*> OnItemRewardReceivedEvent;
  engine::Event<IQuestTracker*> OnItemSkippedEvent;

  void Dispose() {}
};

}  // namespace passes
