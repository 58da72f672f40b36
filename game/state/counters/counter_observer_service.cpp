/*
 * Turns news about daily quests into counts under DailyQuestsCounter. AddListeners hooks both
 * handlers to the quest set, and each handler adds to the counter through the provider, which
 * saves and announces the change.
 */
#include "game/state/counters/counter_observer_service.h"

#include "game/passes/quests/quest_news.h"
#include "game/state/counters/counters_handler.h"
#include "game/state/counters/counters_provider.h"

namespace state {

CounterObserverService::CounterObserverService(CountersProvider& provider, passes::QuestSetNews* dailyQuests)
    : _provider(provider), _dailyQuests(dailyQuests) {}

void CounterObserverService::AddListeners() {
  if (!_dailyQuests) return;
  _dailyQuests->OnBundleCreatedEvent.Add(this, &CounterObserverService::OnBundleCreated);
  _dailyQuests->OnItemCompleteEvent.Add(this, &CounterObserverService::OnItemComplete);
}
void CounterObserverService::RemoveListeners() {
  // Mirrors AddListeners: without quests nothing was hooked, so there is nothing to take off.
  if (!_dailyQuests) return;
  _dailyQuests->OnBundleCreatedEvent.Remove(this, &CounterObserverService::OnBundleCreated);
  _dailyQuests->OnItemCompleteEvent.Remove(this, &CounterObserverService::OnItemComplete);
}

void CounterObserverService::OnBundleCreated(bool isNew) {
  const char* counter = CountersHandler::DailyQuestsCounter;
  // A new bundle only lifts the counter from 0 to 1; a second one leaves it at 1.
  if (isNew && _provider.GetCount(counter) < 1) _provider.IncrementCounter(counter, 1);
}
void CounterObserverService::OnItemComplete(passes::IQuestTracker& quest) {
  // A finished quest counts only while its reward still waits to be taken.
  if (!quest.IsRewardReceived()) _provider.IncrementCounter(CountersHandler::DailyQuestsCounter, 1);
}

}  // namespace state
