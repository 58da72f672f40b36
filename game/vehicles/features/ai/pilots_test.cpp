// Pilots over a plain with one tower.

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/effects.h"
#include "engine/testing/test_engine.h"
#include "game/vehicles/features/ai/helicopter_driver_brain.h"
#include "game/vehicles/features/ai/jet_driver_brain.h"
#include "game/vehicles/features/driving/driver_settings.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"
#include "game/vehicles/physics/aircraft/simple_air_plane_controller.h"
#include "game/vehicles/physics/vehicle_data.h"
#include "game/vehicles/physics/vehicle_world.h"
#include "game/weapons/targeting/laser_line.h"

namespace vehicles {
namespace {

using engine::Node;
using engine::Vec3;

// Counts the contacts that begin on its node, so that a test can demand a flight without a touch.
struct Bumps : engine::Component {
  void OnContactEnter(const engine::Contact&) override { ++count; }
  int count = 0;
};

class PilotsTest : public testing::Test {
 protected:
  PilotsTest() {
    core::TagsLayers::ApplyTo(engine::ThePhysics());
    // The slab is 2 m thick with its centre at -1, so the ground lies at 0 and any y is a height
    // above it.
    AddVehicleWorld(Block({0, -1, 0}, {4000, 2, 4000}).GetScene());
  }
  // The place is the block's centre, so a tower 40 m high needs a y of 20 to stand on the ground.
  static Node& Block(Vec3 center, Vec3 size) {
    Node& node = Node::Create("Block");
    node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerImportantBuildings);
    node.SetPosition(center);
    node.AddComponent<engine::BoxCollider>(size);
    return node;
  }
  static Node& Make(const char* key, Vec3 ground) {
    return engine::TheContent().Find<VehicleData>(key)->Instantiate({ground, {}});
  }
  // Updates the pilot once a frame until isDone holds. Without isDone it flies for the whole time,
  // and the result says nothing.
  bool Fly(DriverBrain& pilot, double seconds, const std::function<bool()>& isDone = nullptr) {
    return engine.RunUntil(
        [&] {
          pilot.UpdateFrame(engine::test::TestEngine::kFrame);
          return isDone && isDone();
        },
        seconds);
  }
  std::shared_ptr<HelicopterDriverBrain> Board(Node& helicopter) {
    // The quarry reads the fixture's player and isWanted through this, so a test may change them
    // in mid-flight.
    auto pilot = std::make_shared<HelicopterDriverBrain>(
        engine::TheContent().Find<DriverSettings>("drivers/helicopter"),
        Quarry([this] { return &player; }, [this] { return isWanted; }));
    EXPECT_TRUE(pilot->EnterVehicle(&helicopter.Require<IEnterableVehicle>()));
    pilot->Init(helicopter.Require<PoliceHelicopter>(), nullptr, nullptr);
    return pilot;
  }

  // Declared before player, so that the engine exists when the player's node is created and
  // outlives the fixture's use of it.
  engine::test::TestEngine engine;
  Node& player = Node::Create("Player");
  bool isWanted = false;
};

TEST_F(PilotsTest, TheJetFliesPassAfterPassTouchesNothingAndLeaves) {
  // The tower stands beyond the jeep as the jet comes in, and its top at 70 m is above the jet's
  // starting height of 60 m.
  Block({30, 35, 160}, {40, 70, 40});
  Node &jeep = Make("vehicles/marauder", {}), &jet = Make("vehicles/jet", {0, 60, -200});
  const Bumps& bumps = jet.AddComponent<Bumps>();
  JetPilotSettings settings;
  auto pilot = std::make_shared<JetDriverBrain>(settings);
  ASSERT_TRUE(pilot->EnterVehicle(&jet.Require<IEnterableVehicle>()));
  jet.Require<SimpleAirPlaneController>().StartFlying(settings.Speed);
  Vec3 aim;
  // Before Attack the state is Leave, so no shot is allowed.
  EXPECT_FALSE(pilot->TryGetShot(aim));

  pilot->Attack(jeep.Require<IEnterableVehicle>());
  for (int pass = 0; pass < 3; ++pass) {
    ASSERT_TRUE(Fly(*pilot, 20, [&] { return pilot->TryGetShot(aim); })) << pass;
    // The jeep stands still, so the lead adds next to nothing.
    EXPECT_LT(Vec3::Distance(aim, jeep.Position()), 2);
    // A break must end the pass and forbid shots; the next round then needs him back in Attack to
    // get another.
    ASSERT_TRUE(Fly(*pilot, 40, [&] { return pilot->GetState() == JetDriverBrain::State::Break; })) << pass;
    EXPECT_FALSE(pilot->TryGetShot(aim));
  }
  pilot->Leave();
  Fly(*pilot, 6);
  // At 70 m/s a climb of 30 degrees gains 35 m a second, so 6 s leave time to turn upwards first.
  EXPECT_GT(jet.Position().y, 120);
  EXPECT_EQ(bumps.count, 0);
}

TEST_F(PilotsTest, TheHelicopterPatrolsOverATower) {
  // The tower fills z from 135 to 165, right across the way to the first waypoint.
  Block({0, 20, 150}, {60, 40, 30});
  Node& helicopter = Make("vehicles/police_helicopter", {});
  auto pilot = Board(helicopter);
  pilot->SetWaypoints({{0, 0, 300}, {150, 0, 300}}, false, false);
  Fly(*pilot, 3);
  // Added after 3 s, so that contacts from standing on the ground and taking off don't count.
  const Bumps& bumps = helicopter.AddComponent<Bumps>();
  ASSERT_TRUE(Fly(*pilot, 90, [&] { return !pilot->IsMoving(); }));
  EXPECT_EQ(bumps.count, 0);
  Fly(*pilot, 15);
  EXPECT_NEAR(helicopter.Position().y, 24, 5) << "it waits in the air";
}

TEST_F(PilotsTest, TheHelicopterHurriesFromAfarAndStaysOverWhomItFinds) {
  Node& helicopter = Make("vehicles/police_helicopter", {});
  auto pilot = Board(helicopter);
  player.SetPosition({0, 1, 500});
  isWanted = true;
  pilot->SetWaypoints({player.Position()}, false, false);
  auto distance = [&] { return (player.Position() - helicopter.Position()).Flat().Length(); };
  // From 500 m to 45 m in 33 s takes an average of nearly 14 m/s.
  ASSERT_TRUE(Fly(*pilot, 33, [&] { return distance() < 45; })) << distance();
  Fly(*pilot, 10);
  EXPECT_LT(distance(), 45);

  // It climbs to fly on, and comes down to him again without dipping into the street.
  isWanted = false;
  pilot->SetWaypoints({player.Position()}, false, false);
  Fly(*pilot, 10);
  const float high = helicopter.Position().y;
  player.SetPosition({0, 1, 525});
  isWanted = true;
  float lowest = high;
  // The comma records the lowest height and then yields false, so the flight lasts the full 20 s.
  Fly(*pilot, 20, [&] { return lowest = std::min(lowest, helicopter.Position().y), false; });
  EXPECT_GT(high, 18);
  EXPECT_NEAR(lowest, 13, 2);
}

TEST_F(PilotsTest, TheHelicopterFliesOnWhenHeHidesUnderARoof) {
  Node& helicopter = Make("vehicles/police_helicopter", {});
  auto pilot = Board(helicopter);
  pilot->SetWaypoints({{0, 0, 0}}, false, false);
  Fly(*pilot, 8);
  // A roof whose underside is at 3.5 m, with the player beneath its middle, so he is wanted but
  // hidden from above.
  Block({0, 4, 30}, {16, 1, 16});
  player.SetPosition({0, 1, 30});
  isWanted = true;
  pilot->SetWaypoints({{0, 0, 150}}, false, false);
  // Passing z = 125 shows that it flew on well beyond him, at z = 30.
  ASSERT_TRUE(Fly(*pilot, 30, [&] { return helicopter.Position().z > 125; })) << helicopter.Position().z;
  EXPECT_LT(helicopter.Position().y, 40);
}

TEST_F(PilotsTest, TheHelicopterFiresOnlyAtWhoIsWantedInRangeAndInView) {
  Node& helicopter = Make("vehicles/police_helicopter", {});
  auto& gear = helicopter.Require<PoliceHelicopter>();
  auto pilot = Board(helicopter);
  pilot->SetWaypoints({{0, 0, 0}}, false, false);
  Fly(*pilot, 8);
  // The wall's faces are at x = -19 and -21, so it hides the player at x = -30.
  Block({-20, 20, 0}, {2, 40, 30});
  int series = 0;
  gear.Weapon.onFireStart.Add([&] { ++series; });
  struct Case {
    Vec3 place;
    bool isWanted, fires;
  };
  // At 12 m and 30 m it fires; 7 m and 48 m lie outside that band.
  for (const Case& c :
       {Case{{0, 1, 30}, false, false}, Case{{0, 1, 30}, true, true}, Case{{0, 1, 48}, true, false},
        Case{{0, 1, 7}, true, false}, Case{{-30, 1, 0}, true, false}, Case{{12, 1, 0}, true, true}}) {
    player.SetPosition(c.place);
    isWanted = c.isWanted;
    Fly(*pilot, 1);
    // The second before lets it react to the new place; fire from the case before must not count.
    series = 0;
    Fly(*pilot, 6);  // longer than its gun rests
    EXPECT_EQ(series > 0, c.fires) << c.place.x << ", " << c.place.z;
    EXPECT_EQ(gear.LaserLine.lineRenderer->IsEnabled(), c.fires);
  }
  helicopter.Require<IEnterableVehicle>().Exit();
  // The last case left the laser on, so this shows that leaving the seat puts it out.
  EXPECT_FALSE(gear.LaserLine.lineRenderer->IsEnabled());
}

}  // namespace
}  // namespace vehicles
