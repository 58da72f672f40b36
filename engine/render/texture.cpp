#include "engine/render/texture.h"

#include <fmt/core.h>
#include <png.h>

#include <algorithm>
#include <cstring>

#include "engine/base/errors.h"
#include "engine/render/gl/gl.h"
#include "engine/render/painters/texture_store.h"

namespace engine {
namespace {

constexpr size_t kRunBytes = 5;  // how many pixels, and their colour

std::vector<uint8_t> FromRuns(const std::vector<uint8_t>& runs) {
  std::vector<uint8_t> colors;
  for (size_t i = 0; i < runs.size(); i += kRunBytes) {
    for (int k = 0; k < runs[i]; ++k) colors.insert(colors.end(), &runs[i + 1], &runs[i + 1] + 4);
  }
  return colors;
}

size_t BytesOfRuns(const std::vector<uint8_t>& runs) {
  size_t bytes = 0;
  for (size_t i = 0; i + kRunBytes <= runs.size(); i += kRunBytes) bytes += size_t(runs[i]) * 4;
  return runs.size() % kRunBytes == 0 ? bytes : 0;
}

}  // namespace

std::vector<uint8_t> Texture::ToRuns(const std::vector<uint8_t>& colors) {
  std::vector<uint8_t> runs;
  for (size_t i = 0; i + 4 <= colors.size(); i += 4) {
    uint8_t* last = runs.empty() ? nullptr : &runs[runs.size() - kRunBytes];
    if (last && *last < 255 && std::memcmp(last + 1, &colors[i], 4) == 0) {
      ++*last;
    } else {
      runs.insert(runs.end(), {1, colors[i], colors[i + 1], colors[i + 2], colors[i + 3]});
    }
  }
  runs.shrink_to_fit();
  return runs;
}

TextureRef Texture::FromPixels(int width, int height, std::vector<uint8_t> pixels, Format format,
                               bool smooth) {
  size_t bytes = size_t(width) * size_t(height) * (format == Format::Alpha ? 1 : 4);
  size_t given = format == Format::Runs ? BytesOfRuns(pixels) : pixels.size();
  if (width <= 0 || height <= 0 || given != bytes) {
    throw ArgumentError(
        fmt::format("A picture of {} x {} needs {} bytes, not {}.", width, height, bytes, given));
  }
  TextureRef texture(new Texture);
  texture->_width = width;
  texture->_height = height;
  texture->_format = format;
  texture->_smooth = smooth;
  texture->_pixels = std::move(pixels);
  return texture;
}

TextureRef Texture::FromFile(const std::string& pngPath) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_file(&image, pngPath.c_str())) {
    throw IoError(fmt::format("{}: {}", pngPath, image.message));
  }
  image.format = PNG_FORMAT_RGBA;
  std::vector<uint8_t> pixels(PNG_IMAGE_SIZE(image));
  int stride = int(image.width) * 4;
  if (!png_image_finish_read(&image, nullptr, pixels.data(), -stride, nullptr)) {
    throw IoError(fmt::format("{}: {}", pngPath, image.message));
  }
  return FromPixels(int(image.width), int(image.height), std::move(pixels));
}

TextureRef Texture::ForCamera(int width, int height) {
  TextureRef texture(new Texture);
  texture->_width = std::max(width, 1);
  texture->_height = std::max(height, 1);
  texture->_target = std::make_unique<gl::Target>();
  return texture;
}

Texture::Texture() = default;
Texture::~Texture() { gl::Discard(gl::Kind::Texture, _name, _context); }

void Texture::Update(int x, int y, int width, int height, const uint8_t* pixels) {
  if (x < 0 || y < 0 || x + width > _width || y + height > _height || _target) {
    throw ArgumentError("A picture is updated outside of its size.");
  }
  if (_format == Format::Runs) throw InvalidOperation("A picture of runs can't be updated.");
  size_t bytes = _format == Format::Color ? 4 : 1;
  for (int row = 0; row < height; ++row) {
    std::memcpy(&_pixels[(size_t(y + row) * size_t(_width) + size_t(x)) * bytes],
                pixels + size_t(row * width) * bytes, size_t(width) * bytes);
  }
  _staleFrom = std::min(_staleFrom, y);
  _staleTo = std::max(_staleTo, y + height);
}

gl::Target& TextureStore::TargetOf(Texture& texture) {
  texture._target->Resize(texture._width, texture._height);
  return *texture._target;
}

void TextureStore::Bind(Texture& texture) {
  if (texture._target) {
    glBindTexture(GL_TEXTURE_2D, TargetOf(texture).Color());
    return;
  }
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  bool color = texture._format != Texture::Format::Alpha;
  unsigned format = color ? GL_RGBA : GL_RED;
  if (texture._context != gl::Context()) {
    texture._context = gl::Context();
    glGenTextures(1, &texture._name);
    glBindTexture(GL_TEXTURE_2D, texture._name);
    std::vector<uint8_t> unpacked;
    if (texture._format == Texture::Format::Runs) unpacked = FromRuns(texture._pixels);
    glTexImage2D(GL_TEXTURE_2D, 0, color ? GL_RGBA8 : GL_R8, texture._width, texture._height, 0, format,
                 GL_UNSIGNED_BYTE, (unpacked.empty() ? texture._pixels : unpacked).data());
    int filter = texture._smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, texture._smooth ? GL_LINEAR_MIPMAP_LINEAR : filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    if (!color) {  // white, with the byte as its alpha
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R, GL_ONE);
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_G, GL_ONE);
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, GL_ONE);
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
    }
  } else {
    glBindTexture(GL_TEXTURE_2D, texture._name);
    if (texture._staleFrom >= texture._staleTo) return;
    size_t first = size_t(texture._staleFrom) * size_t(texture._width) * (color ? 4 : 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, texture._staleFrom, texture._width,
                    texture._staleTo - texture._staleFrom, format, GL_UNSIGNED_BYTE, &texture._pixels[first]);
  }
  if (texture._smooth) glGenerateMipmap(GL_TEXTURE_2D);
  texture._staleFrom = texture._height;
  texture._staleTo = 0;
}

}  // namespace engine
