/*
 * Builds events and their values and turns them into text or a keyed map. A Param's constructor
 * fixes its type and fills the one matching field, which ToString later picks by that type. An
 * Event holds either a single Param or a list, while the common values travel apart in
 * EventExtraParams.
 */
#include "game/services/analytics_event.h"

#include <fmt/format.h>

#include <utility>

#include "engine/data/json.h"

namespace services {

Param::Param(std::string name, double value)
    : ParameterName(std::move(name)), ParameterType(EventParamType::Double), DoubleValue(value) {}
Param::Param(std::string name, int32_t value)
    : ParameterName(std::move(name)), ParameterType(EventParamType::Int), IntValue(value) {}
Param::Param(std::string name, int64_t value)
    : ParameterName(std::move(name)), ParameterType(EventParamType::Long), LongValue(value) {}
Param::Param(std::string name, std::string value)
    : ParameterName(std::move(name)), ParameterType(EventParamType::String), StringValue(std::move(value)) {}

std::string Param::ToString() const {
  switch (ParameterType) {
    case EventParamType::Double:
      return fmt::format("{}: {}", ParameterName, DoubleValue);
    case EventParamType::Int:
      return fmt::format("{}: {}", ParameterName, IntValue);
    case EventParamType::Long:
      return fmt::format("{}: {}", ParameterName, LongValue);
    // Also reached by a Param without a type, which prints its name and an empty value.
    default:
      return ParameterName + ": " + StringValue;
  }
}

engine::Json EventExtraParams::ToDictionary() const {
  engine::Json all = engine::Json::Map();
  all.Set("days_since_reg", DaysSinceReg);
  all.Set("days_since_reg_calendar", DaysSinceRegCalendar);
  // Flags go out as the numbers 0 and 1.
  all.Set("bots_enabled", int(BotsEnabled));
  all.Set("police_enabled", int(PoliceEnabled));
  all.Set("segment", Segment);
  all.Set("playtime_minutes", PlaytimeMinutes);
  all.Set("session_minutes", SessionMinutes);
  all.Set("session_time", SessionTime);
  all.Set("session_num", SessionNum);
  all.Set("user_id", UserId);
  // Without a player the map ends here with ten keys instead of fifteen.
  if (!HasPlayerInfo) return all;
  all.Set("player_weapon", Weapon);
  all.Set("is_driver", int(IsDriver));
  all.Set("player_vehicle", Vehicle);
  all.Set("sector", Sector);
  all.Set("position", Position);
  return all;
}

Event::Event(std::string name) : Name(std::move(name)) {}
Event Event::One(std::string name, Param parameter) {
  Event ev(std::move(name));
  // Fully qualified, since the member ParamSource hides the enum of the same name inside Event.
  ev.ParamSource = ::services::ParamSource::One;
  ev.Parameter = std::move(parameter);
  return ev;
}
Event::Event(std::string name, std::vector<Param> parameters)
    : Name(std::move(name)), ParamSource(::services::ParamSource::Array), Parameters(std::move(parameters)) {}

std::string Event::ToString() const {
  // Goes by the name of the single value, not by ParamSource: a named one wins, otherwise the list
  // is joined, and with neither the result is "a []".
  std::string inner = Parameter.ParameterName.empty() ? "" : Parameter.ToString();
  if (inner.empty()) {
    for (const Param& parameter : Parameters) inner += (inner.empty() ? "" : ", ") + parameter.ToString();
  }
  return Name + " [" + inner + "]";
}

}  // namespace services
