// What a player had before there were levels, pets, skins and a pass is still his. The save was written by that game.

#include <gmock/gmock.h>

#include <map>

#include "engine/content/prefs.h"
#include "engine/data/archive.h"
#include "engine/data/base64.h"
#include "engine/testing/game_run.h"
#include "game/core/start/provider_container.h"
#include "game/profile/profile_leveling_storage.h"
#include "game/skins/characters/skin_storage.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/player_record/player_data.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage_record.h"
#include "game/story/missions/missions_storage.h"
#include "game/testing/saved_game.h"
#include "game/testing/street_ready.h"

namespace state {
namespace {

constexpr int kMoney = 1;

const std::pair<const char*, const char*> kRecords[] = {
    {"cinematic.storage", R"({"sawIntro":true})"},
    {"collector.storage", R"({"record":4})"},
    {"counters.storage",
     R"({"counters":{"m_Keys":["quests.cnt","collections.cnt"],"m_Values":[{"id":"quests.cnt","count":0},{"i)"
     R"(d":"collections.cnt","count":0}]}})"},
    {"dumpsters.storage",
     R"({"tutorialCompleted":false,"dumpstersData":[{"id":1,"countGarbageRecycled":0,"lastResetDate":6390282)"
     R"(24097790000},{"id":41,"countGarbageRecycled":0,"lastResetDate":639028225834600000},{"id":3,"countGar)"
     R"(bageRecycled":0,"lastResetDate":639028226644600000},{"id":30,"countGarbageRecycled":0,"lastResetDate)"
     R"(":639028226990400000},{"id":21,"countGarbageRecycled":0,"lastResetDate":639028230656790000}]})"},
    {"inventory.storage",
     R"({"defaultItemId":207,"LastExchangeId":"","inventory":{"m_Keys":[117,110,116,114,111,105,102,101,112,)"
     R"(109,113,106,103,108,104,115,118,211,202,212,107,216,222,308,220,217,201,213,210,302,1,309,301,203,21)"
     R"(8,215,219,204,207,209,205,214,206,208,3,221,223,2,4],"m_Values":[900,900,900,900,900,900,900,852,900)"
     R"(,900,900,900,900,900,900,900,900,1,1,1,1011,1,1,1,1,1,1,1,1,1,1031,1,1,1,1,1,1,1,1,1,1,1,1,1,15,1,1,)"
     R"(0,0]},"rewardedRaceSeries":[]})"},
    {"missions.storage", R"({"mission":13,"revision":3,"lastDialogId":""})"},
    {"player.storage",
     R"({"health":83,"levels":{"m_Keys":["taxi","kitchen","hunter","ambulance"],"m_Values":[{"level":0,"xp":)"
     R"(0},{"level":2,"xp":150},{"level":0,"xp":50},{"level":0,"xp":0}]},"skin":["skins/hair","skins/face",")"
     R"(skins/beach/body","skins/beach/legs"],"stuntsCount":5,"killsCount":4,"stuntsSessionRecord":5,"killsS)"
     R"(essionRecord":4,"enteredVehicles":{"m_Keys":["units/marlin","units/pico","units/police_car","units/a)"
     R"(mbulance"],"m_Values":[2,1,4,1]},"owedReward":{"job":-1,"money":0,"bonus":0,"tokens":0,"xp":0}})"},
    {"skin.storage",
     R"({"skins":["skins/hair","skins/face","skins/beach/body","skins/beach/legs"],"rewardSkins":{"m_Keys":[)"
     R"(],"m_Values":[]}})"},
    {"spawn.storage", R"({"spawnId":-1,"groupsUsage":[{"key":"parked_showpiece","value":"units/wasp"}]})"},
    {"tutorial.storage", R"({"CompletedTutorials":["welcome","weapon_picker_hint"],"StartedTutorials":[]})"},
};

TEST(OlderSaveTest, AllThatWasHisIsHisWithoutGettingAnythingTwice) {
  engine::test::GameRun run;
  InventoryData before;
  for (auto [key, text] : kRecords) {
    engine::ThePreferences().Set(key, engine::EncodeBase64(text));
    if (std::string(key) == "inventory.storage") engine::Archive::Read(engine::Json::Parse(text), before);
  }
  engine::ThePreferences().Set("installation_date", "2026-01-01T00:00:00.0600000+00:00");
  engine::ThePreferences().Set("sessions_count", 2);
  engine::ThePreferences().Delete("profile.leveling.storage");
  game::test::HadTodaysGift();
  std::map<int, int> first;
  for (int start = 0; start < 2; ++start) {
    if (start == 1) run.Restart();
    run.Tap("Play");
    game::test::WaitForStreet(run);
    run.Seconds(5);
    SaveMachine& save = *core::ProviderContainer::Instance->SaveMachine;
    std::map<int, int> now;
    for (auto [id, amount] : save.InventoryStorage->GetData().inventory) now[id] = amount;
    for (auto [id, amount] : before.inventory) EXPECT_GE(now[id], amount) << "item " << id;
    EXPECT_EQ(now[kMoney], 1031);
    EXPECT_EQ(save.InventoryStorage->GetData().defaultItemId, before.defaultItemId);
    EXPECT_EQ(save.MissionsStorage->GetData().mission, 13);
    EXPECT_EQ(save.SkinStorage->GetData().skins.size(), 11u) << "his clothes, and what everybody has now";
    EXPECT_THAT(save.PlayerStorage->GetData().skin,
                testing::ElementsAre("skins/hair", "skins/face", "skins/beach/body", "skins/beach/legs"));
    EXPECT_EQ(save.PlayerStorage->GetData().stuntsSessionRecord, 5);
    EXPECT_EQ(save.ProfileLevelingStorage->GetData().Level, 12) << "it opens all that he could do before";
    if (start == 0) {
      first = now;
    } else {
      EXPECT_EQ(now, first) << "the next start gives nothing again";
    }
  }
}

}  // namespace
}  // namespace state
