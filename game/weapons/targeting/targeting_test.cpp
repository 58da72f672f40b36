/*
 * Sets up a turret at the origin with a finder, a follower and a highlighter, and takes it through
 * three stages: it picks a target, changes to another when that one dies, and returns to rest when
 * none is left. The waits are tied to the search delay of 1 second and the turning speed of 5.
 */
#include <gtest/gtest.h>

#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/testing/test_engine.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/units/unit_data.h"
#include "game/scene/damage/unit_damage_receiver.h"
#include "game/weapons/model/weapon_models.h"
#include "game/weapons/targeting/object_highlighter.h"
#include "game/weapons/targeting/target_finder.h"
#include "game/weapons/targeting/weapon_follower.h"

namespace weapons {
namespace {

using engine::Node;
using engine::Vec3;

constexpr int kTargets = 1, kWalls = 2;

Node& Thing(Vec3 position, int layer) {
  Node& node = Node::Create("Thing");
  node.layer = layer;
  node.SetPosition(position);
  node.AddComponent<engine::BoxCollider>();
  node.AddComponent<engine::MeshRenderer>(WeaponModelOf("coin").whole);
  node.AddComponent<scene::UnitDamageReceiver>();
  return node;
}

bool IsMarked(const Node& node) { return node.Require<engine::MeshRenderer>().outline.a > 0; }

TEST(TargetFinder, TurnsItsWeaponToTheLivingAndVisibleOneMostStraightAheadAndMarksIt) {
  engine::test::TestEngine engine;
  Node& turret = Node::Create("Turret");
  auto& follower = turret.AddComponent<WeaponFollower>();
  follower.weapon = Node::Create("Barrel", &turret);
  follower.target = Node::Create("Aim", &turret);
  auto& highlighter = turret.AddComponent<ObjectHighlighter>();
  auto& finder = turret.AddComponent<TargetFinder>();
  finder.targetLayer = engine::MaskOf(kTargets);
  finder.obstacleLayer = engine::MaskOf(kWalls);
  finder.detectionRange = finder.detectionSize.x = 30;
  finder.weapons = {follower};
  finder.onTargetFound.Add(&highlighter, &ObjectHighlighter::Highlight);
  finder.onTargetLost.Add([&](Node*) { highlighter.HighlightOff(); });

  // This one is straight ahead, but the wall at 10 m hides it. The one at x -5, z 15 lies about 18
  // degrees off and beats the one at x 10, z 10, which is 45 degrees off.
  Thing({0, 0, 20}, kTargets);
  Thing({0, 0, 10}, kWalls);
  Node& ahead = Thing({-5, 0, 15}, kTargets);
  Node& aside = Thing({10, 0, 10}, kTargets);
  core::UnitSettings dog;
  dog.unitType = core::UnitType::Pet;
  Node& pet = Node::Create("Pet");
  pet.AddComponent<npc::UnitData>(&dog);
  // Nearest and straight ahead, so only its parent's unit type keeps it from being chosen.
  Thing({0, 0, 5}, kTargets).SetParent(&pet);
  finder.SetActivated(true);
  EXPECT_EQ(finder.CurrentTarget(), &ahead);
  EXPECT_TRUE(IsMarked(ahead));

  ahead.Require<scene::UnitDamageReceiver>().DoDamage(100, nullptr, false);
  // Just past the next search: the barrel has about 63 degrees to go from the old target to the
  // new one and cannot be within 10 yet.
  engine.Seconds(1.1);
  EXPECT_FALSE(follower.HasWeaponAlignedWithTarget);
  engine.Seconds(1.5);
  EXPECT_FALSE(IsMarked(ahead));
  EXPECT_TRUE(IsMarked(aside));
  EXPECT_TRUE(follower.HasWeaponAlignedWithTarget);
  EXPECT_NEAR(follower.weapon->Rotation().Euler().y, 45, 1);
  EXPECT_LT(Vec3::Distance(follower.target->Position(), aside.Position()), 0.01f);

  aside.SetActive(false);
  // After the next search the follower gets the zero vector, and the rest of the wait is for the
  // slow end of the turn.
  engine.Seconds(2.5);
  EXPECT_FALSE(IsMarked(aside));
  EXPECT_LT(engine::Quat::Angle(follower.weapon->LocalRotation(), {}), 1);
  EXPECT_EQ(follower.target->LocalPosition(), Vec3());
}

}  // namespace
}  // namespace weapons
