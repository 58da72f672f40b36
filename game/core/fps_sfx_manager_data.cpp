/*
 * Lets an archive read or write playerSfx under the key of the same name.
 */
#include "game/core/fps_sfx_manager_data.h"

#include "engine/data/archive.h"
#include "game/state/items.h"

ENGINE_ASSET(core::FpsSfxManagerData);

namespace core {

void FpsSfxManagerData::Fields(engine::Archive& a) { a("playerSfx", playerSfx); }

}  // namespace core
