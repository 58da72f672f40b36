#include "game/adventures/adventure_provider.h"

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/testing/test_engine.h"
#include "game/adventures/adventure_storage.h"
#include "game/adventures/adventures_config.h"
#include "game/adventures/pet_eggs/pet_eggs_config.h"
#include "game/state/inventory/items.h"
#include "game/state/storage/storage_record.h"

namespace adventures {
namespace {

struct Progress {
  state::Storage<AdventureStorage> storage{"adventures.storage"};
  AdventuresConfig config;
  AdventureProvider provider{storage, &config};
  std::vector<std::string> told;

  Progress() {
    storage.Load();
    provider.OnProgressChangedEvent.Add([this](const std::string& biome) { told.push_back(biome); });
  }
};

TEST(AdventureProgress, IsStoredBeforeItIsToldAndOnlyOnce) {
  engine::test::TestEngine engine;
  {
    Progress run;
    run.provider.OnProgressChangedEvent.Add([](const std::string&) {
      Progress afterAKill;
      EXPECT_TRUE(afterAKill.provider.IsStarted("frost"));
    });
    for (int twice = 0; twice < 2; ++twice) {
      run.provider.AddFoundPart("frost", "gear");
      run.provider.CompleteTask("frost", "parts");
      run.provider.SetBossDefeated("frost");
    }
    EXPECT_EQ(run.told, std::vector<std::string>(3, "frost"));
    run.provider.GetProgress("ash");  // alone it is no beginning
    EXPECT_FALSE(run.provider.IsStarted("ash"));
  }
  Progress next;
  EXPECT_TRUE(next.provider.IsPartFound("frost", "gear"));
  EXPECT_TRUE(next.provider.IsTaskCompleted("frost", "parts"));
  EXPECT_FALSE(next.provider.IsTaskCompleted("ash", "parts"));
  next.provider.ResetProgress("frost");
  EXPECT_FALSE(next.provider.IsStarted("frost"));
}

TEST(AdventureProgress, ABeatenBossUnlocksHisEgg) {
  engine::test::TestEngine engine;
  Progress run;
  state::PetObject won, other;
  BiomeSettings island;
  island.Id = "ash", island.Egg = &won;
  run.config.Biomes = {&island};
  PetEggSettings prize{.pet = &won, .adventureReward = true}, free{.pet = &won};
  PetEggSettings nobodys{.pet = &other, .adventureReward = true};
  EXPECT_FALSE(run.provider.IsEggUnlocked(prize));
  EXPECT_TRUE(run.provider.IsEggUnlocked(free));
  run.provider.SetBossDefeated("ash");
  EXPECT_TRUE(run.provider.IsEggUnlocked(prize));
  EXPECT_FALSE(run.provider.IsEggUnlocked(nobodys));
}

}  // namespace
}  // namespace adventures
