#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/content/prefs.h"
#include "engine/data/base64.h"
#include "engine/data/json.h"
#include "engine/scene/scene.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/finger.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/times.h"
#include "game/minigames/orders/order_complete_data.h"
#include "game/profile/exp_gain_data.h"
#include "game/profile/leveling/profile_leveling_data.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/profile/profile_leveling_storage.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/reward_unlock_toast_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade_trial.h"
#include "game/story/missions/abstract_mission_data.h"
#include "game/story/missions/missions_provider.h"
#include "game/story/missions/missions_service_data.h"
#include "game/testing/street_ready.h"
#include "game/vehicles/physics/stunt_data.h"

namespace profile {
namespace {

using Feature = core::ProfileLevelingUnlockableFeature;
using game::test::SavedGame;
using testing::ElementsAre;

core::ProviderContainer& Registry() { return *core::ProviderContainer::Instance; }
state::EventMachine& Events() { return *Registry().EventMachine; }
ProfileLevelingProvider& Levels() { return *Registry().ProfileLevelingProvider; }
int Amount(const std::string& item) {
  return Registry().InventoryMachine->GetItemAmount(
      engine::TheContent().Find<state::ItemObject>("items/" + item));
}

struct LevelingTest : testing::Test {
  // The main menu is enough: levels need no street.
  void Start() {
    core::BeginInMenu();
    engine::OpenFirstScene();
    ASSERT_TRUE(running.RunUntil([] {
      auto* registry = core::ProviderContainer::Instance;
      return registry && registry->SceneProvider && !registry->SceneProvider->IsLoading() &&
             engine::TheScenes().Active().Name() == "MainMenu";
    }));
  }
  void StartAt(int level) {
    game::test::BeginBehindWelcome();
    SavedGame{.level = level}.Store();
    Start();
  }
  void Gain(float amount) { Events().FireExpGained({.Amount = amount, .Placement = "test"}); }

  engine::test::TestEngine running;
};

TEST_F(LevelingTest, ANewPlayerHasTheTaxiAndEarnsTheRest) {
  game::test::BeginAsNewPlayer();
  Start();
  EXPECT_EQ(Levels().GetLevel(), 1);
  EXPECT_TRUE(Levels().FeatureUnlocked(Feature::None) && Levels().FeatureUnlocked(Feature::ActivityTaxi));
  EXPECT_EQ(Levels().LevelOfReward(Levels().GetFeatureReward(Feature::ActivityHunter)), 6);
  EXPECT_EQ(Levels().LevelOfReward(Levels().GetFeatureReward(Feature::ActivityTaxi)), 1)
      << "no level opens it";

  std::string heard;
  Levels().OnFeatureUnlockedEvent.Add([&](Feature feature) { heard += engine::NameOf(feature); });
  Gain(99);
  EXPECT_FLOAT_EQ(Levels().GetCurrentLevelProgress(), 0.99f);
  Levels().ExpDisabled = true;
  Gain(50);
  Levels().ExpDisabled = false;
  EXPECT_EQ(Levels().GetLevel(), 1);
  Gain(40);
  EXPECT_EQ(Levels().GetLevel(), 2);
  EXPECT_EQ(Levels().GetExp(), 0) << "what is too much is lost";
  EXPECT_EQ(heard, "ActivityKitchen");
}

// Or a mission that asks for a job would stand before a locked door.
TEST_F(LevelingTest, MissionsAloneOpenTheJobsInTime) {
  StartAt(1);
  std::vector<int> before;
  for (const story::AbstractMissionData* mission : Registry().MissionsProvider->GetData()->missions) {
    before.push_back(Levels().GetLevel());
    EXPECT_EQ(before.back(), SavedGame::BeforeMission(int(before.size())).level) << mission->id;
    Gain(100);
  }
  EXPECT_THAT(before, ElementsAre(1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7));
}

TEST_F(LevelingTest, WhoPlayedBeforeThereWereLevelsGetsHisOnceWhateverKillsTheGame) {
  engine::ThePreferences().Set("installation_date", core::Times::SerializeDateTime(core::DateTime::Now()));
  engine::ThePreferences().Set("sessions_count", 4);
  engine::ThePreferences().Set("player.storage", engine::EncodeBase64(R"({"killsCount":2})"));
  const int revolver = engine::TheContent().Find<state::ItemObject>("items/revolver")->id;
  int writes = 0;
  engine::ThePreferences().OnCommitted.Add([&] {
    auto stored = [](const char* key) { return engine::DecodeBase64(engine::ThePreferences().GetText(key)); };
    const bool isMarked =
        stored("profile.leveling.storage").find("\"HandledOldPlayers\":true") != std::string::npos;
    const bool hasIt = stored("inventory.storage").find(std::to_string(revolver)) != std::string::npos;
    EXPECT_EQ(isMarked, hasIt);
    writes += isMarked;
  });
  Start();
  EXPECT_GT(writes, 0);
  for (int start = 0; start < 2; ++start) {
    EXPECT_EQ(Levels().GetLevel(), 12);
    EXPECT_EQ(Registry().SaveMachine->ProfileLevelingStorage->GetData().UnlockedFeatures.size(), 11u);
    EXPECT_EQ(Amount("revolver"), 1);
    EXPECT_EQ(Amount("ammo_light"), 24 + 60) << "as everybody, and with the revolver";
    if (start == 0) {
      running.Restart();
      Start();
    }
  }
}

// A first start that was cut short had counted a session before anything else was written.
TEST_F(LevelingTest, WhoseFirstStartWasCutShortIsAsNewAsBefore) {
  engine::ThePreferences().Set("installation_date", core::Times::SerializeDateTime(core::DateTime::Now()));
  engine::ThePreferences().Set("sessions_count", 2);
  Start();
  EXPECT_EQ(Levels().GetLevel(), 1);
  EXPECT_THAT(Registry().SaveMachine->ProfileLevelingStorage->GetData().UnlockedFeatures,
              ElementsAre(Feature::ActivityTaxi));
}

TEST_F(LevelingTest, ADamagedRecordNeitherTakesLevelsNorGivesRewards) {
  engine::test::ExpectLogs("is damaged");
  StartAt(14);
  const int money = Amount("money"), tokens = Amount("token");
  const auto features = Registry().SaveMachine->ProfileLevelingStorage->GetData().UnlockedFeatures.size();
  const std::pair<const char*, const char*> cases[] = {
      {"Level", "-5"},      {"Level", "3000000000"},    {"Level", "null"},
      {"Level", "\"x\""},   {"UnlockedFeatures", "[]"}, {"UnlockedFeatures", "[2,-5]"},
      {"Exp", "3000000000"}};
  for (auto [field, damaged] : cases) {
    SCOPED_TRACE(std::string(field) + " " + damaged);
    running.Restart();
    engine::Preferences& preferences = engine::ThePreferences();
    engine::Json record =
        engine::Json::Parse(engine::DecodeBase64(preferences.GetText("profile.leveling.storage")));
    ASSERT_TRUE(record.Find(field));
    record.Set(field, engine::Json::Parse(damaged));
    preferences.Set("profile.leveling.storage", engine::EncodeBase64(record.Write()));
    running.RestartWithoutOldState();
    Start();
    EXPECT_EQ(Levels().GetLevel(), 14);
    EXPECT_LT(Levels().GetExp(), Levels().GetNextRewardRequiredExp());
    EXPECT_EQ(Amount("money"), money);
    EXPECT_EQ(Amount("token"), tokens);
    EXPECT_EQ(Registry().SaveMachine->ProfileLevelingStorage->GetData().UnlockedFeatures.size(), features);
  }
}

// The street loads the inventory anew: what the start has given must stand in it.
TEST(LevelsInTheStreetTest, WhatAStartHasGivenOutlivesTheStreet) {
  engine::test::GameRun run;
  game::test::SavedGame{}.Store();
  engine::ThePreferences().Delete("profile.leveling.storage");
  engine::ThePreferences().Set("installation_date", core::Times::SerializeDateTime(core::DateTime::Now()));
  engine::ThePreferences().Set("sessions_count", 4);
  for (int start = 0; start < 2; ++start) {
    if (start == 1) run.Restart();
    run.Tap("Play");
    game::test::WaitForStreet(run);
    run.Seconds(2);
    EXPECT_EQ(Levels().GetLevel(), 12);
    EXPECT_EQ(Registry().SaveMachine->ProfileLevelingStorage->GetData().UnlockedFeatures.size(), 11u);
    EXPECT_EQ(Amount("revolver"), 1);
  }

  // The second gain soon after the first sends no stars to the display.
  for (float amount : {5.0f, 1000.0f}) {
    Events().FireExpGained({.Amount = amount, .Placement = "test"});
    run.Seconds(4);
  }
  EXPECT_EQ(engine::TheUi().FindElement("Level")->Require<engine::Label>().Text(), "13");
}

TEST_F(LevelingTest, ALevelAndItsRewardAreWrittenTogether) {
  StartAt(14);
  state::SaveMachine& save = *Registry().SaveMachine;
  EXPECT_EQ(state::SplitBy({save.ProfileLevelingStorage, save.InventoryStorage, save.SkinStorage},
                           [this] { Gain(400); }),
            "");
  EXPECT_EQ(Amount("crossbow"), 1);

  // Whoever has the prize gets tokens, and no rounds for it.
  const int tokens = Amount("token");
  Registry().InventoryMachine->AddItem(engine::TheContent().Find<state::ItemObject>("items/marlin"), 1);
  for (int level = 15; level < 20; ++level) Gain(480);
  EXPECT_EQ(Levels().GetLevel(), 20);
  EXPECT_EQ(Levels().GetRewardItemStateData(*Levels().GetCurrentReward())->Count, 100);
  EXPECT_GE(Amount("token"), tokens + 125);
  EXPECT_EQ(Amount("skin_medic"), 1);
}

TEST_F(LevelingTest, EachReachedLevelSaysWhereItsRewardIs) {
  StartAt(30);
  auto place = [](int level) {
    return Levels().GetRewardPlace(*Levels().GetRewardByIndex(Levels().GetRewardIndexByLevel(level)));
  };
  for (int level = 2; level <= 30; ++level)
    EXPECT_NE(place(level), core::WordIDs::inventory_item_got) << level;
  EXPECT_EQ(place(12), core::WordIDs::level_new_with_weapons);
  EXPECT_EQ(place(13), core::WordIDs::level_new_in_wallet) << "coins for the skin machine";
  EXPECT_EQ(place(18), core::WordIDs::level_new_in_wardrobe);
  EXPECT_EQ(place(20), core::WordIDs::level_new_by_phone);
}

TEST_F(LevelingTest, ANoticeWaitsUntilNoWindowHidesTheScreen) {
  StartAt(1);
  std::vector<std::string> notices;
  Events().OnRewardUnlockToast.Add(
      [&](const state::RewardUnlockToastData& toast) { notices.push_back(toast.SubtitleText); });
  int shown = 0;
  Levels().OnFreeScreenReceivedExpEvent.Add([&] { ++shown; });
  Events().FireProfileLevelingBlocked(+1);
  Gain(100);
  Gain(140);
  running.Seconds(5);
  EXPECT_TRUE(notices.empty());
  EXPECT_EQ(shown, 0);
  Events().FireProfileLevelingBlocked(-1);
  EXPECT_EQ(shown, 1);
  running.Seconds(1.5);
  EXPECT_TRUE(notices.empty()) << "first the display shows what he has earned";
  Events().FireProfileLevelingExpReceiveAnimationCompleted();
  running.Frames(2);
  EXPECT_EQ(notices.size(), 1u);
  running.Seconds(2.1);  // nobody reports the second one's
  EXPECT_EQ(notices.size(), 2u);
}

TEST_F(LevelingTest, ANoticeOfSomethingNewLeadsToThatThing) {
  StartAt(6);
  engine::test::Finger finger(running);
  std::vector<state::RewardUnlockToastData> notices;
  Events().OnRewardUnlockToast.Add([&](const auto& toast) { notices.push_back(toast); });
  for (int i = 0; i < 2; ++i) Gain(190);
  running.Seconds(5);
  ASSERT_EQ(notices.size(), 2u);
  for (const state::RewardUnlockToastData& notice : notices) {
    notice.OnGoClicked();
    running.Seconds(4);
    EXPECT_EQ(engine::TheUi().FindElement("Focus/Name")->Require<engine::Label>().Text(),
              notice.SubtitleText);
    EXPECT_EQ(engine::TheUi().FindElement("Focus/Level")->Require<engine::Label>().Text(),
              notice.HeadlineText);
    finger.Tap("Close");
    running.Seconds(1);
  }
}

TEST_F(LevelingTest, EachDeedEarnsWhatItIsWorth) {
  StartAt(29);
  std::string story;
  Events().OnExpGained.Add(
      [&](const ExpGainData& gain) { story += gain.Placement + std::to_string(int(gain.Amount)) + " "; });
  auto told = [&] { return std::exchange(story, {}); };
  Events().FireWantedStateVanished(false, 2);
  Events().FireWantedStateVanished(true, 2);
  Events().FireWantedStateVanished(false, 0);
  EXPECT_EQ(told(), "escape15 ");
  Events().FireGarbageRecycled(5);
  Events().FireGarbageRecycled(0);
  EXPECT_EQ(told(), "garbage5 ");
  core::UnitSettings person, pet;
  pet.unitType = core::UnitType::Pet;
  Events().FireNpcDied(true, &person, {});
  Events().FireNpcDied(false, &person, {});
  Events().FireNpcDied(true, &pet, {});
  EXPECT_EQ(told(), "person1 ");
  Events().FireStuntCompleted({"Drift", 79, 1});
  Events().FireStuntCompleted({"Drift", 40, 2});
  EXPECT_EQ(told(), "stunt2 ");
  Events().FireOrderComplete({});
  Events().FireProfileLevelingMemeCardPicked();
  Events().FireRampageBossDied();
  Events().FireInvasionUnitDied();
  EXPECT_EQ(told(), "order18 card20 gang_boss60 giant200 ");
}

}  // namespace
}  // namespace profile
