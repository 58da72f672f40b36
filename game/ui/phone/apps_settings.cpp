/*
 * Registers both settings assets and binds their fields to the names under which the archive knows
 * them.
 */
#include "game/ui/phone/apps_settings.h"

#include "engine/data/archive.h"

ENGINE_ASSET(ui::AppMyVehiclesSettings);
ENGINE_ASSET(ui::AppsSettings);

namespace ui {

void AppMyVehiclesSettings::Fields(engine::Archive& a) { a("spawnCooldown", spawnCooldown); }
void AppsSettings::Fields(engine::Archive& a) { a("appMyVehiclesSettings", appMyVehiclesSettings); }

}  // namespace ui
