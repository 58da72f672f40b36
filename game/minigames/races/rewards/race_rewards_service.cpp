/*
 * Checks a finished race, works out a receipt from the settings and the stored records, and then
 * applies it. Complete leads the way: it retries waiting series prizes, has MakeReceipt fill the
 * receipt, checks the sum against the wallet and calls Apply. Apply notes a series prize on the
 * disk first, then writes the record and the money, and delivers the prize last. The delivery
 * reports back through OnSeriesRewardDelivered. While Apply runs, _applying turns away further
 * calls of Complete and RecoverPendingRewards.
 */
#include "game/minigames/races/rewards/race_rewards_service.h"

#include <fmt/format.h>

#include "engine/base/errors.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/minigames/races/races_settings.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/shop/gifts/gifts_provider.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/skins/items/gacha/skin_coin_rewards.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade.h"

namespace minigames {

using core::CrashLogger;

// _storage and _seriesRewards are built from _links, so _links must stay declared before them. The
// callback holds this, so the service must stay at its address.
RaceRewardsService::RaceRewardsService(const RaceRewardsSettings& settings, Links links)
    : _settings(settings),
      _links(std::move(links)),
      _storage(*_links.saveMachine.RacesStorage),
      _seriesRewards(_storage, *_links.saveMachine.InventoryStorage, _links.inventory,
                     [this](const auto& operation) { OnSeriesRewardDelivered(operation); }) {}

const RaceTrackRecord* RaceRewardsService::GetRecord(const RaceTrackData& track) const {
  return Progress().GetRecord(track.id);
}

int RaceRewardsService::BestStars(const RaceTrackData& track) const {
  const RaceTrackRecord* record = GetRecord(track);
  return record ? record->BestStars : 0;
}

// Walks the tracks in order and remembers the one just passed, so only the direct predecessor
// counts. With 3, 0 and 0 stars the first two tracks are open and the third is locked. A track
// outside the meeting is locked.
bool RaceRewardsService::IsTrackUnlocked(const RaceMeetingData* meeting, const RaceTrackData* track) const {
  if (!meeting) return false;
  const RaceTrackData* before = nullptr;
  for (const NumberedRaceTrack& entry : meeting->GetOrderedTracks()) {
    if (entry.Track == track) return !before || BestStars(*before) > 0;
    before = entry.Track;
  }
  return false;
}

RaceSeriesPrizeProgress RaceRewardsService::CountSeriesProgress(const RaceMeetingData& meeting,
                                                                const RaceTrackData* finished,
                                                                int stars) const {
  RaceSeriesPrizeProgress series{.Reward = meeting.SeriesReward.Reward,
                                 .PreviouslyGranted = _seriesRewards.IsGranted(meeting.SeriesId())};
  std::set<int> counted;
  for (auto [number, track] : meeting.GetOrderedTracks()) {
    // A track listed twice in the meeting counts once, in both the earned and the total stars.
    if (!counted.insert(track->id).second) continue;
    // The race just finished is not in the records yet, so its stars are passed in and the better
    // value counts. If MaxStars is 3, records of 3 and 1 with a new 3 on the second track give 6
    // of 6.
    int best = std::max(BestStars(*track), finished && finished->id == track->id ? stars : 0);
    series.EarnedStars += std::min(best, RaceRewardsSettings::MaxStars);
    series.TotalStars += RaceRewardsSettings::MaxStars;
  }
  return series;
}

RaceRewardPreview RaceRewardsService::GetPreview(const RaceMeetingData& meeting,
                                                 const RaceTrackData& track) const {
  const RaceTrackRecord* record = GetRecord(track);
  const RaceSeriesPrizeProgress series = CountSeriesProgress(meeting, nullptr, 0);
  // The money shown is for first place, without the bonus for a first victory.
  return {.WinMoney = _settings.GetFinishReward(_settings.GetBaseReward(track), 1),
          .BestStars = BestStars(track),
          .BestTime = record ? record->BestTime : 0,
          .SeriesStars = series.EarnedStars,
          .TotalSeriesStars = series.TotalStars,
          .SeriesRewardGranted = series.PreviouslyGranted,
          .SeriesReward = series.Reward};
}

std::optional<RaceRewardReceipt> RaceRewardsService::Complete(const RaceMeetingData& meeting,
                                                              const RaceResult& result) {
  // Apply calls onRewardApplied, and a listener there could come back here; it gets no receipt.
  if (_applying) return std::nullopt;
  const bool isOfMeeting =
      result.Track && std::ranges::count(meeting.Tracks, result.Track, &NumberedRaceTrack::Track) > 0;
  // The finite test is needed besides the sign test, since NaN < 0 is false. Position 4 of 3
  // participants is refused too.
  if (!isOfMeeting || result.Position < 1 || result.Position > result.Participants ||
      !std::isfinite(result.Time) || result.Time < 0) {
    CrashLogger::LogError("Race reward cannot be issued for an invalid race result.");
    return std::nullopt;
  }
  // Must come before the receipt: a delivery can change which series are granted or pending and
  // how much money is held, and all of these are read below.
  RecoverPendingRewards();

  RaceRewardReceipt receipt = MakeReceipt(meeting, result);
  // Summed in 64 bits, as the int sum could overflow. With 2147483000 held, a reward of 1000 gives
  // 2147484000, above 2147483647, and is refused before this race is recorded or paid.
  const int64_t total = int64_t(receipt.FinishMoney) + receipt.FirstVictoryBonus + receipt.SeriesMoney;
  if (total + std::max(_links.inventory.GetMoneyAmount(), 0) > INT32_MAX) {
    CrashLogger::LogError("Race reward exceeds the supported wallet amount.");
    return std::nullopt;
  }
  // Clears the flag on every way out of the scope, an exception included; otherwise no later race
  // could be rewarded.
  struct Applying {
    bool& flag;
    ~Applying() { flag = false; }
  } applying{_applying = true};
  Apply(meeting.SeriesId(), receipt);
  return receipt;
}

RaceRewardReceipt RaceRewardsService::MakeReceipt(const RaceMeetingData& meeting,
                                                  const RaceResult& result) const {
  const int base = _settings.GetBaseReward(*result.Track);
  const RaceTrackRecord* record = GetRecord(*result.Track);
  RaceRewardReceipt receipt;
  receipt.Result = result;
  receipt.Stars = _settings.GetStars(result.Position);
  receipt.FinishMoney = _settings.GetFinishReward(base, result.Position);
  // A stored time of 0 or less means none yet. An equal time is no new record.
  receipt.IsNewRecord = !record || record->BestTime <= 0 || result.Time < record->BestTime;
  // WriteRecord sets FirstVictoryRewarded with the first win, so the bonus is paid once for a
  // track.
  if (result.Position == 1 && !(record && record->FirstVictoryRewarded))
    receipt.FirstVictoryBonus = _settings.GetFirstVictoryBonus(base);

  const auto& series = receipt.SeriesProgress = CountSeriesProgress(meeting, result.Track, receipt.Stars);
  // Without the test for a total above zero, a meeting with no tracks would match as 0 of 0 and
  // earn its prize.
  if (series.TotalStars > 0 && series.EarnedStars == series.TotalStars && !series.PreviouslyGranted)
    ChooseSeriesReward(meeting, receipt);
  return receipt;
}

void RaceRewardsService::ChooseSeriesReward(const RaceMeetingData& meeting,
                                            RaceRewardReceipt& receipt) const {
  const shop::GiftDayItem* gift = meeting.SeriesReward.Reward;
  bool isSound = IsConfigured(gift, false);
  // An owned prize is replaced by the compensation, which must consist of the money item alone.
  if (isSound && _links.gifts.IsOwned(gift)) {
    gift = meeting.SeriesReward.DuplicateCompensation;
    isSound = IsConfigured(gift, true);
    receipt.IsSeriesRewardCompensation = true;
  }
  // A prize that is badly configured, or already waiting from an earlier race, brings no money
  // into this receipt. A badly configured one is not queued either; the next race that finds all
  // stars earned chooses again.
  receipt.SeriesRewardPending = !isSound || _seriesRewards.HasPending(meeting.SeriesId());
  if (receipt.SeriesRewardPending) return;
  receipt.SeriesReward = gift;
  // The cast cannot lose anything: IsConfigured has refused values above INT32_MAX.
  receipt.SeriesMoney = int(gift->GetMoneyValue());
  receipt.SeriesRewardGranted = true;
}

bool RaceRewardsService::IsConfigured(const shop::GiftDayItem* gift, bool moneyOnly) const {
  if (!gift || gift->items.empty()) return false;
  for (const shop::DayContent& content : gift->items) {
    if (!content.item || content.count < 1) return false;
    const state::ItemObject* item = content.AsItem();
    // The item must be the same object the catalogue returns for its id, because the delivery
    // stores only the id and looks the item up again.
    if (!item || _links.inventory.Settings().GetById(item->id) != item) {
      const engine::Asset& unknown = *content.item;
      CrashLogger::LogError(
          "Race gift " + gift->Key() + " contains an unsupported reward: " + unknown.Key() + " (" +
          engine::TypeNameOf(typeid(unknown)) +
          "). Only ItemObject rewards registered in the inventory catalogue are supported.");
      return false;
    }
    if (moneyOnly && item != _links.inventory.GetMoneyItem()) return false;
  }
  return gift->GetMoneyValue() <= INT32_MAX;
}

void RaceRewardsService::Apply(int seriesId, RaceRewardReceipt& receipt) {
  // SeriesMoney is cleared so that TotalMoney does not count what has not been delivered.
  auto postpone = [&] {
    receipt.SeriesRewardGranted = false, receipt.SeriesRewardPending = true;
    receipt.SeriesMoney = 0;
  };
  // The note goes to the disk before the race is recorded, so that a stop in between leaves
  // something for RecoverPendingRewards to deliver. If queuing or saving fails, the receipt turns
  // to pending and the delivery at the end is skipped.
  if (const shop::GiftDayItem* prize = receipt.SeriesReward) {
    bool queued = _seriesRewards.Queue(seriesId, prize, receipt.Result.Track->Transport(),
                                       prize->items.front().AsItem()->id);
    if (!queued || !RaceRewardsPersistence::TryFlush(_storage)) postpone();
  }
  {
    // The braces end the trade before TryDeliver, which does its own saving.
    const state::Trade trade;  // the record of the race and what it pays
    WriteRecord(receipt);
    _links.paycheck.AddMiniGameReward(core::MiniGameType::Races, {.SoftAmount = receipt.FinishMoney,
                                                                  .SoftBonus = receipt.FirstVictoryBonus});
    if (_links.skinCoins) {
      // Filled in before the listener below is called, so that it sees the coins in the receipt.
      receipt.SkinCoins = _links.skinCoins->GetRaceCoins(receipt.Result.Position);
      _links.skinCoins->Grant(receipt.SkinCoins, skins::SkinCoinRewards::SourceRace);
    }
    _links.onRewardApplied(receipt);
    _links.saveMachine.SilentSave();
  }
  if (receipt.SeriesRewardGranted && !_seriesRewards.TryDeliver(seriesId)) postpone();
}

void RaceRewardsService::WriteRecord(const RaceRewardReceipt& receipt) {
  const RaceResult& result = receipt.Result;
  RaceTrackRecord& record = Progress().GetOrCreateRecord(result.Track->id);
  record.FirstVictoryRewarded |= result.Position == 1;
  record.BestStars = std::max(record.BestStars, receipt.Stars);
  // 0 means no finish yet. A lower position is better: after a 3, a 2 replaces it and a 4 does
  // not.
  if (record.BestPosition == 0 || result.Position < record.BestPosition)
    record.BestPosition = result.Position;
  // Uses the answer MakeReceipt found against the old record; it cannot be worked out again once
  // BestTime is overwritten.
  if (receipt.IsNewRecord) record.BestTime = result.Time;
}

void RaceRewardsService::RecoverPendingRewards() {
  if (!_applying) _seriesRewards.RecoverPending();
}

// The stored operation has only ids and amounts, so the gift is put together again from the
// catalogue for the notice.
void RaceRewardsService::OnSeriesRewardDelivered(const RaceSeriesRewardOperation& operation) {
  engine::Guard("Race series reward", [&] {
    std::vector<shop::DayContent> prizes;
    for (auto [id, amount] : operation.Items) {
      state::ItemObject* item = _links.inventory.Settings().GetById(id);
      if (!item) {
        // Leaves only the lambda: the gift notice is dropped, but onSeriesDelivered below is still
        // called.
        return CrashLogger::LogError(
            fmt::format("Race series {0} delivered reward item {1} is unavailable for notification.",
                        operation.SeriesId, id));
      }
      prizes.push_back({item, amount});
    }
    const auto gift = shop::GiftDayItem::Create(operation.GiftName, std::move(prizes));  // it has been paid
    _links.gifts.NotifyGiftApplied(*gift);
  });
  _links.onSeriesDelivered(operation);
}

}  // namespace minigames
