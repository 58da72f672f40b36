#pragma once
// What the game has for the book, and what stands behind an entry of it.

#include <string>
#include <vector>

#include "game/core/assets/icon_source.h"
#include "game/profile/collections/collections_settings.h"

namespace profile {

class CollectionsCatalogue {
 public:
  using Entry = CollectionsContentItemData;

  struct Links {
    const CollectionsSettings& settings;
    const state::InventorySettings& items;
    const minigames::RampageSettings* rampage;
    const minigames::InvasionsSettings* invasions;
    const state::InventoryMapperProvider& mapper;
    const skins::SkinServiceData& skins;
  };
  explicit CollectionsCatalogue(const Links& links) : _links(links) {}

  static bool IsItemObjectType(CollectionsContentType type);
  // New entries for all that can be collected, group after group.
  std::vector<Entry> AllContent() const;

  // Null when the game doesn't have it any more.
  state::ItemObject* GetItemObject(const Entry& entry) const;
  core::UnitSettings* GetUnitSettings(const Entry& entry) const;
  std::vector<const engine::Asset*> GetSkinElements(const Entry& entry) const;
  std::string GetTitle(const Entry& entry) const;
  core::IconSource GetIcon(const Entry& entry) const;
  std::string NameOf(const core::UnitSettings& unit) const;  // as entries have it
  // The item that this unit stands for in a chain, or null.
  state::ItemObject* TryBridgeUnitToItem(const core::UnitSettings& unit) const;

 private:
  std::vector<core::UnitSettings*> UnitsOf(CollectionsContentType type) const;
  void AddItems(CollectionsContentType type, std::vector<Entry>& all) const;
  void AddUnits(CollectionsContentType type, std::vector<Entry>& all) const;
  void AddSkins(std::vector<Entry>& all) const;

  Links _links;
};

}  // namespace profile
