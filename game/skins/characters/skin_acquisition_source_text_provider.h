#pragma once
// Says where a locked piece comes from. Empty when nothing is known.

#include <string>

#include "game/skins/characters/skin_catalog_data.h"

namespace skins {

struct SkinKitState;

class SkinAcquisitionSourceTextProvider {
 public:
  static std::string GetText(const SkinCatalogEntryData* entry);  // of several sources the likeliest
  static std::string GetText(const SkinKitState& state);
  static std::string GetText(SkinAcquisitionSourceType type, int requiredLevel);
};

}  // namespace skins
