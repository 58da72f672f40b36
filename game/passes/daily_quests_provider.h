#pragma once

#include "engine/base/event.h"

namespace passes {

class IQuestTracker;

// Not built yet: the daily quests of the seasonal pass. The registry never makes one.
class DailyQuestsProvider : public engine::Tracked {
 public:
  engine::Event<bool> OnBundleCreatedEvent;  // true: the bundle is new
  engine::Event<IQuestTracker*> OnItemCompleteEvent;
  void Dispose() {}
};

}  // namespace passes
