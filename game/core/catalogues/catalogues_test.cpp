/*
 * Runs the catalogues and their helper values on small tables made in the tests, without content
 * files. The tables are filled first and asked afterwards, because a catalogue keeps what it built
 * at its first question. The draws are random, so those tests repeat them and compare the set of
 * results, not a sequence.
 */
#include "game/core/catalogues/catalogues.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/base/errors.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/impact_material_storage.h"

namespace core {
namespace {

// A new engine stands behind each test, so nodes made in one test don't reach the next.
class CataloguesTest : public testing::Test {
  engine::Engine _engine{{}};
};

TEST_F(CataloguesTest, DrawsReachBothEnds) {
  std::set<int> drawn;
  // 200 draws over four numbers make it practically impossible to miss one by chance, and the set
  // also shows any number outside 2 to 5.
  for (int i = 0; i < 200; ++i) drawn.insert(MinMaxValue(2, 5).RandomInt());
  EXPECT_EQ(drawn, (std::set<int>{2, 3, 4, 5}));
  // Whole-number limits drop their fraction: 1.9 to 4.9 acts as 1 to 4, so 9 comes down to 4 and 0
  // goes up to 1.
  EXPECT_EQ(MinMaxValue(1.9f, 4.9f).Clamp(9), 4);
  EXPECT_EQ(MinMaxValue(1.9f, 4.9f).Clamp(0), 1);
}

TEST_F(CataloguesTest, ARangeThatCanNotBeIsToldOf) {
  struct Meal {
    MinMaxValue price{1, 2}, time;
    void Fields(engine::Archive& a) { a("price", price, engine::Price)("time", time); }
  };
  // The first two cases break the limits of a price, the third lacks an end and the fourth has its
  // ends swapped. In the last, the price is fine and negative times are allowed, so only the order
  // of -3 and -5 is wrong.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"price": {"min": -5, "max": 3}})", "price.min: the number is out of range (0 to 1000000000)"},
      {R"({"price": {"min": 3, "max": 3000000000}})",
       "price.max: the number is out of range (0 to 1000000000)"},
      {R"({"price": {"min": 3}})", "price.max: is missing"},
      {R"({"price": {"min": 3, "max": 1}})", "price: max is below min"},
      {R"({"price": {"min": 0, "max": 3}, "time": {"min": -3, "max": -5}})", "time: max is below min"},
  };
  for (auto [json, problem] : cases) {
    Meal meal;
    std::vector<engine::Archive::Problem> problems;
    engine::Archive::Read(engine::Json::Parse(json), meal, nullptr, &problems);
    ASSERT_FALSE(problems.empty()) << json;
    // Only the first problem is compared; a case may report more after it.
    EXPECT_EQ(problems[0].where + ": " + problems[0].what, problem);
  }
}

TEST_F(CataloguesTest, TheLastFaceOfAGroupIsNeverChosen) {
  FacesCatalog faces;
  // The catalogue's table points into this list, so all faces go in before the first GetNpcFace.
  for (const char* material : {"a", "b", "c"}) faces.list.push_back({FaceType::Guy, {material, ""}, {}, {}});
  faces.list.push_back({FaceType::Girl, {"only", ""}, {}, {}});
  std::set<std::string> drawn;
  for (int i = 0; i < 100; ++i) drawn.insert(faces.GetNpcFace(FaceType::Guy).faceMaterial.key);
  EXPECT_EQ(drawn, (std::set<std::string>{"a", "b"}));
  EXPECT_EQ(faces.GetNpcFace(FaceType::Girl).faceMaterial.key, "only");
  EXPECT_THROW(faces.GetNpcFace(FaceType::Alien), engine::KeyNotFound);
}

TEST_F(CataloguesTest, ACharacterThatIsThereTwiceFailsTheLookUp) {
  UnitSettings npc, actor, other;
  CharactersCatalog characters;
  characters.AddCharacter(&npc, &actor);
  characters.AddCharacter(&npc, &other);
  EXPECT_THROW(characters.GetActorByNpc(&npc), engine::ArgumentError);
  // The look-up that failed must leave no table behind, or the next one would not see that the
  // second pair is gone.
  characters.list.pop_back();
  EXPECT_EQ(characters.GetActorByNpc(&npc), &actor);
  EXPECT_EQ(characters.GetNpcByActor(&actor), &npc);
  EXPECT_EQ(characters.GetNpcByActor(&other), nullptr);
}

TEST_F(CataloguesTest, KnowsWhatAnObjectIsMadeOf) {
  ImpactsCatalog impacts;
  impacts.mappings = {{ImpactMaterial::Metal, TagsLayers::VehiclesLayer, {}},
                      {ImpactMaterial::Grass, 0, {"Lawn"}}};
  impacts.impacts = {{ImpactMaterial::Bullet, ImpactMaterial::Metal, EffectName::BulletMetalImpact},
                     {ImpactMaterial::Bullet, ImpactMaterial::Body, EffectName::BulletBodyImpact}};
  auto& car = engine::Node::Create("car");
  car.layer = TagsLayers::LayerIndex("Vehicles");
  EXPECT_EQ(impacts.GetImpactEffect(ImpactMaterial::Bullet, car), EffectName::BulletMetalImpact);
  auto& lawn = engine::Node::Create("lawn");
  lawn.tag = "Lawn";
  EXPECT_EQ(impacts.GetMaterial(lawn), ImpactMaterial::Grass);
  // Grass is known as a material, but no impact pairs it with Bullet.
  EXPECT_EQ(impacts.GetImpactEffect(ImpactMaterial::Bullet, lawn), EffectName::None);
  // The lawn was already answered as Grass by its tag; the component must win over that remembered
  // answer as well.
  lawn.AddComponent<ImpactMaterialStorage>().material = ImpactMaterial::Body;
  EXPECT_EQ(impacts.GetImpactEffect(ImpactMaterial::Bullet, lawn), EffectName::BulletBodyImpact);
}

TEST(TagsLayersTest, MasksHoldWhatTheScenesDefine) {
  // A name that is no layer adds nothing to the mask.
  EXPECT_EQ(TagsLayers::MaskOf({"Default", "no such layer"}), TagsLayers::MaskOf({"Default"}));
  EXPECT_TRUE(TagsLayers::IsVehicleDamageContainsLayer(TagsLayers::LayerIndex("ImportanrProps")));
  for (const char* name : {"Player", "Vehicles", "AICharacter", "Dynamics", "Bullet", "FPS Items"}) {
    LayerSet touched = TagsLayers::GetPhysicsLayerMask(TagsLayers::LayerIndex(name));
    EXPECT_TRUE(touched.Contains(TagsLayers::LayerIndex("Ground"))) << name;
    EXPECT_FALSE(touched.Contains(TagsLayers::LayerIndex("Water"))) << name;
  }
}

}  // namespace
}  // namespace core
