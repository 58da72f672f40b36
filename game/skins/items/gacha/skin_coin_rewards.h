#pragma once
// Where skin coins come from. All of them go through here, and nobody gets more than he can still spend.

#include <memory>
#include <string>
#include <unordered_map>

#include "game/core/assets/icon_source.h"
#include "game/core/base/forward.h"

namespace shop {
class GiftDayItem;
class GiftPickupItem;
}  // namespace shop

namespace skins {

struct SkinCoinReward;

class SkinCoinRewards {
 public:
  // As reports know them.
  static constexpr const char* SourceChest = "chest";
  static constexpr const char* SourceTrophyRoad = "trophy_road";
  static constexpr const char* SourceSbpFree = "sbp_free";
  static constexpr const char* SourceSbpPaid = "sbp_paid";
  static constexpr const char* SourceRace = "race";
  static constexpr const char* SourceRabbit = "rabbit";

  SkinCoinRewards(ItemSkinsConfig* config, SkinGachaProvider& gacha, shop::GiftsProvider& gifts);
  ~SkinCoinRewards();

  bool IsActive() const;  // coins are wanted
  state::ItemObject* CoinItem() const;
  core::IconSource CoinIcon() const;
  // What this reward pays, a GiftPickupItem or a profile level's; null when it pays no coins, or none are wanted.
  const SkinCoinReward* TryGetCoins(const engine::Asset* reward) const;
  int GetRaceCoins(int place) const;  // 1: the winner
  void Grant(int coins, const std::string& source);

  // What a pickup shows: its own gift, or its own item with the coins.
  const shop::GiftDayItem* GetDisplayGift(const shop::GiftPickupItem* pickup);
  // Gives that. False when it pays no coins now: then its own gift is due.
  bool TryGrantPickup(const shop::GiftPickupItem* pickup);
  // Names a reward of so many coins; null when nothing does.
  state::PurchasableObject* GetCoinPurchasable(int coins) const;

 private:
  const ItemSkinsConfig& _config;
  SkinGachaProvider& _gacha;
  shop::GiftsProvider& _gifts;
  std::unordered_map<const engine::Asset*, const SkinCoinReward*> _rewards;
  std::unordered_map<const shop::GiftPickupItem*, std::unique_ptr<shop::GiftDayItem>> _displayGifts;
};

}  // namespace skins
