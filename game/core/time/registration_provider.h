#pragma once
// Who this installation is, and how long and how often its player has played. Kept in the preferences store
// directly, so it survives a cleared game.

#include <string>

#include "engine/base/event.h"
#include "game/core/base/forward.h"

namespace core {

class RegistrationProvider : public engine::Tracked {
 public:
  static constexpr const char* IdKey = "key";
  static constexpr const char* DayKey = "installation_date";
  static constexpr const char* SessionsKey = "sessions_count";
  static constexpr const char* DayCountKey = "day_count";
  static constexpr const char* PlayTimeMinutesKey = "playtime_minutes";
  static constexpr const char* PlayTimeSessionRecordKey = "playtime_minutes_session_record";
  static constexpr const char* FirstStartDateKey = "first_start_date";
  static constexpr int FirstSession = 1;

  RegistrationProvider();  // counts a new session; the first is over once he has played a minute
  void Initialize(SessionTimerProvider& sessionTimerProvider);
  void AddListeners();
  void RemoveListeners();

  engine::Event<int> OnPlaytimeMinutesChangedEvent, OnPlaytimeMinutesSessionRecordChangedEvent;

  const std::string& GetId() const { return _id; }     // 32 random hexadecimal digits
  int GetDay() const { return _day; }                  // since the installation, of 24 hours each
  int GetDayCalendar() const { return _dayCalendar; }  // the same, but a day begins at midnight
  bool DayChanged() const { return _dayChanged; }      // since the last start
  int GetSessions() const { return _sessions; }        // the number of this one, from 1
  int GetPlayTimeMinutes() const { return _playtimeMinutes; }
  const std::string& GetFirstStart() const { return _firstStartDate; }  // a date of Times; empty when unknown
  int GetHoursSinceFirstStart() const { return _hoursSinceFirstStart; }

  void IncrementPlayTimeMinutes();

 private:
  void OnMinute(int) { IncrementPlayTimeMinutes(); }

  int _day = 0, _dayCalendar = 0, _sessions = 0;
  std::string _id;
  bool _dayChanged = false;
  std::string _firstStartDate;
  int _playtimeMinutes = 0, _playtimeMinutesSession = 0, _playtimeMinutesSessionRecord = 0;
  int _hoursSinceFirstStart = -1;
  SessionTimerProvider* _sessionTimerProvider = nullptr;
};

}  // namespace core
