/*
 * Puts one car on a plain and drives it through the static fields of the input system, which the
 * constructor resets before use and the destructor resets again. Layers and time step are set
 * before the ground and the car exist. A second of running ends the setup, so measurements start
 * from a car that has already been simulated.
 */
#include "game/testing/vehicles/car_trial.h"

#include "engine/base/clock.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/scene.h"
#include "game/core/base/tags_layers.h"
#include "game/vehicles/features/input/player_vehicle_input.h"
#include "game/vehicles/physics/cars/car_data.h"
#include "game/vehicles/physics/dynamics/assists/jump_assist.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_detect.h"
#include "game/vehicles/physics/proving_ground/track.h"
#include "game/vehicles/physics/time_master.h"
#include "game/vehicles/physics/vehicle_world.h"

namespace vehicles::test {

using ::engine::Node;
using ::engine::Quat;
using ::engine::Vec3;
using Controls = VehicleInputSystem;

CarTrial::CarTrial(const std::string& name, float step,
                   const std::function<void(::engine::EngineOptions&)>& change)
    : engine(change) {
  ::engine::Scene& scene = ::engine::TheScenes().Active();
  core::TagsLayers::ApplyTo(::engine::ThePhysics());
  TimeMaster::SetInitialFixedTime(step);
  AddVehicleWorld(scene);
  Controls::ResetInput();
  track::AddPlain(scene, {-1000, -500, 2000, 6000}, 0x706E74);
  player = &Node::Create("Player").AddComponent<PlayerVehicleInput>();
  car = &AddCar(name, {3, 0, 7});
  // Has to come before the first Run, which steps the engine and the time step stored here.
  Begin(engine, car->GetNode(), 0, step);
  car->SetInput(player);
  car->DeactivateOptimization();
  Root().Require<StuntDetect>().SetEnabled(true);
  Root().Require<JumpAssist>().SetEnabled(true);
  Run(1);
}

MortavinCar& CarTrial::AddCar(const std::string& name, Vec3 ground, float yaw) {
  auto* data = ::engine::TheContent().Find<CarData>("vehicles/" + name);
  if (!data) throw ::engine::KeyNotFound("There is no car \"" + name + "\".");
  return data->Instantiate({ground, Quat::Yaw(yaw)}).Require<MortavinCar>();
}

void CarTrial::Cruise(float speed) {
  Run(1.5f, [&] {
    // 80 km/h becomes 22.2 m/s along the heading. The vertical speed is kept, so that gravity and
    // springs go on working. Half throttle is still set on return.
    Body().SetVelocity(Root().Forward().Flat() * (speed / 3.6f) + Vec3(0, Body().Velocity().y, 0));
    Controls::Vertical = 0.5f;
  });
}

}  // namespace vehicles::test
