#include "engine/render/material.h"

#include "engine/data/archive.h"

namespace engine {

void Material::Fields(Archive& a) { a("cover", cover)("glow", glow); }
ENGINE_ASSET(Material);

}  // namespace engine
