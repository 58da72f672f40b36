// The rules of the cabinet's games, and what they are played for.

#include <gmock/gmock.h>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/testing/test_engine.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/core/time/times.h"
#include "game/machines/arcade/arcade_machine_storage.h"
#include "game/machines/arcade/arcade_provider.h"
#include "game/machines/arcade/brick_breaker_game.h"
#include "game/machines/arcade/runner_games.h"
#include "game/machines/arcade/snake_game.h"
#include "game/machines/arcade/wheel_game.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade_trial.h"

namespace machines {
namespace {

using engine::Vec2;
using testing::ElementsAre;

// Somebody watches a game.
struct Watched {
  // Listens before it starts the game, so that a score told by the start itself is heard too; -1
  // means that none has come yet. The field gets its size before the start. The listeners hold
  // this object's address, so it has to stay where it is while the game runs.
  explicit Watched(IMiniGame& game) {
    game.OnScoreChanged.Add([this](int now) { score = now; });
    game.OnGameOver.Add([this](int) { ++ends; });
    game.SetField({1888, 868});
    game.StartGame();
  }
  int score = -1, ends = 0;
};

struct MiniGamesTest : testing::Test {
  engine::test::TestEngine running;
};

// The head starts at (8, 6), going right. Two bites at x = 9 and 10 turn 3 cells into 5, and a
// push to the left is refused on the way. Then up, left and down lead through (10, 7) and (9, 7)
// to (9, 6), which the body still fills, because by then its tail has come no further than (8, 6).
TEST_F(MiniGamesTest, NoodleEatsGrowsAndBitesItself) {
  SnakeConfig config;
  config.columns = 16, config.rows = 12, config.MoveRate = 0.3f, config.Acceleration = 0.01f;
  SnakeGame game(config);
  const Watched seen(game);
  for (int x = 9; x < 11; ++x) {
    game.PutFood({x, 6});
    game.Steer({-1, 0});  // not back into itself
    game.Tick(0.3f);
  }
  EXPECT_EQ(seen.score, 2);
  EXPECT_EQ(game.Body().size(), 5u);
  // Out of the way, so that the score stays at 2 during the three turns.
  game.PutFood({0, 0});
  for (Vec2 way : {Vec2(0, 1), Vec2(-1, 0), Vec2(0, -1)}) {
    EXPECT_EQ(seen.ends, 0);
    game.Steer(way);
    game.Tick(0.3f);
  }
  EXPECT_EQ(seen.ends, 1);
  EXPECT_EQ(seen.score, 2);
  // Tried again, it turns at once to where it was held when it ended.
  game.StartGame();
  // The last push before the end was downwards as well. It must count again as a new one: one step
  // leads from (8, 6) to (8, 5).
  game.Steer({0, -1});
  game.Tick(0.3f);
  EXPECT_EQ(game.Body()[0], (SnakeGame::Cell{8, 5}));
}

// In 5 seconds at 0.1 a step it makes 50 steps from column 100, whatever the frame rate. At 12
// frames a second a frame lasts 0.083, so a game that dropped the rest after a step would need two
// frames for each and get only to 130. The food lies off its row, since a bite would change the
// pace.
TEST_F(MiniGamesTest, NoodleIsAsFastAtAnyFrameRate) {
  SnakeConfig config;
  config.columns = 200, config.rows = 3, config.MoveRate = 0.1f;
  for (int rate : {12, 30, 60, 144}) {
    SnakeGame game(config);
    const Watched seen(game);
    game.PutFood({0, 0});
    game.Steer({1, 0});
    for (int i = 0; i < 5 * rate; ++i) game.Tick(1.0f / float(rate));
    EXPECT_NEAR(game.Body()[0].x, 100 + 50, 1) << rate;
  }
}

// With 4 cells in one row and 3 of them noodle, the head is at column 2 and the food can lie
// nowhere but at 3. One step of the default 0.5 seconds eats it, and no cell is left for the next.
TEST_F(MiniGamesTest, FullBowlEndsTheNoodle) {
  SnakeConfig config;
  config.columns = 4, config.rows = 1;
  SnakeGame game(config);
  const Watched seen(game);
  EXPECT_EQ(game.Food(), (SnakeGame::Cell{3, 0}));
  game.Tick(5);
  EXPECT_EQ(seen.ends, 0) << "it waits for his first push";
  game.Steer({1, 0});
  game.Tick(0.5f);
  EXPECT_EQ(seen.ends, 1);
  EXPECT_EQ(seen.score, 1);
}

TEST_F(MiniGamesTest, YardReadsLevelsAndEndsWithTheLastBrick) {
  // Numbers above 3 and below 0 are pulled into the range, what is no number becomes 0, and both
  // commas and semicolons part the columns.
  EXPECT_EQ(BrickBreakerGame::ParseCsv("5,-1,x\r\n2;1"), (BrickBreakerGame::Level{{3, 0, 0}, {2, 1}}));
  BrickBreakerConfig config;
  config.Levels = {{"1 1"}, {"2 2 2"}};
  BrickBreakerGame game(config);
  const Watched seen(game);
  // 300 seconds of play at most, so that a ball that misses the last brick for good fails the test
  // instead of hanging it. A brick pays once, by its first strength: 2 * 10 + 3 * 20 = 80.
  for (int i = 0; i < 60 * 300 && seen.ends == 0; ++i) {
    game.PlayItself();
    game.Tick(1.0f / 60);
  }
  EXPECT_EQ(seen.ends, 1);
  EXPECT_EQ(seen.score, 2 * config.ScoreForLv1 + 3 * config.ScoreForLv2);
}

// The same 1.5 seconds are cut into 90 frames and into 3. At 900 units a second a long frame
// carries the ball 450 units, so its bounces have to be found along the way and not just at the
// end of the frame. Both runs take the same seed, or chance could part them.
TEST_F(MiniGamesTest, SlowFrameChangesNothing) {
  BrickBreakerConfig config;
  config.Levels = {{"1 1 1 1 1 1 1 1 1 1"}};
  std::vector<Vec2> ends;
  for (int frames : {90, 3}) {
    engine::TheRandom().Seed(5);
    BrickBreakerGame game(config);
    const Watched seen(game);
    game.LaunchBall();
    for (int i = 0; i < frames; ++i) game.Tick(1.5f / float(frames));
    ends.push_back(game.Ball());
  }
  EXPECT_LT((ends[0] - ends[1]).Length(), 5);
}

TEST_F(MiniGamesTest, GullFallsAndDodoJumpsOnlyFromTheGround) {
  FlappyConfig sky;
  FlappyGame gull(sky);
  const Watched gullSeen(gull);
  gull.Tick(5);
  EXPECT_EQ(gullSeen.ends, 0);  // it waits for him
  // A flap in every frame for a second drives it against the upper edge, which is at 434, half of
  // the field's 868; the middle is 0.
  for (int i = 0; i < 20; ++i) gull.Act(), gull.Tick(0.05f);
  EXPECT_LT(gull.Focus().y, 434);  // never above the screen
  gull.Tick(5);
  EXPECT_EQ(gullSeen.ends, 1);
  EXPECT_EQ(gullSeen.score, 0);

  // A jump at 1200 against a gravity of 2800 lasts about 0.86 seconds, so the second push at 0.2
  // comes in the air. After 0.4 the height is about 480 - 224 = 256. Both runs tick alike, which
  // is why the heights may be compared exactly.
  DinoConfig beach;
  std::vector<float> heights;
  for (bool again : {false, true}) {
    DinoGame dodo(beach);
    const Watched dodoSeen(dodo);
    dodo.Act();
    dodo.Tick(0.2f);
    if (again) dodo.Act();
    dodo.Tick(0.2f);
    heights.push_back(dodo.Altitude());
  }
  EXPECT_GT(heights[0], 100);
  EXPECT_EQ(heights[0], heights[1]);
}

// With the real prices and records, without a street.
struct ArcadeTest : testing::Test {
  engine::test::TestEngine running;
  // The member above is built before this body runs, and the start needs it. The helpers below
  // reach through the provider container, so they may be used only after the menu stands.
  ArcadeTest() { Start(); }
  void Start() {
    core::StartInMenu();
    core::WaitForMenu(running);
  }
  static ArcadeProvider& Arcade() { return *core::ProviderContainer::Instance->ArcadeProvider; }
  static state::InventoryMachine& Inventory() { return *core::ProviderContainer::Instance->InventoryMachine; }
  static state::SaveMachine& Save() { return *core::ProviderContainer::Instance->SaveMachine; }
  // The same two storages that the provider names in its trades, so that SplitBy looks at the pair
  // which has to change together.
  static std::vector<state::AnyStorage*> Records() {
    return {Save().GameMachineStorage, Save().InventoryStorage};
  }
  static void SetTokens(int amount) { Inventory().SetItemAmount(Inventory().GetTokenItem(), amount); }
  static const MiniGameConfig& Config(ArcadeTypes type) { return *Arcade().GetData().Find(type); }
};

// Who looks no further than the next obstacle gets past several.
TEST_F(ArcadeTest, RunnersCanBeWon) {
  for (ArcadeTypes type : {ArcadeTypes::FlappyWing, ArcadeTypes::Dino}) {
    int best = 0;
    // Counts the best of eight seeds with up to 30 seconds each. A player that looks so short a
    // way ahead may crash early in some of them; one run past more than 8 obstacles is enough.
    for (uint64_t seed = 1; seed <= 8; ++seed) {
      engine::TheRandom().Seed(seed);
      std::unique_ptr<IMiniGame> game;
      if (auto* sky = dynamic_cast<const FlappyConfig*>(&Config(type)))
        game = std::make_unique<FlappyGame>(*sky);
      if (auto* beach = dynamic_cast<const DinoConfig*>(&Config(type)))
        game = std::make_unique<DinoGame>(*beach);
      const Watched seen(*game);
      for (int i = 0; i < 60 * 30 && seen.ends == 0; ++i) {
        game->PlayItself();
        game->Tick(1.0f / 60);
      }
      best = std::max(best, seen.score);
    }
    EXPECT_GT(best, 8) << int(type);
  }
}

// The real data is at work: a start takes 5 tokens down to 2, so it costs 3, and 12 points bring
// 24, so a point pays 2. The second start finds 2 tokens for a price of 3 and must leave them
// alone.
TEST_F(ArcadeTest, TwelveBitesPayAndAreARecord) {
  const MiniGameConfig& noodle = Config(ArcadeTypes::Snake);
  SetTokens(5);
  const int money = Inventory().GetMoneyAmount();
  EXPECT_TRUE(Arcade().BuyGame(noodle));
  EXPECT_EQ(Inventory().GetTokenAmount(), 2);
  EXPECT_EQ(state::SplitBy(Records(), [&] { EXPECT_EQ(Arcade().FinishGame(noodle, 12), 24); }), "");
  EXPECT_EQ(Inventory().GetMoneyAmount(), money + 24);
  EXPECT_EQ(Arcade().GetRecordByType(ArcadeTypes::Snake), 12);
  EXPECT_FALSE(Arcade().BuyGame(noodle));
  EXPECT_EQ(Inventory().GetTokenAmount(), 2);
}

TEST_F(ArcadeTest, FirstSpinsOfALifeBringThePanAtTheTap) {
  const auto& config = dynamic_cast<const WheelConfig&>(Config(ArcadeTypes::Wheel));
  SetTokens(20);
  // A deadline some 31 years ahead, as a wrong clock could leave it. Starting a wheel has to bring
  // the wait down to one cooldown at most.
  Save().GameMachineStorage->GetData().NextFreeSpin = core::Times::UtcNowDateTimeSeconds() + 1'000'000'000;
  {
    WheelGame wrong(config, Arcade());
    wrong.StartGame();
    EXPECT_LE(Arcade().GetRemainingTimeToFreeSpin(), ArcadeProvider::FreeSpinCooldown);
  }
  Save().GameMachineStorage->GetData().NextFreeSpin = 0;
  WheelGame wheel(config, Arcade());
  wheel.StartGame();
  std::vector<std::string> won;
  Arcade().OnItemWon.Add([&](state::ItemObject* item) { won.push_back(item->Key()); });
  // The free spin is due, and the first tick gives it. With the two bought below there are three:
  // two for the loop, one for the prize.
  wheel.Tick(0.02f);
  EXPECT_EQ(Arcade().GetSpinsAmount(), 1);
  EXPECT_TRUE(Arcade().BuySpins(config.Buy1CostMem, 1));
  EXPECT_TRUE(Arcade().BuySpins(config.Buy1CostMem, 1));
  const int money = Inventory().GetMoneyAmount();
  for (int spin = 0; spin < 2; ++spin) {
    wheel.TrySpin();
    wheel.Tick(3);
  }
  // Two equal prices take an even number from 20 tokens, so the 5 left show that one spin gave
  // tokens; the 200 came from the other.
  EXPECT_EQ(Inventory().GetMoneyAmount(), money + 200);
  EXPECT_EQ(Inventory().GetTokenAmount(), 5);
  // The prize is his as soon as the spin starts, while OnItemWon waits until the wheel has
  // stopped.
  EXPECT_EQ(state::SplitBy(Records(), [&] { wheel.TrySpin(); }), "");
  EXPECT_TRUE(Inventory().HasPersistentItem(config.ContentList[0]));  // whatever becomes of the wheel
  EXPECT_THAT(won, ElementsAre());
  wheel.Tick(3);
  EXPECT_THAT(won, ElementsAre("items/frying_pan"));
  wheel.TrySpin();
  EXPECT_FALSE(wheel.IsSpinning());  // none is left
}

TEST_F(ArcadeTest, NoSpinComesUpEmptyRightAfterTheLastPrize) {
  const auto& config = dynamic_cast<const WheelConfig&>(Config(ArcadeTypes::Wheel));
  for (state::ItemObject* prize : config.ContentList) {
    if (prize != config.ContentList.back()) Inventory().AddItem(prize, 1);
  }
  ArcadeMachineStorage& record = Save().GameMachineStorage->GetData();
  // He owns all prizes but the last, and the third forced spin leads to a prize. Finish ends that
  // spin without waiting, so the next one starts right after the list has run out and must find no
  // prize sector on the wheel.
  record.spinsAmount = 2;
  record.forcedSpinIndex = 2;  // to the prize
  WheelGame wheel(config, Arcade());
  wheel.StartGame();
  wheel.TrySpin();
  wheel.Finish();
  EXPECT_TRUE(Inventory().HasPersistentItem(config.ContentList.back()));
  wheel.TrySpin();
  for (const SectorContent& sector : wheel.Sectors())
    EXPECT_NE(sector.SectionType, WheelSectionType::Content);
}

}  // namespace
}  // namespace machines
