#pragma once
// One model of vehicle as a designer describes it (content/vehicles/). Each record is also the template that builds
// it, so a unit names it as "template": "vehicles/pico". Every kind of vehicle derives its own record.

#include <string>
#include <vector>

#include "engine/content/content.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace vehicles {

class Armament;
struct VehicleBuild;

// What all kinds have.
struct VehicleTraits {
  std::string shape;                  // as in FindVehicleShape
  std::vector<engine::Color> colors;  // each new one draws one of them
  float mass = 1000;                  // kg
  float virtualMass = 100;            // kg: what its hits weigh; see scene::VirtualMass
  float drag = 0.02f, angularDrag = 0.5f;
  int health = 1000;        // hit points
  float rootHeight = 0.5f;  // m: of the vehicle's own origin above that of its shape
  VehicleCameraData* cameraSettings = nullptr;
  int passengerSeats = 1;  // at most 3
  const Armament* armament = nullptr;
  const engine::Template* cargo = nullptr;  // rides along; its origin is on the ground under the middle
  void Fields(engine::Archive& a);
};

class VehicleData : public engine::Template, public VehicleTraits {
 public:
  VehicleData();
  void Fields(engine::Archive& a) override { VehicleTraits::Fields(a); }
  void Check(const std::function<void(std::string)>& report) const override;

  // A new one that stands with its wheels (or its water line) at this place.
  engine::Node& Instantiate(const engine::Pose& ground, engine::Node* parent = nullptr) const;

 protected:
  // Adds what makes it move to the body, model and health that all kinds have. Null for what nobody drives.
  virtual IVehicle* BuildKind(VehicleBuild& build) const = 0;

 private:
  void Build(engine::Node& root) const;
};

}  // namespace vehicles
