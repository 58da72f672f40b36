#pragma once
// Turns a finished race into stars, money and at last the series prize, and answers the menu's questions about them.

#include <optional>

#include "game/minigames/races/rewards/race_result.h"
#include "game/minigames/races/rewards/race_series_rewards_delivery.h"

namespace scene {
class PaycheckHandler;
}  // namespace scene

namespace minigames {

class RaceMeetingData;
struct RaceRewardsSettings;

class RaceRewardsService {
 public:
  struct Links {
    state::SaveMachine& saveMachine;
    state::InventoryMachine& inventory;
    scene::PaycheckHandler& paycheck;
    shop::GiftsProvider& gifts;
    skins::SkinCoinRewards* skinCoins;  // may be null
    std::function<void(const RaceRewardReceipt&)> onRewardApplied;
    RaceSeriesRewardsDelivery::OnDelivered onSeriesDelivered;
  };

  RaceRewardsService(const RaceRewardsSettings& settings, Links links);

  RacesStorage& Progress() const { return _storage.GetData(); }
  const RaceTrackRecord* GetRecord(const RaceTrackData& track) const;  // null until he has finished it
  // The first always is; each further one once he has a star on the one before.
  bool IsTrackUnlocked(const RaceMeetingData* meeting, const RaceTrackData* track) const;
  RaceRewardPreview GetPreview(const RaceMeetingData& meeting, const RaceTrackData& track) const;

  // None, and nothing is paid or stored, when it cannot be done.
  std::optional<RaceRewardReceipt> Complete(const RaceMeetingData& meeting, const RaceResult& result);
  void RecoverPendingRewards();

 private:
  int BestStars(const RaceTrackData& track) const;
  RaceSeriesPrizeProgress CountSeriesProgress(const RaceMeetingData& meeting, const RaceTrackData* finished,
                                              int stars) const;
  RaceRewardReceipt MakeReceipt(const RaceMeetingData& meeting, const RaceResult& result) const;
  void ChooseSeriesReward(const RaceMeetingData& meeting, RaceRewardReceipt& receipt) const;
  bool IsConfigured(const shop::GiftDayItem* gift, bool moneyOnly) const;
  void Apply(int seriesId, RaceRewardReceipt& receipt);
  void WriteRecord(const RaceRewardReceipt& receipt);
  void OnSeriesRewardDelivered(const RaceSeriesRewardOperation& operation);

  const RaceRewardsSettings& _settings;
  const Links _links;
  state::Storage<RacesStorage>& _storage;
  RaceSeriesRewardsDelivery _seriesRewards;
  bool _applying = false;
};

}  // namespace minigames
