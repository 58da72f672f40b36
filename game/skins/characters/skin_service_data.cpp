#include "game/skins/characters/skin_service_data.h"

#include "engine/data/archive.h"
#include "game/skins/characters/skin_catalog_data.h"
#include "game/skins/wardrobe/category_data.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(skins::SkinElement);
ENGINE_ASSET(skins::SkinKit);
ENGINE_ASSET(skins::SkinServiceData);

namespace skins {

void SkinElement::Fields(engine::Archive& a) { a("elementType", elementType)("overrideType", overrideType); }
void SkinKit::Fields(engine::Archive& a) {
  a("iconRef", iconRef, engine::MayBeMissing)("item", item, engine::MayBeMissing)("elements", elements);
}
core::IconSource SkinKit::Icon() const {
  return core::IconSource(iconRef).Or(item ? item->Icon() : core::IconSource());
}
void SkinServiceData::Fields(engine::Archive& a) {
  a("defaultSkins", defaultSkins)("unlockedSkins", unlockedSkins)("allSkins", allSkins)("allKits", allKits)(
      "requiredTypes", requiredTypes)("catalog", catalog, engine::MayBeMissing)("shopCategories",
                                                                                shopCategories);
}

}  // namespace skins
