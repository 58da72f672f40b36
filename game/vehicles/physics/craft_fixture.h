/*
 * Sets up everything in the constructor: layers and the vehicle world first, then ground and sea,
 * then the vehicle with a player's input on it, and one second of running before the test takes
 * over. The helpers measure and act on that first vehicle through its root node and rigid body.
 * Input and water level are set through static calls and not held by the trial, so the destructor
 * resets both for whatever runs next.
 */
#pragma once
// For tests: one vehicle of any kind over level ground, with the player's controls in the test's hands. With a sea,
// its surface lies at 0 and the ground 10 m below.

#include "engine/content/content.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/scene.h"
#include "engine/testing/test_engine.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/features/input/player_vehicle_input.h"
#include "game/vehicles/features/input/vehicle_input_system.h"
#include "game/vehicles/physics/proving_ground/track.h"
#include "game/vehicles/physics/vehicle_data.h"
#include "game/vehicles/physics/vehicle_world.h"

namespace vehicles::test {

using Controls = VehicleInputSystem;
using engine::Node;
using engine::Quat;
using engine::Vec3;

enum class Over { Land, Sea };

template <class Vehicle>
class Trial : public engine::test::TestEngine {
 public:
  explicit Trial(const std::string& name, Over over = Over::Land) {
    engine::Scene& scene = engine::TheScenes().Active();
    core::TagsLayers::ApplyTo(engine::ThePhysics());
    AddVehicleWorld(scene);
    Controls::ResetInput();
    track::AddPlain(scene, {-1000, -500, 2000, 4000}, 0x706E74, over == Over::Sea ? -10 : 0);
    // The offset is taken off beforehand, so that the surface itself ends up at 0.
    if (over == Over::Sea) scene::WaterLevel::Set(-scene::WaterLevel::SurfaceOffset);
    vehicle = &Add(name, {3, 0, 7});
    vehicle->SetInput(&Node::Create("Player").AddComponent<PlayerVehicleInput>());
    Seconds(1);
  }
  ~Trial() {
    Controls::ResetInput();
    scene::WaterLevel::Clear();
  }

  Vehicle* vehicle = nullptr;

  // Gives the vehicle no input and leaves the pointer above alone, so the helpers below keep to
  // the first one.
  Vehicle& Add(const std::string& name, Vec3 ground) {
    Node& root = engine::TheContent().Find<VehicleData>("vehicles/" + name)->Instantiate({ground, {}});
    return root.Require<Vehicle>();
  }
  Node& Root() const { return vehicle->GetNode(); }
  engine::RigidBody& Body() const { return *vehicle->GetRigidBody(); }
  scene::IDamage& Health() const { return Root().template Require<scene::IDamage>(); }
  Vec3 Place() const { return Body().Position(); }
  float Kmh() const { return Body().Velocity().Length() * 3.6f; }
  float TurnRate() const { return Body().AngularVelocity().y * engine::kRadToDeg; }
  // The share is what remains, not what is lost: with 150 of 200 health, 0.25 asks for 150 - 50 =
  // 100 damage.
  void HurtTo(float share) {
    Health().DoDamage(Health().GetHealth() - int(share * float(Health().GetMaxHealth())), nullptr, false);
  }
  // Infinite when it takes longer.
  float SecondsUntil(const std::function<bool()>& condition, double most = 30) {
    // Counts the checks that failed, so a condition that holds at the first check gives 0 seconds.
    int frames = 0;
    return RunUntil([&] { return condition() || (++frames, false); }, most) ? float(frames * kFrame)
                                                                            : INFINITY;
  }
};

}  // namespace vehicles::test
