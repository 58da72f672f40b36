/*
 * Registers the nitro settings as an engine asset and ties each one to the key by which an archive
 * knows it.
 */
#include "game/vehicles/features/extras/nitro_service_data.h"

#include "engine/data/archive.h"

ENGINE_ASSET(vehicles::NitroServiceData);

namespace vehicles {

void NitroServiceData::Fields(engine::Archive& a) {
  a("NitroReloadServiceEnabled", NitroReloadServiceEnabled)("NitroStuntsFillEnabled", NitroStuntsFillEnabled)(
      "NitroShowConfirm", NitroShowConfirm)("NitroWithExtend", NitroWithExtend)("EmptyPercent", EmptyPercent);
}

}  // namespace vehicles
