/*
 * Keeps pictures in main memory and brings them to the graphics card only when they are bound.
 * FromPixels, which FromFile ends in, checks the size and stores the bytes; Update changes them
 * there and widens a range of stale rows. TextureStore::Bind then uploads the whole picture for a
 * new graphics context, or else just the stale rows, and makes the smaller levels itself. A
 * picture for a camera holds a target instead of bytes. A locked list of the living textures
 * serves AllUses.
 */
#include "engine/render/texture.h"

#include <fmt/core.h>
#include <png.h>

#include <algorithm>
#include <bit>
#include <cstring>
#include <mutex>
#include <set>
#include <utility>

#include "engine/base/errors.h"
#include "engine/render/gl/gl.h"
#include "engine/render/painters/texture_store.h"

namespace engine {
namespace {

constexpr size_t kRunBytes = 5;   // how many pixels, and their colour
constexpr int kMostHalvings = 5;  // no picture is shown smaller than that

// The size once unpacked: a run of 3 pixels takes 5 bytes here and counts as 12. A length that is
// no multiple of 5 gives 0, which FromPixels refuses, as no picture needs 0 bytes.
size_t BytesOfRuns(const std::vector<uint8_t>& runs) {
  size_t bytes = 0;
  for (size_t i = 0; i + kRunBytes <= runs.size(); i += kRunBytes) bytes += size_t(runs[i]) * 4;
  return runs.size() % kRunBytes == 0 ? bytes : 0;
}

// Needs a length that BytesOfRuns accepts, since the loop has no check of its own for a last run
// that is cut off.
std::vector<uint8_t> FromRuns(const std::vector<uint8_t>& runs) {
  std::vector<uint8_t> colors(BytesOfRuns(runs));
  uint8_t* next = colors.data();
  for (size_t i = 0; i < runs.size(); i += kRunBytes) {
    for (int k = 0; k < runs[i]; ++k, next += 4) std::memcpy(next, &runs[i + 1], 4);
  }
  return colors;
}

// Some whole rows of a picture.
struct Band {
  const uint8_t* pixels;
  int width, rows;
  size_t pixelBytes;
  size_t RowBytes() const { return size_t(width) * pixelBytes; }
};

// The driver could do this, but only for the whole picture, and it stops all drawing meanwhile.
std::vector<uint8_t> Halved(Band band) {
  // Each new pixel is the mean of two by two, and the + 2 rounds to the nearest: 10, 11, 11 and 11
  // sum to 43 and give 11, not 10. An odd last column or row is left out, so a width of 5 becomes
  // 2.
  const size_t bytes = band.pixelBytes, width = size_t(band.width / 2), rows = size_t(band.rows / 2);
  std::vector<uint8_t> half(width * rows * bytes);
  uint8_t* next = half.data();
  for (size_t y = 0; y < rows; ++y) {
    const uint8_t *low = band.pixels + 2 * y * band.RowBytes(), *high = low + band.RowBytes();
    for (size_t x = 0; x < width; ++x, low += 2 * bytes, high += 2 * bytes) {
      for (size_t i = 0; i < bytes; ++i)
        *next++ = uint8_t((low[i] + low[bytes + i] + high[i] + high[bytes + i] + 2) / 4);
    }
  }
  return half;
}

void SetSampling(bool color, bool smooth, int lastLevel) {
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smooth ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
  // Without this limit OpenGL expects levels down to 1 x 1, and a texture filtered with mipmaps
  // would count as incomplete.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, lastLevel);
  if (color) return;
  // White, with the byte as its alpha.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R, GL_ONE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_G, GL_ONE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, GL_ONE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
}

}  // namespace

std::vector<uint8_t> Texture::ToRuns(const std::vector<uint8_t>& colors) {
  std::vector<uint8_t> runs;
  const size_t pixels = colors.size() / 4;
  for (size_t first = 0, count = 0; first < pixels; first += count) {
    const uint8_t* color = &colors[first * 4];
    // A count has to fit into one byte, so 600 equal pixels become runs of 255, 255 and 90: 15
    // bytes for 2400.
    const size_t most = std::min<size_t>(255, pixels - first);
    for (count = 1; count < most && std::memcmp(color, color + count * 4, 4) == 0;) ++count;
    runs.insert(runs.end(), {uint8_t(count), color[0], color[1], color[2], color[3]});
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
  texture->Finish();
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
  // PNG rows come from the top. A negative stride makes libpng write them from the bottom up, the
  // order that textures use here.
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
  texture->Finish();
  return texture;
}

namespace {

struct LivingTextures {  // the map's are made on workers
  std::mutex guard;
  std::set<const Texture*> all;
};
LivingTextures& Living() {
  // Never destroyed, so textures that die while the program exits still find the lock and the set.
  static auto& living = *new LivingTextures;
  return living;
}

}  // namespace

void Texture::Finish() {
  std::scoped_lock lock(Living().guard);
  Living().all.insert(this);
}
Texture::~Texture() {
  {
    std::scoped_lock lock(Living().guard);
    Living().all.erase(this);
  }
  gl::Discard(gl::Kind::Texture, _name, _context);
}

std::vector<Texture::Use> Texture::AllUses() {
  std::scoped_lock lock(Living().guard);
  std::vector<Use> uses;
  for (const Texture* texture : Living().all)
    uses.push_back({texture->_width, texture->_height, texture->Bytes()});
  return uses;
}

size_t Texture::Bytes() const {
  const size_t pixel = _format == Format::Alpha ? 1 : 4;
  const bool isThere = _name != 0 || _target;
  return _pixels.capacity() + (isThere ? size_t(_width) * size_t(_height) * pixel : 0);
}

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
  // One range covers all changes: rows 0 to 4 and 90 to 100 together make 0 to 100 stale. Nothing
  // reaches the card until the next Bind.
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
  // A texture name belongs to its context, so another context means a new name and a full upload
  // from the bytes kept here.
  const bool isNew = std::exchange(texture._context, gl::Context()) != gl::Context();
  if (isNew) glGenTextures(1, &texture._name);
  glBindTexture(GL_TEXTURE_2D, texture._name);
  if (!isNew && texture._staleFrom >= texture._staleTo) return;

  const bool color = texture._format != Texture::Format::Alpha;
  const int shorterSide = std::min(texture._width, texture._height);
  // Halving stops while the shorter side still has a pixel: 20 gives level 4, where it is 1 pixel;
  // 256 would give 8 and is held at 5.
  const int lastLevel =
      texture._smooth ? std::min(int(std::bit_width(unsigned(shorterSide))) - 1, kMostHalvings) : 0;
  if (isNew) SetSampling(color, texture._smooth, lastLevel);

  // Whole rows of the smallest level, so that each level follows from the band above it.
  const int step = 1 << lastLevel;
  // With a step of 32, stale rows 40 to 50 become 32 to 64. So `from` divides evenly at each
  // level, while `to` may end at the top of the picture.
  const int from = isNew ? 0 : texture._staleFrom / step * step;
  const int to =
      isNew ? texture._height : std::min((texture._staleTo + step - 1) / step * step, texture._height);
  std::vector<uint8_t> made;
  if (texture._format == Texture::Format::Runs) {
    made = FromRuns(texture._pixels);
    // Such pictures lie side by side, and the far edge of one must not shine through at the seam.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  }
  Band band{nullptr, texture._width, to - from, color ? 4u : 1u};
  band.pixels = (made.empty() ? texture._pixels : made).data() + size_t(from) * band.RowBytes();
  const unsigned format = color ? GL_RGBA : GL_RED;
  // Rows are packed tightly here. The default alignment of 4 would skew one-byte pictures whose
  // width is no multiple of 4.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  for (int level = 0; level <= lastLevel; ++level) {
    if (level > 0) {
      // The band may point into `made`. Halved has read all of it before the assignment lets the
      // old bytes go.
      made = Halved(band);
      band = {made.data(), band.width / 2, band.rows / 2, band.pixelBytes};
    }
    if (isNew) {
      glTexImage2D(GL_TEXTURE_2D, level, color ? GL_RGBA8 : GL_R8, band.width, band.rows, 0, format,
                   GL_UNSIGNED_BYTE, band.pixels);
    } else {
      glTexSubImage2D(GL_TEXTURE_2D, level, 0, from >> level, band.width, band.rows, format, GL_UNSIGNED_BYTE,
                      band.pixels);
    }
  }
  // An empty range, set so that min and max in the next Update take over just its own rows.
  texture._staleFrom = texture._height;
  texture._staleTo = 0;
}

}  // namespace engine
