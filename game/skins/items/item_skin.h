#pragma once
// A skin of a weapon or a vehicle: the item together with a pattern. Every pattern fits every item of the pool.

#include <string>

#include "engine/data/enum.h"
#include "game/core/base/forward.h"

namespace skins {

class PatternTile;

ENGINE_ENUM(ItemSkinRarity, Common, Rare, Epic, Legendary);
ENGINE_ENUM(ItemSkinEffect, Flat, Shine, Animated);

inline constexpr int kItemSkinRarities = 4;

struct ItemSkinPattern {
  std::string id;           // saves know it by this
  std::string analyticsId;  // empty: the id
  core::WordIDs nameId = core::kEmptyWord;
  ItemSkinRarity rarity = ItemSkinRarity::Common;
  PatternTile* texture = nullptr;  // null: it is never worn
  ItemSkinEffect effect = ItemSkinEffect::Flat;

  const std::string& Id() const { return id; }
  const std::string& AnalyticsId() const { return analyticsId.empty() ? id : analyticsId; }
  std::string DisplayName() const;
  void Fields(engine::Archive& a);
};

struct ItemSkin {
  state::ItemObject* Item = nullptr;
  const ItemSkinPattern* Pattern = nullptr;

  bool IsValid() const { return Item && Pattern; }
  ItemSkinRarity Rarity() const { return Pattern->rarity; }
  std::string Id() const;  // as reports know it
  bool operator==(const ItemSkin&) const = default;
};

}  // namespace skins
