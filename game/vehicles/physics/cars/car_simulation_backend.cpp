/*
 * Carries out a car's change of simulation mode by switching groups of its components on and off.
 * The groups are gathered once, when the backend is made, so the car must have its components by
 * then. While it is driven the wheels and springs carry it; while it is parked, balls in place of
 * the wheels do, built at the first need and fitted to the rims each time they are switched on. A
 * car on two wheels also gets a pair of feet.
 */
#include "game/vehicles/physics/cars/car_simulation_backend.h"

#include "engine/audio/audio.h"
#include "engine/nav/nav_obstacle.h"
#include "game/vehicles/physics/cars/mortavin_car.h"
#include "game/vehicles/physics/cars/vehicle_npc_damage_collider.h"
#include "game/vehicles/physics/dynamics/assists/balance.h"
#include "game/vehicles/physics/dynamics/assists/flip_control.h"
#include "game/vehicles/physics/dynamics/assists/steering_control.h"
#include "game/vehicles/physics/dynamics/assists/vehicle_assist.h"
#include "game/vehicles/physics/dynamics/drivetrain/motor.h"
#include "game/vehicles/physics/dynamics/drivetrain/transmission.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/dynamics/hover/hover_wheel.h"
#include "game/vehicles/physics/dynamics/surfaces/tire_mark.h"
#include "game/vehicles/physics/dynamics/surfaces/tire_screech.h"
#include "game/vehicles/physics/dynamics/wheels/suspension.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"

namespace vehicles {

using engine::Component;
using engine::Node;

namespace {

// Gathers the components kind by kind, in the order of the template's arguments, not in the order
// of the nodes.
template <class... Kinds>
std::vector<Component*> AllBelow(const Node& root) {
  std::vector<Component*> all;
  (std::ranges::copy(root.GetBelow<Kinds>(true), std::back_inserter(all)), ...);
  return all;
}

// Leaves a component alone if it is already as asked, so a repeated call doesn't set it again.
void SetAllEnabled(const std::vector<Component*>& components, bool enabled) {
  for (Component* component : components) {
    if (component->IsEnabled() != enabled) component->SetEnabled(enabled);
  }
}

}  // namespace

// FlipControl and VehicleAssist are in both of the first two lists, so SetDravoEnabled switches
// them as well. To keep the assists off in a driven car, SetAssistsEnabled(false) has to come
// after it.
CarSimulationBackend::CarSimulationBackend(MortavinCar& car)
    : _car(car),
      _vehicleComponents(
          AllBelow<VehicleParent, Motor, VehicleAssist, VehicleBalance, BikeBalance, FlipControl,
                   SteeringControl, Transmission, Suspension, Wheel, HoverWheel, TireMarkCreate, TireScreech>(
              car.GetNode())),
      _assists(AllBelow<FlipControl, VehicleAssist>(car.GetNode())),
      _collisionServices(AllBelow<engine::NavObstacle, VehicleNpcDamageCollider>(car.GetNode())),
      _npcDamageCollider(car.GetNode().GetComponent<VehicleNpcDamageCollider>()) {}

bool CarSimulationBackend::IsGrounded() const { return _car.vehicle->groundedWheels > 0; }

void CarSimulationBackend::SetDravoEnabled(bool enabled) {
  VehicleParent& vehicle = *_car.vehicle;
  if (!enabled) {
    // Runs before the components are switched off, so that nothing begun earlier goes on in a car
    // that is no longer simulated.
    vehicle.StopAllCoroutines();
  } else if (_car.Simulation()->Mode() != VehicleSimulationMode::DravoDriving) {
    // Others read its motion before its first step.
    const engine::RigidBody& body = *_car.carRigidbody;
    vehicle.sqrVelMag = body.Velocity().SqrLength();
    vehicle.velMag = std::sqrt(vehicle.sqrVelMag);
    vehicle.localVelocity = F::ToLocalDirection(*_car.carTransform, body.Velocity());
    vehicle.localAngularVel = F::ToLocalDirection(*_car.carTransform, body.AngularVelocity());
  }
  SetAllEnabled(_vehicleComponents, enabled);
  // Enabling alone doesn't start the motor: someone must also be giving the car input.
  _car.motor->ignition = enabled && _car.Input();
  if (enabled) {
    // Only now are the components on that the input is meant for.
    _car.ApplyDravoInput();
  } else if (auto* sound = _car.motor->GetNode().GetComponent<engine::AudioSource>()) {
    sound->SetEnabled(false);
  }
}

void CarSimulationBackend::SetPassiveCollidersEnabled(bool enabled) {
  SetParkedWheelCollidersState(enabled);
  if (_npcDamageCollider) _npcDamageCollider->SetPassivePhysics(enabled);
}

void CarSimulationBackend::SetCollisionServicesEnabled(bool enabled) {
  SetAllEnabled(_collisionServices, enabled);
}

void CarSimulationBackend::SetAssistsEnabled(bool enabled) { SetAllEnabled(_assists, enabled); }

void CarSimulationBackend::SetPrecisePhysics(bool precise) {
  precise ? _car.vehicle->SetPreciseMode() : _car.vehicle->SetOptimizedMode();
  _car.carRigidbody->SetSolverIterations(precise ? PlayerSolverIterations : 0);
}

void CarSimulationBackend::ClearDravoInput() { _car.ClearDravoInput(true); }

void CarSimulationBackend::SetParkedWheelCollidersState(bool state) {
  // A car that is disabled or inactive never gets its balls, even if they are asked for.
  state = state && _car.IsEnabled() && _car.GetNode().IsActive();
  // Without this a repeated call would settle the wheels and place the balls again.
  if (state == _parkedPhysics.Enabled) return;
  if (!_parkedPhysics.Root) BuildParkedState();
  // Out of traffic the wheels stay where they were seen.
  bool settles = _car.Simulation()->Mode() != VehicleSimulationMode::Traffic;
  for (size_t i = 0; i < _parkedPhysics.Colliders.size(); ++i) {
    Wheel& wheel = *_car.vehicle->wheels[i];
    engine::SphereCollider& ball = *_parkedPhysics.Colliders[i];
    // Before the ball is placed, since settling moves the rim that the ball is centred on.
    if (state && settles) Settle(wheel);
    if (state) ball.Set(wheel.Radius(), _parkedPhysics.Root->ToLocal(wheel.Rim->Position()));
    // A wheel that has come off leaves its corner without support.
    ball.SetEnabled(state && wheel.Connected);
  }
  // After the loop, because the feet are placed by the balls' new centres.
  SetStandState(state);
  _parkedPhysics.Enabled = state;
}

// A foot on either side, a little above the line between the wheels: it leans on one of them.
void CarSimulationBackend::SetStandState(bool state) {
  constexpr float kRadius = 0.08f, kSpread = 0.45f, kLift = 0.02f;  // m
  float side = -1;
  for (engine::SphereCollider* foot : _parkedPhysics.Stand) {
    const engine::SphereCollider &front = *_parkedPhysics.Colliders.front(),
                                 &rear = *_parkedPhysics.Colliders.back();
    engine::Vec3 middle = (front.Center() + rear.Center()) * 0.5f;
    // With a front ball of 0.3 m, a foot's centre is 0.2 m below the middle and its underside 0.28
    // m, so 0.02 m stay free beneath it. The feet stand 0.45 m to the left and right.
    if (state) foot->Set(kRadius, middle + engine::Vec3(side * kSpread, kRadius + kLift - front.Radius(), 0));
    foot->SetEnabled(state);
    side = -side;
  }
}

void CarSimulationBackend::BuildParkedState() {
  // The list of wheels is read below, so the vehicle has to be initialized first.
  _car.vehicle->Initialize();
  _parkedPhysics.Root = &Node::Build("Parked Wheel Colliders", _car.carTransform, [&](Node& holder) {
    holder.layer = GlobalControl::ignoreWheelCastLayer;
    auto addBall = [&] {
      auto& ball = holder.AddComponent<engine::SphereCollider>();
      ball.SetEnabled(false);
      return &ball;
    };
    const std::vector<Wheel*>& wheels = _car.vehicle->wheels;
    // One ball for each wheel in the same order, even for one that is off:
    // SetParkedWheelCollidersState pairs them by index.
    for (Wheel* wheel : wheels) {
      wheel->Initialize();
      _parkedPhysics.Colliders.push_back(addBall());
    }
    if (wheels.size() == 2) _parkedPhysics.Stand = {addBall(), addBall()};
  });
}

// A wheel that hung in the air would leave the parked car on stilts.
void CarSimulationBackend::Settle(Wheel& wheel) {
  Suspension& spring = *wheel.SuspensionParent;
  spring.GetSpringVectors();  // the car may have been turned since its last step
  // Only a wheel hanging lower than half its travel is moved. At 0.9 with a suspensionDistance of
  // 0.2 m it shifts by 0.2 * (0.5 - 0.9) = -0.08 m along the spring; at 0.3 it stays.
  float travel = std::min(wheel.TravelDist, ParkedSuspensionCompression);
  wheel.Rim->SetPosition(wheel.Rim->Position() +
                         spring.springDirection * (spring.suspensionDistance * (travel - wheel.TravelDist)));
  // Stored so that settling the same wheel again moves it no further.
  wheel.TravelDist = travel;
}

}  // namespace vehicles
