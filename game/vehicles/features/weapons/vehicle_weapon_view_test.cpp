/*
 * Fires projectiles from a gun on a bare node and checks its series, cooldown, change of gunner
 * and homing. The gun keeps a reference to the fixture's settings, so a test changes these first
 * and then calls Load, which initialises and charges it. Time is moved on with engine.Seconds, and
 * Flying tells what has left the mount.
 */
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/scene.h"
#include "engine/testing/test_engine.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/damage/i_attacker_provider.h"
#include "game/weapons/projectiles/throwable_bullet.h"

namespace vehicles {
namespace {

using engine::Node;
using engine::Vec3;
using weapons::ThrowableBullet;

// An attacker that stands for its own node only, so destroying that node makes the attacker
// vanish.
struct Gunner : engine::Component, scene::IAttackerProvider {
  Node* GetAttacker() const override { return &GetNode(); }
  bool IsAttacker(const Node* node) const override { return node == &GetNode(); }
};

// A gun in the void, aimed 50 m to the north.
class VehicleWeaponTest : public testing::Test {
 protected:
  VehicleWeaponTest() {
    core::TagsLayers::ApplyTo(engine::ThePhysics());
    aim.SetPosition({0, 0, 50});
    gun.onFire.Add([this] { ++seriesEnded; });
  }
  void Load(const char* projectile) {
    settings.bulletTemplate = engine::TheContent().Find<engine::Template>(projectile);
    gun.Init(nullptr, &gunner, nullptr);
    gun.Charge();
  }
  // Shoot takes a projectile off its parent, so fired ones are roots of the scene, while the one
  // waiting on the mount is a child and not counted.
  std::vector<ThrowableBullet*> Flying() const {
    std::vector<ThrowableBullet*> all;
    for (const auto& root : mount.GetScene().Roots()) {
      if (auto* bullet = root->GetComponent<ThrowableBullet>(); bullet && bullet->IsFired())
        all.push_back(bullet);
    }
    return all;
  }

  // Declared before the nodes, which need a running engine; likewise settings before the gun that
  // refers to it.
  engine::test::TestEngine engine;
  VehicleWeaponSettings settings{.minFireDelay = 1, .maxFireDelay = 1};
  Node &mount = Node::Create("Mount"), &aim = Node::Create("Aim");
  Gunner& gunner = Node::Create("Gunner").AddComponent<Gunner>();
  VehicleWeaponView& gun = mount.AddComponent<VehicleWeaponView>(settings, aim, mount);
  int seriesEnded = 0;
};

TEST_F(VehicleWeaponTest, ASeriesScattersAroundItsAimAndThenItCoolsDown) {
  // Without Init this charges nothing, and Fire then returns before it sets a cooldown.
  gun.Charge();
  gun.Fire();
  EXPECT_TRUE(gun.IsReady()) << "it had nothing to fire";

  settings.shotSeries = 3, settings.spread = 2, settings.hideCharged = true;
  Load("projectiles/bolt");
  EXPECT_FALSE(mount.GetFirstBelow<engine::MeshRenderer>()->IsEnabled());
  gun.Fire();
  // Stopped by the cooldown of the first call; otherwise more than three would fly.
  gun.Fire();
  ASSERT_EQ(Flying().size(), 3u);
  for (ThrowableBullet* bullet : Flying()) {
    Vec3 velocity = bullet->GetNode().Require<engine::RigidBody>().Velocity();
    // Stretches the course to the distance of the aim: a velocity of (1, 0, 25) becomes (2, 0,
    // 50), which is 2 m off.
    float off = Vec3::Distance(velocity * (50 / velocity.z), aim.Position());
    EXPECT_TRUE(off > 0.01f && off <= 2.01f) << off;
    EXPECT_TRUE(bullet->GetNode().GetFirstBelow<engine::MeshRenderer>()->IsEnabled());
  }
  EXPECT_EQ(seriesEnded, 1);
  engine.Seconds(0.9);
  EXPECT_NEAR(gun.CooldownLeft(), 0.1f, 0.01f);
  engine.Seconds(0.12);
  EXPECT_TRUE(gun.IsReady() && gun.IsCharged());
}

TEST_F(VehicleWeaponTest, ASeriesEndsSilentlyWithItsVehicleWhichIsChargedAnewAfterwards) {
  settings.shotSeries = 5, settings.minFireSeriesDelay = settings.maxFireSeriesDelay = 0.12f;
  Load("projectiles/bolt");
  gun.Fire();
  // Shots leave at 0, 0.12 and 0.24 s, so two are out by now.
  engine.Seconds(0.18);
  mount.SetActive(false);
  engine.Seconds(1);
  EXPECT_EQ(Flying().size(), 2u);
  EXPECT_EQ(seriesEnded, 0);

  mount.SetActive(true);
  gun.Charge();
  gun.Fire();
  engine.Seconds(1);
  // The two from before and a full series of five.
  EXPECT_EQ(Flying().size(), 7u);
  EXPECT_EQ(seriesEnded, 1);
}

TEST_F(VehicleWeaponTest, TheFirstShotOfANewGunnerIsHisOwn) {
  Load("projectiles/bolt");
  gun.Init(nullptr, &Node::Create("Thief").AddComponent<Gunner>(), nullptr);
  gun.Charge();
  // Had the old projectile stayed on the mount, its attacker would now be gone.
  gunner.GetNode().Destroy();
  engine.Frames(1);
  gun.Fire();
  ASSERT_EQ(Flying().size(), 1u);
  EXPECT_FALSE(Flying()[0]->IsAttackerGone());
}

TEST_F(VehicleWeaponTest, AHomingRocketFollowsItsTargetWhileThereIsOne) {
  settings.isHoming = true;
  Load("projectiles/homing_rocket");
  Node& target = Node::Create("Target");
  target.SetPosition({500, 0, 0});
  gun.SetTarget(&target);
  auto courseOfAShot = [&] {
    // Fetched before Fire, which takes the rocket off the mount.
    Node& rocket = mount.Child(0);
    gun.Fire();
    // Longer than the cooldown of 1 s, so that the next call can fire again.
    engine.Seconds(1.1);
    return rocket.Forward();
  };
  EXPECT_GT(courseOfAShot().x, 0.95f);
  target.Destroy();
  engine.Frames(1);
  EXPECT_GT(courseOfAShot().z, 0.99f);
}

}  // namespace
}  // namespace vehicles
