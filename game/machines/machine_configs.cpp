#include "game/machines/machine_configs.h"

#include "engine/data/archive.h"

ENGINE_ASSET(machines::DreamMachineSettings);
ENGINE_ASSET(machines::ArcadeMachineServiceData);

namespace machines {

void DreamMachineSettings::Fields(engine::Archive& a) { a("modelDisplayDistance", modelDisplayDistance); }
void ArcadeMachineServiceData::Fields(engine::Archive&) {}

}  // namespace machines
