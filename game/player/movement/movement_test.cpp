// The walking player on a floor of his own.

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/scene.h"
#include "engine/testing/test_engine.h"
#include "game/core/base/tags_layers.h"
#include "game/player/camera/set_camera_reference_position.h"
#include "game/player/health/player_health.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/movement/climbing.h"
#include "game/player/movement/collisions.h"
#include "game/player/movement/crouching.h"
#include "game/player/movement/default_movement.h"
#include "game/player/movement/jumping.h"
#include "game/player/movement/platform_movement.h"
#include "game/player/movement/player_settings.h"
#include "game/player/movement/player_state.h"
#include "game/player/movement/sliding.h"
#include "game/player/player_rig.h"
#include "game/scene/water/water_level.h"

namespace player {
namespace {

using engine::Node;
using engine::Quat;
using engine::Vec2;
using engine::Vec3;

// Half of the 1.8 m capsule plus a skin of 0.05 m, the same sum as in Feet().
constexpr float kStanding = 0.95f;  // metres from the floor to the capsule's middle

struct MovementTest : testing::Test {
  engine::test::TestEngine running;
  PlayerRigSettings settings;
  InputManager& input = Node::Create("Input").AddComponent<InputManager>();
  Node& eyes = Node::Create("Eyes");
  PlayerController* player = nullptr;

  MovementTest() {
    core::TagsLayers::ApplyTo(engine::ThePhysics());
    Box({0, -0.5f, 0}, {100, 1, 100});
  }
  // The water level is static and would outlive the test.
  ~MovementTest() override { scene::WaterLevel::Clear(); }

  static Node& Box(Vec3 center, Vec3 size, const Quat& rotation = {}) {
    Node& box = Node::Create("Box");
    box.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerGround);
    box.SetPose(center, rotation);
    box.AddComponent<engine::BoxCollider>(size);
    return box;
  }
  // His feet stand there.
  void Start(Vec3 feet) {
    // The body is built inactive because its components need what Init() hands out: Crouching, for
    // one, writes to `playerState` as soon as it is enabled.
    Node& node = Node::Create("Player");
    node.SetActive(false);
    node.SetPosition(feet + Vec3::Up() * kStanding);
    player = &BuildPlayerBody(node, eyes, settings);
    player->Init(input);
    node.SetActive(true);
    running.Frames(5);
  }
  Vec3 Feet() const {
    // Uses the capsule's height of the moment, so the feet come out right in a crouch too.
    float half = player->characterController->Height() / 2 + player->characterController->skinWidth;
    return player->GetNode().Position() - Vec3::Up() * half;
  }
  float Speed() const { return player->playerVelocity.Flat().Length(); }
};

TEST_F(MovementTest, TheStickSetsTheSpeed) {
  Start({});
  // Full forward runs at 6.5 and half forward at half of that, while sideways and backwards walk
  // at 3. A crouch has a fixed 1.5. The crouch comes after a slow case, since one at full speed
  // starts a slide, and the resting stick comes last for the idle check below.
  struct {
    Vec2 stick;
    bool crouches;
    float speed;
  } cases[] = {{{0, 1}, false, 6.5f},    {{0, 0.5f}, false, 3.25f}, {{1, 0}, false, 3}, {{0, -1}, false, 3},
               {{0.5f, 0}, false, 1.5f}, {{0, 1}, true, 1.5f},      {{0, 0}, false, 0}};
  for (auto& c : cases) {
    input.SetMoveInput(c.stick);
    if (player->crouching->IsCrouching() != c.crouches) player->crouching->Crouch(c.crouches);
    running.Frames(30);
    EXPECT_NEAR(Speed(), c.speed, 0.01f) << c.stick.x << ' ' << c.stick.y << ' ' << c.crouches;
  }
  EXPECT_TRUE(player->playerState->idle);
  input.SetMoveInput({0, 1});
  input.SetMovementInversion(true);
  running.Frames(5);
  // Forward is +z here, so the inverted stick must take him towards -z.
  EXPECT_LT(player->playerVelocity.z, -2);
}

TEST_F(MovementTest, JumpsFromTheGroundAndShortlyAfterAnEdge) {
  // The top is at 5 m, high enough that he is still in the air after 0.4 s, when he has fallen 0.5
  // * 20 * 0.16 = 1.6 m.
  Box({0, 2.5f, 0}, {4, 5, 4});
  struct {
    // The two times lie on either side of `coyoteTime`, which Jump compares with the time he has
    // been falling.
    double after;  // seconds past the edge
    bool jumps;
  } cases[] = {{0.2, true}, {0.4, false}};
  for (auto& c : cases) {
    Start({0, 5, 1.5f});
    input.SetMoveInput({0, 1});
    ASSERT_TRUE(running.RunUntil([&] { return !player->collisions->isGrounded; }));
    running.Seconds(c.after);
    int jumps = 0;
    player->jumping->OnJump.Add([&] { ++jumps; });
    input.JumpInputDown();
    input.JumpInputUp();
    EXPECT_EQ(jumps, int(c.jumps)) << c.after;
    input.JumpInputDown();  // no second one in the air
    EXPECT_EQ(jumps, int(c.jumps));
    input.SetMoveInput({});
    // The next round builds a new player on the same input, so the old one has to go or both would
    // hear the keys.
    player->GetNode().Destroy();
    running.Frames(1);
  }
  Start({10, 0, 0});
  input.JumpInputDown();
  // He may still count as grounded just after the leap. Only a height above 0.5 m shows that a
  // later touch is the landing.
  float top = 0;
  running.RunUntil(
      [&] { return top = std::max(top, Feet().y), player->collisions->isGrounded && top > 0.5f; });
  EXPECT_NEAR(top, 1.2f, 0.15f);
  running.Frames(2);
  EXPECT_TRUE(player->playerState->idle);
  // Jump asks for 1.8 / 2 + 0.05 = 0.95 m of free height, so this is too little and the key does
  // nothing.
  Box({10, 2.4f, 0}, {4, 0.2f, 4});  // half a metre above his head
  running.Frames(1);
  input.JumpInputDown();
  running.Frames(3);
  EXPECT_TRUE(player->collisions->isGrounded);
}

TEST_F(MovementTest, AJumpIsAsHighAtAnyFrameRate) {
  for (int rate : {12, 30, 60, 144}) {
    Start({});
    input.JumpInputDown();
    input.JumpInputUp();
    float top = 0;
    // As many frames as the rate make one second, and the top comes after about 0.35 s. At 12
    // frames a second it can lie half a frame, 0.042 s, away from a sample, which costs less than
    // 0.02 m and stays within the tolerance.
    for (int frame = 0; frame < rate; ++frame) {
      running.Frames(1, 1.0 / rate);
      top = std::max(top, Feet().y);
    }
    EXPECT_NEAR(top, 1.22f, 0.06f) << rate;
    player->GetNode().Destroy();
    running.Frames(1);
  }
}

TEST_F(MovementTest, AJumpIsAsHighUphillAndDownhillAsOnTheFlat) {
  // At 6.5 m/s a slope of 20 degrees lifts or lowers him by 6.5 * sin 20° = 2.2 m/s. If that went
  // on in the air, the two ways would give very different heights.
  Box({0, 0, 0}, {20, 1, 40}, Quat::FromEuler(20, 0, 0));
  for (float way : {1.0f, -1.0f}) {
    Start({0, 0.6f, 0});
    input.SetMoveInput({0, way});
    running.Seconds(0.3);
    // Measured at the moment of the leap, as the walk before it has already changed his height.
    float start = Feet().y, top = start;
    input.JumpInputDown();
    input.JumpInputUp();
    running.RunUntil(
        [&] {
          top = std::max(top, Feet().y);
          // Falling this fast, he has the top of the arc behind him.
          return player->playerVelocity.y < -1;
        },
        1);
    EXPECT_NEAR(top - start, 1.2f, 0.15f) << way;
    input.SetMoveInput({});
    player->GetNode().Destroy();
    running.Frames(1);
  }
}

TEST_F(MovementTest, DeepFallsHurt) {
  struct {
    float height;
    bool intoWater;
    // The limit lies between 5.8 and 6.1 m. Beyond it the loss is 25 at 6.1 m as well as at 20 m.
    int health;
  } cases[] = {{5.8f, false, 100}, {6.1f, false, 75}, {20, false, 75}, {20, true, 100}};
  for (auto& c : cases) {
    Start({});
    c.intoWater ? scene::WaterLevel::Set(2) : scene::WaterLevel::Clear();
    float fallen = 0;
    player->collisions->onFall.Add([&](float height) { fallen = height; });
    player->GetNode().SetPosition({0, c.height + kStanding, 0});
    // Restarts the fall at the new height. Without it the lift itself would also be measured as
    // speed.
    player->OnTeleported();
    running.Seconds(3);
    if (!c.intoWater) EXPECT_NEAR(fallen, c.height, 0.1f);  // in water he swims before he lands
    EXPECT_EQ(player->healthManager->Health(), c.health) << c.height;
    player->GetNode().Destroy();
    running.Frames(1);
  }
}

TEST_F(MovementTest, AFallEndsWithATeleport) {
  Start({});
  player->GetNode().SetPosition({0, 60, 0});
  player->OnTeleported();
  // 1.5 s at 20 m/s² make 30 m/s and 22.5 m, so from 60 m he is still well above the floor.
  running.Seconds(1.5);
  EXPECT_LT(player->playerVelocity.y, -25);
  player->GetNode().SetPosition({20, kStanding + 1, 0});
  player->OnTeleported();
  EXPECT_NEAR(eyes.Position().x, 20, 0.01f);  // the view is there at once
  running.Frames(1);
  // After one frame of new fall the mean speed is just 20 * 0.02 / 2 = 0.2 m/s. Any of the old
  // fall, or of the way between the two places, would show here.
  EXPECT_GT(player->playerVelocity.y, -1);
  running.Seconds(1);
  // Only the last metre counts as a fall, not the drop from 60 m.
  EXPECT_EQ(player->healthManager->Health(), 100);
}

TEST_F(MovementTest, CrouchesUnderWhatIsTooLowToStandIn) {
  Start({});
  // The underside is at 1.8 - 0.5 = 1.3 m, between the crouching height of 1.1 and the standing
  // one of 1.8. The block reaches from z = 2 to z = 6.
  Box({0, 1.8f, 4}, {4, 1, 4});  // 1.3 m of room
  std::vector<bool> heard;       // true: down
  player->crouching->OnCrouch.Add([&](bool down) { heard.push_back(down); });
  input.SetMoveInput({0, 1});
  running.Seconds(1);
  // Standing, he is stopped at the block's front.
  EXPECT_LT(Feet().z, 2);
  input.CrouchInputDown();
  input.CrouchInputUp();
  running.Seconds(1.5);
  EXPECT_GT(Feet().z, 2.5f);
  EXPECT_NEAR(Feet().y, 0, 0.02f);
  EXPECT_NEAR(player->characterController->Height(), 1.1f, 0.01f);
  input.SetMoveInput({});
  // This press asks him to stand up under the block. It is refused, so he stays down and the
  // listeners hear nothing new.
  input.CrouchInputDown();
  running.Seconds(0.5);
  EXPECT_TRUE(player->playerState->crouching);
  EXPECT_EQ(heard, std::vector{true});
  input.SetMoveInput({0, 1});
  // 4 s at 1.5 m/s make 6 m, enough to come out behind z = 6.
  running.Seconds(4);
  input.CrouchInputDown();
  running.Seconds(1);
  EXPECT_EQ(heard, (std::vector{true, false}));
  EXPECT_NEAR(player->characterController->Height(), 1.8f, 0.01f);
  EXPECT_NEAR(Feet().y, 0, 0.02f);
}

TEST_F(MovementTest, ACrouchAtFullSpeedIsASlide) {
  // Set before Start(), which builds the body from these settings. He then stays down after the
  // slide, and the crouching speed can be checked.
  settings.sliding.endOfSlideCancelsCrouch = false;
  Start({});
  int slides = 0;
  player->sliding->OnSlide.Add([&] { ++slides; });
  running.Seconds(1.2);  // nobody slides right away
  input.SetMoveInput({0, 1});
  running.Seconds(0.5);
  input.CrouchInputDown();
  running.Frames(3);
  EXPECT_EQ(slides, 1);
  EXPECT_TRUE(player->playerState->sliding);
  // More than the 6.5 m/s of a run, so the speed must come from the slide.
  EXPECT_GT(Speed(), 8);
  running.Seconds(1);
  EXPECT_FALSE(player->playerState->sliding);
  EXPECT_NEAR(Speed(), 1.5f, 0.01f);  // he goes on, crouching

  // Who dies in a slide stays where he is.
  input.CrouchInputDown();
  running.Seconds(1.2);
  input.CrouchInputDown();
  running.Frames(3);
  EXPECT_EQ(slides, 2);
  player->healthManager->Damage(1000, nullptr);
  running.Seconds(2);
  EXPECT_EQ(Speed(), 0);
  // The stick is still forward, so being healed is enough to make him move again.
  player->healthManager->Heal();
  running.Frames(5);
  EXPECT_GT(Speed(), 1);
}

TEST_F(MovementTest, ABodyThatIsSwitchedOffHearsNoKeys) {
  Start({});
  input.SetMoveInput({0, 1});
  running.Seconds(1.5);
  int deeds = 0;
  player->jumping->OnJump.Add([&] { ++deeds; });
  player->sliding->OnSlide.Add([&] { ++deeds; });
  // The input is a node of its own and goes on sending. Jump() and Toggle() have to turn the keys
  // down themselves.
  player->GetNode().SetActive(false);
  input.JumpInputDown();
  input.CrouchInputDown();
  EXPECT_EQ(deeds, 0);
  EXPECT_FALSE(player->crouching->IsCrouching());
}

TEST_F(MovementTest, SlidesDownWhatIsTooSteep) {
  Box({0, 0, 10}, {10, 1, 20}, Quat::FromEuler(-55, 0, 0));
  Start({0, 6, 13});
  running.Frames(30);
  EXPECT_TRUE(player->playerState->slopeSliding);
  // The ramp rises towards +z, so sliding down means a negative z.
  EXPECT_LT(player->playerVelocity.z, -1);
  running.Seconds(4);
  EXPECT_NEAR(Feet().y, 0, 0.05f);
}

TEST_F(MovementTest, RidesAlongAndKeepsTheSpeed) {
  Node& deck = Box({0, 1, 0}, {8, 0.5f, 8});
  deck.AddComponent<engine::RigidBody>().SetKinematic(true);
  Start({2, 1.25f, 0});
  Vec3 start = Feet(), speed(3, 1, 0);
  int frame = 0;
  auto move = [&] {
    // The yaw is taken before the count goes up, so the first move does not turn the deck. That is
    // why YawDelta is 0 for i = 0 and 0.5 after it.
    deck.SetPose(deck.Position() + speed * 0.02f, Quat::Yaw(float(frame++) * 0.5f));
    running.Frames(1);
  };
  for (int i = 0; i < 50; ++i) {
    move();
    ASSERT_TRUE(player->playerState->platforming);
    ASSERT_NEAR(player->platformMovement->YawDelta, i ? 0.5f : 0, 0.01f);
  }
  // 50 frames of 0.02 s at 1 m/s upwards make 1 m.
  EXPECT_NEAR(Feet().y - start.y, 1, 0.03f);
  // He started 2 m from the deck's axis and must be carried round it, not just along.
  EXPECT_NEAR((Feet() - deck.Position()).Flat().Length(), 2, 0.05f);
  input.JumpInputDown();
  for (int i = 0; i < 10; ++i) move();
  // The deck's 3 m/s sideways stay with him in the air, though the stick is at rest.
  EXPECT_GT(Speed(), 2);
  // High enough that he is still in the air after three frames. Standing on the ground would clear
  // the inherited speed anyway and prove nothing.
  player->GetNode().SetPosition({30, kStanding + 3, 0});
  player->OnTeleported();
  running.Frames(3);
  EXPECT_EQ(Speed(), 0);
}

TEST_F(MovementTest, ClimbsWallsThatAreMadeForIt) {
  settings.climbing.climbingLayerMask = core::TagsLayers::MaskOf({core::TagsLayers::LayerImportantBuildings});
  // Box() puts the wall on the ground layer, which is not in the climbing mask, so at first he
  // just stands before it.
  Node& wall = Box({0, 2, 3}, {4, 4, 1});
  Start({});
  input.SetMoveInput({0, 1});
  running.Seconds(1);
  EXPECT_NEAR(Feet().y, 0, 0.01f);
  wall.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerImportantBuildings);
  wall.SetActive(false);
  wall.SetActive(true);
  running.Seconds(0.8);
  EXPECT_TRUE(player->playerState->climbing);
  EXPECT_NEAR(Feet().y, 2, 0.3f);
  input.SetMoveInput({});
  float height = Feet().y;
  running.Seconds(1);
  EXPECT_NEAR(Feet().y, height, 0.1f);  // he holds on
  input.JumpInputDown();
  running.Seconds(1.5);
  EXPECT_FALSE(player->playerState->climbing);
  EXPECT_NEAR(Feet().y, 0, 0.05f);
  EXPECT_LT(Feet().z, 1);

  input.SetMoveInput({0, 1});
  running.Seconds(1);
  ASSERT_TRUE(player->playerState->climbing);
  player->healthManager->Damage(1000, nullptr);
  // With the wall gone and the stick still forward, nothing but his death holds him back.
  wall.SetActive(false);
  running.Seconds(1);
  EXPECT_EQ(Speed(), 0);  // the dead don't walk on
}

TEST_F(MovementTest, APauseLeavesNoTrace) {
  Start({});
  input.SetMoveInput({0, 1});
  running.Seconds(0.5);
  Vec3 place = Feet(), speed = player->playerVelocity;
  engine::TheClock().SetTimeScale(0);
  running.Frames(10);
  // Exactly equal, since a frame without time neither moves him nor measures his speed anew.
  EXPECT_EQ(Feet(), place);
  EXPECT_EQ(player->playerVelocity, speed);
  engine::TheClock().SetTimeScale(1);
  running.Frames(1);
  // One frame's way at a full run, 0.13 m: the paused frames are not made up for.
  EXPECT_NEAR((Feet() - place).Length(), 6.5f * 0.02f, 0.001f);
}

}  // namespace
}  // namespace player
