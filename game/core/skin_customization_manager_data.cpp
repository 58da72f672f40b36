/*
 * Ties two string keys to the asset's template reference and rotation sensitivity, for whichever
 * archive calls.
 */
#include "game/core/skin_customization_manager_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(core::SkinCustomizationManagerData);

namespace core {

void SkinCustomizationManagerData::Fields(engine::Archive& a) {
  a("skinCustomizer", skinCustomizer)("rotationSensitivity", rotationSensitivity);
}

}  // namespace core
