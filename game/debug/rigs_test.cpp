/*
 * Runs two rigs in a real game run without the story. The first part kills a person twice and
 * checks that he returns after the delay, and that his lock goes with the rig. The second gives
 * three cars to the controller and checks driving, the seated driver and the wrap at both ends.
 * Both parts depend on simulated time, so the waits between the steps are part of the test.
 */
#include "game/debug/rigs.h"

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/input/input.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/rigs/rig_universal.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/story/story_player.h"
#include "game/vehicles/physics/cars/mortavin_car.h"

namespace debug {
namespace {

using engine::Vec3;

core::UnitSettings* Kind(const char* key) { return engine::TheContent().Find<core::UnitSettings>(key); }

TEST(RigsTest, TheDeadComeBackWhereTheyStoodAndTheBracketsGoRound) {
  engine::test::GameRun run;
  game::test::WithoutStory quiet;
  game::test::Walker walker(run);
  npc::SpawnManager& pools = *Game().Find<npc::SpawnManager>();

  const Vec3 place = walker.Feet() + Vec3(2, 0, 2);
  npc::HumanBotUnit& somebody = pools.Npc.PoolPrefab(Kind("units/worker"), place, {});
  run.Seconds(0.5);
  auto& rig = engine::Node::Create("Rig").AddComponent<AutoRespawn>(&somebody);
  // Read with no time run since the rig was added, for comparison after each return.
  const Vec3 stood = somebody.Position();
  // The second round shows that the rig still listens after a revival.
  for (int death = 0; death < 2; ++death) {
    somebody.Kill();
    // Stops at 2.5 s, when he must still be dead; the next 0.6 s lead to 3.1 s, just past the
    // delay.
    run.Seconds(AutoRespawn::RespawnTime - 0.5);
    EXPECT_TRUE(somebody.IsDead());
    run.Seconds(0.6);
    EXPECT_FALSE(somebody.IsDead());
    EXPECT_LT(Vec3::Distance(somebody.Position(), stood), 0.5f);
  }
  rig.GetNode().Destroy();
  run.Seconds(0.1);
  EXPECT_FALSE(somebody.IsReleaseLocked());

  std::vector<engine::Ref<vehicles::MortavinCar>> cars;
  // The list goes straight to the constructor, so its order is fixed here and not by distance.
  for (float x : {8.0f, 14.0f, 20.0f}) {
    npc::CarUnit& car = pools.Car.PoolPrefab(Kind("units/pico"), walker.Feet() + Vec3(x, 1, 0), {});
    cars.emplace_back(dynamic_cast<vehicles::MortavinCar*>(car.Vehicle()));
  }
  auto& ride = engine::Node::Create("Ride").AddComponent<VehicleControllerTest>(cars);
  run.Seconds(0.1);
  EXPECT_EQ(ride.Car(), cars[0].Get());
  auto hold = [&](engine::Key key, double seconds) {
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyDown, .key = key});
    run.Seconds(seconds);
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyUp, .key = key});
  };
  const Vec3 start = cars[0]->carTransform->Position();
  hold(engine::Key::W, 3);
  EXPECT_GT(Vec3::Distance(cars[0]->carTransform->Position(), start), 5);
  EXPECT_TRUE(cars[0]->carTransform->Require<player::RigUniversal>().Actor);
  // Down and up get a frame each, so the controller's update can see the press.
  auto press = [&](engine::Key key) {
    for (auto kind : {engine::InputEvent::Kind::KeyDown, engine::InputEvent::Kind::KeyUp}) {
      engine::TheInput().Feed({.kind = kind, .key = key});
      run.engine.Frames(1);
    }
  };
  // From index 0 to -1, which goes round to 2. The right bracket then leads from 2 to 3, which
  // goes round to 0.
  press(engine::Key::LeftBracket);
  EXPECT_EQ(ride.Car(), cars[2].Get());
  EXPECT_FALSE(cars[0]->Input());
  press(engine::Key::RightBracket);
  EXPECT_EQ(ride.Car(), cars[0].Get());
}

}  // namespace
}  // namespace debug
