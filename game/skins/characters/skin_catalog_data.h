#pragma once
// The wardrobe's catalogue: which outfits it offers, when it shows a piece, and where one that is locked comes from. What
// stands in it is never sold by the wardrobe itself.

#include <functional>
#include <vector>

#include "engine/content/asset.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"

namespace skins {

ENGINE_ENUM(SkinVisibilityPolicy, Always, OnlyWhenOwned, OnlyWhenSourceAvailableOrOwned, Hidden);
ENGINE_ENUM(SkinAcquisitionSourceType, None, SoftShop, TokenShop, RewardedAdvert, CityChest, DailyReward,
            ProfileLevel, Activity, LimitedOffer, BattlePass, Shop, Rampage, Invasion);

struct SkinAcquisitionSourceData {
  SkinAcquisitionSourceType type = SkinAcquisitionSourceType::None;
  engine::Asset* source = nullptr;  // the season of a BattlePass, the group of a LimitedOffer; null: any
  int requiredLevel = 0;            // of a ProfileLevel
  void Fields(engine::Archive& a);
};

struct SkinCatalogEntryData {
  engine::Asset* content = nullptr;  // a SkinElement or a SkinKit
  SkinVisibilityPolicy visibilityPolicy = SkinVisibilityPolicy::Always;
  std::vector<SkinAcquisitionSourceData> acquisitionSources;
  void Fields(engine::Archive& a);
};

class SkinCatalogData : public engine::Asset {
 public:
  core::SpriteReference kitsCategoryIcon;  // empty: the outfits have no page of their own
  std::vector<SkinKit*> kits;
  std::vector<SkinCatalogEntryData> entries;

  const SkinCatalogEntryData* GetEntry(const engine::Asset* content) const;  // the first, or null
  bool ContainsKit(const SkinKit* kit) const;
  void Fields(engine::Archive& a) override;
};

}  // namespace skins
