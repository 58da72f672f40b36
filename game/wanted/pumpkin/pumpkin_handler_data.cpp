/*
 * Registers the pumpkin settings as an asset and names their fields for the archive; the names are
 * keys, so stored data depends on them.
 */
#include "game/wanted/pumpkin/pumpkin_handler_data.h"

#include "engine/data/archive.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(wanted::PumpkinHandlerData);

namespace wanted {

void PumpkinSkin::Fields(engine::Archive& a) { a("contentRef", contentRef)("offset", offset); }

void PumpkinHandlerData::Fields(engine::Archive& a) {
  a("pumpkinSkin", pumpkinSkin)("pumpkinDestructionEffect", pumpkinDestructionEffect)("rewards", rewards);
}

}  // namespace wanted
