#include "engine/render/painters/ui_painter.h"

#include "engine/render/painters/texture_store.h"
#include "engine/render/shaders/shaders.h"

namespace engine {

void UiPainter::Clear(UiCanvas& canvas) {
  canvas._vertices.clear();
  canvas._batches.clear();
  canvas._clips.clear();
}

void UiPainter::Draw(UiCanvas& canvas, Vec2 size) {
  if (canvas._vertices.empty()) return;
  using Vertex = UiCanvas::Vertex;
  if (_context != gl::Context()) {
    _context = gl::Context();
    _program = std::make_unique<gl::Program>("interface", "", shaders::kUiVertex, shaders::kUiFragment);
    glGenVertexArrays(1, &_array);
    if (!_white) _white = Texture::FromPixels(1, 1, {255, 255, 255, 255}, Texture::Format::Color, false);
  }
  glBindVertexArray(_array);
  _points.Fill(GL_ARRAY_BUFFER, canvas._vertices.data(), canvas._vertices.size() * sizeof(Vertex));
  gl::Attribute(0, 2, GL_FLOAT, false, sizeof(Vertex), offsetof(Vertex, position));
  gl::Attribute(1, 2, GL_FLOAT, false, sizeof(Vertex), offsetof(Vertex, uv));
  gl::Attribute(2, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), offsetof(Vertex, color));
  gl::Attribute(3, 4, GL_FLOAT, false, sizeof(Vertex), offsetof(Vertex, local));
  gl::Attribute(4, 4, GL_FLOAT, false, sizeof(Vertex), offsetof(Vertex, radius));
  _program->Use();
  glUniform1i(_program->Uniform("picture"), 3);
  glUniform2f(_program->Uniform("screen"), 2 / size.x, 2 / size.y);
  glActiveTexture(GL_TEXTURE3);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_BLEND);
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glEnable(GL_SCISSOR_TEST);
  for (const UiCanvas::Batch& batch : canvas._batches) {
    float x = Clamp(batch.clip.x, 0.0f, size.x), y = Clamp(batch.clip.y, 0.0f, size.y);
    float right = Clamp(batch.clip.Right(), x, size.x), top = Clamp(batch.clip.Top(), y, size.y);
    glScissor(int(x), int(y), int(std::ceil(right)) - int(x), int(std::ceil(top)) - int(y));
    TextureStore::Bind(*(batch.texture ? batch.texture : _white));
    glDrawArrays(GL_TRIANGLES, int(batch.first), int(batch.count));
    ++gl::drawCalls;
  }
  glDisable(GL_SCISSOR_TEST);
  glDisable(GL_BLEND);
  glActiveTexture(GL_TEXTURE0);
}

}  // namespace engine
