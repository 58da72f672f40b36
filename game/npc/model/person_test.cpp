#include "game/npc/model/person.h"

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/model/skirt.h"
#include "game/npc/people/person_template.h"
#include "game/skins/characters/skin_service_data.h"

namespace npc {
namespace {

using engine::Vec3;

struct PersonTest : ::testing::Test {
  engine::Engine engine{engine::EngineOptions{.simulatedClock = true}};
};

TEST_F(PersonTest, EveryUnitAndEveryOutfitOfTheShopHasALook) {
  auto expect = [](const std::string& key) {
    EXPECT_TRUE(engine::TheContent().Find<Outfit>(key)) << "There is no outfit " << key;
  };
  int people = 0;
  for (auto* unit : engine::TheContent().FindAll<core::UnitSettings>()) {
    if (unit->unitCategory != core::UnitCategory::Human || unit->Key().ends_with("_actor")) continue;
    ++people;
    auto* person =
        engine::TheContent().Find<PersonTemplate>("npc/" + unit->Key().substr(unit->Key().find('/') + 1));
    EXPECT_TRUE(person && person->outfit) << unit->Key() << " has no template with an outfit";
  }
  EXPECT_GT(people, 0);
  for (auto* kit : engine::TheContent().FindAll<skins::SkinKit>()) expect("people/" + kit->Key());
}

TEST_F(PersonTest, FarAwayPeopleCostLittle) {
  constexpr size_t most[kFigureLevels] = {1900, 1000, 120};
  for (auto* outfit : engine::TheContent().FindAll<Outfit>()) {
    for (int level = 0; level < kFigureLevels; ++level) {
      size_t triangles = MakeFigure(*outfit, kWholePerson, level).indices.size() / 3;
      EXPECT_GT(triangles, 40u) << outfit->Key();
      EXPECT_LE(triangles, most[level]) << outfit->Key() << ", level " << level;
    }
  }
}

TEST_F(PersonTest, WhoWalksStaysOnTheGroundAndDoesNotSlide) {
  for (float speed : {0.0f, 1.2f, 2.0f, 5.5f}) {
    Person person = MakePerson(nullptr, Outfit());
    engine::Node* node = person.node;
    Vec3 left, right;
    float slid = 0, walked = 0;
    for (int frame = 0; frame < 240; ++frame) {
      constexpr float step = 1 / 60.0f;
      node->SetPosition(node->Position() + Vec3(0, 0, speed * step));
      engine.Frame(step);
      Vec3 nowLeft = person.skeleton->Get(Bone::LeftFoot).Position(),
           nowRight = person.skeleton->Get(Bone::RightFoot).Position();
      float rest = RestPosition(Bone::LeftFoot).y, lower = std::min(nowLeft.y, nowRight.y) - rest;
      if (frame < 60) {  // until he has got going
        left = nowLeft, right = nowRight;
        continue;
      }
      EXPECT_GT(lower, -0.06f) << speed;
      EXPECT_LT(lower, 0.2f) << speed;
      // One foot always stands still while the other passes it.
      slid += std::min(std::fabs((nowLeft - left).z), std::fabs((nowRight - right).z));
      walked += speed * step;
      left = nowLeft, right = nowRight;
    }
    if (speed > 0 && speed < 3) EXPECT_LT(slid, walked * 0.1f) << speed;
    node->Destroy();
  }
}

TEST_F(PersonTest, WhoeverSitsHasTheSkirtOnTheLapAndNotInTheBench) {
  Outfit outfit;
  outfit.top = Top::Dress;
  outfit.bottom = Bottom::Skirt;
  Person person = MakePerson(nullptr, outfit);
  person.animator->LoopIndex = int(Loop::Sitting);
  for (int i = 0; i < 40; ++i) engine.Frame(0.02);
  const auto& bones = person.skeleton->GetNode().Require<Skirt>().Bones();
  const Vec3 joint(0, RestPosition(Bone::LeftUpperLeg).y, 0);
  engine::Bounds skirt;
  for (const engine::Vertex& vertex : MakeFigure(outfit, kWholePerson, 0).vertices) {
    if (vertex.bone < kBones) continue;
    const engine::Node& bone = *bones[vertex.bone - kBones];
    skirt.Add(bone.Position() + bone.Rotation() * ((vertex.position - joint) * bone.Scale()));
  }
  EXPECT_GT(skirt.min.y, -0.03f);  // the seat is at 0
  EXPECT_GT(skirt.max.z, 0.25f);
}

TEST_F(PersonTest, ClothesFitWhoeverPutsThemOnWhileHeMoves) {
  Person person = MakePerson(nullptr, Outfit());
  person.animator->LoopIndex = int(Loop::Cowering);
  for (int i = 0; i < 40; ++i) engine.Frame(0.02);
  Vec3 before = person.skeleton->Get(Bone::Head).Position();
  ASSERT_LT(before.y, 1.3f);
  bool rested = false;
  person.skeleton->InRestPose([&] {
    for (int i = 0; i < kBones; ++i) {
      EXPECT_LT(Vec3::Distance(person.skeleton->Get(Bone(i)).Position(), RestPosition(Bone(i))), 1e-4f);
    }
    rested = true;
  });
  EXPECT_TRUE(rested);
  EXPECT_LT(Vec3::Distance(person.skeleton->Get(Bone::Head).Position(), before), 1e-4f);
}

}  // namespace
}  // namespace npc
