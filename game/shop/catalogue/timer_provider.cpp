#include "game/shop/catalogue/timer_provider.h"

#include <algorithm>
#include <vector>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/time/session_timer_provider.h"
#include "game/core/time/times.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/catalogue/timer_storage.h"
#include "game/state/events/event_machine.h"
#include "game/state/storage/trade.h"

namespace shop {

using core::Times;

constexpr int64_t kLongestWait = 366 * int64_t(Times::SecondsInDay);

// As its product says; none when no product has it any more.
static int64_t OwnWait(const std::string& id) {
  for (const engine::Asset* asset : engine::TheContent().Loaded()) {
    const auto* timer = dynamic_cast<const ProductTimerData*>(asset);
    if (timer && timer->id == id) return std::clamp<int64_t>(timer->cooldown, 0, kLongestWait);
  }
  return 0;
}

void TimerProvider::AddListeners() {
  _sessionTimer.OnSessionSecondChangedEvent.Add(this, &TimerProvider::OnSecond);
}
void TimerProvider::RemoveListeners() {
  _sessionTimer.OnSessionSecondChangedEvent.Remove(this, &TimerProvider::OnSecond);
}

void TimerProvider::StartTimer(const std::string& id, int64_t cooldown) {
  const int64_t now = Times::UtcNowDateTimeSeconds();
  _storage.GetData().timers[id] = {id, now, now + cooldown};
  _storage.Flush();
  _events.FireTimerStarted(id, cooldown);
}
int64_t TimerProvider::GetRemainingTime(const std::string& id) const {
  const TimerRecord* timer = _storage.GetData().timers.Find(id);
  if (!timer) return 0;
  // One that begins later than now was started while the device's clock was ahead.
  const int64_t now = std::max(Times::UtcNowDateTimeSeconds(), timer->startTimestamp);
  return std::max<int64_t>(timer->finishTimestamp - now, 0);
}
void TimerProvider::StopTimer(const std::string& id) {
  if (!_storage.GetData().timers.Remove(id)) return;
  _storage.Flush();
  _events.FireTimerStopped(id);
}

void TimerProvider::IncrementCounter(const std::string& id, int max) {
  CounterDictionary& counters = _storage.GetData().counters;
  if (!counters.Contains(id)) counters.Add(id, {id, 0, max, Times::NowDateSeconds()});
  const int count = ++counters[id].count;
  _storage.Flush();
  _events.FireTimerCounterUpdated(id, count);
}
int TimerProvider::GetCounter(const std::string& id) const {
  const CounterRecord* counter = _storage.GetData().counters.Find(id);
  return counter ? counter->count : 0;
}
void TimerProvider::RemoveCounter(const std::string& id) {
  const CounterRecord* counter = _storage.GetData().counters.Find(id);
  if (!counter) return;
  const bool isMax = counter->max >= 1 && counter->count >= counter->max;
  _storage.GetData().counters.Remove(id);
  _storage.Flush();
  _events.FireTimerCounterRemoved(id, isMax);
}

void TimerProvider::OnSecond() {
  const state::Trade together;
  MendClock();
  std::vector<std::string> finished, outdated;
  for (const auto& [id, timer] : TimerDictionary(_storage.GetData().timers)) {
    const int64_t remaining = GetRemainingTime(id);
    remaining < 1 ? finished.push_back(id) : _events.FireTimerUpdated(id, remaining);
  }
  for (const std::string& id : finished) StopTimer(id);
  const int64_t today = Times::NowDateSeconds();
  for (const auto& [id, counter] : _storage.GetData().counters) {
    if (counter.date < today) outdated.push_back(id);
  }
  for (const std::string& id : outdated) RemoveCounter(id);
}

void TimerProvider::MendClock() {
  const int64_t now = Times::UtcNowDateTimeSeconds(), today = Times::NowDateSeconds();
  bool isChanged = false;
  for (auto& [id, timer] : _storage.GetData().timers) {
    int64_t wait = timer.finishTimestamp - timer.startTimestamp;
    const bool hasStart = timer.startTimestamp > 0, hasWait = wait >= 0 && wait <= kLongestWait;
    if (hasStart && hasWait && timer.startTimestamp <= now) continue;
    if (!hasStart || !hasWait || wait == 0) wait = OwnWait(id);
    timer = {id, now, now + wait};
    isChanged = true;
  }
  for (auto& [id, counter] : _storage.GetData().counters) {
    if (counter.date > 0 && counter.date <= today) continue;
    counter.date = today;
    isChanged = true;
  }
  if (isChanged) _storage.RequestFlush();
}

}  // namespace shop
