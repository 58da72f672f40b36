#pragma once
// Which weapons and vehicles can wear skins, which patterns there are, and where skin coins come from.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"
#include "game/skins/items/gacha/skin_gacha_rules.h"
#include "game/skins/items/item_skin.h"
#include "game/skins/items/rabbit/rabbit_settings.h"

namespace skins {

struct ItemSkinPoolEntry {
  state::ItemObject* item = nullptr;
  void Fields(engine::Archive& a);
};

// Something that pays skin coins when it is taken: a GiftPickupItem or a profile level's reward.
struct SkinCoinReward {
  engine::Asset* reward = nullptr;
  int coins = 0;
  std::string source;  // as reports know it: see SkinCoinRewards
  void Fields(engine::Archive& a);
};

class ItemSkinsConfig : public engine::Asset, public RabbitSettings {
 public:
  std::vector<ItemSkinPoolEntry> pool;
  std::vector<ItemSkinPattern> patterns;
  SkinGachaRules rules;
  state::ItemObject* firstSpinItem = nullptr;  // the very first spin gives a skin for this,
  ItemSkinRarity firstSpinRarity = ItemSkinRarity::Epic;
  bool enabledByDefault = true;
  state::ItemObject* coinItem = nullptr;  // the coin's picture and name
  std::vector<SkinCoinReward> coinRewards;
  std::vector<int> raceCoinsByPlace{3, 2, 1};  // the winner's first
  std::vector<state::PurchasableObject*> coinPurchasables;
  float autoShowDelay = 180;  // seconds of calm until the skin machine opens by itself
  float fightCooldown = 5;    // seconds since the last shot or wound until it may
  // Parts of models that never wear a pattern: words in the names of their nodes, in small letters.
  std::vector<std::string> excludedRendererNames;

  const ItemSkinPoolEntry* TryGetEntry(const state::ItemObject* item) const;  // the last one with it, or null
  const ItemSkinPattern* GetPattern(const std::string& id) const;  // the first one with it, or null

  void Check(const std::function<void(std::string)>& report) const override;
  void Fields(engine::Archive& a) override;
};

}  // namespace skins
