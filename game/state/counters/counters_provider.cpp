/*
 * Keeps the counters in the saved storage and tells listeners when they change. IncrementCounter
 * and the Watch methods alter counters and then go through Changed, which writes the storage and
 * sends the new total; presenters made here listen to that and read their own selection again.
 * Timers feed in through the event machine once AddListeners has run.
 */
#include "game/state/counters/counters_provider.h"

#include <algorithm>

#include "game/state/counters/counter_presenter.h"
#include "game/state/counters/notifications_counters_storage.h"
#include "game/state/events/event_machine.h"
#include "game/state/storage/storage.h"

namespace state {

CountersProvider::CountersProvider(Storage<NotificationsCountersStorage>& storage, EventMachine& eventMachine)
    : _storage(storage), _eventMachine(eventMachine) {}

NotificationCounter& CountersProvider::GetCounter(const std::string& id) {
  auto& counters = _storage.GetData().counters;
  if (NotificationCounter* counter = counters.Find(id)) return *counter;
  // The counter needs its own copy of the id, because it passes that to the listeners of its own
  // event.
  counters[id].id = id;
  // Even a first reading writes the new, empty counter. No total is sent, since a count of 0
  // doesn't alter the sum.
  _storage.Flush();
  // Looked up again after Flush, so the result doesn't rest on a reference taken before it.
  return _storage.GetData().counters[id];
}

int CountersProvider::GetCount(const std::string& id) { return GetCounter(id).GetCount(); }

// Adds up the counters whose id passes the test; with no match the sum is 0.
template <class Test>
int CountersProvider::Sum(Test test) const {
  int sum = 0;
  for (const auto& [id, counter] : _storage.GetData().counters) {
    if (test(id)) sum = AddAmount(sum, counter.GetCount());
  }
  return sum;
}

int CountersProvider::GetCount(const std::vector<std::string>& ids) const {
  int sum = 0;
  for (const std::string& id : ids) {
    const NotificationCounter* counter = _storage.GetData().counters.Find(id);
    // Unknown ids are skipped and not created. An id that stands in the list twice is added twice.
    if (counter) sum = AddAmount(sum, counter->GetCount());
  }
  return sum;
}
int CountersProvider::GetCountContains(const std::string& part) const {
  // An empty part is found in every id, so it selects all counters.
  return Sum([&](const std::string& id) { return id.find(part) != std::string::npos; });
}
int CountersProvider::GetCountByPrefix(const std::string& prefix) const {
  return Sum([&](const std::string& id) { return id.starts_with(prefix); });
}
int CountersProvider::GetTotalCount() const {
  return Sum([](const std::string&) { return true; });
}

void CountersProvider::Changed() {
  // Written first, so the change is already stored when listeners hear of it.
  _storage.Flush();
  OnTotalChangedEvent(GetTotalCount());
}

void CountersProvider::IncrementCounter(const std::string& id, int value) {
  GetCounter(id).Increment(value);
  Changed();
}

void CountersProvider::WatchCounter(const std::string& id) {
  NotificationCounter& counter = GetCounter(id);
  // A counter that is already at 0 causes no write and no event.
  if (counter.GetCount() < 1) return;
  counter.Watch();
  Changed();
}

// Sets all matches to 0 and reports once after the loop, so many counters cost one write. It
// reports even when nothing matched.
template <class Test>
void CountersProvider::WatchAll(Test test) {
  for (auto& [id, counter] : _storage.GetData().counters) {
    if (test(id)) counter.Watch();
  }
  Changed();
}
void CountersProvider::WatchCounterByPartlyId(const std::string& part) {
  WatchAll([&](const std::string& id) { return id.find(part) != std::string::npos; });
}
void CountersProvider::WatchByLastId(const std::string& lastId) {
  // Compares what follows the last dot: "Shop.WeaponsCategory.WeaponsPistols" gives
  // "WeaponsPistols". Without a dot, rfind gives npos, adding 1 wraps to 0, and the whole id is
  // compared.
  WatchAll([&](const std::string& id) { return id.substr(id.rfind('.') + 1) == lastId; });
}

std::unique_ptr<CounterPresenter> CountersProvider::CreateCounter(CounterWidget& view) {
  // The caller owns the presenter, which holds on to this provider and the widget.
  return std::make_unique<CounterPresenter>(view, *this);
}
std::unique_ptr<CounterPresenter> CountersProvider::CreateCounter(CounterWidget& view,
                                                                  std::vector<std::string> ids) {
  auto presenter = CreateCounter(view);
  presenter->SetIds(std::move(ids));
  return presenter;
}
std::unique_ptr<CounterPresenter> CountersProvider::CreateCounter(CounterWidget& view,
                                                                  const std::string& id) {
  auto presenter = CreateCounter(view);
  presenter->SetId(id);
  return presenter;
}
std::unique_ptr<CounterPresenter> CountersProvider::CreatePartlyCounter(CounterWidget& view,
                                                                        const std::string& part) {
  auto presenter = CreateCounter(view);
  presenter->SetPartlyId(part);
  return presenter;
}
std::unique_ptr<CounterPresenter> CountersProvider::CreatePrefixCounter(CounterWidget& view,
                                                                        const std::string& prefix) {
  auto presenter = CreateCounter(view);
  presenter->SetPrefixId(prefix);
  return presenter;
}

void CountersProvider::AddListeners() {
  _eventMachine.OnTimerStopped.Add(this, &CountersProvider::OnTimerStopped);
  _eventMachine.OnTimerCounterRemoved.Add(this, &CountersProvider::OnTimerCounterRemoved);
}
void CountersProvider::RemoveListeners() {
  _eventMachine.OnTimerStopped.Remove(this, &CountersProvider::OnTimerStopped);
  _eventMachine.OnTimerCounterRemoved.Remove(this, &CountersProvider::OnTimerCounterRemoved);
}
void CountersProvider::OnTimerStopped(const std::string& id) { IncrementCounter(id, 1); }
void CountersProvider::OnTimerCounterRemoved(const std::string& id, bool isMax) {
  // Only a removal with isMax set counts; the others pass unnoticed.
  if (isMax) IncrementCounter(id, 1);
}

}  // namespace state
