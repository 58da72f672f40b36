/*
 * Gives each path setting the key under which an archive holds it; the defaults stand in the
 * header.
 */
#include "game/npc/traffic/path_settings.h"

#include "engine/data/archive.h"

ENGINE_ASSET(npc::PathSettings);

namespace npc {

void PathSettings::Fields(engine::Archive& a) {
  a("roadTagName", roadTagName)("pavementTagName", pavementTagName)("roadTagIndex", roadTagIndex)(
      "pavementTagIndex", pavementTagIndex)("pavementOffset", pavementOffset);
}

}  // namespace npc
