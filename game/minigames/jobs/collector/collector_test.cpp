#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "game/core/config/config_provider.h"
#include "game/minigames/jobs/collector/collector_handler.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/testing/job_shift.h"
#include "game/testing/street_watch.h"
#include "game/world/city/city.h"

namespace minigames {
namespace {

using engine::Vec3;
using game::test::JobShift;

struct CollectorTest : testing::Test {
  CollectorTest() { game::test::KeepStreetsEmpty(); }

  void Begin(JobShift& shift) {
    run.Tap("Start");  // the booth's menu
    run.WaitFor(
        "the clock", [&] { return shift.jobs.CollectorState.IsCollectingStarted(); }, 15);
  }
  void GoHome(JobShift& shift) {
    run.Seconds(1);
    run.Tap("ContinueCollector");
    run.WaitFor(
        "the city", [&] { return !shift.jobs.CollectorState.IsActive(); }, 15);
    run.Seconds(2);
  }
  template <class Item>
  static std::vector<Item*> OnField() {
    return scene::GameObjects::GetSceneObject<CollectorMap>()->GetNode().GetBelow<Item>(false);
  }

  engine::test::GameRun run;
};

TEST_F(CollectorTest, StarsBuyTimeAndTheRecordIsKept) {
  JobShift shift(run);
  CollectorState& state = shift.jobs.CollectorState;
  player::PlayerHandler& player = *shift.game.PlayerHandler;
  shift.walker.PutAt(shift.walker.City().Find("event_attractor").position + Vec3(0, 0, -2.5f), 0);
  run.Seconds(2);
  Vec3 home = player.GetMovingTransform()->Position();
  Begin(shift);
  ASSERT_TRUE(player.GetCurrentVehicle());
  EXPECT_GT(Vec3::Distance(player.GetMovingTransform()->Position(), home), 500);
  EXPECT_EQ(OnField<CollectorObstacle>().size(), 20u);

  for (int tries = 0; tries < 30 && state.CollectedCount() < 10; ++tries) {
    ASSERT_EQ(OnField<CollectorCollectible>().size(), 10u);
    shift.Appear(OnField<CollectorCollectible>().front()->GetNode().Position());
    run.Seconds(0.2f);
  }
  int count = state.CollectedCount();
  ASSERT_GE(count, 10);
  EXPECT_GT(state.RemainingTime(), 130);

  CollectorObstacle* barrel = OnField<CollectorObstacle>().front();
  Vec3 stood = barrel->GetNode().Position();
  shift.Appear(stood);
  run.Seconds(0.5f);
  EXPECT_GT(Vec3::Distance(barrel->GetNode().Position(), stood), 1);
  ASSERT_TRUE(player.GetCurrentVehicle());

  run.Tap("LeaveCollector");
  ASSERT_TRUE(state.FinishData());
  count = state.CollectedCount();
  EXPECT_TRUE(state.FinishData()->IsLeave && state.FinishData()->IsRecord);
  EXPECT_EQ(state.FinishData()->PlayerRewardMoney, 200 + 3 * count);
  GoHome(shift);
  EXPECT_LT(Vec3::Distance(player.GetMovingTransform()->Position(), home), 1);
  EXPECT_FALSE(player.GetCurrentVehicle());

  // A second run, too short for anything.
  const_cast<core::Config*>(core::ConfigProvider::Config)->CollectorConfig.sessionDurationSeconds = 1;
  Begin(shift);
  run.WaitFor(
      "the bell", [&] { return state.IsCollectingFinished(); }, 3);
  EXPECT_TRUE(state.FinishData()->IsTimeOut);
  EXPECT_FALSE(state.FinishData()->IsRecord);
  EXPECT_EQ(shift.game.CollectorHandler->GetRecord(), count);
  GoHome(shift);
  EXPECT_LT(Vec3::Distance(player.GetMovingTransform()->Position(), home), 1);
}

}  // namespace
}  // namespace minigames
