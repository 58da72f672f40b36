#pragma once
// Brings textures to the graphics card. Only for the renderer.

#include "engine/render/texture.h"

namespace engine {

struct TextureStore {
  static void Bind(Texture& texture);  // to the active unit
  static gl::Target& TargetOf(Texture& texture);
};

}  // namespace engine
