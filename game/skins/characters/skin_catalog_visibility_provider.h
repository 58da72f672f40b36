#pragma once
// What the wardrobe may show, and what the player owns of it.

#include <functional>

#include "game/core/base/forward.h"
#include "game/skins/characters/skin_catalog_data.h"

namespace skins {

class ISkinData;

struct SkinKitState {
  bool IsOwned = false;  // every piece of it
  bool IsVisible = false;
  const ISkinData* FirstMissingElement = nullptr;          // in the kit's order
  const SkinCatalogEntryData* AcquisitionEntry = nullptr;  // says where that comes from,
  SkinAcquisitionSourceType AcquisitionSourceType =
      SkinAcquisitionSourceType::None;  // or how the wardrobe sells it
};

class SkinCatalogVisibilityProvider {
 public:
  // What is on now, or null: the group of a discount offer, and a pass's season.
  using Accessor = std::function<const engine::Asset*()>;
  SkinCatalogVisibilityProvider(const SkinProvider& skinProvider, Accessor offerGroup, Accessor season)
      : _skinProvider(skinProvider), _offerGroup(std::move(offerGroup)), _season(std::move(season)) {}

  bool IsVisible(const SkinCatalogEntryData* entry) const;
  bool IsOwned(const engine::Asset* content) const;  // a piece or a kit
  SkinKitState GetKitState(const SkinKit* kit) const;

 private:
  bool IsSourceAvailable(const SkinAcquisitionSourceData& source) const;

  const SkinProvider& _skinProvider;
  Accessor _offerGroup, _season;
};

}  // namespace skins
