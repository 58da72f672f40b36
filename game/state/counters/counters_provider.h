#pragma once
// The small numbers on buttons that say that something new waits behind them. Features count up what turned
// up, and "watch" a counter (back to 0) when the player has looked. Every change is written at once.

#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"

namespace state {

class CounterPresenter;
class CounterWidget;
class EventMachine;
struct NotificationCounter;
struct NotificationsCountersStorage;
template <class T>
class Storage;

class CountersProvider : public engine::Tracked {
 public:
  CountersProvider(Storage<NotificationsCountersStorage>& storage, EventMachine& eventMachine);

  engine::Event<int> OnTotalChangedEvent;  // the sum of all counters

  // Makes the counter when there is none. Good until the records are loaded again.
  NotificationCounter& GetCounter(const std::string& id);
  int GetCount(const std::string& id);
  int GetCount(const std::vector<std::string>& ids) const;
  int GetCountContains(const std::string& part) const;
  int GetCountByPrefix(const std::string& prefix) const;
  int GetTotalCount() const;

  void IncrementCounter(const std::string& id, int value);
  void WatchCounter(const std::string& id);
  void WatchCounterByPartlyId(const std::string& part);
  void WatchByLastId(const std::string& lastId);  // "Shop.Weapons.Pistols" by "Pistols"

  // Show on a button: the sum of all counters, of a list, one, or those whose id has a part or a beginning.
  std::unique_ptr<CounterPresenter> CreateCounter(CounterWidget& view);
  std::unique_ptr<CounterPresenter> CreateCounter(CounterWidget& view, std::vector<std::string> ids);
  std::unique_ptr<CounterPresenter> CreateCounter(CounterWidget& view, const std::string& id);
  std::unique_ptr<CounterPresenter> CreatePartlyCounter(CounterWidget& view, const std::string& part);
  std::unique_ptr<CounterPresenter> CreatePrefixCounter(CounterWidget& view, const std::string& prefix);

  void AddListeners();
  void RemoveListeners();

 private:
  template <class Test>
  int Sum(Test test) const;
  template <class Test>
  void WatchAll(Test test);
  void Changed();
  void OnTimerStopped(const std::string& id);
  void OnTimerCounterRemoved(const std::string& id, bool isMax);

  Storage<NotificationsCountersStorage>& _storage;
  EventMachine& _eventMachine;
};

}  // namespace state
