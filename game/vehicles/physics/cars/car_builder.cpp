#include "game/vehicles/physics/cars/car_builder.h"

#include "engine/nav/nav_obstacle.h"
#include "engine/physics/joint.h"
#include "engine/render/mesh_renderer.h"
#include "game/vehicles/physics/cars/mortavin_car.h"
#include "game/vehicles/physics/cars/trailer_keeper.h"
#include "game/vehicles/physics/cars/vehicle_npc_damage_collider.h"
#include "game/vehicles/physics/dynamics/assists/crash_guard.h"
#include "game/vehicles/physics/dynamics/assists/jump_assist.h"
#include "game/vehicles/physics/dynamics/assists/wall_guard.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_detect.h"
#include "game/vehicles/physics/dynamics/surfaces/tire_screech.h"
#include "game/vehicles/physics/dynamics/wheels/suspension_part.h"

namespace vehicles {

using engine::MeshRenderer;
using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

Quat Outwards(const WheelSpot& spot) { return Quat::Yaw(spot.center.x < 0 ? -90 : 90); }

}  // namespace

IVehicle* CarBuilder::Build() {
  BuildChassis();
  _build.root.AddComponent<VehicleNpcDamageCollider>(_build.collision);
  engine::Bounds bounds = _shape.Bounds();
  _build.root.AddComponent<engine::NavObstacle>(bounds.Size(),
                                                bounds.Center() + _build.ground.LocalPosition());
  return _motor ? &AddCar() : nullptr;
}

void CarBuilder::BuildChassis() {
  _build.model.RemoveWheels();
  AddRoot();
  for (const WheelSpot& spot : _shape.wheels) _root->hover ? AddHoverWheel(spot) : AddWheel(spot);
  PairWheels();
  if (!_root->hover) {
    Node& tires = _build.Add("Tire screech");
    AddSound(tires, nullptr, true);
    tires.AddComponent<TireScreech>();
  }
  if (_tuning.drive == CarDrive::Towed) return AddCoupling();
  AddSteering();
  AddEngine();
  AddAssists();
  AddDamage();
  AddLamps();
  if (_root->towVehicle) _build.root.AddComponent<TrailerKeeper>();
}

void CarBuilder::AddRoot() {
  _root = &_build.root.AddComponent<VehicleParent>(_tuning.vehicle);
  _root->hover = _tuning.drive == CarDrive::Hover;
  _root->crashSnd = &AddSound(_build.Add("Crashes"), nullptr, false, 90);
  float between = (_shape.wheels.front().center.z + _shape.wheels.back().center.z) / 2;
  _root->centerOfMassOffset +=
      _build.ground.LocalPosition() + Vec3(0, _shape.wheelRadius + _tuning.centerOfMassHeight, between);
  _build.body.SetCenterOfMass(_root->centerOfMassOffset);

  Vec3 box = _tuning.inertiaBox == Vec3() ? _shape.Bounds().Size() : _tuning.inertiaBox;
  _build.body.SetInertiaTensor(BoxInertia(box, _build.data.mass));

  const engine::Bounds hull = _shape.Bounds();
  const float height = hull.Center().y + _build.ground.LocalPosition().y;
  _build.root.AddComponent<WallGuard>(hull.Extents().z, height);
  _build.root.AddComponent<CrashGuard>(hull.Extents().x, hull.Extents().z, height);
}

void CarBuilder::AddWheel(const WheelSpot& spot) {
  Node& top = _build.Add("Suspension", spot.center + Vec3(0, _tuning.springHeight, 0), Outwards(spot));
  top.AddComponent<DriveForce>();
  auto& suspension = top.AddComponent<Suspension>(AxleOf(spot).suspension);
  _suspensions.push_back(&suspension);

  Node& hub = Node::Create("Wheel", &top);
  Node& rim = Node::Create("Rim", &hub);
  rim.AddComponent<MeshRenderer>(_shape.rim);
  Node::Create("Tire", &rim).AddComponent<MeshRenderer>(_shape.tire);
  hub.AddComponent<DriveForce>();
  auto& wheel = hub.AddComponent<Wheel>(AxleOf(spot).wheel);
  wheel.GetWheelDimensions();
  wheel.tireRadius = _shape.wheelRadius;  // exactly: the whole tuning rests on it
  suspension.wheel = &wheel;
  _root->wheels.push_back(&wheel);
  DressWheel(wheel);
  if (_tuning.showsSuspension) AddLinkage(suspension);
}

// A wishbone from the floor to the hub, and a spring from above.
void CarBuilder::AddLinkage(Suspension& suspension) {
  Node& top = suspension.GetNode();
  Node& hub = Node::Create("Hub", &top);
  hub.SetLocalPosition({0, -_tuning.springHeight, 0});
  auto& follower = hub.AddComponent<SuspensionPart>();
  follower.suspension = &suspension;
  follower.isHub = true;

  float inwards = std::fabs(top.LocalPosition().x) * 0.55f;
  Vec3 end(0, 0, -_shape.wheelWidth / 2);
  for (Vec3 from : {Vec3(-0.2f, -0.1f, -inwards), Vec3(0.2f, -0.1f, -inwards), Vec3(0, 0.35f, -inwards)}) {
    Node& link = Node::Create("Link", &top);
    link.SetLocalPosition(from);
    link.SetLocalScale({1, 1, Vec3::Distance(from, hub.LocalPosition() + end)});
    link.AddComponent<MeshRenderer>(from.x == 0 ? Fittings().spring : Fittings().arm);
    auto& part = link.AddComponent<SuspensionPart>();
    part.suspension = &suspension;
    part.connectObj = &hub;
    part.connectPoint = end;
    part.stretch = true;
  }
}

void CarBuilder::AddHoverWheel(const WheelSpot& spot) {
  Node& pad = _build.Add("Hover wheel", spot.center, Outwards(spot));
  auto& wheel = pad.AddComponent<HoverWheel>(AxleOf(spot).hover);
  wheel.visualWheel = &Node::Create("Pad", &pad);
  wheel.visualWheel->SetLocalRotation(Quat::LookRotation(-Vec3::Up(), Vec3::Forward()));
  wheel.visualWheel->AddComponent<MeshRenderer>(Fittings().hoverPad);
  Node& jet = Node::Create("Jet", wheel.visualWheel);
  jet.SetLocalRotation(Quat::FromEuler(90, 0, 0));
  wheel.jetParticles = &AddParticles(jet, "particles/hover_jet");
  _root->hoverWheels.push_back(&wheel);
}

void CarBuilder::PairWheels() {
  for (Suspension* one : _suspensions) {
    Vec3 mirrored = one->GetNode().LocalPosition() * Vec3(-1, 1, 1);
    for (Suspension* other : _suspensions) {
      if (other != one && other->GetNode().LocalPosition() == mirrored) one->oppositeWheel = other;
    }
  }
}

void CarBuilder::AddSteering() {
  Node* wheel = _build.model.SteeringWheel();
  Node& node = wheel ? *wheel : _build.Add("Steering");
  if (_root->hover) {
    node.AddComponent<HoverSteer>(_tuning.hoverSteering).steeredWheels = _root->hoverWheels;
  } else {
    node.AddComponent<SteeringControl>(_tuning.steering).steeredWheels = _suspensions;
  }
}

void CarBuilder::AddEngine() {
  Node& node = _build.Add("Engine", _shape.motor);
  if (_root->hover) {
    auto& motor = node.AddComponent<HoverMotor>(_tuning.motor, _tuning.hoverMotor);
    motor.wheels = _root->hoverWheels;
    _motor = &motor;
  } else {
    node.AddComponent<DriveForce>();
    auto& motor = node.AddComponent<GasMotor>(_tuning.motor, _tuning.gas);
    AddTransmission(motor);
    _motor = &motor;
  }
  _root->engine = _motor;
  DressEngine();
}

void CarBuilder::AddTransmission(GasMotor& engine) {
  Node& node = _build.Add("Transmission", {0, _shape.wheelRadius, 0});
  engine.outputDrives = {&node.AddComponent<DriveForce>()};
  if (_tuning.drive == CarDrive::Continuous) {
    _transmission = &node.AddComponent<ContinuousTransmission>(_tuning.transmission, _tuning.continuous);
  } else {
    engine.transmission = &node.AddComponent<GearboxTransmission>(_tuning.transmission, _tuning.gearbox);
    for (Gear& gear : engine.transmission->gears) {
      if (gear.ratio > 0) gear.ratio *= _tuning.gearFactor;
    }
    _transmission = engine.transmission;
  }
  for (Suspension* suspension : _suspensions) {
    _transmission->outputDrives.push_back(&suspension->GetNode().Require<DriveForce>());
    _transmission->outputDrives.back()->active = suspension->driveEnabled;
  }
}

void CarBuilder::AddAssists() {
  Node& root = _build.root;
  root.AddComponent<VehicleAssist>(_tuning.assist);
  root.AddComponent<FlipControl>(_tuning.flip);
  if (_tuning.balancing == CarBalance::Leaning) root.AddComponent<VehicleBalance>(_tuning.balance);
  if (_tuning.balancing == CarBalance::Upright) root.AddComponent<BikeBalance>(_tuning.bikeBalance);
  // These two are switched on while the player drives.
  if (_tuning.jumpAssist) root.AddComponent<JumpAssist>(*_tuning.jumpAssist).SetEnabled(false);
  root.AddComponent<StuntDetect>(_motor).SetEnabled(false);
}

// It is joined to its tower when that hitches it.
void CarBuilder::AddCoupling() {
  auto& coupling = _build.root.AddComponent<engine::ConeTwistJoint>(Vec3::Forward(), 80, 80, 25);
  coupling.SetAnchor(_tuning.hitch);
  coupling.SetConnectedAnchor(_tuning.towerHitch);
  _build.model.SetLamps(false);
}

MortavinCar& CarBuilder::AddCar() {
  auto& car = _build.root.AddComponent<MortavinCar>();
  car.carTransform = &_build.root;
  car.carRigidbody = &_build.body;
  car.vehicle = _root;
  car.motor = _motor;
  car.transmission = dynamic_cast<GearboxTransmission*>(_transmission);
  car.trafficSettings = _tuning.traffic;
  car.cameraSettings = _build.data.cameraSettings;
  engine::Bounds bounds = _shape.Bounds();
  car.topPoint = &_build.Add("Top point", {0, bounds.max.y + 0.2f, bounds.Center().z});
  car.ejectionPoint =
      &_build.Add("Ejection point", {_shape.driver.x, bounds.max.y + 0.3f, _shape.driver.z + 1.2f});
  AddViews(car);
  AddSignals(car);
  return car;
}

}  // namespace vehicles
