#include "game/skins/characters/skin_catalog_data.h"

#include <algorithm>

#include "engine/data/archive.h"
#include "game/skins/characters/skin_service_data.h"

ENGINE_ASSET(skins::SkinCatalogData);

namespace skins {

void SkinAcquisitionSourceData::Fields(engine::Archive& a) {
  a("type", type)("source", source, engine::MayBeMissing)("requiredLevel", requiredLevel);
}
void SkinCatalogEntryData::Fields(engine::Archive& a) {
  a("content", content)("visibilityPolicy", visibilityPolicy)("acquisitionSources", acquisitionSources);
}
void SkinCatalogData::Fields(engine::Archive& a) {
  a("kitsCategoryIcon", kitsCategoryIcon, engine::MayBeMissing)("kits", kits)("entries", entries);
}

const SkinCatalogEntryData* SkinCatalogData::GetEntry(const engine::Asset* content) const {
  auto found = content ? std::ranges::find(entries, content, &SkinCatalogEntryData::content) : entries.end();
  return found == entries.end() ? nullptr : &*found;
}
bool SkinCatalogData::ContainsKit(const SkinKit* kit) const {
  return kit && std::ranges::find(kits, kit) != kits.end();
}

}  // namespace skins
