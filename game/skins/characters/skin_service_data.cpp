#include "game/skins/characters/skin_service_data.h"

#include "engine/data/archive.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(skins::SkinElement);
ENGINE_ASSET(skins::SkinKit);
ENGINE_ASSET(skins::SkinServiceData);

namespace skins {

void SkinElement::Fields(engine::Archive& a) {
  a("elementType", elementType)("overrideType", overrideType)("contentRef", contentRef);
}
void SkinKit::Fields(engine::Archive& a) { a("iconRef", iconRef)("item", item)("elements", elements); }
void SkinServiceData::Fields(engine::Archive& a) {
  a("defaultSkins", defaultSkins)("unlockedSkins", unlockedSkins)("allSkins", allSkins)("allKits", allKits)(
      "requiredTypes", requiredTypes);
}

}  // namespace skins
