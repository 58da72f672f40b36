#pragma once
// The daily gifts.

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"
#include "game/state/storage/amounts.h"

namespace shop {

struct GiftsStorage {
  std::string id = "default";  // of the schedule
  bool hasSchedule = false;
  std::vector<std::string> scheduleItems;  // one gift per day
  std::vector<int> scheduleMoney;          // counts only when it is as long as the gifts
  std::vector<int> visibleDays;
  int lastDay = 0;               // of the last gift taken
  int64_t lastReceivedTime = 0;  // Unix seconds
  bool gotLastItem = false;

  template <class A>
  void Fields(A& a) {
    a("id", id);
    a("hasSchedule", hasSchedule);
    a("scheduleItems", scheduleItems);
    state::SavedAmount(a, "scheduleMoney", scheduleMoney);
    a("visibleDays", visibleDays);
    a("lastDay", lastDay, engine::Count);
    core::SavedTime(a, "lastReceivedTime", lastReceivedTime);
    a("gotLastItem", gotLastItem);
  }
  const std::string& GetId() const { return id; }
  void SetId(std::string value) { id = std::move(value); }
  bool HasSchedule() const { return hasSchedule; }
  void SetHasSchedule(bool value) { hasSchedule = value; }
  const std::vector<std::string>& GetScheduleItems() const { return scheduleItems; }
  void SetScheduleItems(std::vector<std::string> items) { scheduleItems = std::move(items); }
  const std::vector<int>& GetScheduleMoney() const { return scheduleMoney; }
  void SetScheduleMoney(std::vector<int> money) { scheduleMoney = std::move(money); }
  const std::vector<int>& GetVisibleDays() const { return visibleDays; }
  void SetVisibleDays(std::vector<int> days) { visibleDays = std::move(days); }
  int GetLastDay() const { return lastDay; }
  void SetLastDay(int day) { lastDay = day; }
  int64_t GetLastReceivedTime() const { return lastReceivedTime; }
  void SetLastReceivedTime(int64_t time) { lastReceivedTime = time; }
  void SetGotLastItem(bool value) { gotLastItem = value; }
};

}  // namespace shop
