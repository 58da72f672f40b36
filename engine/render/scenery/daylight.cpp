#include "engine/render/scenery/daylight.h"

#include <algorithm>

#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/math/measures.h"

namespace engine {

ENGINE_ASSET(Daylight);

void HourLook::Fields(Archive& a) {
  a("hour", hour)("light", light)("strength", strength)("pitch", pitch)("yaw", yaw)("isMoon", isMoon);
  a("skyTop", skyTop)("horizon", horizon)("ambient", ambient)("ambientStrength", ambientStrength);
}
void Daylight::Fields(Archive& a) { a("hours", hours)("lamps", lamps)("stars", stars); }

void Daylight::Check(const std::function<void(std::string problem)>& report) const {
  if (hours.empty()) report("there must be one hour at least");
  if (!std::ranges::is_sorted(hours, {}, &HourLook::hour)) report("the hours must stand in their order");
}

Daylight::Moment Daylight::At(float hour) const {
  const HourLook* from = &hours.back();  // from the last hour of the day it goes on to the first
  for (const HourLook& to : hours) {
    const float span = Repeat(to.hour - from->hour, 24), past = Repeat(hour - from->hour, 24);
    if (past <= span && span > 0) return {*from, to, SmoothStep(past / span)};
    from = &to;
  }
  return {*from, *from, 0};
}

Sky Daylight::SkyAt(float hour) const {
  const Moment m = At(hour);
  hour = Repeat(hour, 24);
  return {m.Blend(&HourLook::skyTop), m.Blend(&HourLook::horizon), lamps(hour), stars(hour)};
}

Light Daylight::LightAt(float hour) const {
  const Moment m = At(hour);
  Light light;
  if (m.from.isMoon == m.to.isMoon) {
    light.color = m.Blend(&HourLook::light);
    light.intensity = Lerp(m.from.strength, m.to.strength, m.t);
    light.rotation =
        Quat::FromEuler(Lerp(m.from.pitch, m.to.pitch, m.t), LerpAngle(m.from.yaw, m.to.yaw, m.t), 0);
  } else {                        // sun and moon change over below the horizon, where neither gives light
    constexpr float kBelow = -8;  // degrees
    const HourLook& shown = m.t < 0.5f ? m.from : m.to;
    const float sunk = 1 - std::fabs(m.t * 2 - 1);  // 1 when they change
    light.color = shown.light;
    light.intensity = shown.strength;
    light.rotation = Quat::FromEuler(Lerp(shown.pitch, kBelow, sunk), shown.yaw, 0);
  }
  return light;
}

Color Daylight::AmbientAt(float hour) const {
  const Moment m = At(hour);
  return m.Blend(&HourLook::ambient) * Lerp(m.from.ambientStrength, m.to.ambientStrength, m.t);
}

const Daylight& Daylight::AlwaysDay() {
  static const Daylight day;
  return day;
}

const Daylight& TheDaylight() {
  auto* content = TheContent().Find<Daylight>("scene/daylight");
  return content && !content->hours.empty() ? *content : Daylight::AlwaysDay();
}

}  // namespace engine
