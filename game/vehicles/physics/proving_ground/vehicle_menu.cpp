/*
 * Keeps one vehicle to drive on the proving ground and sends chasers after it. Spawning destroys
 * the old vehicle, builds the next, gives it controls and steering presets, and then points the
 * camera, the HUD, the toggles and the living chasers at it. The toggles are written to the
 * vehicle's parts again after each spawn, so their settings outlast it.
 */
#include "game/vehicles/physics/proving_ground/vehicle_menu.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "game/vehicles/physics/cars/car_builder.h"
#include "game/vehicles/physics/dynamics/assists/jump_assist.h"
#include "game/vehicles/physics/dynamics/damage/vehicle_damage.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_detect.h"
#include "game/vehicles/physics/dynamics/wheels/suspension_properties.h"
#include "game/vehicles/physics/proving_ground/camera_control.h"
#include "game/vehicles/physics/proving_ground/follow_ai.h"
#include "game/vehicles/physics/proving_ground/stand_alone_input.h"
#include "game/vehicles/physics/proving_ground/vehicle_hud.h"

namespace vehicles {

using engine::Node;
using engine::Vec3;

namespace {

// Takes the traits and tuning of another car but builds the chassis alone, and returns null where
// an IVehicle could be given.
class BareCar : public CarData {
 public:
  explicit BareCar(const CarData& data) {
    static_cast<VehicleTraits&>(*this) = data;
    static_cast<CarTuning&>(*this) = data;
    // Its rear wheels can steer, once a preset lets them.
    rear.suspension.steerRangeMin = front.suspension.steerRangeMin;
    rear.suspension.steerRangeMax = front.suspension.steerRangeMax;
  }

 protected:
  IVehicle* BuildKind(VehicleBuild& build) const override {
    CarBuilder(build, *this).BuildChassis();
    return nullptr;
  }
};

// As built; on the spot, with the two sides turning against each other; and all wheels the same way.
void AddSteeringPresets(Node& vehicle) {
  auto* steerer = vehicle.GetFirstBelow<SteeringControl>();
  auto* gearbox = vehicle.GetFirstBelow<GearboxTransmission>();
  std::vector<Suspension*> suspensions = vehicle.GetBelow<Suspension>();
  // The presets are laid out for four wheels with a steerer and a gearbox. Any other vehicle gets
  // no setter, and ChangeSteering then does nothing to it.
  if (!steerer || !gearbox || suspensions.size() != 4) return;
  auto& setter = vehicle.AddComponent<PropertyToggleSetter>();
  setter.steerer = steerer;
  setter.transmission = gearbox;
  setter.changeButton = "Change Steering";
  // The order is the one the HUD names: normal, skid, crab. The last has the same general settings
  // as the first and differs in its wheels.
  setter.presets = {{}, {.limitSteer = false, .skidSteerTransmission = true}, {}};
  using enum SuspensionToggledProperty::Properties;
  for (Suspension* wheel : suspensions) {
    // How the wheel was built, noted here because the first preset has to bring it back.
    bool steers = wheel->steerEnabled, drives = wheel->driveEnabled, isRight = !wheel->flippedSide;
    wheel->properties = &wheel->GetNode().AddComponent<SuspensionPropertyToggle>();
    // The five flags of each preset entry below follow the order of this list.
    wheel->properties->properties = {
        {steerEnable, steers}, {steerInvert}, {driveEnable, drives}, {driveInvert}, {skidSteerBrake}};
    setter.suspensionProperties.push_back(wheel->properties);
    setter.presets[0].wheels.push_back({{steers, false, drives, false, false}});
    // Steering is inverted on one diagonal: where the front wheels steer, that is front right
    // (true == true) and rear left (false == false). With the drive inverted on the right, the car
    // turns on the spot.
    setter.presets[1].wheels.push_back({{true, steers == isRight, drives, isRight, true}});
    // Each wheel steers the same way and is driven, also those that were not when built.
    setter.presets[2].wheels.push_back({{true, false, true, false, false}});
  }
}

}  // namespace

Node& VehicleMenu::SpawnBare(const CarData& data, Vec3 ground, Vec3 forward) {
  Node& vehicle =
      BareCar(data).Instantiate({ground, engine::Quat::LookRotation(forward, GlobalControl::worldUpDir)});
  vehicle.name = data.shape;
  // Started here, since a bare vehicle has no driver to do it.
  vehicle.Require<VehicleParent>().engine->ignition = true;
  return vehicle;
}

void VehicleMenu::SpawnVehicle(size_t index) {
  if (newVehicle) newVehicle->Destroy();
  _index = index;
  // An index past the end of the list makes at() throw.
  newVehicle = &SpawnBare(*vehicles.at(index), spawnPoint, spawnRot);
  // Must come before ApplyToggles, which requires the MobileInputGet added here.
  AddControls(*newVehicle);
  // Must come before the HUD's Initialize, which looks for the PropertyToggleSetter added here.
  AddSteeringPresets(*newVehicle);
  cam->target = newVehicle;
  cam->Initialize();
  hud->Initialize(*newVehicle);
  ApplyToggles();
  // Chasers outlive the vehicle they were after and need the new one as target; those that are
  // gone are passed over.
  for (const engine::Ref<Node>& chaser : _chasers) {
    if (chaser) chaser->Require<FollowAI>().target = newVehicle;
  }
}

void VehicleMenu::AddControls(Node& vehicle) {
  auto& keys = vehicle.AddComponent<BasicInput>();
  // Accelerator and brake share an axis, so BasicInput takes the brake from its negative half.
  keys.accelAxis = keys.brakeAxis = keys.pitchAxis = "Vertical";
  keys.steerAxis = keys.yawAxis = "Horizontal";
  keys.ebrakeAxis = "Jump";
  keys.boostButton = "Nitro";
  keys.upshiftButton = "GearUp";
  keys.downshiftButton = "GearDown";
  vehicle.AddComponent<MobileInputGet>(*touchControls);
  auto& debug = vehicle.AddComponent<VehicleDebug>();
  // The position as built is the one a reset returns to.
  debug.spawnPos = vehicle.Position();
  debug.spawnRot = spawnRot;
}

void VehicleMenu::ApplyToggles() {
  // Set before the check below, as the camera does not need a vehicle.
  cam->stayFlat = camToggle->IsOn();
  if (!newVehicle) return;
  if (auto* transmission = newVehicle->GetFirstBelow<Transmission>())
    transmission->automatic = autoShiftToggle->IsOn();
  newVehicle->Require<VehicleAssist>().SetEnabled(assistToggle->IsOn());
  newVehicle->Require<FlipControl>().SetEnabled(assistToggle->IsOn());
  if (auto* jumps = newVehicle->GetComponent<JumpAssist>()) jumps->SetEnabled(assistToggle->IsOn());
  newVehicle->Require<MobileInputGet>().useAccelerometer = tiltToggle->IsOn();
  newVehicle->Require<StuntDetect>().SetEnabled(stuntToggle->IsOn());
}

void VehicleMenu::ChangeSteering() {
  if (auto* setter = newVehicle->GetComponent<PropertyToggleSetter>()) setter->ChangePreset();
}

void VehicleMenu::ResetVehicle() { newVehicle->Require<VehicleDebug>().ResetPosition(); }

void VehicleMenu::SpawnChaser(const CarData& data, bool takesDents) {
  constexpr float kBehind = 14;  // m: whoever it chases may still stand at the start
  // At most one chaser a second, so that quick presses do not put two into the same place.
  if (chaseCarSpawnTime > 0) return;
  chaseCarSpawnTime = 1;
  // The direction has to be of unit length for the 14 m to hold: with (0, 0, 1) the chaser stands
  // 14 m lower in z.
  Node& chaser = SpawnBare(data, spawnPoint - spawnRot * kBehind, spawnRot);
  chaser.Require<VehicleDamage>().strength = takesDents ? 0 : 1;
  chaser.GetFirstBelow<VehicleModel>()->SetSiren(true);
  auto& driver = chaser.AddComponent<FollowAI>();
  driver.target = newVehicle;
  driver.followDistance = takesDents ? 0 : 12;  // the one that can be dented rams
  driver.viewBlockMask = GlobalControl::groundMaskStatic;
  driver.resetReverseCount = -1;  // it would be set down inside its target
  _chasers.push_back(chaser);
}

void VehicleMenu::OnUpdate() {
  // Stops at 0, the value at which SpawnChaser lets another come.
  chaseCarSpawnTime = std::max(chaseCarSpawnTime - engine::TheClock().DeltaTime(), 0.0f);
  if (engine::TheInput().WentDown("Inventory")) SpawnNextVehicle();
}

}  // namespace vehicles
