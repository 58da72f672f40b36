// What the player has earned is there again: after a quit, and after a kill at any moment.

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <random>
#include <thread>
#include <vector>

#include "engine/app/application.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/testing/temp_folder.h"
#include "engine/testing/test_engine.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/player_record/player_provider.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"

namespace state {
namespace {

using engine::test::TestEngine;

core::ProviderContainer& Registry() { return *core::ProviderContainer::Instance; }
InventoryMachine& Inventory() { return *Registry().InventoryMachine; }

void StartGame(TestEngine& running) {
  core::StartInMenu();
  ASSERT_TRUE(running.RunUntil([] {
    auto* registry = core::ProviderContainer::Instance;
    return registry && registry->SceneProvider && !registry->SceneProvider->IsLoading() &&
           engine::TheScenes().Active().Name() == "MainMenu";
  }));
}

TEST(ProgressTest, IsThereAgainAfterAQuit) {
  TestEngine running;
  StartGame(running);
  int money = Inventory().GetMoneyAmount();
  std::vector<std::string> skin = Registry().PlayerProvider->GetSkin();
  EXPECT_FALSE(skin.empty());
  Inventory().ChangeMoneyAmount(500);
  Inventory().ChangeMoneyAmount(-120);
  Inventory().ChangeTokenAmount(7);
  EXPECT_TRUE(Inventory().TrySpendTokens(3));
  Registry().SaveMachine->InventoryStorage->RequestFlush();
  Registry().PlayerProvider->AddKills(2);
  engine::TheApplication().Quit();
  running.Restart();

  StartGame(running);
  EXPECT_EQ(Inventory().GetMoneyAmount(), money + 380);
  EXPECT_EQ(Inventory().GetTokenAmount(), 4);
  EXPECT_EQ(Registry().PlayerProvider->GetSkin(), skin);
  EXPECT_EQ(Registry().PlayerProvider->GetKillsCount(), 2);
}

struct Report {
  double time;
  int money;
};

// Earns in every frame and tells the parent what it has asked to be written, until it is killed.
[[noreturn]] void PlayUntilKilled(const engine::EngineOptions& options, int out) {
  engine::Engine running(options);
  core::StartInMenu();
  for (;;) {
    running.Frame(TestEngine::kFrame);
    auto* registry = core::ProviderContainer::Instance;
    if (!registry || !registry->InventoryProcessors) continue;
    Inventory().ChangeMoneyAmount(1);
    registry->SaveMachine->InventoryStorage->RequestFlush();
    Report report{engine::TheClock().RealTime(), Inventory().GetMoneyAmount()};
    if (write(out, &report, sizeof report) != sizeof report) _exit(1);
  }
}

TEST(ProgressTest, LosesAtMostASecondAndAHalfToAKill) {
  constexpr double kMostLost = 1.5;  // seconds
  engine::test::TempFolder folder;
  engine::EngineOptions options;
  options.dataFolder = folder.Path();
  options.simulatedClock = true;
  std::mt19937 random(std::random_device{}());
  int before = 0;
  for (int i = 0; i < 3; ++i) {
    int pipes[2];
    ASSERT_EQ(pipe(pipes), 0);
    pid_t child = fork();
    if (child == 0) PlayUntilKilled(options, pipes[1]);
    close(pipes[1]);
    std::vector<Report> reports;
    Report report;
    int enough = 100 + int(random() % 400);
    while (int(reports.size()) < enough && read(pipes[0], &report, sizeof report) == sizeof report)
      reports.push_back(report);
    std::this_thread::sleep_for(std::chrono::microseconds(random() % 3000));
    kill(child, SIGKILL);
    while (read(pipes[0], &report, sizeof report) == sizeof report) reports.push_back(report);
    close(pipes[0]);
    waitpid(child, nullptr, 0);
    ASSERT_GE(int(reports.size()), enough);
    EXPECT_GE(reports.front().money, before);

    int safe = 0;
    for (const Report& each : reports) {
      if (each.time <= reports.back().time - kMostLost) safe = each.money;
    }
    TestEngine running([&](engine::EngineOptions& changed) { changed.dataFolder = options.dataFolder; });
    StartGame(running);
    EXPECT_GE(Inventory().GetMoneyAmount(), safe);
    EXPECT_LE(Inventory().GetMoneyAmount(), reports.back().money + 1);
    before = Inventory().GetMoneyAmount();
  }
}

}  // namespace
}  // namespace state
