#pragma once
// The little that the painters need around OpenGL ES 3.0. Only for .cpp files of the renderer.

#include <epoxy/gl.h>

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace engine::gl {

inline int drawCalls = 0;  // of this frame; whoever draws counts

// Grows with every new graphics context. What was made for an older one is gone.
unsigned Context();
void NewContext();

// Names to be deleted by the main thread, when their context still lives.
enum class Kind { Buffer, VertexArray, Texture, Framebuffer };
void Discard(Kind kind, unsigned name, unsigned context);
void DeleteDiscarded();

class Program {
 public:
  // IoError with the compiler's words when it doesn't compile.
  Program(const std::string& name, const std::string& defines, const char* vertex, const char* fragment);
  ~Program();
  Program(const Program&) = delete;
  void Use() const { glUseProgram(_name); }
  int Uniform(const char* name);

 private:
  unsigned _name = 0, _context;
  std::map<std::string, int, std::less<>> _uniforms;
};

// A buffer that is filled anew in every frame.
class Stream {
 public:
  ~Stream();
  void Fill(GLenum target, const void* data, size_t bytes);
  unsigned Name() const { return _name; }

 private:
  unsigned _name = 0, _context = 0;
  size_t _size = 0;
};

// What one draws into instead of the screen.
class Target {
 public:
  ~Target() { Free(); }
  // False when nothing had to change. IoError when the graphics card can't do it.
  bool Resize(int width, int height, int samples = 1, bool withDepth = true);
  void Bind() const;
  int Width() const { return _width; }
  int Height() const { return _height; }
  int Samples() const { return _samples; }
  unsigned Color() const { return _color; }  // a texture, without samples
  unsigned Framebuffer() const { return _framebuffer; }
  void Free();

 private:
  int _width = 0, _height = 0, _samples = 0;
  unsigned _framebuffer = 0, _color = 0, _colorBuffer = 0, _depth = 0, _context = 0;
};

void CheckFramebuffer(const char* what);

inline void Attribute(unsigned index, int size, GLenum type, bool normalized, size_t stride, size_t offset,
                      unsigned divisor = 0) {
  glEnableVertexAttribArray(index);
  glVertexAttribPointer(index, size, type, normalized, int(stride), reinterpret_cast<const void*>(offset));
  glVertexAttribDivisor(index, divisor);
}

}  // namespace engine::gl
