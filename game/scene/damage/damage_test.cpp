/*
 * Checks what a UnitDamageReceiver reports, and how an ExplosionObserver on the same car turns
 * lost health into smoke, fire, a delayed explosion and a burnt material. The fixture builds one
 * car whose callbacks write into story and explodedBy; the tests deal damage through Hit, let
 * engine time run, then compare these records. GamePlayHandler::Instance and WaterLevel outlive a
 * single test, so the destructor resets both.
 */
#include <gmock/gmock.h>

#include "engine/content/content.h"
#include "engine/render/material.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"
#include "engine/testing/test_engine.h"
#include "game/player/player_handler.h"
#include "game/player/player_manager_data.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/damage/damage_manager_data.h"
#include "game/scene/damage/explosion_observer.h"
#include "game/scene/damage/physics_handler.h"
#include "game/scene/damage/unit_damage_receiver.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/water/water_level.h"

namespace scene {
namespace {

// A car with smoke, fire and a body that burns.
struct DamageTest : testing::Test {
  DamageTest() {
    GamePlayHandler::Instance = &game;
    game.DamageHandler = &damageHandler;
    damageHandler.Init(physicsHandler, nobody);
    engine::Node& node = engine::Node::Build("car", nullptr, [&](engine::Node& car) {
      engine::ParticleSettings endless;
      // Looping, so that an effect does not run out by itself while Effects() reads whether it
      // emits.
      endless.loops = true;
      auto& observer = car.AddComponent<ExplosionObserver>();
      observer.smokeParticles =
          engine::Node::Create("smoke", &car).AddComponent<engine::ParticleSystem>(endless, false);
      observer.fireParticles =
          engine::Node::Create("fire", &car).AddComponent<engine::ParticleSystem>(endless, false);
      observer.applyBurnedMaterial = true;
      observer.burnedMaterialsMap =
          engine::TheContent().Find<core::MaterialPairsCatalog>("materials/burnt_pairs");
      observer.OnExplodedEvent.Add(
          [this](ExplosionParameters*, engine::Node* by) { explodedBy.push_back(by); });
      body = car.AddComponent<engine::MeshRenderer>();
      health = car.AddComponent<UnitDamageReceiver>();
      health->OnHit.Add([this](engine::Node*) { story += "hit "; });
      health->OnDamaged.Add([this] { story += "damaged "; });
      health->OnDead.Add([this] { story += "dead "; });
      health->OnReset.Add([this] { story += "reset "; });
    });
    car = node;
    // Drops whatever building the car has put into the story.
    story.clear();
  }
  ~DamageTest() override {
    GamePlayHandler::Instance = nullptr;
    WaterLevel::Clear();
  }
  // It builds nothing of its own.
  static GamePlayHandler& MakeSleepingGame() {
    engine::Node& node = engine::Node::Create("game");
    // Has to come before AddComponent, which would otherwise put the handler on an active node.
    node.SetActive(false);
    return node.AddComponent<GamePlayHandler>();
  }
  bool Hit(int amount) {
    // Leaves only the events of this hit to compare.
    story.clear();
    return health->DoDamage(amount, &attacker, false);
  }
  // "s", "f" or "".
  std::string Effects() const {
    auto* observer = car->GetComponent<ExplosionObserver>();
    return std::string(observer->smokeParticles->IsEmitting() ? "s" : "") +
           (observer->fireParticles->IsEmitting() ? "f" : "");
  }
  // The car starts without a material, so null has to count as unburnt.
  bool IsBurnt() const { return body->material && body->material->Key() == "materials/burnt"; }

  // Declared first: members are constructed in this order and destroyed in reverse, so the engine
  // is there for the nodes and content lookups below and outlasts these members.
  engine::test::TestEngine running;
  GamePlayHandler& game = MakeSleepingGame();
  player::PlayerHandler nobody{
      {}, *engine::TheContent().Find<player::PlayerManagerData>("settings/player_scene")};
  PhysicsHandler physicsHandler{[] { return nullptr; }};
  DamageHandler damageHandler{*engine::TheContent().Find<DamageManagerData>("settings/damage"), nullptr,
                              nullptr};
  engine::Node& attacker = engine::Node::Create("attacker");
  engine::Ref<engine::Node> car;
  engine::Ref<engine::MeshRenderer> body;
  engine::Ref<UnitDamageReceiver> health;
  std::string story;
  // One entry per explosion, so the size is also a count.
  std::vector<engine::Node*> explodedBy;
};

TEST_F(DamageTest, HealthTellsOfEachHit) {
  EXPECT_TRUE(Hit(0));
  EXPECT_EQ(story, "hit damaged ");
  health->SetImmortal(true);
  EXPECT_FALSE(Hit(50));
  EXPECT_EQ(story, "hit ");
  EXPECT_EQ(health->GetHealth(), 100);
  health->SetImmortal(false);
  // The most WholeDamage can give; 100 minus this still fits in a 32-bit int.
  EXPECT_TRUE(Hit(2000000000));
  EXPECT_EQ(story, "hit damaged dead ");
  EXPECT_EQ(health->GetLastAttacker(), &attacker);
  EXPECT_FALSE(Hit(1));
  EXPECT_EQ(story, "");
  // Restoring to nothing is a reset followed at once by a new death.
  health->RestoreHealth(0);
  EXPECT_EQ(story, "reset dead ");
  health->RestoreHealth(500);
  EXPECT_EQ(health->GetHealth(), 100);
  Hit(100);
  // Switching the car off and on revives it. The story still begins with the events of the fatal
  // hit, hence ends_with.
  car->SetActive(false);
  car->SetActive(true);
  EXPECT_FALSE(health->IsDead());
  EXPECT_TRUE(story.ends_with("reset "));
}

TEST_F(DamageTest, SmokesBurnsExplodesAndIsRepaired) {
  Hit(69);
  EXPECT_EQ(Effects(), "");
  // 100 - 69 = 31 left no smoke; one more point reaches the 30 that starts it.
  Hit(1);
  EXPECT_EQ(Effects(), "s") << "at 30 %";
  Hit(30);
  EXPECT_EQ(Effects(), "f");
  // Fire starts at 0 health, and the blast comes between 1.1 and 1.3 seconds later.
  running.Seconds(1.1);
  EXPECT_TRUE(explodedBy.empty());
  EXPECT_FALSE(IsBurnt());
  running.Seconds(0.2);
  EXPECT_THAT(explodedBy, testing::ElementsAre(&attacker));
  EXPECT_TRUE(IsBurnt());
  health->ResetHealth();
  EXPECT_EQ(Effects(), "");
  EXPECT_EQ(body->material, nullptr);

  Hit(100);
  running.Seconds(1);
  health->ResetHealth();  // just in time
  // Two seconds after the second death the count is still 1, from the first: the reset cancelled
  // the pending blast.
  running.Seconds(1);
  EXPECT_EQ(explodedBy.size(), 1u);
  EXPECT_FALSE(IsBurnt());
}

TEST_F(DamageTest, WaterPutsTheFireOut) {
  Hit(100);
  WaterLevel::Set(0);
  running.Frames(1);
  EXPECT_EQ(Effects(), "f");
  // Unmoved, the car burns on with the water at 0; one metre below that, a single frame puts the
  // fire out.
  car->SetPosition({0, -1, 0});
  running.Frames(1);
  EXPECT_EQ(Effects(), "");
}

}  // namespace
}  // namespace scene
