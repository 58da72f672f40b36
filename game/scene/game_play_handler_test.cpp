/*
 * Takes the gameplay scene up and down for real and watches it through a probe placed among the
 * scene's features. The probe writes down each step in which it is called and can fail in a chosen
 * one. One test checks the order of the steps and the removal at the end, the other that a failure
 * in any starting step leads back to the menu. Both begin in the main menu.
 */
#include "game/scene/game_play_handler.h"

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/test_engine.h"
#include "game/core/provider_container.h"
#include "game/core/scene_provider.h"
#include "game/core/start_in_menu.h"
#include "game/state/game_machine.h"
#include "game/state/player_machine.h"

namespace scene {
namespace {

// Counts what the root does with it, and fails where it is told to.
struct Probe : IUpdatable {
  static inline std::string calls, failsAt;
  static void Call(const std::string& what) {
    // Written down before the throw, so a failed step shows in the record too.
    calls += what + ' ';
    if (failsAt == what) throw engine::InvalidOperation("the probe fails in " + what);
  }
  void AddListeners() { Call("add"); }
  void Starting() { Call("start"); }
  void UpdateFrame() override {
    // Only the first frame is recorded, since the number of frames varies from run to run.
    if (calls.find("tick") == std::string::npos) Call("tick");
  }
  void RemoveListeners() { Call("remove"); }
};

struct GamePlayHandlerTest : testing::Test {
  engine::test::TestEngine running;
  // Registered once for the whole process, while the fixture is built for each test. The probe's
  // record and its failure are static as well and have to be cleared here.
  GamePlayHandlerTest() {
    // In the place of a feature that starts in a step of its own.
    static const SceneObject<Probe> probe(
        "PetController", [](GamePlayHandler&) { return std::make_unique<Probe>(); },
        [](GamePlayHandler&, Probe&) { Probe::Call("init"); });
    Probe::calls.clear();
    Probe::failsAt.clear();
    core::StartInMenu();
    running.RunUntil([] { return IsIn("MainMenu"); });
  }
  ~GamePlayHandlerTest() override { Probe::failsAt.clear(); }  // the probe stays
  static core::SceneProvider& Scenes() { return *core::ProviderContainer::Instance->SceneProvider; }
  static bool IsIn(const char* name) {
    // The container is tested before Scenes() is called, which would otherwise go through a null
    // pointer. An active scene that is still loading doesn't count as reached.
    return engine::TheScenes().Active().Name() == name && core::ProviderContainer::Instance &&
           !Scenes().IsLoading();
  }
};

TEST_F(GamePlayHandlerTest, BringsTheSceneToLifeAndTakesItDown) {
  Scenes().LoadGameplay();
  ASSERT_TRUE(running.RunUntil([] { return IsIn("Gameplay"); }, 20));
  GamePlayHandler& game = *GamePlayHandler::Instance;
  EXPECT_TRUE(running.RunUntil([&] { return game.IsGamePlayReady(); }, 5));
  EXPECT_TRUE(game.Machine->ExplorationState.IsActive());
  EXPECT_EQ(Probe::calls, "init add start tick ");

  // A second root goes away without a trace.
  engine::test::ExpectLog("Second game manager is not allowed in one scene");
  engine::Node::Create("Second").AddComponent<GamePlayHandler>(game.Data);
  // The condition is never met, so this simply lets a tenth of a second pass.
  running.RunUntil([] { return false; }, 0.1);
  EXPECT_EQ(GamePlayHandler::Instance, &game);

  Scenes().LoadMainMenu();
  EXPECT_TRUE(running.RunUntil([] { return IsIn("MainMenu"); }));
  EXPECT_EQ(GamePlayHandler::Instance, nullptr);
  EXPECT_EQ(Probe::calls, "init add start tick remove ");
}

TEST_F(GamePlayHandlerTest, AFailedStartLeadsBackToTheMenu) {
  engine::test::ExpectLogs("the probe fails in");
  engine::test::ExpectLogs("Gameplay loader gate");
  for (const char* step : {"init", "add", "start"}) {
    Probe::failsAt = step;
    Scenes().LoadGameplay();
    // The root must be seen first: the test starts in the menu, and waiting for the menu alone
    // could succeed before the load has begun.
    ASSERT_TRUE(running.RunUntil([] { return GamePlayHandler::Instance != nullptr; }, 20));
    EXPECT_TRUE(running.RunUntil([] { return IsIn("MainMenu"); }, 20)) << step;
    EXPECT_EQ(GamePlayHandler::Instance, nullptr);
  }
}

}  // namespace
}  // namespace scene
