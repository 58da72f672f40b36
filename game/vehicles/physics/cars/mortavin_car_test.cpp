/*
 * Drives whole cars over a test track and checks what can be seen from outside: positions, speeds,
 * modes, lamps, sounds and lost parts. Each test sets the static controls as a player would, lets
 * simulated time run and compares the outcome with a tolerance. Control values stay as set, so a
 * test that ends a push has to zero them itself. RunUntil and SecondsTo give the time taken, and a
 * result at the limit means that the event never came.
 */
#include <gtest/gtest.h>

#include "engine/audio/audio.h"
#include "engine/physics/collider.h"
#include "engine/render/effects.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/scene.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/damage/i_damage.h"
#include "game/testing/vehicles/car_trial.h"
#include "game/vehicles/model/vehicle_model.h"
#include "game/vehicles/physics/camera/vehicle_camera.h"
#include "game/vehicles/physics/cars/vehicle_npc_damage_collider.h"
#include "game/vehicles/physics/dynamics/damage/breakable_parts.h"
#include "game/vehicles/physics/dynamics/damage/vehicle_damage.h"
#include "game/vehicles/physics/dynamics/drivetrain/motor.h"
#include "game/vehicles/physics/dynamics/lights/light_controller.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"
#include "game/vehicles/physics/proving_ground/track.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"

namespace vehicles {
namespace {

using engine::MeshRenderer;
using engine::Node;
using engine::Vec3;
using enum VehicleSimulationMode;
using Controls = VehicleInputSystem;

class MortavinCarTest : public testing::Test {
 protected:
  // The slab stands 12 m ahead, which a car at 100 km/h (27.8 m/s) reaches in under half a second.
  // Zeroing the pedal keeps it from pushing on against the slab for the rest of the two seconds.
  void Crash(float speed) {
    trial.Cruise(speed);
    trial.AddSlab(12, {12, 3, 4}, false);
    Controls::Vertical = 0;
    trial.Run(2);
  }
  int Shattered() const {
    return int(std::ranges::count_if(root.GetBelow<ShatterPart>(), &ShatterPart::shattered));
  }

  // Has to stay the first member: the references below are initialised from it in order of
  // declaration.
  test::CarTrial trial{"police_car"};
  MortavinCar& car = *trial.car;
  Node& root = trial.Root();
  VehicleSimulationController& simulation = *car.Simulation();
  scene::IDamage& health = root.Require<scene::IDamage>();
  VehicleModel& model = *root.GetFirstBelow<VehicleModel>();
};

TEST_F(MortavinCarTest, LeftAtSpeedItCoastsAndThenParksOnItsWheels) {
  trial.Cruise(30);
  car.SetInput(nullptr);
  // Half a second after the driver has left, it must still be rolling in its driving mode with the
  // parking brake off.
  trial.Run(0.5f);
  EXPECT_TRUE(simulation.IsCoasting && simulation.Mode() == DravoDriving);
  EXPECT_LT(trial.RunUntil([&] { return simulation.Mode() == PassivePhysics; }, 30), 30);
  // Parked is not yet at rest: the body gets time to settle and fall asleep. The new driver below
  // must then wake it.
  trial.Run(5);
  EXPECT_NEAR(root.Position().y, 0.5f, 0.05f);
  EXPECT_TRUE(trial.Body().IsSleeping());
  EXPECT_FALSE(car.motor->Snd->IsPlaying());

  car.SetInput(trial.player);
  EXPECT_LT(trial.SecondsTo(50), 3);
  EXPECT_TRUE(car.motor->Snd->IsPlaying());
}

TEST_F(MortavinCarTest, PoliceAndHoverCarsNeverGlideInTraffic) {
  // One car for each side of the rule in OnCreated: police, hovering and ordinary.
  EXPECT_FALSE(car.SupportsAmbientTraffic());
  EXPECT_FALSE(trial.AddCar("skimmer", {20, 0, 0}).SupportsAmbientTraffic());
  EXPECT_TRUE(trial.AddCar("taxi", {-20, 0, 0}).SupportsAmbientTraffic());
}

TEST_F(MortavinCarTest, ACrashDentsItAndItComesBackFromItsPoolWhole) {
  auto& shell = root.FindBelow("Shell")->Require<MeshRenderer>();
  // Both police cars show this same model, so the dent has to go into a copy of it; the check on
  // the other car fails if the shared one is bent.
  engine::ModelRef whole = shell.GetModel();
  MortavinCar& other = trial.AddCar("police_car", {-20, 0, 0});
  // Refers into the bumper's own renderer and stays usable after the bumper has left the car,
  // where a search by name finds nothing any more.
  engine::Color& bumpersRim = root.FindBelow("Front bumper")->Require<MeshRenderer>().outline;
  bumpersRim.a = 1;
  Crash(100);
  EXPECT_EQ(bumpersRim.a, 0);
  EXPECT_TRUE(shell.IsEnabled());
  // The nose has been pushed in by more than a centimetre.
  EXPECT_LT(shell.GetModel()->GetBounds().max.z, whole->GetBounds().max.z - 0.01f);
  EXPECT_EQ(other.GetNode().FindBelow("Shell")->Require<MeshRenderer>().GetModel(), whole);
  EXPECT_EQ(root.FindBelow("Front bumper"), nullptr);
  EXPECT_NE(root.FindBelow("Rear bumper"), nullptr);
  EXPECT_GT(Shattered(), 0);

  // Off, moved and on again, as a pool would do it. Everything the crash changed must be back:
  // model, parts, glass, mass and pace.
  root.SetActive(false);
  trial.Run(0.2f);
  root.SetPose({300, 0.5f, 300}, engine::Quat::Yaw(90));
  root.SetActive(true);
  EXPECT_EQ(simulation.Mode(), Inactive);
  car.SetInput(trial.player);
  trial.Run(1);
  EXPECT_LT(Vec3::Distance(root.Position(), {300, 0.5f, 300}), 0.1f);
  // Index 1 is neutral, so this is the first forward gear.
  EXPECT_EQ(car.GetCurrentGear(), 2);
  EXPECT_EQ(shell.GetModel(), whole);
  EXPECT_TRUE(!shell.IsEnabled() && model.Body().Require<MeshRenderer>().IsEnabled());
  EXPECT_TRUE(root.FindBelow("Front bumper") && root.FindBelow("Bonnet"));
  EXPECT_EQ(Shattered(), 0);
  EXPECT_NEAR(trial.Body().Mass(), 1400, 0.01f);
  EXPECT_LT(trial.SecondsTo(100), 6.6f);
}

TEST_F(MortavinCarTest, AtItsFastestItPassesThroughNoThinWall) {
  // The offsets of 0 to 1.5 m shift the wall through one step's travel, so that at least one of
  // them would catch a car that jumps over its 0.3 m.
  for (float gap : {0.0f, 0.3f, 0.6f, 0.9f, 1.2f, 1.5f}) {  // in a step it goes 1.8 m
    trial.Cruise(330);
    float wall = root.Position().z + 20 + gap;
    trial.AddSlab(20 + gap, {40, 6, 0.3f}, false);
    EXPECT_GT(trial.Speed(), 300);
    trial.Run(1);
    EXPECT_LT(root.Position().z, wall) << gap;
    // Whole again, as from its pool: a wreck would not come to that speed.
    root.SetActive(false);
    trial.Run(0.2f);
    // The walls are 40 m wide and stay standing; 60 m to the side leaves a clear lane past the
    // earlier ones.
    root.SetPose({root.Position().x + 60, 0.5f, 0}, {});
    root.SetActive(true);
    car.SetInput(trial.player);
    trial.Run(0.2f);
  }
}

TEST_F(MortavinCarTest, ItsEngineFailsWithTheLastQuarterOfItsHealth) {
  // Leaves 0.3 of its health, still above the quarter, so the engine is unharmed. The next blow
  // leaves 0.1, and 0.1 / 0.25 is 0.4.
  health.DoDamage(health.GetMaxHealth() * 7 / 10, nullptr, false);
  EXPECT_EQ(car.motor->Health, 1);
  health.DoDamage(health.GetMaxHealth() / 5, nullptr, false);
  EXPECT_NEAR(car.motor->Health, 0.4f, 0.01f);

  Controls::ActivateSiren();
  car.SetInput(nullptr);
  EXPECT_FALSE(car.sirenAudio->IsPlaying() || model.SirenLights().IsActive()) << "nobody is in it";
  // The siren button reaches a car only through its input, so somebody has to sit in it before the
  // next press.
  car.SetInput(trial.player);
  Controls::ActivateSiren();
  EXPECT_TRUE(car.sirenAudio->IsPlaying() && model.SirenLights().IsActive());
  health.DoDamage(health.GetMaxHealth(), nullptr, false);
  // Death takes the car from its driver's control to plain physics and ends the siren with its
  // lights.
  EXPECT_EQ(simulation.Mode(), PassivePhysics);
  EXPECT_FALSE(car.sirenAudio->IsPlaying() || model.SirenLights().IsActive());
  health.ResetHealth();
  EXPECT_LT(trial.SecondsTo(50), 3);
}

TEST_F(MortavinCarTest, TheResetButtonSetsItUprightAndKeepsItsHeading) {
  // Lies on its side at height 1. The routine waits one step and lifts it by 1; in 0.06 s even a
  // free fall would take off only about 2 cm, well within the tolerance.
  root.SetPose({0, 1, 0}, engine::Quat::FromEuler(0, 40, 80));
  Controls::ResetVehicle();
  trial.Run(0.06f);
  EXPECT_GT(root.Up().y, 0.99f);
  EXPECT_NEAR(root.Rotation().Euler().y, 40, 1);
  EXPECT_NEAR(root.Position().y, 2, 0.1f);
  EXPECT_TRUE(simulation.AcceptsDravoInput());
}

TEST_F(MortavinCarTest, ItsLampsFollowBrakeAndGearUntilTheyBreak) {
  auto& lights = root.Require<LightController>();
  // A lamp's renderer without a material of its own means lit.
  auto isLit = [](const VehicleLight* lamp) { return !lamp->GetNode().Require<MeshRenderer>().material; };
  trial.Cruise(40);
  EXPECT_FALSE(isLit(lights.brakeLights[0]) || isLit(lights.ReverseLights[0]));
  // The same pedal does two jobs: at 40 km/h it brakes, and once the car has stopped it drives
  // backwards. The second check two seconds later sees the change.
  Controls::Vertical = -1;
  trial.Run(0.2f);
  EXPECT_TRUE(isLit(lights.brakeLights[0]) && !isLit(lights.ReverseLights[0]));
  trial.Run(2);
  EXPECT_TRUE(!isLit(lights.brakeLights[0]) && isLit(lights.ReverseLights[0]));

  model.SetLamps(true);
  lights.headlights[0]->GetNode().Require<ShatterPart>().Shatter();
  trial.Run(0.1f);
  EXPECT_TRUE(!isLit(lights.headlights[0]) && isLit(lights.headlights[1]));
  // With one headlamp broken, the shared beam goes out and the remaining lamp lights the road with
  // its own light.
  EXPECT_TRUE(!model.Beam().IsEnabled() && lights.headlights[1]->targetLight->IsEnabled());
}

TEST(LampsTest, OnlyAHardCrashBreaksAHeadLampAndLeavesTheOther) {
  // The two speeds bracket the breaking point: 72 km/h spares both lamps, 100 km/h costs exactly
  // one.
  for (auto [speed, broken] : {std::pair(72.0f, 0), std::pair(100.0f, 1)}) {
    test::CarTrial trial("marlin");
    trial.Cruise(speed);
    trial.AddSlab(6, {12, 3, 4}, false);
    Controls::Vertical = 0;
    trial.Run(2);
    const auto& lamps = trial.Root().Require<LightController>().headlights;
    EXPECT_EQ(std::ranges::count_if(lamps, &VehicleLight::shattered), broken) << speed << " km/h";
  }
}

TEST_F(MortavinCarTest, WhatHitsPeopleFollowsItAndLeadsBackToIt) {
  const auto& copies = root.Require<VehicleNpcDamageCollider>().GetDamageColliders();
  // Each box of the car's shape has two copies, one for a driven car and one for a car left to
  // physics. The front of the list is of the first kind, the back of the second.
  ASSERT_EQ(copies.size(), 2 * model.Shape().boxes.size());
  engine::Collider &kinematic = *copies.front(), &passive = *copies.back();
  trial.Cruise(50);
  EXPECT_TRUE(kinematic.IsActive() && !passive.IsActive());
  EXPECT_NEAR(kinematic.GetBounds().Center().z, root.Position().z, 0.4f);
  // A hit on a copy must lead back to the car's body and health, although the copy is a collider
  // apart.
  EXPECT_EQ(VehiclePhysicsBridge::Capture(&kinematic).Body, &trial.Body());
  EXPECT_EQ(VehiclePhysicsBridge::Capture(&kinematic).GetDamageReceiver(), &health);

  // Brings the car to a halt evenly over two seconds: from 50 km/h it does about 25 after one. The
  // 1.1 s further on passes the end of it.
  car.vehicle->StopCar(2);
  Controls::Vertical = 0;
  trial.Run(1);
  EXPECT_NEAR(car.GetSpeed(), 25, 2);
  trial.Run(1.1f);
  car.SetInput(nullptr);
  EXPECT_TRUE(!kinematic.IsActive() && passive.IsActive());
  car.DeactivateVehicle();
  EXPECT_FALSE(kinematic.IsActive() || passive.IsActive());
}

TEST_F(MortavinCarTest, OptimizedItsAxlesTakeTurnsAndItDrivesAlike) {
  car.ActivateOptimization();
  trial.Run(0.1f);
  const std::vector<Wheel*>& wheels = car.vehicle->wheels;
  // The first two wheels take their contact in the same turn and the third in another; all the
  // same, the pace below must match that of a car with precise physics.
  EXPECT_TRUE(wheels[0]->GetContact == wheels[1]->GetContact &&
              wheels[0]->GetContact != wheels[2]->GetContact);
  EXPECT_NEAR(trial.SecondsTo(100), 6, 0.6f);
  EXPECT_EQ(car.vehicle->groundedWheels, 4);
}

TEST_F(MortavinCarTest, TheCameraFollowsIsSwipedRoundAndKeepsOutOfWalls) {
  VehicleCamera& camera = VehicleCamera::Create(root.GetScene());
  Node& eye = camera.GetNode();
  std::vector<int> views;
  // Registered before SetVehicle, so that the first view is recorded along with the later
  // switches.
  camera.OnCameraSwitchEvent.Add([&](int view) { views.push_back(view); });
  eye.SetActive(true);
  camera.SetVehicle(&car);
  EXPECT_NEAR(root.ToLocal(eye.Position()).z, -6.36f, 0.05f);

  // Divided by the rotation speed to make a swipe of a quarter turn. The view stays to the side
  // for some seconds and then swings back behind the car by itself.
  Controls::CameraDeltaY = -90 / camera.rotationSpeed;
  trial.Run(0.02f);
  Controls::CameraDeltaY = 0;
  trial.Run(4.5f);
  EXPECT_NEAR(eye.Forward().x, 0.98f, 0.02f);
  trial.Run(2);
  EXPECT_NEAR(eye.Forward().x, 0, 0.02f);

  // The slab is 1 m thick, so its near face is 4.5 m behind the car and the eye must stay in front
  // of it.
  Node& wall = trial.AddSlab(-5, {10, 6, 1}, false);
  trial.Run(0.1f);
  EXPECT_NEAR(root.ToLocal(eye.Position()).z, -3.5f, 0.1f);
  // Half of the 10 m wall is 5 m, so its edge is now only 0.2 m beside the line of sight and the
  // camera stays close. One more metre lets it back out.
  wall.SetPosition(wall.Position() + root.Right() * 5.2f);
  trial.Run(1);
  EXPECT_NEAR(root.ToLocal(eye.Position()).z, -3.5f, 0.3f)
      << "a house corner close beside the view fills half of it";
  wall.SetPosition(wall.Position() + root.Right());
  trial.Run(2);
  EXPECT_NEAR(root.ToLocal(eye.Position()).z, -6.36f, 0.1f);

  Node& ceiling = Node::Create("Ceiling");
  ceiling.layer = core::TagsLayers::LayerIndex("ImportantBuildings");
  ceiling.SetPosition(root.Position().Flat() + Vec3::Up() * 3.5f);
  ceiling.AddComponent<engine::BoxCollider>(Vec3(30, 1, 30));
  trial.Run(2);
  EXPECT_LT(root.ToLocal(eye.Position()).z, -6) << "in a hall it stays low instead of coming close";
  ceiling.Destroy();

  wall.SetPosition(root.ToWorld({0, 1, -2.8f}));
  trial.Run(2);
  // The car's seat in the camera's own space; its angle below the middle of the picture must be
  // less than half the field of view.
  const Vec3 seat = eye.ToLocal(root.Position() + Vec3::Up());
  EXPECT_LT(std::atan2(-seat.y, seat.z) * engine::kRadToDeg, camera.fieldOfView / 2)
      << "with a wall right behind him he does not see what he drives";
  wall.Destroy();

  for (int i = 0; i < 3; ++i) Controls::SwitchCamera();
  // The first 0 comes before any switch; the three switches give 1, 2 and 0 again, since there are
  // three views.
  EXPECT_EQ(views, (std::vector{0, 1, 2, 0}));
  trial.Cruise(100);
  EXPECT_NEAR(camera.fieldOfView, 70, 0.3f);
  // The car goes first while the camera still follows it.
  root.Destroy();
  trial.engine.Frames(3);  // it lets go without an error
}

TEST(CrashTest, CarsThatMeetFastStayOnTheirWheels) {
  for (float aside : {0.0f, -0.7f}) {
    test::CarTrial trial("pico", 0.033f);
    Node& own = trial.Root();
    Node& taxi = trial.AddCar("taxi", {3 + aside, 0, own.Position().z + 22}, 170).GetNode();
    trial.Run(1);
    auto speedUp = [](Node& car, float kmh) {
      car.Require<engine::RigidBody>().SetVelocity({0, 0, kmh / 3.6f});
    };
    // Speeds are set anew at every check, so that neither car slows before they are 5.5 m apart.
    // They close at 109 km/h, about 30 m/s, and need some 0.55 s.
    trial.RunUntil(
        [&] {
          speedUp(own, 76), speedUp(taxi, -33);
          return taxi.Position().z - own.Position().z < 5.5f;
        },
        5);
    // Unhindered they would come 3 m closer in this time, to 2.5 m, so a distance above 3.5 m
    // shows that the bodies stopped each other.
    trial.Run(0.1f);
    EXPECT_GT(taxi.Position().z - own.Position().z, 3.5f) << aside << " m aside one is in the other";
    trial.Run(2);
    EXPECT_GT(std::min(own.Up().y, taxi.Up().y), 0.97f);
  }
}

TEST(CrashTest, AWallThrowsACarBackAndItsDriverSteersFreeWithTheThrottleDown) {
  test::CarTrial trial("pico");
  trial.Cruise(60);
  trial.AddSlab(12, {40, 3, 4}, false);
  const auto speed = [&] { return trial.Chassis().localVelocity.z; };
  // Backwards faster than 2 m/s counts as a rebound.
  EXPECT_LT(trial.RunUntil([&] { return speed() < -2; }, 2), 2) << "it does not rebound";
  Controls::Vertical = 1;
  trial.Run(2);
  EXPECT_GT(trial.car->GetMotorRpm(), 3000) << "nobody hears that it pushes";
  EXPECT_LT(std::fabs(speed()), 0.5f);
  // Steering alone, with the throttle still down, must bring it off the wall.
  Controls::Horizontal = -1;
  EXPECT_LT(trial.RunUntil([&] { return speed() > 4; }, 4), 4) << "it is stuck to the wall";
  EXPECT_GT(trial.Root().Up().y, 0.97f);
}

TEST(BuggyTest, ABlowInTheAirTakesAWheelOffAndARepairPutsItBack) {
  test::CarTrial trial("buggy");
  // High in the air nothing but the blow can act on the wheel.
  trial.Root().SetPosition({0, 30, 0});
  trial.Run(0.1f);
  Wheel& wheel = *trial.car->vehicle->wheels[0];
  auto& damage = trial.Root().Require<VehicleDamage>();
  damage.ApplyDamage(wheel.GetNode().Position() + Vec3(0, 0, 0.2f), {8, 0, -20});
  trial.Run(0.1f);
  EXPECT_FALSE(wheel.Connected);
  // The wheel that came off is the newest root of the scene. Held by a Ref, it shows below whether
  // the repair destroyed it.
  engine::Ref<Node> loose = engine::TheScenes().Active().Roots().back().get();
  EXPECT_TRUE(loose->name.ends_with("'s Detached Wheel")) << loose->name;
  damage.Repair();
  // It has been falling meanwhile, so it is set on the ground with its speed cleared before the
  // wheels are tried.
  trial.Root().SetPose({0, 0.5f, 0}, {});
  trial.Body().SetVelocity({});
  trial.Run(1);
  EXPECT_FALSE(loose);
  EXPECT_LT(trial.SecondsTo(100), 7);
  // A wheel put back askew would pull the car off its line.
  EXPECT_NEAR(trial.Heading(), 0, 2);
}

}  // namespace
}  // namespace vehicles
