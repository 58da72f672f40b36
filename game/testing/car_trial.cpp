/*
 * Puts a car on a plain, drives it through the static input fields and measures what it does. Time
 * passes in RunUntil, which Run wraps: it calls the test's callback, advances the engine by one
 * fixed step and adds up the heading. The measurements build on these two, mostly after Cruise.
 * Most of them leave their inputs set and their slabs in place, so what one did would carry over
 * into the next.
 */
#include "game/testing/car_trial.h"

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

// The member engine exists before this body runs, so the active scene is there to be filled. The
// closing Run gives the car a second on the ground before the first measurement, 50 steps at the
// default step.
CarTrial::CarTrial(const std::string& name, float step,
                   const std::function<void(::engine::EngineOptions&)>& change)
    : engine(change), _step(step) {
  ::engine::Scene& scene = ::engine::TheScenes().Active();
  core::TagsLayers::ApplyTo(::engine::ThePhysics());
  TimeMaster::SetInitialFixedTime(step);
  AddVehicleWorld(scene);
  Controls::ResetInput();
  track::AddPlain(scene, {-1000, -500, 2000, 6000}, 0x706E74);
  player = &Node::Create("Player").AddComponent<PlayerVehicleInput>();
  car = &AddCar(name, {3, 0, 7});
  car->SetInput(player);
  car->DeactivateOptimization();
  Root().Require<StuntDetect>().SetEnabled(true);
  Root().Require<JumpAssist>().SetEnabled(true);
  Run(1);
}

// Throws KeyNotFound for an unknown name. The new car doesn't replace the member car, so Root,
// Body and the measurements stay with the first one.
MortavinCar& CarTrial::AddCar(const std::string& name, Vec3 ground, float yaw) {
  auto* data = ::engine::TheContent().Find<CarData>("vehicles/" + name);
  if (!data) throw ::engine::KeyNotFound("There is no car \"" + name + "\".");
  return data->Instantiate({ground, Quat::Yaw(yaw)}).Require<MortavinCar>();
}

// Ahead means along the world's z, not along the car's nose; the two agree while the car still
// faces as it was placed, with yaw 0.
void CarTrial::AddSlab(float ahead, Vec3 size, bool rises, float yaw) {
  track::AddSlab(Root().GetScene(), {Root().Position().Flat() + Vec3(0, 0, ahead), Quat::Yaw(yaw)}, size,
                 rises, 0xE6A78C);
}

void CarTrial::Run(float seconds, const std::function<void()>& eachStep) {
  // The condition stays false, so the whole time is run; eachStep comes before its step and can
  // set the controls for it.
  RunUntil([&] { return eachStep ? (eachStep(), false) : false; }, seconds);
}

float CarTrial::RunUntil(const std::function<bool()>& condition, float seconds) {
  // Rounding keeps the step count right when the float division falls just short of a whole
  // number. The condition is asked before each step, so one that already holds gives 0, and one
  // met only by the last step still gives infinity.
  for (int steps = 0; steps < int(std::lround(seconds / _step)); ++steps) {
    if (condition()) return float(steps) * _step;
    engine.Frames(1, _step);
    // Adds the shortest turn since the last step, so whole turns add up: from 359 to 1 degree
    // makes 361. This holds while the car turns less than 180 degrees in a step.
    _heading += ::engine::DeltaAngle(_heading, Root().Rotation().Euler().y);
  }
  return INFINITY;
}

void CarTrial::HoldSpeed(float speed) {
  // Half throttle at the wanted speed, full from 1 km/h below and none from 1 km/h above. It never
  // goes negative, so it doesn't brake.
  Controls::Vertical = ::engine::Clamp01((speed - car->GetSpeed()) * 0.5f + 0.5f);
}

void CarTrial::Cruise(float speed) {
  Run(1.5f, [&] {
    // Set anew before each step, with 72 km/h becoming 20 m/s. The vertical speed is kept so that
    // gravity and the springs still act.
    Body().SetVelocity(Root().Forward().Flat() * (speed / 3.6f) + Vec3(0, Body().Velocity().y, 0));
    Controls::Vertical = 0.5f;
  });
}

float CarTrial::SecondsTo(float speed) {
  Controls::Vertical = 1;
  return RunUntil([&] { return car->GetSpeed() >= speed; }, 30);
}

// Gives the highest speed seen, not the last. Throttle and nitro stay on afterwards, which
// FullLock relies on.
float CarTrial::TopSpeed(bool withNitro) {
  Controls::Vertical = 1;
  Controls::Shifting = withNitro;
  float most = 0;
  Run(withNitro ? 20 : 30, [&] {
    car->ResetNitro();
    most = std::max(most, car->GetSpeed());
  });
  return most;
}

float CarTrial::BrakingDistance(float speed) {
  Cruise(speed);
  Vec3 from = Body().Position();
  Controls::Vertical = -1;
  // Full negative input goes on into reverse, so the measurement ends just before standstill, at
  // 0.3 m/s.
  RunUntil([&] { return car->vehicle->localVelocity.z < 0.3f; }, 10);
  return Vec3::Distance(from, Body().Position());
}

float CarTrial::ReverseSpeed() {
  Controls::Vertical = -1;
  Run(10);
  return -car->vehicle->localVelocity.z * 3.6f;
}

float CarTrial::HillClimb(float degrees) {
  constexpr float kLength = 200;
  float slope = std::tan(degrees * ::engine::kDegToRad);
  AddSlab(10, {20, kLength * slope, kLength}, true);
  // The slab begins 10 m ahead and the car is put 30 m ahead, so it stands 20 m up the slope. At
  // 45 degrees that lifts it 20 m, plus 5 cm to drop onto the wheels.
  Vec3 start = Body().Position() + Vec3(0, 20 * slope + 0.05f, 30);
  Root().SetPose(start, Quat::FromEuler(-degrees, 0, 0));
  Run(0.4f);
  Controls::Vertical = 1;
  Run(6);
  return Body().Position().z - start.z;
}

CarTrial::Circle CarTrial::FullLock(float speed) {
  if (speed > 0) {
    Cruise(speed);
  } else {
    TopSpeed(true);
  }
  Controls::Horizontal = 1;
  Circle circle{};
  Run(6, [&] {
    if (speed > 0) HoldSpeed(speed);
    circle.slide = std::max(circle.slide, Vec3::Angle(Root().Forward().Flat(), Body().Velocity().Flat()));
  });
  // Speed over turning rate: 20 m/s at 0.5 rad/s is a circle of 40 m. In a right turn a raised
  // right side means leaning outwards, hence the positive sign.
  circle.radius = Body().Velocity().Length() / Body().AngularVelocity().y;
  circle.lean = std::asin(Root().Right().y) * ::engine::kRadToDeg;
  return circle;
}

float CarTrial::HandBrakeTurn(float speed) {
  Cruise(speed);
  Controls::Vertical = 0, Controls::Horizontal = 1, Controls::Braking = true;
  Run(1);
  Controls::ResetInput();
  Run(3);
  return Heading();
}

CarTrial::Jolt CarTrial::OverKerb(float speed, float yaw) {
  Cruise(speed);
  Run(1, [&] { HoldSpeed(speed); });
  float before = car->GetSpeed(), least = before, start = Body().Position().z;
  AddSlab(9, {200, 0.15f, 200}, false, yaw);
  RunUntil(
      [&] {
        HoldSpeed(speed);
        least = std::min(least, car->GetSpeed());
        // The way to cover grows with speed, so that the rear wheels' jolt is seen too: 40 m at 80
        // km/h.
        return Body().Position().z > start + 20 + speed / 4;
      },
      20);
  return {before - least, std::fabs(Heading())};
}

CarTrial::Jump CarTrial::OverRamp(float speed, float length, float height, float steeringInAir) {
  Cruise(speed);
  AddSlab(10, {8, height, length}, true);
  float edge = Body().Position().z + 10 + length;
  Controls::Vertical = 1;
  RunUntil([&] { return Body().Position().z > edge && !car->IsGrounded(); }, 5);
  RunUntil(
      [&] {
        // Steering stops short of a whole turn, at 320 degrees.
        Controls::Horizontal = std::fabs(Heading()) < 320 ? steeringInAir : 0;
        return car->IsGrounded();
      },
      8);
  Controls::Horizontal = 0;
  // The length is taken at touchdown, but landing speed and turn only after another 0.6 s on the
  // ground.
  float flown = Body().Position().z - edge;
  Run(0.6f);
  return {flown, car->GetSpeed(), Heading()};
}

float CarTrial::SecondsOffItsRoof() {
  Root().SetPose(Body().Position() + Vec3(0, 1.1f, 0), Quat::FromEuler(0, 0, 180));
  Run(0.1f);
  // Counts the 0.1 s already run. Upright means within about 26 degrees, with the wheels down.
  return 0.1f + RunUntil([&] { return Root().Up().y > 0.9f && car->IsGrounded(); }, 8);
}

}  // namespace vehicles::test
