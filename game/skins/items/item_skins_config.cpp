#include "game/skins/items/item_skins_config.h"

#include <set>

#include "engine/data/archive.h"
#include "game/core/text/ln.h"
#include "game/skins/items/pattern_tile.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(skins::ItemSkinsConfig);

namespace skins {

std::string ItemSkinPattern::DisplayName() const { return core::Ln::Get(nameId); }
void ItemSkinPattern::Fields(engine::Archive& a) {
  a("id", id)("analyticsId", analyticsId)("nameId", nameId)("rarity", rarity)("texture", texture)("effect",
                                                                                                  effect);
}
std::string ItemSkin::Id() const { return Item->Key() + ':' + Pattern->AnalyticsId(); }

void ItemSkinPoolEntry::Fields(engine::Archive& a) { a("item", item); }
void SkinCoinReward::Fields(engine::Archive& a) {
  a("reward", reward)("coins", coins, engine::AtLeast(0))("source", source);
}
void ItemSkinsConfig::Fields(engine::Archive& a) {
  a("pool", pool)("patterns", patterns)("rules", rules)("firstSpinItem", firstSpinItem)(
      "firstSpinRarity", firstSpinRarity)("enabledByDefault", enabledByDefault)("coinItem", coinItem)(
      "coinRewards", coinRewards)("raceCoinsByPlace", raceCoinsByPlace)("coinPurchasables", coinPurchasables)(
      "autoShowDelay", autoShowDelay)("fightCooldown", fightCooldown)("excludedRendererNames",
                                                                      excludedRendererNames);
  RabbitFields(a);
}

void ItemSkinsConfig::Check(const std::function<void(std::string)>& report) const {
  if (pool.empty()) report("pool: it needs at least one");
  std::set<std::string> ids;
  for (const ItemSkinPattern& pattern : patterns) {
    if (pattern.id.empty()) report("patterns: one has no id");
    if (!ids.insert(pattern.id).second) report("patterns: " + pattern.id + " is there twice");
    if (!pattern.texture) report("patterns: " + pattern.id + " has no texture");
  }
}

const ItemSkinPoolEntry* ItemSkinsConfig::TryGetEntry(const state::ItemObject* item) const {
  for (size_t i = pool.size(); item && i-- > 0;) {
    if (pool[i].item == item) return &pool[i];
  }
  return nullptr;
}

const ItemSkinPattern* ItemSkinsConfig::GetPattern(const std::string& id) const {
  for (const ItemSkinPattern& pattern : patterns) {
    if (pattern.id == id) return &pattern;
  }
  return nullptr;
}

}  // namespace skins
