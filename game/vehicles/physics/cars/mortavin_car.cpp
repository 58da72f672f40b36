/*
 * Joins one car's driver, simulation controller, wheels, motor, damage and siren. OnCreated builds
 * the controller and comes first; OnEnabled then resumes it and OnDisabled suspends it. Controls
 * flow from SetInput, once the controller has accepted the driver, through ListenTo for the button
 * events and ApplyDravoInput for the pedals and steering. Calls into the controller can end the
 * car's life or start a new one before they return, so the code compares the controller's
 * generation before and after and gives up when it has changed.
 */
#include "game/vehicles/physics/cars/mortavin_car.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/minigames/jobs/vehicles/job_vehicles.h"
#include "game/scene/damage/i_damage.h"
#include "game/vehicles/features/input/ai_vehicle_input.h"
#include "game/vehicles/features/input/player_vehicle_input.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/vehicles/features/seats/vehicle_collision_damage_view.h"
#include "game/vehicles/physics/cars/car_simulation_backend.h"
#include "game/vehicles/physics/cars/car_traffic_gear.h"
#include "game/vehicles/physics/dynamics/drivetrain/gas_motor.h"
#include "game/vehicles/physics/dynamics/drivetrain/gearbox_transmission.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"
#include "game/vehicles/physics/traffic/traffic_vehicle_recovery.h"

namespace vehicles {

using enum VehicleSimulationMode;
using Reason = VehicleModeRequestReason;

MortavinCar::MortavinCar() = default;
MortavinCar::~MortavinCar() = default;

int MortavinCar::UpdateOrder() const { return kStepDriver; }

// Callers must drop the rest of their work on false, or they would write the old life's state into
// the new one.
template <class Call>
bool MortavinCar::Outlives(Call call) {
  int generation = _simulation->Generation();
  call();
  return _simulation->Generation() == generation;
}

// --- life ----------------------------------------------------------------------------------------------------

void MortavinCar::OnCreated() {
  // Settled once per car: it takes at least two wheels, no hover wheels and no PoliceVehicle on
  // the node. SetInput and TryRecoverTraffic rely on it later.
  _supportsAmbientTraffic = !GetNode().GetComponent<minigames::PoliceVehicle>() &&
                            vehicle->wheels.size() > 1 && vehicle->hoverWheels.empty();
  // The backend comes first because the controller is built on a reference to it; the provider
  // lookup and CreateTraffic in turn need the controller.
  _backend = std::make_unique<CarSimulationBackend>(*this);
  _simulation = std::make_unique<VehicleSimulationController>(*carRigidbody, *_backend);
  ResolveObservationProvider();
  CreateTraffic();
  _damage = &GetNode().Require<scene::IDamage>();
  // Subscribed after the controller exists, since these handlers call straight into it without a
  // null check.
  _damage->OnDamaged.Add(this, &MortavinCar::OnDamaged);
  _damage->OnDead.Add(this, &MortavinCar::OnDead);
  _damage->OnReset.Add(this, &MortavinCar::OnReset);
  motor->OnBoostChanged.Add(this, &MortavinCar::OnBoostChanged);
}

void MortavinCar::OnEnabled() {
  auto* seats = GetNode().GetComponent<IEnterableVehicle>();
  // A driver in the seat while _input is null is the left-over one. Putting him out may switch the
  // car off, hence the guard.
  bool isSameLife = Outlives([&] {
    if (seats && !_input && seats->HasDriver()) seats->Exit();  // left over from its last life
  });
  if (!isSameLife || !IsActive()) return;

  // A body that is kinematic or does not collide starts Inactive; otherwise the enabled state of
  // the vehicle component decides between driving and plain physics.
  VehicleSimulationMode mode = Inactive;
  if (carRigidbody->DetectsCollisions() && !carRigidbody->IsKinematic()) {
    mode = vehicle->IsEnabled() ? DravoDriving : PassivePhysics;
  }
  // Resume is expected to raise the generation by exactly one. From 7 it should read 8 afterwards;
  // a 9 means the car was switched again inside the call, and that later change has already done
  // its own setup.
  int generation = _simulation->Generation() + 1;
  _simulation->Resume(!_damage->IsDead(), mode);
  if (_simulation->Generation() != generation || !_simulation->IsActive() || !IsActive()) return;
  ResetTrafficRecovery();
  UpdateParkingBrake();
}

void MortavinCar::OnDisabled() {
  if (!_simulation) return;
  SetObservationPriority(false);
  StopAllCoroutines();
  ResetTrafficRecovery();
  // Clears _input as well, which is how the next OnEnabled recognises a driver who stayed in his
  // seat.
  ListenTo(nullptr);
  vehicle->holdEbrakePark = true;
  motor->ignition = false;
  SetMovementLocked(false);
  ShowSirenLights(false);  // its sound ends by itself; the lights would flash on in its next life
  // Suspend should raise the generation by one too; PutOccupantsOut gets that number to know
  // whether this shutdown is still the latest.
  int generation = _simulation->Generation() + 1;
  _simulation->Suspend();
  // Only when the component alone goes off. If the whole node is off, a remaining driver is put
  // out by the next OnEnabled.
  if (GetNode().IsActive()) PutOccupantsOut(generation);
}

// Passengers leave before the driver. Either exit may bring the car back to life, so the state is
// checked again before each, and a failure among the passengers is thrown on only after the driver
// has had his turn.
void MortavinCar::PutOccupantsOut(int generation) {
  auto* seats = GetNode().GetComponent<IEnterableVehicle>();
  auto isStillOff = [&] { return _simulation->Generation() == generation && !_simulation->IsActive(); };
  if (!seats || !isStillOff()) return;
  std::exception_ptr failure;
  try {
    seats->ExitPassengers();
  } catch (...) {
    failure = std::current_exception();  // the driver must get out all the same
  }
  if (isStillOff()) seats->Exit();
  if (failure) std::rethrow_exception(failure);
}

void MortavinCar::OnFixedUpdate() {
  float step = engine::TheClock().FixedDeltaTime();
  // The controller steps first, so that the recovery judges the mode and impact times as this step
  // leaves them.
  _simulation->FixedStep(step);
  StepTrafficRecovery(step);
}

void MortavinCar::OnContactEnter(const engine::Contact& collision) {
  VehiclePhysicsBridge::ProcessCollision(carRigidbody, collision);
}

// --- the driver ----------------------------------------------------------------------------------------------

void MortavinCar::SetInput(IVehicleInput* input) {
  if (!_simulation || (input && !HasRequiredComponents())) return;
  ResolveObservationProvider();
  // Every input that is not a PlayerVehicleInput counts as AI, but it is a traffic driver only if
  // it is an AIVehicleInput that asks for traffic and the car supports it.
  VehicleDriverKind kind = VehicleDriverKind::None;
  if (input)
    kind = dynamic_cast<PlayerVehicleInput*>(input) ? VehicleDriverKind::Player : VehicleDriverKind::AI;
  auto* brain = dynamic_cast<AIVehicleInput*>(input);
  bool isTrafficDriver = _supportsAmbientTraffic && brain && brain->UsesTrafficSimulation;
  // The controller decides before anything here changes: after a refusal the previous input keeps
  // its event handlers, ignition and brakes.
  if (!_simulation->SetDriver(kind, input, isTrafficDriver)) return;

  ListenTo(input);
  SetObservationPriority(input && !_simulation->UsesTrafficSimulation());
  motor->ignition = input && _simulation->AcceptsDravoInput();
  // Reads _input, so it has to follow ListenTo. The controls are then applied at once instead of
  // at the next update.
  UpdateParkingBrake();
  ApplyDravoInput();
}

// Moves the five button handlers from the old input to the new one. Setting the same input again
// returns early, otherwise each press would be handled twice.
void MortavinCar::ListenTo(IVehicleInput* input) {
  static constexpr std::pair<engine::Event<> IVehicleInput::*, void (MortavinCar::*)()> kControls[] = {
      {&IVehicleInput::ResetVehicle, &MortavinCar::ResetVehicle},
      {&IVehicleInput::ActivateHorn, &MortavinCar::ActivateHorn},
      {&IVehicleInput::ActivateSiren, &MortavinCar::ActivateSiren},
      {&IVehicleInput::DeactivateSiren, &MortavinCar::DeactivateSiren},
      {&IVehicleInput::ToggleSiren, &MortavinCar::ToggleSiren}};
  IVehicleInput* old = _input.Get();
  _input = input;
  if (old == input) return;
  for (auto [control, action] : kControls) {
    if (old) (old->*control).Remove(this, action);
    if (input) (input->*control).Add(this, action);
  }
  if (!input) DeactivateSiren();  // or it would wail until somebody gets in again
}

void MortavinCar::ApplyDravoInput() {
  if (!_input || !_simulation->AcceptsDravoInput()) return;
  float pedal = _input->GetAcceleration(), steering = _input->GetSteering();
  vehicle->SetAccel(pedal);
  // The brake is the negative half of the pedal: -0.6 gives an accel of -0.6 and a brake of 0.6,
  // while +0.6 gives no brake.
  vehicle->SetBrake(std::max(-pedal, 0.0f));
  vehicle->SetSteer(steering);
  vehicle->SetEbrake(_input->GetBraking() ? 1 : 0);
  vehicle->boostButton = _input->GetShifting();
  // Boost means full throttle whatever the pedal says; the brake set above stays.
  if (vehicle->boostButton) vehicle->SetAccel(1);
  // A locked car loses only yaw and pitch. Throttle still gets through, which lets the engine rev.
  vehicle->SetYaw(_isMovementLocked ? 0 : steering);
  vehicle->SetPitch(_isMovementLocked ? 0 : pedal);
}

void MortavinCar::ClearDravoInput(bool parkingBrake) {
  vehicle->SetAccel(0);
  vehicle->SetBrake(0);
  vehicle->SetSteer(0);
  vehicle->SetEbrake(parkingBrake ? 1 : 0);
  vehicle->boostButton = false;
  vehicle->SetYaw(0);
  vehicle->SetPitch(0);
}

// With nobody inside, the controls go to zero and the parking brake holds, except while the
// controller lets the car coast: then it rolls on with the brake released.
void MortavinCar::UpdateParkingBrake() {
  vehicle->holdEbrakePark = !_input && !_simulation->IsCoasting;
  if (!_input) ClearDravoInput(vehicle->holdEbrakePark);
}

void MortavinCar::SetMovementLocked(bool locked) {
  // Set before traffic is left, because CanPrepareTraffic and TryRecoverTraffic refuse a locked
  // car and so cannot put it back on its route meanwhile.
  _isMovementLocked = locked;
  if (locked && _simulation && _simulation->Mode() == Traffic) {
    if (!Outlives([&] { _simulation->SetTrafficEligibility(false); })) return;
  }
  if (locked) vehicle->SetYaw(0), vehicle->SetPitch(0);
  if (auto* gas = dynamic_cast<GasMotor*>(motor)) gas->FreeRev = locked;
}

void MortavinCar::ResetVehicle() {
  // Traffic has to let go of the car before the routine moves it.
  if (_simulation->Mode() == Traffic) _simulation->SetTrafficEligibility(false);
  StartCoroutine(ResetRoutine());
}

// Holds two tokens across the wait. The placement token ends the routine if the placement is no
// longer current; the state token, taken after BeginPlacement so that its effects are included,
// only decides whether the pose may still be set.
engine::Routine MortavinCar::ResetRoutine() {
  VehiclePlacementToken placement = _simulation->BeginPlacement();
  if (!_simulation->IsCurrent(placement)) co_return;
  VehicleSimulationToken state = _simulation->CaptureToken();
  co_yield engine::Wait::Step();
  if (!_simulation->IsCurrent(placement)) co_return;
  if (_simulation->IsCurrent(state)) {
    // Keeps the yaw and drops pitch and roll: a car at height 1 turned (0, 40, 80) ends upright at
    // height 2 with heading 40.
    float heading = carTransform->Rotation().Euler().y;
    carTransform->SetPose(carTransform->Position() + engine::Vec3::Up(), engine::Quat::Yaw(heading));
  }
  _simulation->EndPlacement(placement);  // which leaves it at rest
}

// --- horn and siren ------------------------------------------------------------------------------------------

void MortavinCar::ActivateHorn() {
  // A press during the sound is ignored instead of starting it over.
  if (hornAudio && !hornAudio->IsPlaying()) hornAudio->Play();
}

void MortavinCar::ActivateSiren() {
  if (!sirenAudio || sirenAudio->IsPlaying()) return;
  sirenAudio->Play();
  // The factor keeps the start short of the clip's end: in a 4 s clip it is at most 3.996 s.
  sirenAudio->SetTime(
      engine::TheRandom().Range(0.0f, sirenAudio->clip->Length() * 0.999f));  // not all in step
  ShowSirenLights(true);
}

void MortavinCar::DeactivateSiren() {
  if (!sirenAudio || !sirenAudio->IsPlaying()) return;
  sirenAudio->Stop();
  ShowSirenLights(false);
}

bool MortavinCar::IsSirenOn() const { return sirenAudio && sirenAudio->IsPlaying(); }

void MortavinCar::ToggleSiren() {
  if (!sirenAudio) return;
  bool wasPlaying = sirenAudio->IsPlaying();
  wasPlaying ? sirenAudio->Stop() : sirenAudio->Play();
  ShowSirenLights(!wasPlaying);
}

void MortavinCar::ShowSirenLights(bool shown) {
  for (engine::Node* light : sirenLights) light->SetActive(shown);
}

// --- health --------------------------------------------------------------------------------------------------

void MortavinCar::OnDamaged() {
  auto* crashes = GetNode().GetComponent<VehicleCollisionDamageView>();
  // Light contact costs health but leaves the simulation as it is; other damage first readies the
  // controller for an impact, which may take the car out of its present mode.
  bool isLightContact = crashes && crashes->IsLightContactDamage(_damage->GetLastAttacker());
  if (!isLightContact && !Outlives([&] { _simulation->PrepareImpact(false); })) return;
  // Full engine health down to a quarter of the car's, then falling in proportion: 0.3 left gives
  // 1.2, clamped to 1, and 0.2 left gives 0.8.
  motor->Health = engine::Clamp01(_damage->GetHealthPercent() / MinSensitiveDamage);
}

void MortavinCar::OnDead() {
  // If the car's life ended inside the call, OnDisabled has already seen to the siren.
  if (Outlives([&] { _simulation->SetAlive(false); })) DeactivateSiren();
}

void MortavinCar::OnReset() {
  motor->Health = _damage->GetHealthPercent();
  // Refilling the boost can reach outside listeners through OnBoostChanged, so it is guarded like
  // a controller call.
  if (Outlives([&] { ResetNitro(); })) _simulation->SetAlive(!_damage->IsDead());
}

// --- what others ask -----------------------------------------------------------------------------------------

float MortavinCar::GetSpeed() const {
  if (!_simulation) return 0;
  // While driving, the vehicle's own velMag is the speed; in the other modes it comes from the
  // controller's captured motion.
  float speed = _simulation->Mode() == DravoDriving ? vehicle->velMag : _simulation->CaptureMotion().Speed();
  return speed * MetersPerSecondToKilometersPerHour;
}

bool MortavinCar::IsGrounded() const {
  return _simulation && _simulation->CaptureMotion().GroundContact == VehicleGroundContact::Grounded;
}

std::array<IVehicleController*, 2> MortavinCar::InnerControllers() {
  // Both entries are null until OnCreated has run; the second is the motor that TryStartTraffic
  // registers.
  return {_simulation.get(), _simulation ? _simulation->TrafficMotor() : nullptr};
}

void MortavinCar::ActivateVehicle() {
  // Only driving needs the car's parts. Each of these three is a request with a reason, and the
  // controller may turn it down.
  if (_simulation && HasRequiredComponents()) _simulation->TrySetMode(DravoDriving, Reason::Activation);
}
void MortavinCar::SleepVehicle() {
  if (_simulation) _simulation->TrySetMode(PassivePhysics, Reason::Parking);
}
void MortavinCar::DeactivateVehicle() {
  if (_simulation) _simulation->TrySetMode(Inactive, Reason::Deactivation);
}
void MortavinCar::ActivateOptimization() {
  if (_simulation) _simulation->SetPrecisePhysics(false);
}
void MortavinCar::DeactivateOptimization() {
  if (_simulation) _simulation->SetPrecisePhysics(true);
}

// Gear 1 is neutral, so the first forward gear reads 2. A car without a gearbox reports 1 too, yet
// IsNeutralGear says false for it.
int MortavinCar::GetCurrentGear() const { return transmission ? transmission->currentGear : 1; }
// The pitch of the engine sound serves as the rev counter: 0.5 reads as 2650.
float MortavinCar::GetMotorRpm() const { return motor->TargetPitch * MaxRpm; }
float MortavinCar::GetPowerShift() const { return motor->boost / motor->maxBoost * MaxBoost; }
bool MortavinCar::IsAutomaticGear() const { return !transmission || transmission->automatic; }
bool MortavinCar::IsNeutralGear() const { return transmission && transmission->currentGear == 1; }
void MortavinCar::ResetNitro() { motor->SetBoost(motor->maxBoost); }

}  // namespace vehicles
