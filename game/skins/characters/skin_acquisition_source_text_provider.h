#pragma once
// Says where a locked piece comes from. Empty when nothing is known.

#include <string>

#include "game/skins/characters/skin_catalog_data.h"

namespace skins {

struct SkinKitState;

class SkinAcquisitionSourceTextProvider {
 public:
  static SkinAcquisitionSourceData GetPrimarySource(const SkinCatalogEntryData* entry);  // the likeliest
  static SkinAcquisitionSourceData GetPrimarySource(const SkinKitState& state);
  static std::string GetText(const SkinAcquisitionSourceData& source);
};

}  // namespace skins
