/*
 * Checks a vehicle's record and builds its node tree. The template's callback and Instantiate both
 * end in Build, which puts body, masses and health on the root and hangs model and collision below
 * it. Only then does BuildKind add what makes it move, and the registered parts come last because
 * they may rely on all of that.
 */
#include "game/vehicles/physics/vehicle_data.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/damage/unit_damage_receiver.h"
#include "game/scene/markers/virtual_mass.h"
#include "game/vehicles/features/driving/vehicle_camera_data.h"
#include "game/vehicles/features/weapons/armament.h"
#include "game/vehicles/physics/vehicle_part.h"

namespace vehicles {

using engine::Node;

void VehicleTraits::Fields(engine::Archive& a) {
  a("shape", shape)("colors", colors)("mass", mass, engine::Between(1, 1e5))("virtualMass", virtualMass);
  a("drag", drag)("angularDrag", angularDrag);
  a("health", health)("rootHeight", rootHeight)("cameraSettings", cameraSettings, engine::MayBeMissing);
  a("passengerSeats", passengerSeats)("armament", armament, engine::MayBeMissing)("cargo", cargo,
                                                                                  engine::MayBeMissing);
}

// The callback keeps this record's address, so the record must stay where it is while the template
// is in use.
VehicleData::VehicleData() : Template([this](Node& root) { Build(root); }) {}

void VehicleData::Check(const std::function<void(std::string)>& report) const {
  if (std::ranges::count(VehicleShapeNames(), shape) == 0)
    report("shape: there is no vehicle \"" + shape + "\"");
  if (colors.empty()) report("colors: it needs at least one");
  // Written as a negation so that NaN is reported too.
  if (!(mass > 0)) report("mass: must be above 0");
  if (!(virtualMass > 0)) report("virtualMass: must be above 0");
  if (health <= 0) report("health: must be above 0");
}

Node& VehicleData::Instantiate(const engine::Pose& ground, Node* parent) const {
  return Node::Build(Key(), parent, [&](Node& root) {
    // Raised along the ground's own up direction, so on a slope the height is measured at right
    // angles to it.
    root.SetPose(ground.position + ground.rotation.Up() * rootHeight, ground.rotation);
    Build(root);
  });
}

void VehicleData::Build(Node& root) const {
  root.layer = core::TagsLayers::LayerIndex(core::TagsLayers::Vehicles);
  auto& body = root.AddComponent<engine::RigidBody>(mass);
  body.SetDrag(drag);
  body.SetAngularDrag(angularDrag);
  root.AddComponent<scene::VirtualMass>().mass = virtualMass;
  root.AddComponent<scene::UnitDamageReceiver>().startingHealth = health;

  Node& ground = Node::Create("Model", &root);
  // Takes the root's height back: with 0.5 the root is half a metre up and the shape's origin is
  // on the ground again.
  ground.SetLocalPosition({0, -rootHeight, 0});
  // An empty list would make at() throw; Check reports such a record.
  engine::Color color = colors.at(size_t(engine::TheRandom().Range(0, int(colors.size()))));
  auto& model = ground.AddComponent<VehicleModel>(shape, color);
  model.Assemble();
  if (cargo) cargo->build(Node::Create("Cargo", &ground));

  Node& collision = Node::Create("Collision", &root);
  // The same offset as the model's, so the boxes can use the shape's coordinates unchanged.
  collision.SetLocalPosition(ground.LocalPosition());
  for (const BodyBox& box : model.Shape().boxes)
    collision.AddComponent<engine::BoxCollider>(box.size, box.center);

  VehicleBuild build{*this, model.Shape(), root, body, ground, collision, model};
  build.vehicle = BuildKind(build);
  // Parts may use the vehicle without asking, so they are left out when the kind returns null.
  if (build.vehicle) VehiclePart::BuildAll(build);
}

}  // namespace vehicles
