/*
 * Registers the zombie settings as a content asset with one archived field, unit.
 */
#include "game/scene/victims/zombie_handler_data.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"

ENGINE_ASSET(scene::ZombieHandlerData);

namespace scene {

void ZombieHandlerData::Fields(engine::Archive& a) { a("unit", unit); }

}  // namespace scene
