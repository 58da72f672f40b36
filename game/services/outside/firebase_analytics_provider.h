#pragma once
// Sends the events that are meant for it to the second back-end, without the common values. They wait until that can be
// used. Callable from any thread.

#include <deque>
#include <mutex>

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/services/analytics_event.h"

namespace services {

class Journal;

class FirebaseAnalyticsProvider : public engine::Tracked {
 public:
  FirebaseAnalyticsProvider(FirebaseModule& firebaseModule, Journal& journal);
  void LogEvent(const Event& ev);

 private:
  void SendEnqueue();
  void SendMessageFb(const Event& ev);

  FirebaseModule& _firebaseModule;
  Journal& _journal;
  std::mutex _mutex;
  std::deque<Event> _eventsFb;
};

}  // namespace services
