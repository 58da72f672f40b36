#include "engine/input/accelerometer.h"

#include <SDL2/SDL.h>

#include "engine/app/orientation.h"

namespace engine {

// Its readings arrive with the window's events, so without a window there are none.
Accelerometer::Accelerometer()
    : _hasSensors(SDL_WasInit(SDL_INIT_VIDEO) && SDL_InitSubSystem(SDL_INIT_SENSOR) == 0) {
  for (int index = 0; _hasSensors && !_sensor && index < SDL_NumSensors(); ++index) {
    if (SDL_SensorGetDeviceType(index) == SDL_SENSOR_ACCEL) _sensor = SDL_SensorOpen(index);
  }
}

Accelerometer::~Accelerometer() {
  if (_sensor) SDL_SensorClose(_sensor);
  if (_hasSensors) SDL_QuitSubSystem(SDL_INIT_SENSOR);
}

Vec3 Accelerometer::Acceleration() const {
  float push[3] = {};  // what holds the device up, in m/s²
  if (_sensor) SDL_SensorGetData(_sensor, push, 3);
  const Vec3 measured = Vec3(push[0], push[1], push[2]) / -SDL_STANDARD_GRAVITY;
  return ToScreenFrame(_pretended.value_or(measured), GetScreenOrientation());
}

}  // namespace engine
