#include "game/passes/seasons/sbp_data_provider.h"

#include <algorithm>

#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/time/deadline.h"
#include "game/core/time/registration_provider.h"
#include "game/core/time/times.h"
#include "game/passes/pass_service_data.h"
#include "game/passes/seasons/sbp_storage.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/skins/items/gacha/skin_coin_rewards.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"

namespace passes {

using core::Times;
using shop::GiftPickupItem;
using Self = SbpDataProvider;

Self::SbpDataProvider(const Links& links, state::Storage<SbpStorage>& storage, const SbpServiceData& data,
                      profile::ProfileLevelingProvider& levels, skins::SkinCoinRewards& skinCoins)
    : PassDataProvider(links), _storage(storage), _data(data), _levels(levels), _skinCoins(skinCoins) {
  Listening().Add(levels.OnLeveledEvent, this, &Self::TryUnlock);
  Listening().Add(links.events.OnBattlePassLevelPurchaseEvent, this, &Self::IncrementLevels);
}

// --- the season --------------------------------------------------------------------------------------------------

void Self::TryUnlock() {
  if (!_data.season || _storage.GetData().TryGetSeason(_data.season->id) ||
      _levels.GetLevel() < _data.unlocksAtProfileLevel)
    return;
  SbpSeasonStorage& season = _storage.GetData().seasons.emplace_back();
  season.id = _data.season->id;
  season.startedAt = Times::UtcNowDateTimeSeconds();
  _storage.Flush();
  OnSeasonUnlockedEvent();
}

core::TimeSpan Self::GetRemainingTime(const SbpSeasonData& season) const {
  SbpSeasonStorage* record = _storage.GetData().TryGetSeason(season.id);
  if (!record) return {};
  const int64_t now = Times::UtcNowDateTimeSeconds();
  const bool isUnknown = record->startedAt < 1;
  if (isUnknown) record->startedAt = now;
  if (core::MendStart(record->startedAt, record->startAhead, now) || isUnknown) _storage.RequestFlush();
  const int days = core::ConfigProvider::Config->SbpConfig.sbpDuration;
  return core::TimeSpan::FromSeconds(record->startedAt + Times::DaysToSeconds(days) - now);
}

const SbpSeasonData* Self::GetActiveSeason() const {
  const bool isActive = _data.season && _storage.GetData().TryGetSeason(_data.season->id) &&
                        GetRemainingTime(*_data.season) >= core::TimeSpan();
  return isActive ? _data.season : nullptr;
}

void Self::NoteOffer() {
  _storage.GetData().lastOfferDay = Services().registration.GetDay();
  _storage.Flush();
}

PassProgress* Self::FindProgress(const SbpSeasonData& season) const {
  return _storage.GetData().TryGetSeason(season.id);
}
PassProgress& Self::StartProgress(const SbpSeasonData& season) { return *FindProgress(season); }

// --- bought levels -----------------------------------------------------------------------------------------------

bool Self::HasDiscount() const {
  auto isReduced = [](const shop::ProductItemData* product) { return product && product->discount >= 1; };
  return isReduced(_data.purchaseLevelsAll) || std::ranges::any_of(_data.purchaseLevelsSeparate, isReduced);
}

bool Self::CanBuyLevels() const {
  const SbpSeasonData* season = GetActiveSeason();
  return season && !IsFinished(*season);
}

void Self::IncrementLevels(int amount) {
  if (!CanBuyLevels()) return;
  const SbpSeasonData& season = *GetActiveSeason();
  PassProgress& progress = StartProgress(season);
  const int before = progress.level;
  progress.level = std::min(before + amount, season.LastLevel());
  if (progress.level == season.LastLevel()) progress.xp = 0;
  _storage.RequestFlush();
  OnXpChangedEvent({.IsUpgrade = true, .IsPurchase = true, .Level = progress.level, .PreviousLevel = before});
}

std::vector<const SbpLevelData*> Self::GetNextLevels(int count) const {
  std::vector<const SbpLevelData*> next;
  const SbpSeasonData* season = GetActiveSeason();
  if (!season) return next;
  const int from = GetCurrentLevelNum(*season) + 1;
  for (int i = from; i <= std::min(from + count - 1, season->LastLevel()); ++i)
    next.push_back(&season->Level(i));
  return next;
}

// --- rewards -----------------------------------------------------------------------------------------------------

// Not while it is only lent.
bool Self::IsThingOwned(const GiftPickupItem& reward) const {
  const std::vector<shop::DayContent>& lines = reward.gift->items;
  const state::ItemObject* thing = lines.size() > 1 ? lines[1].AsItem() : nullptr;
  return thing && !thing->IsConsumable() && Services().inventory.HasPersistentItem(thing);
}

const GiftPickupItem* Self::GetLevelRegularData(const SbpLevelData& level) const {
  const GiftPickupItem* other = level.regularRewardAlt;
  if (!level.regularReward) return nullptr;
  const bool isReplaced =
      (other && Services().inventory.HasAnyItem(other->item)) || IsThingOwned(*level.regularReward);
  return isReplaced ? other : level.regularReward;
}

// What he has taken stays in view.
const GiftPickupItem* Self::GetLevelPremiumData(const SbpLevelData& level) const {
  const GiftPickupItem* other = level.premiumRewardAlt;
  if (other && Services().inventory.HasAnyItem(other->item)) return other;
  const bool isReplaced = level.premiumReward && IsThingOwned(*level.premiumReward) &&
                          !Services().inventory.HasAnyItem(level.premiumReward->item);
  return isReplaced ? other : level.premiumReward;
}

const shop::GiftDayItem* Self::GetRewardGift(const GiftPickupItem& reward) const {
  return _skinCoins.GetDisplayGift(&reward);
}
void Self::Grant(const GiftPickupItem& reward) {
  if (!_skinCoins.TryGrantPickup(&reward)) PassDataProvider::Grant(reward);
}

}  // namespace passes
