/*
 * Keeps a registry of build functions by name and runs them on each new vehicle. The map sorts by
 * name, so the order doesn't depend on which static part registers first.
 */
#include "game/vehicles/physics/vehicle_part.h"

#include <map>

namespace vehicles {
namespace {

std::map<std::string, VehiclePart::Build>& Parts() {
  // Created on first use, because parts register from static constructors in other files.
  static std::map<std::string, VehiclePart::Build> parts;
  return parts;
}

}  // namespace

engine::Node& VehicleBuild::Add(std::string name, engine::Vec3 position, const engine::Quat& rotation) const {
  engine::Node& node = engine::Node::Create(std::move(name), &root);
  node.SetLocalPose(ground.LocalPosition() + position, rotation);
  return node;
}

// A second part of the same name replaces the first.
VehiclePart::VehiclePart(const char* name, Build build) { Parts()[name] = build; }

void VehiclePart::BuildAll(VehicleBuild& build) {
  for (auto& [name, add] : Parts()) add(build);
}

}  // namespace vehicles
