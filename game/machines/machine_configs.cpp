/*
 * Registers an asset type that passes no fields to the archive.
 */
#include "game/machines/machine_configs.h"

#include "engine/data/archive.h"

ENGINE_ASSET(machines::ArcadeMachineServiceData);

namespace machines {

void ArcadeMachineServiceData::Fields(engine::Archive&) {}

}  // namespace machines
