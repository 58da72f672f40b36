#pragma once
// Named waits and counts of a day that go on while the game is closed: what was bought, and when it can be had again.
// They run on the device's clock.

#include <cstdint>
#include <string>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace shop {

struct TimerStorage;

class TimerProvider : public engine::Tracked {
 public:
  TimerProvider(state::Storage<TimerStorage>& storage, TimerServiceData*, state::EventMachine& events,
                core::SessionTimerProvider& sessionTimer)
      : _storage(storage), _events(events), _sessionTimer(sessionTimer) {}
  void AddListeners();
  void RemoveListeners();

  // Each change is written at once.
  void StartTimer(const std::string& id, int64_t cooldown);  // seconds; anew when it runs
  int64_t GetRemainingTime(const std::string& id) const;     // 0 when there is none
  void StopTimer(const std::string& id);
  void IncrementCounter(const std::string& id, int max);
  int GetCounter(const std::string& id) const;  // 0 when there is none
  int GetRemainingCounter(const std::string& id, int total) const { return total - GetCounter(id); }
  void RemoveCounter(const std::string& id);

 private:
  void OnSecond();
  void MendClock();

  state::Storage<TimerStorage>& _storage;
  state::EventMachine& _events;
  core::SessionTimerProvider& _sessionTimer;
};

}  // namespace shop
