/*
 * Holds the saved form of the counters, a dictionary from id to counter. Fields names what is
 * stored, and each change of a count is told through the counter's own event.
 */
#pragma once
// The small numbers on buttons that say that something new waits.

#include <string>

#include "engine/base/event.h"
#include "engine/data/field_rule.h"
#include "game/state/storage/amounts.h"
#include "game/state/storage/saved_dictionary.h"

namespace state {

struct NotificationCounter {
  std::string id;
  int count = 0;
  engine::Event<const std::string&, int> OnCounterChangedEvent;  // id, new count

  // Has to be spelled out, because the copy constructor below suppresses the implicit one.
  NotificationCounter() = default;
  NotificationCounter(const NotificationCounter& other)
      : id(other.id), count(other.count) {}  // without listeners

  template <class A>
  void Fields(A& a) {
    // The event is left out, so listeners are not saved.
    a("id", id)("count", count, engine::Count);
  }
  int GetCount() const { return count; }
  void Increment(int value) {
    count = AddAmount(count, value);
    OnCounterChangedEvent(id, count);
  }
  void Watch() {
    count = 0;
    // Sent even if the count was already 0.
    OnCounterChangedEvent(id, 0);
  }
};
using NotificationsCountersDictionary = SavedDictionary<std::string, NotificationCounter>;

struct NotificationsCountersStorage {
  NotificationsCountersDictionary counters;

  template <class A>
  void Fields(A& a) {
    a("counters", counters);
  }
};

}  // namespace state
