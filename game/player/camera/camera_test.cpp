// What the walking player sees with.

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/cameras/virtual_camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"
#include "game/player/camera/aim_assist.h"
#include "game/player/camera/camera_look.h"
#include "game/player/camera/camera_ray_cast.h"
#include "game/player/camera/sway/camera_shake.h"
#include "game/player/camera/sway/headbob_animator.h"
#include "game/player/grabbing/grabber.h"
#include "game/player/hud/ui_manager.h"
#include "game/player/i_interactable.h"
#include "game/player/input/player_input_manager.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"

namespace player {
namespace {

using engine::Node;

struct Lever : engine::Component, IInteractable {
  int used = 0;
  void Interact() override { ++used; }
};

TEST(CameraRayCastTest, OffersWhatIsInReach) {
  engine::test::TestEngine running;
  Node& eye = Node::Create("Eye");
  auto& camera = eye.AddComponent<engine::Camera>();
  auto& ray = eye.AddComponent<CameraRayCast>();
  auto& input = Node::Create("Input").AddComponent<InputManager>();
  Node& screen = Node::Create("Hud");
  screen.SetActive(false);  // it has no elements
  auto& hud = screen.AddComponent<UIManager>();
  Node& button = Node::Create("Use");
  hud.interactUI = button;
  state::PlayerMachine machine;
  ray.Init(camera, machine, input, hud);
  ray.Subscribe();
  Node& thing = Node::Create("Thing");
  thing.AddComponent<engine::BoxCollider>();
  Lever& lever = thing.AddComponent<Lever>();

  struct {
    float distance;
    bool offered;
  } cases[] = {{2, true}, {5, false}, {2.5f, true}, {-2, false}};
  int used = 0;
  for (auto& c : cases) {
    thing.SetPosition({0, 0, c.distance});
    ray.UpdateFrame();
    EXPECT_EQ(button.IsActive(), c.offered) << c.distance;
    EXPECT_EQ(ray.ActiveInteractiveObj() == &thing, c.offered);
    input.InteractInputDown();
    EXPECT_EQ(lever.used, used += c.offered);
  }
  thing.SetPosition({0, 0, 2});
  ray.UpdateFrame();
  hud.OnElementsStateEntered();  // for a selfie, say: the ray rests then, but the keys don't
  input.InteractInputDown();
  EXPECT_EQ(lever.used, used);
  ray.UpdateFrame();
  thing.Destroy();
  running.Frames(1);
  input.InteractInputDown();  // it is gone
  ray.UpdateFrame();
  EXPECT_FALSE(button.IsActive());
}

TEST(CameraRayCastTest, ALockedVehicleShowsALockInsteadOfTheButton) {
  engine::test::TestEngine running;
  Node& eye = Node::Create("Eye");
  auto& ray = eye.AddComponent<CameraRayCast>();
  auto& input = Node::Create("Input").AddComponent<InputManager>();
  Node& screen = Node::Create("Hud");
  screen.SetActive(false);
  auto& hud = screen.AddComponent<UIManager>();
  Node &button = Node::Create("Enter"), &sign = Node::Create("Locked");
  hud.vehicleUIs = {button};
  hud.lockedSign = sign;
  state::PlayerMachine machine;
  ray.Init(eye.AddComponent<engine::Camera>(), machine, input, hud);
  Node& van = Node::Create("Van");
  van.AddComponent<engine::BoxCollider>();
  van.SetPosition({0, 0, 2});
  auto& seat = van.AddComponent<vehicles::VehicleEnterableView>();
  for (bool locked : {false, true, false}) {
    locked ? seat.Lock() : seat.Unlock();
    ray.UpdateFrame();
    EXPECT_EQ(button.IsActive(), !locked);
    EXPECT_EQ(sign.IsActive(), locked);
  }
}

TEST(CameraRayCastTest, ASmallThingIsOfferedALittleBesideTheCrossUnlessThatLiesOnAnother) {
  engine::test::TestEngine running;
  Node& eye = Node::Create("Eye");
  auto& camera = eye.AddComponent<engine::Camera>();
  eye.AddComponent<Grabber>();
  auto& ray = eye.AddComponent<CameraRayCast>();
  auto& input = Node::Create("Input").AddComponent<InputManager>();
  Node& screen = Node::Create("Hud");
  screen.SetActive(false);
  auto& hud = screen.AddComponent<UIManager>();
  Node& button = Node::Create("Use");
  hud.interactUI = button;
  state::PlayerMachine machine;
  ray.Init(camera, machine, input, hud);
  auto box = [](const char* name, engine::Vec3 size, float mass) -> Node& {
    Node& node = Node::Create(name);
    node.AddComponent<engine::BoxCollider>(size);
    if (mass > 0) node.AddComponent<engine::RigidBody>(mass);
    return node;
  };
  Node &tyre = box("Tyre", {0.3f, 0.3f, 0.3f}, 4), &safe = box("Safe", {0.3f, 0.3f, 0.3f}, 400);
  Node& lever = box("Lever", {0.1f, 0.1f, 0.1f}, 0);
  lever.AddComponent<Lever>();
  auto& rim = tyre.AddComponent<engine::MeshRenderer>();

  const engine::Vec3 away(0, 0, -50), beside(0.35f, 0, 2);
  struct {
    engine::Vec3 tyre, safe, lever;
    Node* offered;
  } cases[] = {{beside, away, away, &tyre},
               {{1, 0, 2}, away, away, nullptr},
               {{0.5f, 0, 4}, away, away, nullptr},  // out of reach
               {away, beside, away, nullptr},
               {beside, away, {0, 0, 2}, &lever}};
  for (auto& c : cases) {
    tyre.SetPosition(c.tyre), safe.SetPosition(c.safe), lever.SetPosition(c.lever);
    ray.UpdateFrame();
    EXPECT_EQ(button.IsActive(), c.offered != nullptr) << c.tyre.x;
    if (c.offered) EXPECT_EQ(ray.ActiveInteractiveObj(), c.offered);
    EXPECT_EQ(rim.outline.a > 0, c.offered == &tyre) << "several may lie there";
  }
}

TEST(AimAssistTest, PullsTheLookTowardsATarget) {
  engine::test::TestEngine running;
  Node& eye = Node::Create("Eye");
  CameraLook& look = eye.AddComponent<CameraLook>();
  eye.AddComponent<AimAssist>().strength = 1;
  Node& enemy = Node::Create("Enemy");
  enemy.SetPosition({0.2f, 0.3f, 10});
  enemy.AddComponent<engine::BoxCollider>();
  enemy.AddComponent<AimAssistTarget>().target = enemy;
  running.Frames(2);
  EXPECT_NEAR(look.additionalRot.x, -0.0069f, 0.0001f);  // up
  EXPECT_NEAR(look.additionalRot.y, 0.344f, 0.001f);     // to the right
  engine::TheClock().SetTimeScale(0);
  running.Frames(1);
  EXPECT_EQ(look.additionalRot, engine::Vec2());  // the view stands still in a pause
  engine::TheClock().SetTimeScale(1);
  // A mouse needs no help; who takes a gamepad instead does again, although the mouse is still captured.
  engine::TheInput().SetMouseCaptured(true);
  for (auto [key, isHelped] : {std::pair(engine::Key::W, false), std::pair(engine::Key::PadSouth, true)}) {
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyDown, .key = key});
    running.Frames(1);
    EXPECT_EQ(look.additionalRot != engine::Vec2(), isHelped);
  }
  engine::TheInput().SetMouseCaptured(false);
  enemy.SetPosition({5, 0, 10});
  running.Frames(2);
  EXPECT_EQ(look.additionalRot, engine::Vec2());
}

TEST(CameraBrainTest, ShowsTheCameraThatWasSwitchedOnLast) {
  engine::test::TestEngine running;
  Node& screen = Node::Create("Screen");
  auto& camera = screen.AddComponent<engine::Camera>();
  auto& brain = screen.AddComponent<engine::CameraBrain>();
  brain.ManualUpdate();  // nothing to look from
  Node &head = Node::Create("Head"), &scene = Node::Create("Scene");
  head.SetPosition({1, 0, 0});
  scene.SetPosition({2, 0, 0});
  head.AddComponent<engine::VirtualCamera>().fieldOfView = 70;
  scene.AddComponent<engine::VirtualCamera>();
  brain.ManualUpdate();
  EXPECT_EQ(screen.Position().x, 2);
  scene.SetActive(false);
  brain.ManualUpdate();
  EXPECT_EQ(screen.Position().x, 1);
  EXPECT_EQ(camera.fieldOfView, 70);
}

TEST(CameraShakeTest, ABumpDoesNotCutShortWhatAnExplosionShakes) {
  engine::test::TestEngine running;
  Node &screen = Node::Create("Screen"), &head = Node::Create("Head");
  screen.AddComponent<engine::Camera>();
  auto& brain = screen.AddComponent<engine::CameraBrain>();
  auto& shake = screen.AddComponent<CameraShake>();
  head.AddComponent<engine::VirtualCamera>();
  shake.Shake(0.5f, 1);
  running.Seconds(0.1f);
  shake.Shake(0.1f, 0.2f);
  running.Seconds(0.3f);
  float farthest = 0;
  for (int i = 0; i < 10; ++i) {
    brain.ManualUpdate();
    running.Frames(1);
    farthest = std::max(farthest, engine::Vec3::Distance(screen.Position(), head.Position()));
  }
  EXPECT_GT(farthest, 0.1f);
}

TEST(HeadbobAnimatorTest, EachStepIsHeardOnce) {
  engine::test::TestEngine running;
  ViewSettings view;
  view.walking = {.steps = 2, .height = 0.02f};
  view.running = {.steps = 3, .height = 0.03f};
  auto& head = Node::Create("Head").AddComponent<HeadbobAnimator>(view);
  int walked = 0, ran = 0;
  head.OnWalkStep.Add([&] { ++walked; });
  head.OnRunStep.Add([&] { ++ran; });
  running.Seconds(1);
  head.State = HeadbobAnimator::kWalk;
  running.Seconds(5);
  EXPECT_EQ(walked, 10);
  head.State = HeadbobAnimator::kRun;
  running.Seconds(5);
  EXPECT_EQ(ran, 15);
  head.State = HeadbobAnimator::kStill;
  running.Seconds(1);
  EXPECT_EQ(walked + ran, 25);
  EXPECT_EQ(head.GetNode().LocalPosition(), engine::Vec3());
}

}  // namespace
}  // namespace player
