#include "game/vehicles/model/vehicle_shape.h"

#include <map>
#include <memory>

#include "engine/base/errors.h"
#include "game/vehicles/model/bodywork.h"

namespace vehicles {

namespace {

constexpr int kLevels = 3;
constexpr float kReach[kLevels] = {22, 60, 350}, kWheelReach[kLevels] = {18, 50, 120};  // m

VehicleShape MakeShape(const std::string& name) {
  VehicleShape shape;
  shape.name = name;
  std::vector<engine::Model::Detail> body, wheel, rotor;
  for (int level = 0; level < kLevels; ++level) {
    Bodywork work(level);
    Build(work, name);
    body.push_back({work.b.Take(), kReach[level]});
    work.Wheel();
    wheel.push_back({work.b.Take(), kWheelReach[level]});
    work.Rotor();
    rotor.push_back({work.b.Take(), kReach[level]});
    if (level > 0) continue;
    shape.wheelRadius = work.wheelRadius, shape.wheelWidth = work.wheelWidth;
    shape.wheels = work.wheels, shape.lamps = work.lamps, shape.rotors = work.rotors,
    shape.boxes = work.boxes;
    shape.driver = work.driver, shape.passenger = {-work.driver.x, work.driver.y, work.driver.z};
  }
  shape.body = engine::Model::Make(body);
  shape.wheel = engine::Model::Make(wheel);
  if (!shape.rotors.empty()) shape.rotor = engine::Model::Make(rotor);
  return shape;
}

}  // namespace

const VehicleShape* FindVehicleShape(const std::string& name) {
  static auto& shapes = *new std::map<std::string, VehicleShape>;
  auto found = shapes.find(name);
  if (found != shapes.end()) return &found->second;
  if (!IsKnown(name)) return nullptr;
  return &shapes.emplace(name, MakeShape(name)).first->second;
}

engine::Mesh MakeParkedVehicle(const std::string& name, int level) {
  Bodywork work(level);
  work.parked = true;
  Build(work, name);
  for (const WheelSpot& spot : work.wheels) {
    auto place = work.b.At(spot.center, spot.center.x < 0 ? 180.0f : 0.0f);
    work.Wheel();
  }
  for (const RotorSpot& spot : work.rotors) {
    auto place = work.b.At(spot.center, spot.Turn(), {spot.radius, spot.radius, spot.radius});
    work.Rotor();
  }
  return work.b.Take();
}

std::vector<BodyBox> BoxesOf(const std::string& name) {
  Bodywork work(kLevels - 1);
  Build(work, name);
  return work.boxes;
}

}  // namespace vehicles
