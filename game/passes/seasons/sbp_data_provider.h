#pragma once

#include "game/passes/seasons/pass_data_provider.h"
#include "game/state/storage/storage.h"

namespace passes {

struct SbpStorage;

// The starter pass's one season: it begins with a level of his profile and runs for some days. Levels can be bought too,
// and what is his already is replaced by another reward.
class SbpDataProvider : public PassDataProvider {
 public:
  SbpDataProvider(const Links& links, state::Storage<SbpStorage>& storage, const SbpServiceData& data,
                  profile::ProfileLevelingProvider& levels, skins::SkinCoinRewards& skinCoins);
  void Initialize() { TryUnlock(); }

  const SbpServiceData& GetData() const { return _data; }
  const SbpSeasonData* GetActiveSeason() const override;
  core::TimeSpan GetRemainingTime(const SbpSeasonData& season) const override;
  const shop::GiftPickupItem* GetLevelRegularData(const SbpLevelData& level) const override;
  const shop::GiftPickupItem* GetLevelPremiumData(const SbpLevelData& level) const override;
  const shop::GiftDayItem* GetRewardGift(const shop::GiftPickupItem& reward) const override;

  void NoteOffer() override;

  bool HasDiscount() const override;
  bool CanBuyLevels() const;
  // Those after his level, at most so many.
  std::vector<const SbpLevelData*> GetNextLevels(int count) const;

 private:
  PassProgress* FindProgress(const SbpSeasonData& season) const override;
  PassProgress& StartProgress(const SbpSeasonData& season) override;
  void Grant(const shop::GiftPickupItem& reward) override;
  void TryUnlock();
  void IncrementLevels(int amount);
  bool IsThingOwned(const shop::GiftPickupItem& reward) const;

  state::Storage<SbpStorage>& _storage;
  const SbpServiceData& _data;
  const profile::ProfileLevelingProvider& _levels;
  skins::SkinCoinRewards& _skinCoins;
};

}  // namespace passes
