#include "game/vehicles/features/seats/vehicle_enterable_view.h"

#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "engine/testing/test_engine.h"
#include "game/core/base/tags_layers.h"
#include "game/player/rigs/rig_universal.h"
#include "game/scene/damage/unit_damage_receiver.h"
#include "game/scene/water/water_level.h"
#include "game/vehicles/features/input/ai_vehicle_input.h"
#include "game/vehicles/features/seats/cargo.h"
#include "game/vehicles/features/seats/vehicle_collision_damage_view.h"
#include "game/vehicles/features/seats/vehicle_ejection_helper.h"
#include "game/vehicles/features/seats/vehicle_passengers_rigs_view.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace vehicles {
namespace {

using engine::Node;
using engine::RigidBody;
using engine::Vec3;

struct Cart : engine::Component, IVehicle {
  IVehicleInput* input = nullptr;
  std::vector<engine::Ref<Node>> views;
  void SetInput(IVehicleInput* driver) override { input = driver; }
  Node* GetTransform() const override { return &GetNode(); }
  Node* GetMovingTransform() const override { return &GetNode(); }
  RigidBody* GetRigidBody() const override { return GetNode().GetComponent<RigidBody>(); }
  float GetSpeed() const override { return 0; }
  const VehicleCameraData* GetCameraSettings() const override { return nullptr; }
  const std::vector<engine::Ref<Node>>& GetCameraViewsPositions() const override { return views; }
  bool IsGrounded() const override { return true; }
  VehicleType GetVehicleType() const override { return VehicleType::Car; }
  Node* GetTopPoint() const override { return &GetNode(); }
  Node* GetEjectionPoint() const override { return nullptr; }
};

struct Somebody : engine::Tracked, IVehicleDriver, IVehiclePassenger {
  explicit Somebody(bool isPlayer = false) : isPlayer(isPlayer) {}
  bool isPlayer;
  AIVehicleInput input;
  Vec3 position;
  player::RigUniversal* seat = nullptr;
  int exits = 0;
  IVehicleInput* GetVehicleInput() override { return &input; }
  bool CanForceExitVehicle() const override { return !isPlayer; }
  Vec3 GetPosition() const override { return position; }
  void OnEnterVehicle(player::RigUniversal& given) override { seat = &given; }
  void OnExitVehicle() override { ++exits; }
};

Node& Block(Vec3 center, Vec3 size) {
  Node& block = Node::Create("Block");
  block.SetPosition(center);
  block.AddComponent<engine::BoxCollider>(size);
  return block;
}

// It faces east, so its left door is to the north.
class SeatsTest : public testing::Test {
 protected:
  SeatsTest() {
    root.SetPose({0, 0.5f, 0}, engine::Quat::Yaw(90));
    root.AddComponent<engine::BoxCollider>(Vec3(1.6f, 1, 4));
    damage.startingHealth = 1000;
    damage.ResetHealth();
    view.exitPoint = Node::Create("Exit", &root);
    view.exitPoint->SetLocalPosition({-1.5f, 0, 0.5f});
  }
  ~SeatsTest() override { scene::WaterLevel::Clear(); }

  void WallIn() {
    for (Vec3 side : {Vec3(0, 1, 1.5f), Vec3(0, 1, -1.5f)}) Block(side, {6, 4, 0.2f});
    Block({0, 2.5f, 0}, {6, 0.2f, 6});
  }
  void AddSeats(std::vector<Vec3> places) {
    auto& seats = root.AddComponent<VehiclePassengersRigsView>();
    for (Vec3 place : places) {
      Node& pivot = Node::Create("Seat", &root);
      pivot.SetPosition(place);
      seats.rigs.emplace_back(pivot.AddComponent<player::RigUniversal>())->pivot = pivot;
    }
  }

  engine::test::TestEngine running;
  Node& ground = Block({0, -0.5f, 0}, {50, 1, 50});
  Node& root = Node::Create("Cart");
  RigidBody& body = root.AddComponent<RigidBody>(1000.0f);
  Cart& cart = root.AddComponent<Cart>();
  scene::UnitDamageReceiver& damage = root.AddComponent<scene::UnitDamageReceiver>();
  VehicleEnterableView& view = root.AddComponent<VehicleEnterableView>();
  Somebody player{true}, citizen;
};

#define EXPECT_AT(position, ...) EXPECT_LT(Vec3::Distance(position, Vec3(__VA_ARGS__)), 0.05f)

TEST_F(SeatsTest, OneGetsOutOnTheFirstSideThatIsFree) {
  EXPECT_AT(view.GetExitPosition(), 0.5f, 1, 1.5f);
  EXPECT_AT(view.GetNearExitPosition({0, 0, -9}), 0.5f, 1, -1.5f);
  Block({0, 1, 1.5f}, {6, 4, 0.2f});
  EXPECT_AT(view.GetExitPosition(), 0.5f, 1, -1.5f);
  Block({0, 1, -1.5f}, {6, 4, 0.2f});
  EXPECT_AT(view.GetExitPosition(), 0, 2, 0);  // on the roof
  Block({0, 2.5f, 0}, {6, 0.2f, 6});
  EXPECT_FALSE(view.CanExit());
  scene::WaterLevel::Set(5);
  EXPECT_AT(view.GetExitPosition(), 0.5f, scene::WaterLevel::SurfaceHeight(), 1.5f);
}

TEST_F(SeatsTest, NobodyGetsOutOverTheEdgeOfAPier) {
  ground.SetPosition({0, -0.5f, -24.2f});  // its edge runs along the left doors
  Block({0, -3, 0}, {50, 1, 50});
  EXPECT_AT(view.GetExitPosition(), 0.5f, 1, -1.5f);
  EXPECT_GE(view.GetNearExitPosition({0, 0, 9}).y, 0.95f);
  ground.SetPosition({0, -0.5f, 24.2f});
  EXPECT_AT(view.GetExitPosition(), 0.5f, 1, 1.5f);
}

TEST_F(SeatsTest, NobodyGetsOutOntoTheBootOfTheNextCar) {
  Node& next = Block({0.5f, 0.4f, 2.2f}, {4, 0.8f, 1.6f});
  next.layer = core::TagsLayers::LayerIndex(core::TagsLayers::Vehicles);
  EXPECT_AT(view.GetExitPosition(), 0.5f, 1, -1.5f);
  EXPECT_AT(view.GetNearExitPosition({0, 0, 9}), 0, 2, 0);  // rather onto its own roof
}

TEST_F(SeatsTest, ThePlayerThrowsADriverOutButIsNeverThrownOut) {
  ASSERT_TRUE(view.Enter(&citizen));
  bool wasTakenOver = false;
  view.OnExit.Add([&] { wasTakenOver = view.IsTakenOver(); });
  EXPECT_TRUE(view.Enter(&player));
  EXPECT_EQ(citizen.exits, 1);
  EXPECT_TRUE(wasTakenOver);
  EXPECT_FALSE(view.IsTakenOver());
  EXPECT_FALSE(view.Enter(&citizen));
  view.EjectDriver();
  EXPECT_EQ(cart.input, &player.input);
  view.Exit();
  EXPECT_EQ(cart.input, nullptr);
  EXPECT_FALSE(wasTakenOver);
}

TEST_F(SeatsTest, WhoIsWalledInStaysUntilTheVehicleIsSwitchedOff) {
  AddSeats({{0, 0, 0}});
  Somebody passenger;
  ASSERT_TRUE(view.Enter(&citizen) && view.EnterPassenger(passenger));
  WallIn();
  EXPECT_FALSE(view.Enter(&player));
  view.ExitPassenger(passenger);
  EXPECT_EQ(citizen.exits + passenger.exits, 0);
  view.Lock();
  root.SetActive(false);
  EXPECT_EQ(citizen.exits + passenger.exits, 2);
  EXPECT_FALSE(view.Enter(&player));
  root.SetActive(true);
  EXPECT_TRUE(view.CanEnter());
}

TEST_F(SeatsTest, ListenersMayEmptyTheSeatOrFail) {
  int listener = view.OnEnter.Add([&] { view.Exit(); });
  EXPECT_FALSE(view.Enter(&player));
  EXPECT_FALSE(view.HasDriver());
  EXPECT_EQ(player.exits, 1);
  view.OnEnter.Remove(listener);

  ASSERT_TRUE(view.Enter(&citizen));
  listener = view.OnExit.Add([] { throw engine::InvalidOperation("no"); });
  EXPECT_THROW(view.Enter(&player), engine::InvalidOperation);
  view.OnExit.Remove(listener);
  EXPECT_FALSE(view.IsTakenOver());
  EXPECT_TRUE(view.Enter(&player));
}

TEST_F(SeatsTest, PassengersTakeTheNearestFreeSeat) {
  AddSeats({{-1, 0, 0}, {1, 0, 0}});
  Somebody first, second, third;
  first.position = second.position = {5, 0, 0};
  view.Lock();
  ASSERT_TRUE(view.EnterPassenger(first) && view.EnterPassenger(second));
  EXPECT_AT(first.seat->pivot->Position(), 1, 0, 0);
  EXPECT_AT(second.seat->pivot->Position(), -1, 0, 0);
  EXPECT_FALSE(view.EnterPassenger(third));
  view.ExitPassenger(first);
  EXPECT_TRUE(view.EnterPassenger(third));
  EXPECT_EQ(third.seat, first.seat);
}

TEST_F(SeatsTest, AThingLeavesItsSeatToSomebodyWhoHasNone) {
  struct Thing : Somebody, ICargo {
  } egg;
  Somebody first, second, third;
  AddSeats({{-1, 0, 0}, {1, 0, 0}});
  ASSERT_TRUE(view.EnterPassenger(egg) && view.EnterPassenger(first));
  EXPECT_EQ(egg.exits, 0);
  ASSERT_TRUE(view.CanEnterPassenger() && view.EnterPassenger(second));
  EXPECT_EQ(egg.exits, 1);
  EXPECT_EQ(second.seat, egg.seat);
  EXPECT_FALSE(view.EnterPassenger(third) || view.EnterPassenger(egg));
}

TEST_F(SeatsTest, CrashesCostByWeightAndSpeed) {
  struct Case {
    const char* what;
    float mass;               // 0: a wall
    float own, other, after;  // m/s eastwards, and seconds since the crash before
    int points;
  };
  auto& crashes = root.AddComponent<VehicleCollisionDamageView>();
  body.SetUsesGravity(false);
  for (const Case& c : {Case{"a car", 1600, 0, 20, 1, 260}, Case{"too soon", 1600, 0, 20, 0.2f, 0},
                        Case{"too gentle", 1600, 0, 5, 1, 0}, Case{"he runs away", 1600, 30, 10, 1, 0},
                        Case{"too fast to count", 80, 0, 250, 1, 130}, Case{"a wall", 0, -20, 0, 1, 3}}) {
    body.SetVelocity({});
    running.Seconds(c.after);
    damage.ResetHealth();
    Node& other = Node::Create("Other");
    engine::ContactPoint point{root.Position(), Vec3::Right()};
    engine::Contact contact{.points = {&point, 1}, .relativeVelocity = Vec3::Right() * (c.other - c.own)};
    contact.other.node = &other;
    contact.other.layer = core::TagsLayers::LayerIndex(core::TagsLayers::Vehicles);
    if (c.mass > 0)
      (contact.other.body = &other.AddComponent<RigidBody>(c.mass))->SetVelocity({c.other, 0, 0});
    body.SetVelocity({c.own, 0, 0});
    crashes.OnContactEnter(contact);
    EXPECT_EQ(1000 - damage.GetHealth(), c.points) << c.what;
  }
}

TEST_F(SeatsTest, OnlySpeedForwardsThrowsTheDriverFarther) {
  for (auto [speed, force] : {std::pair(0.0f, 50.0f), std::pair(20.0f, 250.0f), std::pair(-20.0f, 50.0f)}) {
    body.SetVelocity({speed, 0, 0});
    EXPECT_AT(VehicleEjectionHelper::CalculateForce(cart, nullptr), force, 25, 0);
  }
  EXPECT_AT(VehicleEjectionHelper::GetExitPoint(cart, nullptr).position, 1.5f, 2, 0);
}

}  // namespace
}  // namespace vehicles
