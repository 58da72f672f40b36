// The car's way into traffic and back.

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/core/start/provider_container.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/features/input/i_vehicle_input.h"
#include "game/vehicles/physics/cars/car_traffic_gear.h"
#include "game/vehicles/physics/cars/mortavin_car.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_recovery.h"
#include "game/vehicles/physics/traffic_observation_provider.h"

namespace vehicles {

using core::TagsLayers;
using engine::Freeze;
using engine::Vec3;
using Mode = VehicleSimulationMode;

namespace {

constexpr float kSamePoint = 0.05f;  // m

// What can be in a car's way: all that its body would touch.
engine::LayerMask ObstacleLayers() {
  // Everything that the vehicle layer collides with, and what traffic watches for, less the layer
  // that rays ignore.
  return engine::LayerMask(TagsLayers::GetPhysicsLayerMask(TagsLayers::LayerIndex(TagsLayers::Vehicles)) |
                           TagsLayers::GetTrafficObservationLayers()) &
         ~engine::LayerMask(TagsLayers::MaskOf({TagsLayers::LayerIgnoreRaycast}));
}

// The road probe passes over people anyway, but the limbs of two would fill its list, and a full list is a wall to it.
engine::LayerMask RoadObstacleLayers() {
  return ObstacleLayers() &
         ~engine::LayerMask(TagsLayers::MaskOf(
             {TagsLayers::LayerAICharacter, TagsLayers::LayerAIRagdoll, TagsLayers::VehiclesRagdollDamage}));
}

// Each range needs a positive low end and a finite high end no smaller than it. Equal ends pass; a
// NaN at the high end fails the finite test.
bool IsConsistent(const DriverSettings& driver) {
  auto isRange = [](float low, float high) {
    return TrafficVehicleSettings::Positive(low) && std::isfinite(high) && high >= low;
  };
  return isRange(driver.minMaxSpeedPercent, driver.maxMaxSpeedPercent) &&
         isRange(driver.minConstantSpeedDuration, driver.maxConstantSpeedDuration);
}

// A wheel that has broken off is no longer Connected, and that alone keeps the car out of traffic.
bool HasAllWheels(const VehicleParent& vehicle) {
  return vehicle.wheels.size() >= 2 && std::ranges::all_of(vehicle.wheels, [](const Wheel* wheel) {
           return wheel && wheel->Rim && wheel->SuspensionParent && wheel->Connected;
         });
}

// Three grounded wheels do for a car with four or more, so one may hang over a kerb; a bike needs
// both.
bool IsOnItsWheels(const VehicleParent& vehicle) {
  return vehicle.groundedWheels >= std::min(int(vehicle.wheels.size()), 3);
}

// True as soon as one of the given axes is frozen, not only when all are.
bool IsFrozen(const engine::RigidBody& body, Freeze axes) {
  return (uint8_t(body.Constraints()) & uint8_t(axes)) != 0;
}

float Now() { return engine::TheClock().Time(); }

}  // namespace

// The presentation has to be built before the others that ask it for the car's size. The motor
// works on references to the rest, so all of them must live as long as it does.
CarTrafficGear::CarTrafficGear(MortavinCar& car, TrafficObservationProvider& provider)
    : presentation(*car.carTransform, car.vehicle->wheels, *car.motor, car.trafficSettings.MaximumSteerAngle),
      road(*car.carRigidbody, car.trafficSettings, GlobalControl::wheelCastMaskStatic, RoadObstacleLayers(),
           presentation.Size(), true),
      observer(*car.carRigidbody, car.trafficSettings,
               engine::LayerMask(TagsLayers::GetTrafficObservationLayers()), presentation.Size(), provider),
      room(*car.carRigidbody, GlobalControl::wheelCastMaskStatic, ObstacleLayers()),
      motor(*car.carRigidbody, car.trafficSettings, presentation.Size(),
            {road, presentation, &observer, &room, &provider}) {}

void MortavinCar::CreateTraffic() {
  // Refers to the controller and copes with a car that has no traffic motor yet, so it exists from
  // OnCreated on, unlike the gear.
  _trafficRecovery = std::make_unique<TrafficVehicleRecovery>(*_simulation, trafficSettings.Recovery);
}

void MortavinCar::ResolveObservationProvider() {
  if (!_simulation->ObservationProvider && core::ProviderContainer::Instance) {
    _simulation->ObservationProvider = core::ProviderContainer::Instance->TrafficObservationProvider;
  }
}

void MortavinCar::SetObservationPriority(bool hasPriority) {
  if (_simulation->ObservationProvider)
    _simulation->ObservationProvider->SetPriority(*carRigidbody, hasPriority);
}

void MortavinCar::ResetTrafficRecovery() { _trafficRecovery->Reset(); }

bool MortavinCar::CanPrepareTraffic() const {
  if (_isMovementLocked || !_simulation->CanUpdateTrafficRoute(_simulation->CaptureToken())) return false;
  switch (_simulation->Mode()) {
    case Mode::Traffic:
      return true;
    // A car knocked out of traffic may come back, but only if its driver belongs to traffic.
    case Mode::PassivePhysics:
      return _simulation->UsesTrafficSimulation();
    case Mode::DravoDriving:
      // A car on its side or roof has to be set upright first.
      return IsOnItsWheels(*vehicle);
    case Mode::Inactive:
      break;
  }
  return false;
}

VehicleTrafficProgress MortavinCar::TrafficProgress() const {
  // The default result has Ready unset, which TryExtendTraffic takes as a refusal.
  if (_simulation->Mode() != Mode::Traffic || !_traffic || !_traffic->motor.IsReady()) return {};
  const TrafficVehicleMotor& glider = _traffic->motor;
  const TrafficRoute& route = *glider.Route();
  const TrafficRouteSample& end = route[route.Count() - 1];
  // A looped route has no end to run out of, so its remaining distance is unlimited.
  return {.Ready = true,
          .Arrived = glider.HasArrived(),
          .RemainingDistance = route.Looped() ? kUnlimited : route.Length() - glider.Distance(),
          .Speed = glider.Motion().Speed(),
          .Acceleration = glider.Acceleration(),
          .Destination = end.Position,
          .ExitDirection = end.Forward};
}

bool MortavinCar::TryStartTraffic(const TrafficPath& path, const DriverSettings* driver,
                                  VehicleSimulationToken token, bool looped) {
  // All of this is checked before anything changes, so a refusal here leaves the car on its
  // present route.
  if (!_simulation->IsCurrent(token) || !CanPrepareTraffic() || !driver || !IsConsistent(*driver) ||
      !trafficSettings.IsValid() || !HasAllWheels(*vehicle)) {
    return false;
  }
  // Built at the first start and kept for later ones. Without a provider there is no gear and no
  // traffic.
  if (!_traffic) {
    ResolveObservationProvider();
    if (!_simulation->ObservationProvider) return false;
    _traffic = std::make_unique<CarTrafficGear>(*this, *_simulation->ObservationProvider);
    _simulation->RegisterTrafficMotor(&_traffic->motor);
    // Taken again after the motor is registered, so that the route is committed against the
    // controller's present state and not the one the caller saw.
    token = _simulation->CaptureToken();
  }

  TrafficVehicleMotor& glider = _traffic->motor;
  // The top speed is in km/h and the percentages are factors: 54 km/h is 15 m/s, and a maximum of
  // 1.2 makes the fastest 18 m/s.
  const float nominal = driver->maxSpeed / MetersPerSecondToKilometersPerHour;
  const float fastest = nominal * driver->maxMaxSpeedPercent;
  // In plain physics the car is still moving on its own, so it takes the route without committing
  // it and goes through recovery below.
  const bool isRolling = _simulation->Mode() == Mode::PassivePhysics;
  // The order counts: the limits are set before the route is tried, and the route is committed
  // only once the motor has taken it.
  if (!glider.ConfigureAmbientDriving(driver->checkObstacleRadius, fastest) ||
      !glider.TrySetRoute(path, looped, fastest, _simulation->CaptureMotion(), isRolling) ||
      (!isRolling && !_simulation->TryCommitTrafficRoute(token))) {
    return false;
  }
  // Each car, and each life of it, has its own changes of pace.
  uint32_t seed = (uint32_t(GetNode().ObjectId()) * 397) ^ uint32_t(_simulation->Generation());
  glider.SetCruiseRange(nominal * driver->minMaxSpeedPercent, fastest, driver->minConstantSpeedDuration,
                        driver->maxConstantSpeedDuration, seed);

  if (isRolling) glider.Deactivate(true);  // it has its route now, but must prove that it keeps to it
  // Opens the way for both cases below. A rolling car is handed to the recovery; a car under
  // control drops any old recovery and asks for traffic mode directly.
  _simulation->SetTrafficEligibility(true);
  if (isRolling) return _trafficRecovery->TryRecover(&glider, path, _simulation->CaptureToken(), Now());
  _trafficRecovery->Reset();
  return _simulation->TrySetMode(Mode::Traffic, VehicleModeRequestReason::Driver);
}

bool MortavinCar::TryExtendTraffic(const TrafficPath& path, const DriverSettings* driver,
                                   VehicleSimulationToken token, TrafficPath& merged) {
  // Cleared first, so every refusal below leaves the caller with null.
  merged = nullptr;
  const VehicleTrafficProgress progress = TrafficProgress();
  if (!progress.Ready || _traffic->motor.Route()->Looped() || !path || path->size() < 2) return false;
  // Measured on the ground plane, so a difference in height between the two paths does not count
  // against the join.
  const float gap = (path->front() - progress.Destination).Flat().Length();
  if (gap > trafficSettings.MaximumPathDeviation) return false;

  std::vector<Vec3> points = _traffic->motor.Route()->GetRemainingPoints(_traffic->motor.Distance());
  // If the new path begins within 5 cm of the old end, its first point is left out and the join is
  // not listed twice; at 0.3 m it is kept and bridges the gap.
  points.insert(points.end(), path->begin() + (gap < kSamePoint ? 1 : 0), path->end());
  TrafficPath whole = std::make_shared<const std::vector<Vec3>>(std::move(points));
  // The joined route begins with what is left of the old one, so the car carries on from where it
  // is.
  if (!TryStartTraffic(whole, driver, token, false)) return false;
  merged = whole;
  return true;
}

bool MortavinCar::TryEnablePassivePhysics() {
  // Does nothing outside traffic; within it, the car leaves its route the same way as for an
  // impact.
  return _simulation->Mode() == Mode::Traffic && _simulation->PrepareImpact(false);
}

bool MortavinCar::TryRecoverTraffic(const TrafficPath& path, VehicleSimulationToken token) {
  // Any frozen position axis rules recovery out here, height included.
  if (_supportsAmbientTraffic && !_isMovementLocked && !IsFrozen(*carRigidbody, Freeze::Position) &&
      HasAllWheels(*vehicle)) {
    // The motor is null if the car has never been in traffic; the recovery gets it that way.
    return _trafficRecovery->TryRecover(_traffic ? &_traffic->motor : nullptr, path, token, Now());
  }
  // Drops a recovery already under way, so it cannot go on once the car no longer qualifies.
  _trafficRecovery->Reset();
  return false;
}

void MortavinCar::StepTrafficRecovery(float deltaTime) {
  if (!_traffic) return;
  TrafficVehicleMotor& glider = _traffic->motor;
  const VehicleSimulationController& state = *_simulation;
  // Once it has been in traffic it drives on through mere bumps; only a blast or a grab makes it wait.
  const float disturbed =
      glider.HasDrivenInTraffic() ? state.LastExternalForceTime() : state.LastImpactTime();
  // Only a living car with an AI traffic driver, knocked into plain physics, steers itself while
  // it waits to return.
  const bool isDriven = state.Mode() == Mode::PassivePhysics && state.UsesTrafficSimulation() &&
                        state.Driver() == VehicleDriverKind::AI && state.IsAlive() && _input;
  // Somebody else has hold of the car. A frozen height is no hindrance here, only the two axes
  // along the ground.
  const bool isHeld = state.IsBeingPlaced() || state.PhysicsInteractionCount() > 0 || _isMovementLocked ||
                      IsFrozen(*carRigidbody, Freeze::PositionX | Freeze::PositionZ);
  // With a delay of 2 s and a disturbance at time 10, the wheels get their controls from 12 on;
  // each new disturbance starts the wait again.
  if (isDriven && !isHeld && Now() - disturbed >= trafficSettings.Recovery.ImpactDelay) {
    glider.StepRecovery({_input->GetAcceleration(), _input->GetSteering(), _input->GetBraking()}, deltaTime);
  } else {
    // Reached on every step in which a condition fails, so the motor has to bear being stopped
    // repeatedly.
    glider.StopRecovery();
  }
}

}  // namespace vehicles
