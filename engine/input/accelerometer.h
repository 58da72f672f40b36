#pragma once
// How the device is tilted. The sensor costs power, so it runs only while one of these lives.
//
//   Accelerometer tilt;
//   if (tilt.IsPresent()) steering = tilt.Acceleration().x;

#include <optional>

#include "engine/math/vec.h"

struct _SDL_Sensor;

namespace engine {

class Accelerometer {
 public:
  Accelerometer();
  ~Accelerometer();
  Accelerometer(const Accelerometer&) = delete;
  Accelerometer& operator=(const Accelerometer&) = delete;

  bool IsPresent() const { return _sensor || _pretended; }
  // Where a loose thing in the device would fall, in g: x to the right of the picture, y to its top, z towards the
  // player. Flat on a table that is (0, 0, -1). Zero without a sensor.
  Vec3 Acceleration() const;

  // For tests: from now on there is a sensor, and it says this, along the upright device's own axes.
  void Pretend(Vec3 ofDevice) { _pretended = ofDevice; }

 private:
  _SDL_Sensor* _sensor = nullptr;
  bool _hasSensors = false;
  std::optional<Vec3> _pretended;
};

}  // namespace engine
