/*
 * Makes the path settings an asset; road and pavement each have a tag name and a tag index.
 */
#include "game/core/path_settings.h"

#include "engine/data/archive.h"

ENGINE_ASSET(core::PathSettings);

namespace core {

void PathSettings::Fields(engine::Archive& a) {
  a("roadTagName", roadTagName)("pavementTagName", pavementTagName)("roadTagIndex", roadTagIndex)(
      "pavementTagIndex", pavementTagIndex)("pavementOffset", pavementOffset);
}

}  // namespace core
