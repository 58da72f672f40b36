#pragma once
// The character skins: which there are, which the player owns, how they go together, and where each comes from.

#include <string>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/skins/characters/skin_catalog_visibility_provider.h"
#include "game/skins/characters/skin_database.h"
#include "game/skins/characters/skin_storage.h"
#include "game/skins/wardrobe/category_data_provider.h"
#include "game/state/storage/storage.h"

namespace skins {

class SkinConfiguration;

class SkinProvider : public engine::Tracked {
 public:
  using Ids = std::vector<std::string>;
  SkinProvider(state::Storage<SkinStorage>& storage, SkinServiceData* data);

  engine::Event<const std::string&> OnSkinAddedEvent;  // also when it was owned before

  // What brings clothes for a while: the sale that runs, and the season of a pass; null without one.
  std::function<const engine::Asset*()> activeOffer, activeSeason;

  const SkinDatabase& GetSkinsProvider() const { return _database; }
  const SkinDatabase& GetDefaultUnlockedSkins() const { return _defaultUnlockedSkins; }
  const SkinDatabase& GetDefaultSelectedSkins() const { return _defaultSelectedSkins; }

  // These change the record; whoever calls them writes it.
  void AddSkin(const std::string& id);
  void RemoveSkin(const std::string& id);
  bool IsUnlocked(const std::string& id) const;
  const Ids& GetSkins() const;
  RewardSkinsDict& GetRewardSkins();  // the adverts that were watched towards each
  void SaveStorage() { _storage.Flush(); }

  // The worn list with this skin put on; as it was when the skin is unknown.
  Ids CreateSkin(const Ids& worn, const std::string& id) const;
  Ids CreateSkin(Ids worn, const Ids& added) const;
  // The worn list without what is not owned or unknown, and with the defaults where it would leave the
  // character bare.
  Ids FilterSkin(const Ids& worn) const;

  Ids SerializeConfiguration(const SkinConfiguration& configuration) const;
  void DeserializeConfiguration(SkinConfiguration& configuration, const Ids& worn);
  // Puts them on one after another; unknown ones are left out.
  engine::Task<> Attach(SkinConfiguration& configuration, const Ids& ids);
  // Any element, also one that the player cannot own.
  void Attach(SkinConfiguration& configuration, const ISkinData& element);

  // For the wardrobe. `content` is a SkinElement or a SkinKit.
  const SkinCatalogEntryData* GetCatalogEntry(
      const engine::Asset* content) const;  // null: it may be sold here
  bool IsCatalogEntryVisible(const SkinCatalogEntryData* entry) const { return _visibility.IsVisible(entry); }
  bool IsOwned(const engine::Asset* content) const { return _visibility.IsOwned(content); }
  SkinKitState GetKitState(const SkinKit* kit) const { return _visibility.GetKitState(kit); }
  bool TryGetShopSource(const engine::Asset* content, SkinAcquisitionSourceType& source) const;
  std::vector<CategoryDataProvider> GetCategories() const;

 private:
  state::Storage<SkinStorage>& _storage;
  const SkinServiceData& _data;
  SkinDatabase _database, _defaultUnlockedSkins, _defaultSelectedSkins;
  SkinCatalogVisibilityProvider _visibility;
};

}  // namespace skins
