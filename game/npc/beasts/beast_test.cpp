#include <gtest/gtest.h>

#include <algorithm>

#include "game/npc/beasts/beast_animator.h"
#include "game/npc/beasts/beast_template.h"
#include "game/npc/brain/body_area.h"
#include "game/npc/people/people_fixture.h"
#include "game/pets/body/pet_view.h"

namespace npc {
namespace {

using engine::Node;
using engine::Vec3;

struct BeastTest : ::testing::Test, test::Yard {
  // The highest limb that a shot from the side meets.
  float HighestHit(const HumanBotUnit& unit) {
    const Vec3 at = unit.Position();
    for (float height = 12; height > 0; height -= 0.05f) {
      for (float z = -4; z <= 4; z += 0.2f) {
        engine::Hit hit;
        if (engine::ThePhysics().Raycast(at + Vec3(-30, height, z), Vec3::Right(), 60,
                                         core::TagsLayers::MaskOf({core::TagsLayers::LayerAIRagdoll}),
                                         &hit) &&
            hit.node->GetComponent<BodyArea>())
          return height;
      }
    }
    return 0;
  }
};

TEST_F(BeastTest, ADogAndAGiantWalkWhereTheyAreSentAndCanBeShot) {
  for (const char* name : {"street_dog", "grumlo"}) {
    HumanBotUnit& unit = Spawn(name);
    unit.SetBehaviour(Behaviour::Passive);
    unit.SetMovementType(MovementState::Run);
    ASSERT_TRUE(unit.WalkTo({12, 0, 0}, 0.5f)) << name;
    EXPECT_TRUE(engine.RunUntil([&] { return unit.Position().x > 10.5f; }, 15)) << name;
    const int before = unit.Brain()->currentHealth;
    auto* area = unit.Puppet()->Chest().GetNode().GetComponent<BodyArea>();
    ASSERT_TRUE(area);
    area->Damage(10, TargetType::None, nullptr);
    EXPECT_EQ(unit.Brain()->currentHealth, before - 10) << name;
    unit.Kill();
    EXPECT_TRUE(engine.RunUntil([&] { return unit.Puppet()->GetRagdoll().IsAsleep(); }, 12)) << name;
    people.Release(&unit);
  }
}

TEST_F(BeastTest, WhoGrowsCanBeHitWhereHeNowIs) {
  HumanBotUnit& unit = Spawn("street_dog");
  engine.Seconds(0.5f);
  const float small = HighestHit(unit);
  EXPECT_GT(small, 0.4f);
  unit.Model()->SetLocalScale({3, 3, 3});
  engine.Seconds(0.5f);
  EXPECT_NEAR(HighestHit(unit), 3 * small, 0.2f);
}

// A paw that stands must not glide along.
TEST_F(BeastTest, PawsHoldOnToTheGround) {
  HumanBotUnit& unit = Spawn("street_dog");
  unit.SetWalkSpeed(1);
  unit.WalkTo({20, 0, 0}, 0.5f);
  engine.Seconds(2);
  const auto& body = static_cast<BeastAnimator&>(unit.Brain()->Animator()).Body();
  const BeastLeg& leg = body.shape->leg;
  std::vector<Vec3> toes;
  for (int i = 0; i < 120; ++i) {
    engine.Frames(1);
    toes.push_back(
        body.Bone(BeastBone::LeftPaw).ToWorld({0, leg.toe.y - leg.heel.y, leg.toe.x - leg.heel.x}));
  }
  const float floor = std::ranges::min(toes, {}, &Vec3::y).y;
  float slid = 0, moved = 0;
  for (size_t i = 1; i < toes.size(); ++i) {
    const float step = (toes[i] - toes[i - 1]).Flat().Length();
    moved += step;
    if (std::max(toes[i].y, toes[i - 1].y) < floor + 0.005f) slid += step;
  }
  EXPECT_GT(moved, 1);
  EXPECT_LT(slid, 0.15f * moved);
}

TEST(BeastContentTest, EveryTemplateBuildsABodyWithLimbs) {
  engine::Engine engine{engine::EngineOptions{.simulatedClock = true}};
  for (auto* kind : engine::TheContent().FindAll<BeastTemplate>()) {
    Node& root = Node::Build(kind->Key(), nullptr, kind->build);
    const auto* puppet = root.GetFirstBelow<Puppet>(true);
    EXPECT_TRUE(puppet ? !puppet->Muscles().empty() : root.GetFirstBelow<pets::PetView>(true) != nullptr)
        << kind->Key();
    root.Destroy();
  }
}

}  // namespace
}  // namespace npc
