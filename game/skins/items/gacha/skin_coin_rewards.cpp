#include "game/skins/items/gacha/skin_coin_rewards.h"

#include "game/core/start/provider_container.h"
#include "game/shop/gifts/gift_day_item.h"
#include "game/shop/gifts/gifts_provider.h"
#include "game/skins/items/gacha/skin_gacha_provider.h"
#include "game/skins/items/item_skins_config.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/trade.h"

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
  const SkinCoinReward* reward = TryGetCoins(pickup);
  if (!reward) return pickup ? pickup->gift : nullptr;
  std::unique_ptr<shop::GiftDayItem>& gift = _displayGifts[pickup];
  if (gift) return gift.get();
  std::vector<shop::DayContent> contents;
  for (const shop::DayContent& line : pickup->gift->items) {
    if (line.item == pickup->item) contents.push_back(line);
  }
  contents.emplace_back(CoinItem(), reward->coins);
  gift = shop::GiftDayItem::CreateDisplay(pickup->gift->Key(), CoinIcon(), CoinItem()->itemNameID,
                                          reward->coins, std::move(contents));
  return gift.get();
}

// The pickup's own mark and the coins reach the disk together, or its coins would be had again after a kill.
bool SkinCoinRewards::TryGrantPickup(const shop::GiftPickupItem* pickup) {
  const SkinCoinReward* reward = TryGetCoins(pickup);
  if (!reward) return false;
  const shop::GiftDayItem& gift = *GetDisplayGift(pickup);
  state::Trade trade{core::ProviderContainer::Instance->SaveMachine->InventoryStorage};
  for (const shop::DayContent& line : gift.items) {
    state::ItemObject* item = line.AsItem();
    if (item && item != CoinItem()) _gifts.ApplyItem(item, line.count, false);
  }
  Grant(reward->coins, reward->source);
  _gifts.NotifyGiftApplied(gift);
  trade.Done();
  return true;
}

state::PurchasableObject* SkinCoinRewards::GetCoinPurchasable(int coins) const {
  for (state::PurchasableObject* purchasable : _config.coinPurchasables) {
    if (purchasable && purchasable->count == coins) return purchasable;
  }
  return nullptr;
}

}  // namespace skins
