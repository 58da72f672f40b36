/*
 * Ties the player's body-sound asset to the engine's archive by giving each field the key it is
 * stored under.
 */
#include "game/player/sounds/fps_sfx_manager_data.h"

#include "engine/audio/clip.h"
#include "engine/data/archive.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(player::FpsSfxManagerData);

namespace player {

void FpsSfxManagerData::Fields(engine::Archive& a) {
  a("playerSfx", playerSfx)("wadingSound", wadingSound);
  a("crouchSound", crouchSound)("standUpSound", standUpSound);
}

}  // namespace player
