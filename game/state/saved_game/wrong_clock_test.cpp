// The device's clock once stood wrong: whatever waits for a stored time waits no longer than it would have otherwise, and
// nobody is paid twice.

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <functional>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/start_in_menu.h"
#include "game/core/time/session_timer_provider.h"
#include "game/core/time/times.h"
#include "game/machines/arcade/arcade_machine_storage.h"
#include "game/machines/arcade/arcade_provider.h"
#include "game/minigames/rampage/gangs/rampage_level_handler.h"
#include "game/minigames/rampage/rampage_storage.h"
#include "game/passes/pass_service_data.h"
#include "game/passes/quests/sbp_dq_storage.h"
#include "game/passes/sbp_provider.h"
#include "game/passes/seasons/sbp_storage.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/pets/upgrades/progression_storage.h"
#include "game/profile/community/vote_service_data.h"
#include "game/profile/vote_provider.h"
#include "game/profile/vote_storage.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/services/adverts/adverts_storage.h"
#include "game/shop/catalogue/timer_provider.h"
#include "game/shop/catalogue/timer_storage.h"
#include "game/shop/gifts/gifts_provider.h"
#include "game/shop/gifts/gifts_storage.h"
#include "game/shop/segments/segmentation_data.h"
#include "game/shop/segments/segmentation_provider.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/saved_game/save_machine.h"

namespace state {
namespace {

using core::Times;

// Ten years are 3650 days and two leap days. The slack is added to the longest wait allowed and to
// the step past a wait's end, so that a few seconds of rounding or running time do not fail the
// test.
constexpr int64_t kDay = Times::SecondsInDay, kTenYears = 3652 * kDay, kSlack = 5;

// Each wait is begun under a wrong clock or loses its stored time, then the clock is put right.
// From there it may last no longer than its usual length, and it must be open once the time it
// names has passed.
TEST(WrongClockTest, NothingStaysLockedLongerThanItsOwnWaitAndNothingPaysTwice) {
  engine::test::TestEngine running;
  core::StartInMenu();
  core::WaitForMenu(running);
  core::ProviderContainer& game = *core::ProviderContainer::Instance;
  SaveMachine& save = *game.SaveMachine;
  // Made for this test on the game's own records, so that the entry for the gangs can wipe the
  // unlock time through the save machine and the handler sees it.
  minigames::RampageLevelHandler gangs(*game.Data->RampageSettings, *save.RampageStorage, *save.SkinStorage);
  auto now = [] { return Times::UtcNowDateTimeSeconds(); };
  // Seconds until the date changes: at 18:00 that is 86400 - 64800 = 21600.
  auto tomorrow = [&] { return Times::NowDateSeconds() + kDay - now(); };
  // Cuts to whole seconds and turns a time already over into 0, which means open in the table
  // below.
  auto seconds = [](core::TimeSpan span) {
    return std::max<int64_t>(0, span.ticks / core::TimeSpan::kSecond);
  };
  // The provider gives the config out as const, but the test needs settings of its own. They are
  // set before the table is built, because some lengths in it are read from the config at that
  // moment.
  auto& config = *const_cast<core::Config*>(core::ConfigProvider::Config);
  config.SegmentationEnabled = true;
  config.SegmentationSegments.adRwHigh = {
      .enabled = true, .useTimers = true, .adInterstitialEnabled = true, .adBannerEnabled = true};
  // These two days come back as 2 * kDay in the entry for days without adverts; the numbers have
  // to change together.
  config.SegmentationConfig.countDaysInterstitialDisabled =
      config.SegmentationConfig.countDaysBannerDisabled = 2;

  // A wait of the game, reduced to what the loop needs. Begin starts it by the clock of that
  // moment, left asks the game how long it still lasts, and forget wipes the stored time after
  // begin has written it.
  struct Lock {
    const char* name;
    // The full wait in seconds under a right clock, and so the most that left may report, apart
    // from the slack.
    int64_t length;
    std::function<void()> begin;    // as it happens in the game
    std::function<int64_t()> left;  // seconds; 0: open
    std::function<void()> forget;   // its time is missing
  };
  shop::TimerRecord* timer = nullptr;
  const Lock locks[] = {
      {"a product's wait", 3600, [&] { game.TimerProvider->StartTimer("test", 3600); },
       [&] {
         // Raised by hand, since no frame runs here between the jumps of the clock.
         game.SessionTimerProvider->OnSessionSecondChangedEvent();
         return game.TimerProvider->GetRemainingTime("test");
       },
       [&] {
         timer = save.TimerStorage->GetData().timers.Find("test");
         timer->startTimestamp = timer->finishTimestamp = 0;
       }},
      {"the gift of the day", kDay, [&] { save.GiftsStorage->GetData().lastReceivedTime = now(); },
       [&] {
         // Asks for readiness first, as the subtraction holds just for a gift still waiting: 20
         // hours after the last one, 86400 - 72000 = 14400 seconds are left.
         return game.GiftsProvider->HasReadyGift() ? 0 : kDay - game.GiftsProvider->GetSecondsSinceLast();
       },
       [&] { save.GiftsStorage->GetData().lastReceivedTime = 0; }},
      {"the wheel's free spin", machines::ArcadeProvider::FreeSpinCooldown,
       [&] { game.ArcadeProvider->ResetDailySpin(); },
       [&] {
         game.ArcadeProvider->CheckFreeSpinTime();
         return int64_t(game.ArcadeProvider->GetRemainingTimeToFreeSpin());
       },
       [&] { save.GameMachineStorage->GetData().NextFreeSpin = 0; }},
      {"a vote", game.VoteProvider->GetEvent("fireworks")->durationSeconds,
       [&] { game.VoteProvider->CreateRecord("fireworks"); },
       [&] { return seconds(game.VoteProvider->GetRemainingTime("fireworks")); },
       [&] { save.VoteStorage->GetData().votes["fireworks"].timestamp = 0; }},
      {"the quests of the day", kDay,
       [&] { save.SbpDqStorage->GetData().startDate = Times::NowDateSeconds(); },
       [&] {
         const int64_t left = seconds(game.SbpProvider->GetQuests().GetRemainingTime());
         // A start date of 0 counts as open, whatever time was reported above.
         return save.SbpDqStorage->GetData().startDate == 0 ? 0 : left;
       },
       [&] { save.SbpDqStorage->GetData().startDate = 0; }},
      {"tokens cut to a tenth", kDay,
       [&] {
         game.ProgressionProvider->GetTokens(1);  // a new day
         game.InventoryMachine->ChangeTokenAmount(300);
       },
       [&] { return game.ProgressionProvider->GetTokens(100) == 100 ? 0 : tomorrow(); },
       [&] { save.ProgressionStorage->GetData().lastResetDateTicks = 0; }},
      {"the gangs' rest", gangs.LevelStartIntervalSeconds(), [&] { gangs.RaiseLevel(); },
       [&] { return std::max<int64_t>(0, gangs.LevelUnlockTime() - now()); },
       [&] { save.RampageStorage->GetData().nextLevelUnlockTime = 0; }},
      {"the peace before the strip of adverts", config.AdConfig.BannerShowCooldown,
       [&] { save.AdvertsStorage->GetData().bannerCooldown = now(); },
       [&] {
         game.AdvertsProvider->UpdateConfigDependencies();
         if (game.AdvertsProvider->IsPlayerReadyForBanner()) return int64_t(0);
         // The record holds the beginning of the peace, so the length is added: with a cooldown of
         // 60 seconds begun 20 seconds ago, 40 are left.
         return save.AdvertsStorage->GetData().bannerCooldown + config.AdConfig.BannerShowCooldown - now();
       },
       [&] { save.AdvertsStorage->GetData().bannerCooldown = 0; }},
      {"days without adverts", 2 * kDay,
       [&] {
         shop::SegmentationData& segment = save.SegmentationStorage->GetData();
         // Unlike most entries this one stores the end of the wait and not its beginning, so left
         // is the plain difference to the present.
         segment.dateBannerActivation = segment.dateInterstitialActivation = now() + 2 * kDay;
       },
       [&] {
         const shop::SegmentRemoteData settings =
             game.SegmentationProvider->GetConfigSettings(shop::SegmentNames::High);
         // Both kinds of adverts got the same date, so they must come back together; the time left
         // is then read from the banner's date alone.
         EXPECT_EQ(settings.adInterstitialEnabled, settings.adBannerEnabled);
         if (settings.adBannerEnabled) return int64_t(0);
         return save.SegmentationStorage->GetData().dateBannerActivation - now();
       },
       [&] {
         shop::SegmentationData& segment = save.SegmentationStorage->GetData();
         segment.dateBannerActivation = segment.dateInterstitialActivation = 0;
       }},
      {"the pass", config.SbpConfig.sbpDuration * kDay,
       [&] { save.SbpStorage->GetData().seasons.front().startedAt = now(); },
       [&] {
         return seconds(game.SbpProvider->dataProvider.GetRemainingTime(*game.SbpProvider->GetData().season));
       },
       [&] { save.SbpStorage->GetData().seasons.front().startedAt = 0; }},
  };
  auto set = [](int64_t date) { engine::TheClock().Simulate(date); };
  for (const Lock& lock : locks) {
    // Zero is no wrong clock: there the wait begins at the right time and its stored time is wiped
    // instead.
    for (const int64_t wrong : {kTenYears, -kTenYears, int64_t(0)}) {
      SCOPED_TRACE(fmt::format("{}, {}", lock.name,
                               wrong > 0   ? "ten years ahead"
                               : wrong < 0 ? "ten years back"
                                           : "no time stored"));
      // Read anew in each round, because the round before ended by moving the clock on twice the
      // length and a day. For the product's wait that is 7200 + 86400 = 93600 seconds, so nothing
      // of the earlier wait reaches into this round.
      const int64_t today = now();
      set(today + wrong);
      lock.begin();
      if (wrong == 0) lock.forget();
      set(today);
      const int64_t left = lock.left();
      // A time stored ten years ahead would, taken as it stands, lock the product for about 3652
      // days; no more than 3605 seconds are allowed.
      EXPECT_LE(left, lock.length + kSlack);
      // With a date in the future the wait must still hold, or the same thing could be had twice
      // in a row. The other two cases may open at once: ten years seem to have passed, or no time
      // is known.
      if (wrong > 0) EXPECT_GT(left, 0) << "it was had a moment ago";
      set(today + left + kSlack);
      EXPECT_EQ(lock.left(), 0);
      set(today + 2 * lock.length + kDay);
    }
  }
}

// A tablet whose battery was empty starts in 1970 or so, until it has found the date.
TEST(WrongClockTest, ADayInThePastEndsNeitherPassNorVote) {
  engine::test::TestEngine running;
  core::StartInMenu();
  core::WaitForMenu(running);
  core::ProviderContainer& game = *core::ProviderContainer::Instance;
  // Compared in ticks and as a pair, so that the equality at the end holds for the pass and the
  // vote at once.
  const auto left = [&] {
    return std::pair(
        game.SbpProvider->dataProvider.GetRemainingTime(*game.SbpProvider->GetData().season).ticks,
        game.VoteProvider->GetRemainingTime("fireworks").ticks);
  };
  game.VoteProvider->CreateRecord("fireworks");
  // A day after the vote began, so part of both times is used up and an earlier clock has to show
  // more left than this.
  const int64_t today = Times::UtcNowDateTimeSeconds() + kDay;
  engine::TheClock().Simulate(today);
  const auto before = left();
  passes::DailyQuestsProvider& quests = game.SbpProvider->dailyQuestsProvider;
  const int questCount = quests.GetQuestsTotalCount();
  // Two days that lie next to each other ten years back, so that the date changes between them,
  // and the first minute of 1970.
  for (const int64_t wrong : {today - kTenYears, today - kTenYears - kDay, int64_t(60)}) {
    engine::TheClock().Simulate(wrong);
    EXPECT_GT(left(), before);
    quests.Dispose();
    quests.Initialize(game.SbpProvider->dataProvider);  // as at a start
    // A start on a wrong day may neither drop the quests nor add new ones.
    EXPECT_EQ(quests.GetQuestsTotalCount(), questCount);
  }
  engine::TheClock().Simulate(today);
  // Back on the right day the times agree to the tick, so the wrong days have left no mark on the
  // stored beginnings.
  EXPECT_EQ(left(), before);
}

}  // namespace
}  // namespace state
