#include "game/vehicles/physics/boats/police_boat.h"

#include <gtest/gtest.h>

#include "engine/nav/nav_agent.h"
#include "engine/scene/scene.h"
#include "game/npc/people/people_fixture.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/features/ai/car_driver_brain.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"
#include "game/vehicles/physics/boats/boat_driver_hitbox.h"
#include "game/vehicles/physics/vehicle_data.h"
#include "game/vehicles/physics/vehicle_world.h"

namespace vehicles {
namespace {

using engine::Node;
using engine::Quat;
using engine::Vec3;

struct Player : engine::Tracked, IVehicleDriver {
  IVehicleInput* GetVehicleInput() override { return &input; }
  void OnExitVehicle() override {}
  bool CanForceExitVehicle() const override { return false; }
  AIVehicleInput input;
};

// The yard lies 4 m under the sea.
struct PoliceBoatTest : ::testing::Test {
  static constexpr float kSurface = 4;

  PoliceBoatTest() {
    AddVehicleWorld(engine::TheScenes().Active());
    scene::WaterLevel::Set(kSurface - scene::WaterLevel::SurfaceOffset);
    root =
        &engine::TheContent().Find<VehicleData>("vehicles/police_boat")->Instantiate({{0, kSurface, 0}, {}});
    boat = &root->Require<PoliceBoat>();
    yard.engine.Seconds(1);
  }
  // The water level is global, so it would otherwise carry over into the next test.
  ~PoliceBoatTest() override { scene::WaterLevel::Clear(); }

  // Uses EXPECT because ASSERT can't be used in a function that returns a value.
  npc::HumanBotUnit& Board() {
    Vec3 spot;
    EXPECT_TRUE(boat->TryOpenDeck(spot));
    npc::HumanBotUnit& officer =
        yard.people.PoolPrefab(engine::TheContent().Find<core::UnitSettings>("units/officer"), spot, {});
    // The errand ends at once and, unlike a real one, leaves the deck open, so the crew stays for
    // further checks.
    boat->SetDeckCrew(
        officer, [this] { return isSeen; }, [this] { return ++returns, engine::Task<>::Done(); });
    return officer;
  }
  Vec3 OnDeck(const npc::HumanBotUnit& unit) const { return root->ToLocal(unit.Position()); }

  npc::test::Yard yard;
  Node* root;
  PoliceBoat* boat;
  bool isSeen = true;
  int returns = 0;
};

TEST_F(PoliceBoatTest, TheCrewStaysOnADriftingDeckForAMinute) {
  npc::HumanBotUnit& officer = Board();
  auto& body = root->Require<engine::RigidBody>();
  float farthest = 0, offTheDeck = 0;
  // The condition also steers: each time it is asked, it renews the speed and the turn. The
  // vertical speed is kept, so that the boat still bobs. It ends the run early if he falls or
  // leaves.
  yard.engine.RunUntil(
      [&] {
        body.SetVelocity(root->Forward() * 3 + Vec3::Up() * body.Velocity().y);
        body.SetAngularVelocity({0, 0.3f, 0});
        farthest = std::max(farthest, std::fabs(OnDeck(officer).x));
        offTheDeck = std::max(offTheDeck, std::fabs(OnDeck(officer).y - 0.62f));
        return !boat->HasDeckCrew(&officer) || officer.IsKnockedDown();
      },
      60);
  EXPECT_TRUE(boat->HasDeckCrew(&officer));
  EXPECT_FALSE(officer.IsKnockedDown());
  EXPECT_LT(farthest, 1.4f);
  EXPECT_LT(offTheDeck, 0.1f);
}

TEST_F(PoliceBoatTest, KnockedDownHeLiesOnTheDeckAndGetsUpThere) {
  npc::HumanBotUnit& officer = Board();
  yard.engine.Seconds(1);
  officer.KnockDown();
  yard.engine.Seconds(2);
  officer.AllowGetUp();
  ASSERT_TRUE(yard.engine.RunUntil([&] { return !officer.IsKnockedDown(); }));
  yard.engine.Seconds(1);
  EXPECT_TRUE(boat->HasDeckCrew(&officer));
  EXPECT_NEAR(OnDeck(officer).y, 0.62f, 0.1f);
}

TEST_F(PoliceBoatTest, HeHoldsHisFireBehindTheWheelhouseAndGoesBackOnceThePlayerIsLost) {
  // The target 12 m ahead is hidden by the wheelhouse, the one 12 m abeam is not.
  EXPECT_FALSE(boat->HasLineOfFire({0, kSurface + 0.6f, 12}));
  EXPECT_TRUE(boat->HasLineOfFire({12, kSurface, 0}));
  scene::UnitDamageReceiver& player = yard.AddPlayer({8, kSurface + 0.6f, -2});
  npc::HumanBotUnit& officer = Board();
  yard.engine.Frames(3);
  officer.SetBehaviour(npc::Behaviour::Aggressive);
  officer.OverrideCombatTarget(&player.GetNode());
  EXPECT_TRUE(yard.engine.RunUntil([&] { return player.GetHealth() < 1000; }, 15));
  EXPECT_EQ(returns, 0);

  isSeen = false;
  // These two waits straddle the reboard delay of 2 s: nothing after 1.9 s, one call after 2.1 s.
  // The time then starts from 0, so there is no second call.
  yard.engine.Seconds(1.9);
  EXPECT_EQ(returns, 0);
  yard.engine.Seconds(0.2);
  EXPECT_EQ(returns, 1);
}

TEST_F(PoliceBoatTest, ThePlayerAtTheWheelThrowsHimOverboard) {
  npc::HumanBotUnit& officer = Board();
  yard.engine.Seconds(1);
  Player player;
  ASSERT_TRUE(root->Require<VehicleEnterableView>().Enter(&player));
  EXPECT_FALSE(boat->IsDeckOpen());
  EXPECT_TRUE(yard.engine.RunUntil([&] { return officer.IsSwimming(); }, 4));
  EXPECT_GT(std::fabs(OnDeck(officer).x), 2.2f);
  EXPECT_FALSE(root->GetFirstBelow<BoatDriverHitbox>()->DoDamage(100, nullptr, false));
}

TEST_F(PoliceBoatTest, TheDeckDoesNotOpenTwiceNorOnAWreckNorWhileItLists) {
  Vec3 spot;
  ASSERT_TRUE(boat->TryOpenDeck(spot));
  EXPECT_NEAR(spot.y, kSurface + 0.62f, 0.15f);
  EXPECT_FALSE(boat->TryOpenDeck(spot));
  boat->CloseDeck();
  // Rolled by 30 degrees, the up vector's y is cos 30 = 0.87, below the 0.9 needed. The deck was
  // closed first, so only the list can be the reason for the refusal.
  root->SetRotation(Quat::FromEuler(0, 0, 30));
  EXPECT_FALSE(boat->TryOpenDeck(spot));
  // Set upright again, so that the last refusal comes from the wreck alone.
  root->SetRotation({});
  root->Require<scene::IDamage>().DoDamage(100000, nullptr, false);
  EXPECT_FALSE(boat->TryOpenDeck(spot));
}

TEST_F(PoliceBoatTest, ASkipperIsShotAtTheWheelAndHisKillerRemembered) {
  auto skipper = std::make_shared<CarDriverBrain>(nullptr);
  auto& seat = root->Require<VehicleEnterableView>();
  ASSERT_TRUE(skipper->EnterVehicle(&seat));
  engine::Hit hit;
  // A shot from the side, 1.4 m above the water, has to meet the driver's hitbox before any of the
  // hull.
  ASSERT_TRUE(engine::ThePhysics().Raycast({-10, kSurface + 1.4f, 0.2f}, Vec3::Right(), 20,
                                           engine::LayerMask(core::TagsLayers::ShotLayers), &hit));
  auto& hitbox = hit.collider->GetNode().Require<BoatDriverHitbox>();
  Node &gunman = Node::Create("Gunman"), *killer = nullptr;
  // The skipper survives 59 damage and falls at 60 in all.
  EXPECT_TRUE(hitbox.DoDamage(59, &gunman, false) && seat.HasDriver());
  EXPECT_TRUE(hitbox.DoDamage(1, &gunman, false) && !seat.HasDriver());
  EXPECT_TRUE(BoatDriverHitbox::WasDriverKilled(root, killer));
  EXPECT_EQ(killer, &gunman);
  // A new driver at the wheel wipes the record of the last one's killer.
  ASSERT_TRUE(skipper->EnterVehicle(&seat));
  EXPECT_FALSE(BoatDriverHitbox::WasDriverKilled(root, killer));
}

}  // namespace
}  // namespace vehicles
