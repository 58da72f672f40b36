/*
 * Drives the stunt detector with a vehicle made of plain fields and checks what comes out when a
 * combo ends. The fixture sets position, velocity and spin by hand, runs frames, and gathers the
 * data of completed combos in done and the number of cancelled ones in cancelled. Fifty frames
 * stand for one second throughout.
 */
#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "engine/testing/test_engine.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_detect.h"
#include "game/vehicles/physics/time_master.h"
#include "game/vehicles/physics/vehicle_world.h"

namespace vehicles {
namespace {

using engine::Vec3;

// Does as it is told.
class Puppet : public engine::Component, public IStuntVehicle {
 public:
  bool isGrounded = true, isCrashing = false;
  Vec3 position, velocity, spin;
  float boost = 0;

  bool IsGrounded() const override { return isGrounded; }
  bool IsCrashing() const override { return isCrashing; }
  Vec3 Position() const override { return position; }
  float Speed() const override { return velocity.Length(); }
  Vec3 LocalVelocity() const override { return velocity; }
  Vec3 LocalAngularVelocity() const override { return spin; }
  Vec3 AngularVelocity() const override { return spin; }
  void AddBoost(float amount) override { boost += amount; }
};

// The members are built in the order in which they stand: first the engine, then the vehicle's
// node, then the detector on that same node.
class StuntTest : public testing::Test {
 protected:
  StuntTest() {
    AddVehicleWorld(::engine::TheScenes().Active());
    StateController& state = detect.GetStunts().GetStateController();
    state.OnComplete.Add([this] { done.push_back(detect.GetStunts().GetData()); });
    state.OnCanceled.Add([this] { ++cancelled; });
    engine.Frames(1);
  }
  void Fly(float metres, Vec3 degrees = {}) {  // for a second
    vehicle.isGrounded = false;
    vehicle.velocity.z = metres;
    vehicle.spin = degrees * ::engine::kDegToRad;
    // Nothing else moves the puppet, so its position advances by hand at the pace that its
    // velocity claims.
    for (int i = 0; i < 50; ++i) vehicle.position.z += metres / 50, engine.Frames(1);
  }
  void Land() {
    vehicle.isGrounded = true;
    engine.Frames(2);
  }

  ::engine::test::TestEngine engine;
  Puppet& vehicle = ::engine::Node::Create("Vehicle").AddComponent<Puppet>();
  StuntDetect& detect = vehicle.GetNode().AddComponent<StuntDetect>();
  std::vector<StuntData> done;
  int cancelled = 0;
};

TEST_F(StuntTest, AJumpPaysByLengthAndTimeButNotTheFallAfterBeingSetDown) {
  Fly(10);
  Land();
  ASSERT_EQ(done.size(), 1u);
  // 10 m and 1 s make 11, and at 2 points for each that is 22.
  EXPECT_NEAR(done[0].Score, 22, 0.01f);
  EXPECT_NEAR(vehicle.boost, 50 * 0.002f + 11 * 0.002f, 1e-4f);

  // No grounded frame lies between switching on and taking off, so this flight has no start to
  // measure from.
  detect.SetEnabled(false);
  detect.SetEnabled(true);
  Fly(10);
  Land();
  EXPECT_EQ(done.size(), 1u);

  vehicle.position.y += 1;  // its reset
  Fly(0);
  Land();
  EXPECT_EQ(done.size(), 1u);
}

TEST_F(StuntTest, TurnsInTheAirJoinTheJump) {
  struct Case {
    Vec3 degrees;
    const char* title;
    int count;
  };
  // 290 degrees make no turn, 450 make one and 620 make two. The second turn shows in the title
  // alone: count stays at 2, for the jump and the spin.
  for (Case c : {Case{{0, 290, 0}, "Jump", 1},
                 {{0, 450, 0}, "Jump <color=white>+</color> Spin right", 2},
                 {{0, -620, 0}, "Jump <color=white>+</color> Spin left x 2", 2},
                 {{-450, 0, 0}, "Jump <color=white>+</color> Back flip", 2}}) {
    done.clear();
    Fly(10, c.degrees);
    Land();
    ASSERT_EQ(done.size(), 1u);
    EXPECT_EQ(done[0].Title, c.title);
    EXPECT_EQ(done[0].GetTotalScore(), int(std::ceil(done[0].Score)) * c.count);
  }
}

TEST_F(StuntTest, ADriftOutlastsAShortBreakAndBeginsAnewAfterALongOne) {
  auto slide = [&](float speed, int steps) { vehicle.velocity.x = speed, engine.Frames(steps); };
  slide(5, 50);
  slide(0, 60);
  EXPECT_TRUE(done.empty());
  // 25 steps at 8 m/s bring 20 points. A break of 40 steps keeps the drift open, so two stretches
  // make 40, whichever way they slide; 60 steps close it.
  slide(8, 25), slide(0, 40), slide(-8, 25), slide(0, 60);
  slide(8, 25), slide(0, 60);
  ASSERT_EQ(done.size(), 2u);
  EXPECT_NEAR(done[0].Score, 40, 0.01f);
  EXPECT_NEAR(done[1].Score, 20, 0.01f);
}

TEST_F(StuntTest, ACrashCancelsAllAndLeavesNothingForTheNext) {
  Fly(30, {0, 400, 0});
  vehicle.isCrashing = true;
  engine.Frames(2);
  vehicle.isCrashing = false;
  Land();
  EXPECT_TRUE(cancelled == 1 && done.empty());
  // Distance or turns left over from the crashed flight would lift this score above 22.
  Fly(10);
  Land();
  ASSERT_EQ(done.size(), 1u);
  EXPECT_NEAR(done[0].Score, 22, 0.01f);
}

}  // namespace
}  // namespace vehicles
