#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui.h"
#include "game/core/start/provider_container.h"
#include "game/profile/community/vote_service_data.h"
#include "game/profile/vote_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/fake_adverts.h"
#include "game/testing/saved_game.h"
#include "game/testing/shooter.h"

namespace profile {
namespace {

VoteProvider& Votes() { return *core::ProviderContainer::Instance->VoteProvider; }

TEST(VotesTest, TheFairsBoxTakesOneVoteForFreeAndMoreForAdverts) {
  engine::test::GameRun run;
  game::test::SavedGame{}.Store();
  game::test::Shooter player(run);
  game::test::FakeAdverts adverts;
  EXPECT_EQ(Votes().CurrentEvent()->id, "fireworks");
  engine::Node* box = nullptr;
  run.WaitFor("the ballot box", [&] {
    for (auto& root : scene::GamePlayHandler::Instance->GetNode().GetScene().Roots()) {
      if (root->name == "Things") box = root->FindBelow("fair_ballot");
    }
    return box;
  });
  const engine::Vec3 front = box->ToWorld({0, 0, 2.2f});
  player.PutAt(front, box->Rotation().Euler().y + 180);
  run.Seconds(1);
  ASSERT_TRUE(player.AimAt(box->ToWorld({0, 1.5f, 0.5f})));
  run.Tap("Use");
  run.Tap("VoteScreen/Vote");
  EXPECT_EQ(Votes().GetPlayerVotes("zombies"), 1);
  EXPECT_FALSE(adverts.showing);

  run.Tap("VoteScreen/Vote");
  ASSERT_TRUE(adverts.showing);
  EXPECT_EQ(*adverts.showing, "vote_zombies_2");
  run.Tap("VoteScreen/Close");  // the advert ends after its window
  adverts.Watch();
  EXPECT_EQ(Votes().GetPlayerVotes("zombies"), 6);
  EXPECT_EQ(Votes().GetPlayerClicks("zombies"), 2);

  engine::TheClock().Simulate(engine::TheClock().UnixSeconds() + 7 * 24 * 3600);
  EXPECT_EQ(Votes().GetCurrentVotes("zombies"), 49'956);
  EXPECT_EQ(Votes().GetRemainingTime("zombies").ticks, 0);
  EXPECT_EQ(Votes().CurrentEvent()->id, "fireworks") << "nobody has looked at it yet";
  run.Seconds(1);
  run.Tap("Use");
  EXPECT_FALSE(run.WaitForElement("VoteScreen/Vote").Require<engine::Button>().IsInteractable());
}

}  // namespace
}  // namespace profile
