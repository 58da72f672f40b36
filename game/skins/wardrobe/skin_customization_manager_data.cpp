/*
 * Registers the wardrobe's settings as an asset type and names its two fields to the archive.
 */
#include "game/skins/wardrobe/skin_customization_manager_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(skins::SkinCustomizationManagerData);

namespace skins {

void SkinCustomizationManagerData::Fields(engine::Archive& a) {
  a("skinCustomizer", skinCustomizer)("rotationSensitivity", rotationSensitivity);
}

}  // namespace skins
