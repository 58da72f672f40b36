#include "engine/render/scenery/environment.h"

#include "engine/render/scenery/daylight.h"

namespace engine {

Environment::Environment() { Show(Daylight::AlwaysDay(), hour); }

void Environment::SetHour(float value) { Show(TheDaylight(), value); }

void Environment::Show(const Daylight& daylight, float value) {
  hour = value;
  mainLight = daylight.LightAt(value);
  ambientColor = daylight.AmbientAt(value);
  ambientIntensity = 1;
}

}  // namespace engine
