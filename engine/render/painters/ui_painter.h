#pragma once
// Draws the interface's canvas. Only for the renderer.

#include <memory>

#include "engine/render/gl/gl.h"
#include "engine/render/ui_canvas.h"

namespace engine {

class UiPainter {
 public:
  void Draw(UiCanvas& canvas, Vec2 size);
  static void Clear(UiCanvas& canvas);

 private:
  std::unique_ptr<gl::Program> _program;
  gl::Stream _points;
  TextureRef _white;
  unsigned _context = 0, _array = 0;
};

}  // namespace engine
