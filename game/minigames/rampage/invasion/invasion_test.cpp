#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/content/prefs.h"
#include "game/core/time/registration_provider.h"
#include "game/core/time/times.h"
#include "game/minigames/rampage/invasion/invasion_handler.h"
#include "game/minigames/rampage/invasion/invasion_unit_controller.h"
#include "game/minigames/rampage/invasion_storage.h"
#include "game/minigames/rampage/invasions_settings.h"
#include "game/minigames/rampage/loot/rampage_loot_box.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/coins_handler.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade_trial.h"
#include "game/testing/story/story_player.h"
#include "game/world/interactables/pickup_item.h"

namespace minigames {
namespace {

using engine::Vec3;

// In the third launch, without the three minutes.
struct InvasionTest : ::testing::Test {
  InvasionTest() {
    using Keys = core::RegistrationProvider;
    engine::ThePreferences().Set(Keys::DayKey, core::Times::SerializeDateTime(core::DateTime::Now()));
    engine::ThePreferences().Set(Keys::SessionsKey, int64_t(3));
    engine::TheContent().Find<InvasionsSettings>("settings/invasions")->LaunchSessionPlaytimeMinute = 0;
  }
  scene::GamePlayHandler& Game() const { return *scene::GamePlayHandler::Instance; }
  InvasionUnitController& Giant() const { return *Game().Find<InvasionUnitController>(); }
  InvasionStorage& Record() const { return Game().SaveMachine->InvasionStorage->GetData(); }
  int Hurt(int damage) {
    const size_t before = scene::GameObjects::GetSceneObjects<world::PickupItem>().size();
    Giant().Unit()->Damage()->DoDamage(damage, Game().PlayerHandler->GetAttacker(), false);
    return int(scene::GameObjects::GetSceneObjects<world::PickupItem>().size() - before);
  }

  engine::test::GameRun run;
};

TEST_F(InvasionTest, AGiantKeepsItsWoundsPaysForThemAndLeavesABoxThatPaysOnce) {
  game::test::WithoutStory quiet;
  game::test::Walker walker(run);
  walker.PutAt({440, 0, -850}, 90);
  run.WaitFor("the giant", [&] { return Giant().Unit() != nullptr; });
  EXPECT_LT((Giant().Unit()->Position() - Vec3(500, 0, -850)).Flat().Length(), 3);
  run.Tap("ShowWay");
  EXPECT_EQ(Hurt(30), 2) << "a coin and a token";
  EXPECT_EQ(Hurt(200), 0) << "they are paid for already";
  EXPECT_EQ(Hurt(700), 4) << "the third part of it comes with the next hit";
  EXPECT_EQ(Record().health, 6000 - 930);

  run.Restart();
  game::test::KeepStoryAway();
  game::test::Walker again(run);
  again.PutAt({440, 0, -850}, 90);
  run.WaitFor("the giant", [&] { return Giant().Unit() != nullptr; });
  EXPECT_EQ(Giant().Unit()->Damage()->GetHealth(), 6000 - 930);
  state::SaveMachine& saves = *Game().SaveMachine;
  EXPECT_EQ(
      state::SplitBy(
          {saves.InvasionStorage, saves.DroppedLootBoxStorage},
          [&] { Giant().Unit()->Damage()->DoDamage(6000, Game().PlayerHandler->GetAttacker(), false); }),
      "");
  EXPECT_EQ(Record().index, 1);
  ASSERT_EQ(saves.DroppedLootBoxStorage->GetData().boxes.size(), 1u);
  auto* box = scene::GameObjects::GetSceneObject<RampageLootBox>();
  ASSERT_TRUE(box);
  EXPECT_EQ(state::SplitBy({saves.DroppedLootBoxStorage, saves.SkinStorage},
                           [&] {
                             box->Interact();
                             box->Interact();
                             run.Seconds(1);
                           }),
            "");
  EXPECT_TRUE(saves.DroppedLootBoxStorage->GetData().boxes.empty());
}

}  // namespace
}  // namespace minigames
