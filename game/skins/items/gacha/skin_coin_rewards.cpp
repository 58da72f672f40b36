#include "game/skins/items/gacha/skin_coin_rewards.h"

#include "game/shop/gifts/gifts_provider.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/skins/items/gacha/skin_gacha_provider.h"
#include "game/skins/items/item_skins_config.h"
#include "game/state/inventory/items.h"

namespace skins {

SkinCoinRewards::SkinCoinRewards(ItemSkinsConfig* config, SkinGachaProvider& gacha,
                                 shop::GiftsProvider& gifts)
    : _config(*config), _gacha(gacha), _gifts(gifts) {
  for (const SkinCoinReward& row : _config.coinRewards) {
    if (row.reward && row.coins > 0) _rewards[row.reward] = &row;
  }
}
SkinCoinRewards::~SkinCoinRewards() = default;

bool SkinCoinRewards::IsActive() const { return _gacha.WantsCoins(); }
state::ItemObject* SkinCoinRewards::CoinItem() const { return _config.coinItem; }
core::IconSource SkinCoinRewards::CoinIcon() const {
  return _config.coinItem ? _config.coinItem->Icon() : core::IconSource();
}

const SkinCoinReward* SkinCoinRewards::TryGetCoins(const engine::Asset* reward) const {
  auto found = _rewards.find(reward);
  return found != _rewards.end() && IsActive() ? found->second : nullptr;
}
int SkinCoinRewards::GetRaceCoins(int place) const {
  const std::vector<int>& coins = _config.raceCoinsByPlace;
  return place >= 1 && place <= int(coins.size()) && IsActive() ? coins[size_t(place - 1)] : 0;
}
void SkinCoinRewards::Grant(int coins, const std::string& source) { _gacha.AddCoins(coins, source); }

const shop::GiftDayItem* SkinCoinRewards::GetDisplayGift(const shop::GiftPickupItem* pickup) {
  if (!pickup) return nullptr;
  // Not built yet: the display gift of a pickup that pays skin coins (none does so far).
  return pickup->gift;
}

bool SkinCoinRewards::TryGrantPickup(const shop::GiftPickupItem* pickup) {
  if (!TryGetCoins(pickup)) return false;
  // Not built yet: see GetDisplayGift.
  return false;
}

state::PurchasableObject* SkinCoinRewards::GetCoinPurchasable(int coins) const {
  for (state::PurchasableObject* purchasable : _config.coinPurchasables) {
    if (purchasable && purchasable->count == coins) return purchasable;
  }
  return nullptr;
}

}  // namespace skins
