#pragma once
// One thing that happened, as the outside services are told of it: a name, values of its own, and the common ones, which
// AnalyticsProvider fills in when it leaves.
//
//   LogEvent({"race_start", {{"track_id", 3}, {"source", "retry"}}})

#include <cstdint>
#include <string>
#include <vector>

namespace engine {
class Json;
}

namespace services {

enum class EventParamType : int { None, Double, Int, Long, String, Parameters };
enum class ParamSource : int { None, One, Array };  // where an event keeps its own values

struct Param {
  std::string ParameterName;
  EventParamType ParameterType = EventParamType::None;
  double DoubleValue = 0;
  int32_t IntValue = 0;
  int64_t LongValue = 0;
  std::string StringValue;  // of whatever is no number

  Param() = default;
  Param(std::string name, double value);
  Param(std::string name, int32_t value);
  Param(std::string name, int64_t value);
  Param(std::string name, std::string value);
  Param(std::string name, const char* value) : Param(std::move(name), std::string(value)) {}
  std::string ToString() const;
};

// What goes with every event.
struct EventExtraParams {
  int32_t DaysSinceReg = 0, DaysSinceRegCalendar = 0;
  bool BotsEnabled = false, PoliceEnabled = false;
  std::string Segment;
  int32_t PlaytimeMinutes = 0, SessionMinutes = 0, SessionTime = 0, SessionNum = 0;
  std::string Weapon, Vehicle;
  bool IsDriver = false;
  std::string Sector, Position, UserId;
  bool HasPlayerInfo = false;  // else the five of the player are left out

  engine::Json ToDictionary() const;  // in the order in which they are sent
};

struct EventPlayerParams {
  std::string Weapon, Vehicle;
  bool IsDriver = false;
  std::string Sector, Position;
};

struct Event {
  std::string Name;
  ::services::ParamSource ParamSource = ::services::ParamSource::None;
  Param Parameter;                // the only one
  std::vector<Param> Parameters;  // or all
  EventExtraParams ExtraParams;

  Event() = default;
  Event(std::string name);
  Event(std::string name, std::vector<Param> parameters);
  static Event One(std::string name, Param parameter);
  std::string ToString() const;  // for diagnostics
};

}  // namespace services
