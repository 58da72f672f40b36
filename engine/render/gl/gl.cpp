#include "engine/render/gl/gl.h"

#include <fmt/core.h>

#include <atomic>
#include <mutex>

#include "engine/base/errors.h"
#include "engine/render/shaders/shaders.h"

namespace engine::gl {
namespace {

std::atomic<unsigned> context = 0;  // read wherever models end
struct Discarded {
  Kind kind;
  unsigned name, context;
};
std::mutex discardedMutex;
std::vector<Discarded> discarded;

std::string Header() {
  // The same text serves both worlds: phones speak ES, some desktops only the core profile.
  static const char* const es = "#version 300 es\nprecision highp float;\nprecision highp int;\n";
  return epoxy_is_desktop_gl() ? "#version 330 core\n" : es;
}

unsigned Compile(GLenum type, const std::string& name, const std::string& text) {
  unsigned shader = glCreateShader(type);
  const char* source = text.c_str();
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  int done = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
  if (done) return shader;
  char words[2048] = "";
  glGetShaderInfoLog(shader, sizeof words, nullptr, words);
  glDeleteShader(shader);
  throw IoError(fmt::format("The {} program \"{}\" does not compile on this graphics card ({}): {}",
                            type == GL_VERTEX_SHADER ? "vertex" : "fragment", name,
                            reinterpret_cast<const char*>(glGetString(GL_RENDERER)), words));
}

}  // namespace

unsigned Context() { return context; }

void NewContext() { ++context; }

void Discard(Kind kind, unsigned name, unsigned from) {
  if (name == 0 || from != context) return;
  std::lock_guard lock(discardedMutex);
  discarded.push_back({kind, name, from});
}

void DeleteDiscarded() {
  std::vector<Discarded> all;
  {
    std::lock_guard lock(discardedMutex);
    all.swap(discarded);
  }
  for (const Discarded& d : all) {
    if (d.context != context) continue;
    switch (d.kind) {
      case Kind::Buffer:
        glDeleteBuffers(1, &d.name);
        break;
      case Kind::VertexArray:
        glDeleteVertexArrays(1, &d.name);
        break;
      case Kind::Texture:
        glDeleteTextures(1, &d.name);
        break;
      case Kind::Framebuffer:
        glDeleteFramebuffers(1, &d.name);
        break;
    }
  }
}

Program::Program(const std::string& name, const std::string& defines, const char* vertex,
                 const char* fragment)
    : _context(context) {
  std::string before = Header() + defines + shaders::kCommon;
  unsigned first = Compile(GL_VERTEX_SHADER, name, before + vertex);
  unsigned second = Compile(GL_FRAGMENT_SHADER, name, before + fragment);
  _name = glCreateProgram();
  glAttachShader(_name, first);
  glAttachShader(_name, second);
  glLinkProgram(_name);
  glDeleteShader(first);
  glDeleteShader(second);
  int done = 0;
  glGetProgramiv(_name, GL_LINK_STATUS, &done);
  if (!done) {
    char words[2048] = "";
    glGetProgramInfoLog(_name, sizeof words, nullptr, words);
    throw IoError(fmt::format("The program \"{}\" does not fit this graphics card: {}", name, words));
  }
  unsigned block = glGetUniformBlockIndex(_name, "Frame");
  if (block != GL_INVALID_INDEX) glUniformBlockBinding(_name, block, 0);
}

Program::~Program() {
  if (_context == context) glDeleteProgram(_name);
}

int Program::Uniform(const char* name) {
  auto found = _uniforms.find(std::string_view(name));
  if (found != _uniforms.end()) return found->second;
  return _uniforms[name] = glGetUniformLocation(_name, name);
}

Stream::~Stream() { Discard(Kind::Buffer, _name, _context); }

void Stream::Fill(GLenum target, const void* data, size_t bytes) {
  if (_context != context) {
    _context = context;
    _size = 0;
    glGenBuffers(1, &_name);
  }
  glBindBuffer(target, _name);
  if (bytes > _size) _size = bytes + bytes / 2;
  glBufferData(target, long(_size), nullptr, GL_STREAM_DRAW);  // the old content may still be in use
  if (bytes > 0) glBufferSubData(target, 0, long(bytes), data);
}

void Target::Free() {
  if (_context == context && _framebuffer) {
    glDeleteFramebuffers(1, &_framebuffer);
    glDeleteTextures(1, &_color);
    glDeleteRenderbuffers(1, &_colorBuffer);
    glDeleteRenderbuffers(1, &_depth);
  }
  _framebuffer = _color = _colorBuffer = _depth = 0;
  _width = _height = 0;
}

bool Target::Resize(int width, int height, int samples, bool withDepth) {
  if (_context == context && _width == width && _height == height && _samples == samples) return false;
  Free();
  _context = context;
  _width = width;
  _height = height;
  _samples = samples;
  int before = 0;
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &before);
  glGenFramebuffers(1, &_framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
  if (samples > 1) {
    glGenRenderbuffers(1, &_colorBuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, _colorBuffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _colorBuffer);
  } else {
    glGenTextures(1, &_color);
    glBindTexture(GL_TEXTURE_2D, _color);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _color, 0);
  }
  if (withDepth) {
    glGenRenderbuffers(1, &_depth);
    glBindRenderbuffer(GL_RENDERBUFFER, _depth);
    if (samples > 1) {
      glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, width, height);
    } else {
      glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width, height);
    }
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _depth);
  }
  CheckFramebuffer("a picture");
  glBindFramebuffer(GL_FRAMEBUFFER, unsigned(before));  // it may be made in the middle of another picture
  return true;
}

void Target::Bind() const {
  glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
  glViewport(0, 0, _width, _height);
}

void CheckFramebuffer(const char* what) {
  unsigned status = glCheckFramebufferStatus(GL_FRAMEBUFFER);
  if (status == GL_FRAMEBUFFER_COMPLETE) return;
  throw IoError(fmt::format("This graphics card can't draw into {} (0x{:x}).", what, status));
}

}  // namespace engine::gl
