#include "game/world/interactables/door.h"

#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"

namespace world {
namespace {

TEST(DoorTest, OpensShutsAndOpensAgain) {
  engine::test::TestEngine running;
  engine::Node& house = engine::Node::Create("house");
  house.SetRotation(engine::Quat::Yaw(90));
  engine::Node& leaf = engine::Node::Create("door", &house);
  engine::Node& tray = engine::Node::Create("drawer", &house);
  leaf.AddComponent<engine::BoxCollider>(engine::Vec3{1, 2, 0.1f}, engine::Vec3{0.5f, 1, 0});
  leaf.AddComponent<engine::RigidBody>().SetKinematic(true);
  auto& door = leaf.AddComponent<Door>();
  auto& drawer = tray.AddComponent<Drawer>();
  for (bool open : {true, false, true}) {
    door.Interact();
    drawer.Interact();
    running.Seconds(1);
    EXPECT_EQ(door.IsOpen(), open);
    EXPECT_NEAR(engine::Quat::Angle(leaf.Rotation(), house.Rotation()), open ? door.openAngle : 0, 0.1f);
    EXPECT_NEAR(tray.Position().x, open ? drawer.openLength : 0, 1e-4f);
  }
}

}  // namespace
}  // namespace world
