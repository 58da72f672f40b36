#pragma once
// How each vehicle is built: its meshes, and where wheels, lamps and seats are. Metres from the point on the ground in
// its middle; z points forwards.

#include <string>
#include <vector>

#include "engine/math/vec.h"
#include "engine/model/mesh.h"
#include "engine/render/model.h"

namespace vehicles {

struct WheelSpot {
  engine::Vec3 center;
  bool steers = false;
};

struct RotorSpot {
  engine::Vec3 center;
  float radius = 1;
  bool isFlat = true;         // turns about the upright axis
  bool facesForward = false;  // else about the one that runs across
  engine::Quat Turn() const {
    return isFlat         ? engine::Quat()
           : facesForward ? engine::Quat::FromEuler(90, 0, 0)
                          : engine::Quat::FromEuler(0, 0, 90);
  }
};

struct LampSpot {
  enum class Kind : uint8_t { Head, Tail, BlueBeacon, RedBeacon };
  Kind kind = Kind::Head;
  engine::Vec3 position;
};

struct BodyBox {  // what one bumps into
  engine::Vec3 center, size;
};

struct VehicleShape {
  std::string name;        // of the unit, without its folder: "pico", "taxi"
  engine::ModelRef body;   // painted with the tint where the owner may choose the colour
  engine::ModelRef wheel;  // its axle runs along x, the outer side is +x
  engine::ModelRef rotor;  // 1 m long blades, turning about y
  float wheelRadius = 0.36f, wheelWidth = 0.24f;
  std::vector<WheelSpot> wheels;  // front left, front right, rear left, rear right
  std::vector<RotorSpot> rotors;
  std::vector<LampSpot> lamps;
  std::vector<BodyBox> boxes;
  engine::Vec3 driver;  // where his hips are
  engine::Vec3 passenger;

  float Length() const { return boxes.front().size.z; }
  float Width() const { return boxes.front().size.x; }
};

// Made when it is first asked for and then kept; null when there is none of this name. Main thread.
const VehicleShape* FindVehicleShape(const std::string& name);
const std::vector<std::string>& VehicleShapeNames();

// The whole vehicle in one mesh, for those that only stand there. Any thread. level: 0 near, 1 middle, 2 far.
engine::Mesh MakeParkedVehicle(const std::string& name, int level);
std::vector<BodyBox> BoxesOf(const std::string& name);

}  // namespace vehicles
