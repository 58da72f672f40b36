#pragma once
// What stands in the collector's book, what it pays and how it is ordered.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"
#include "game/profile/collections_storage.h"

namespace profile {

// So many steps make an entry, for a whole group or for one thing.
struct CollectionsContentTypeCompletionOverrideData {
  CollectionsContentType Type = CollectionsContentType::Vehicle;
  int MaxProgress = 10;
  void Fields(engine::Archive& a);
};
struct CollectionsItemCompletionOverrideData {
  state::ItemObject* Item = nullptr;  // or a unit
  core::UnitSettings* Unit = nullptr;
  int MaxProgress = 1;
  void Fields(engine::Archive& a);
};
struct CollectionsContentTypeDesignData {
  CollectionsContentType Type = CollectionsContentType::Vehicle;
  core::WordIDs Title = core::kEmptyWord, TipText = core::kEmptyWord;
  std::string Icon;  // of its tab
  void Fields(engine::Archive& a);
};
// Variants that count as one entry, and the units that they are in the street, in the same order.
struct CollectionsItemObjectsChainData {
  std::vector<state::ItemObject*> Items;
  std::vector<core::UnitSettings*> Units;
  void Fields(engine::Archive& a);
};
// Units have no names of their own. Others look like one in the book, and count as him.
struct CollectionsUnitNameData {
  core::UnitSettings* Unit = nullptr;
  core::WordIDs Name = core::kEmptyWord;
  std::vector<core::UnitSettings*> Others;
  void Fields(engine::Archive& a);
};
struct CollectionsTitleData {
  float Progress = 0;  // percent of the book
  core::WordIDs Name = core::kEmptyWord;
  core::SpriteReference Icon;
  void Fields(engine::Archive& a);
};

class CollectionsSettings : public engine::Asset {
 public:
  int ItemTokenReward = 25;              // for an entry of one step
  int MultiProgressItemTokenReward = 5;  // for each step of the others
  std::vector<CollectionsContentTypeCompletionOverrideData> TypeOverrides;
  std::vector<CollectionsItemCompletionOverrideData> Overrides;
  std::vector<CollectionsContentTypeDesignData> Designs;  // in the order in which the groups are shown
  std::vector<state::ItemObject*> IgnoreItems;
  std::vector<core::UnitSettings*> IgnoreUnits;
  std::vector<engine::Asset*> IgnoreSkins;  // kits or elements
  std::vector<CollectionsItemObjectsChainData> ItemObjectsChain;
  std::vector<CollectionsTitleData> Titles;  // the lowest first
  std::vector<core::CharactersCatalog*> CharactersCatalogs;
  std::vector<CollectionsUnitNameData> UnitNames;

  int GetItemTokenReward(int maxProgress) const;
  const CollectionsContentTypeDesignData* TryGetDesign(CollectionsContentType type) const;
  const CollectionsItemObjectsChainData* TryGetItemObjectChain(const state::ItemObject* item) const;
  const core::UnitSettings& PicturedAs(const core::UnitSettings& unit) const;  // mostly himself
  int GetMaxProgress(const state::ItemObject& item, CollectionsContentType type) const;
  int GetMaxProgress(const core::UnitSettings& unit, CollectionsContentType type) const;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;

 private:
  int GetMaxProgress(CollectionsContentType type) const;
};

}  // namespace profile
