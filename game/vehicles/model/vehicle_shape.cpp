#include "game/vehicles/model/vehicle_shape.h"

#include <map>
#include <memory>

#include "engine/base/errors.h"
#include "engine/base/made_once.h"
#include "game/vehicles/model/bodywork.h"

namespace vehicles {

namespace {

constexpr int kLevels = 3;
constexpr float kReach[kLevels] = {22, 60, 350}, kWheelReach[kLevels] = {18, 50, 120};  // m

engine::Mesh Around(engine::Vec3 origin, engine::Mesh mesh) {
  for (engine::Vertex& vertex : mesh.vertices) vertex.position -= origin;
  return mesh;
}

VehicleShape MakeShape(const std::string& name) {
  VehicleShape shape;
  shape.name = name;
  std::vector<engine::Model::Detail> body, glass, turret, wheel, tire, rim, rotor;
  for (int level = 0; level < kLevels; ++level) {
    Bodywork work(level);
    Build(work, name);
    body.push_back(
        {work.Cut([](BodyPart part) { return part != BodyPart::Glass && part != BodyPart::Turret; }),
         kReach[level]});
    engine::Mesh panes = work.Cut([](BodyPart part) { return part == BodyPart::Glass; });
    // The far body has glass of its own; this one lasts a little longer, so that there is never none.
    if (level == 0 && !panes.indices.empty()) {
      shape.glassCenter = panes.GetBounds().Center();
      glass.push_back({Around(shape.glassCenter, std::move(panes)), kGlassReach});
    }
    engine::Mesh gun = work.Cut([](BodyPart part) { return part == BodyPart::Turret; });
    shape.turretPivot = work.turret;
    if (!gun.indices.empty()) turret.push_back({Around(work.turret, std::move(gun)), kReach[level]});
    work.b.Take();
    {
      auto alongZ = work.b.At({}, engine::Quat::FromEuler(90, 0, 0));
      work.Tire();
      tire.push_back({work.b.Take(), kWheelReach[level]});
      work.Rim();
      if (!work.IsFar()) rim.push_back({work.b.Take(), kWheelReach[level]});
    }
    work.Wheel();
    wheel.push_back({work.b.Take(), kWheelReach[level]});
    work.Rotor();
    rotor.push_back({work.b.Take(), kReach[level]});
    if (level > 0) continue;
    shape.wheelRadius = work.wheelRadius, shape.wheelWidth = work.wheelWidth;
    shape.wheels = work.wheels, shape.lamps = work.lamps, shape.rotors = work.rotors,
    shape.boxes = work.boxes;
    shape.driver = work.driver, shape.passenger = {-work.driver.x, work.driver.y, work.driver.z};
    shape.eyes = work.eyes, shape.bonnetView = work.bonnetView, shape.motor = work.motor;
    shape.steeringWheel = work.steeringWheel, shape.exhausts = work.exhausts;
  }
  shape.body = engine::Model::Make(body);
  if (!turret.empty()) shape.turret = engine::Model::Make(turret);
  if (!glass.empty()) shape.glass = engine::Model::Make(glass);
  shape.wheel = engine::Model::Make(wheel);
  shape.tire = engine::Model::Make(tire);
  shape.rim = engine::Model::Make(rim);
  if (!shape.rotors.empty()) shape.rotor = engine::Model::Make(rotor);
  return shape;
}

}  // namespace

engine::Bounds VehicleShape::Bounds() const {
  engine::Bounds all;
  for (const BodyBox& box : boxes) all.Add(engine::Bounds::FromCenter(box.center, box.size));
  return all;
}

const VehicleShape* FindVehicleShape(const std::string& name) {
  static auto& shapes = *new engine::MadeOnce<VehicleShape>;
  return IsKnown(name) ? &shapes.Get(name, [&] { return MakeShape(name); }) : nullptr;
}

void MakeAhead(const std::string& name) {
  const VehicleShape* shape = FindVehicleShape(name);
  if (shape && !shape->wheels.empty()) PiecesOf(*shape);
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

}  // namespace vehicles
