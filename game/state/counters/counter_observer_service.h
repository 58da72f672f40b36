#pragma once
// Counts the new daily quests of the battle pass.

#include "engine/base/event.h"

namespace passes {
struct QuestSetNews;
class IQuestTracker;
}  // namespace passes

namespace state {

class CountersProvider;

class CounterObserverService : public engine::Tracked {
 public:
  static constexpr const char* HamsterCounter = "hamster.counter";

  // Without daily quests (null) there is nothing to count.
  CounterObserverService(CountersProvider& provider, passes::QuestSetNews* dailyQuests);
  void AddListeners();
  void RemoveListeners();

 private:
  void OnBundleCreated(bool isNew);
  void OnItemComplete(passes::IQuestTracker& quest);

  CountersProvider& _provider;
  engine::Ref<passes::QuestSetNews> _dailyQuests;
};

}  // namespace state
