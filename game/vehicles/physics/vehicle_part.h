#pragma once
// What a feature adds to every vehicle while it is built. One line in the feature's own .cpp file:
//
//   static const VehiclePart part("Seats", [](VehicleBuild& build) {
//     if (build.vehicle->GetVehicleType() == VehicleType::Car) build.root.AddComponent<...>();
//   });
//
// Parts are added in the order of their names, after the vehicle itself. Nothing in it has come to life yet.

#include "engine/scene/node.h"
#include "game/vehicles/model/vehicle_model.h"
#include "game/vehicles/physics/vehicle_data.h"

namespace vehicles {

struct VehicleBuild {
  const VehicleData& data;
  const VehicleShape& shape;
  engine::Node& root;  // carries the body, the health, the virtual mass and the IVehicle
  engine::RigidBody& body;
  engine::Node& ground;     // has the shape's coordinates, and the model
  engine::Node& collision;  // the same coordinates, and the shape's boxes as colliders
  VehicleModel& model;
  IVehicle* vehicle = nullptr;  // null only while the kind itself is built

  // A node at a point of the shape.
  engine::Node& Add(std::string name, engine::Vec3 position = {}, const engine::Quat& rotation = {}) const;
};

class VehiclePart {
 public:
  using Build = void (*)(VehicleBuild&);
  VehiclePart(const char* name, Build build);
  static void BuildAll(VehicleBuild& build);
};

}  // namespace vehicles
