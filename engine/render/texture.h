#pragma once
// Pictures for the interface, sprites and screens in the world.

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

namespace gl {
class Target;
}
class Texture;
using TextureRef = std::shared_ptr<Texture>;

// uv (0, 0) is the lower left corner, and pixel rows run from the bottom up. Needs no graphics context: the
// picture goes to the graphics card when it is first drawn. Any thread may make one or let it go; the rest is for the
// main thread.
class Texture {
 public:
  enum class Format : uint8_t {
    Color,  // 4 bytes a pixel: red, green, blue, alpha
    Alpha,  // 1 byte a pixel, white where drawn: glyphs and masks
    Runs,   // colours as ToRuns gives them; such a picture can't be updated
  };
  // Flat pictures that are kept for long take a fraction of the memory so. On any thread.
  static std::vector<uint8_t> ToRuns(const std::vector<uint8_t>& colors);
  static TextureRef FromPixels(int width, int height, std::vector<uint8_t> pixels,
                               Format format = Format::Color, bool smooth = true);
  static TextureRef FromFile(const std::string& pngPath);
  // Empty, for a camera to draw into (Camera::target).
  static TextureRef ForCamera(int width, int height);
  ~Texture();

  // All that live now, with their bytes here and on the graphics card.
  struct Use {
    int width, height;
    size_t bytes;
  };
  static std::vector<Use> AllUses();

  int Width() const { return _width; }
  int Height() const { return _height; }
  // Replaces a part of the picture; x and y from the lower left corner.
  void Update(int x, int y, int width, int height, const uint8_t* pixels);

 private:
  friend struct TextureStore;
  Texture() = default;
  void Finish();
  size_t Bytes() const;
  int _width = 0, _height = 0;
  int _staleFrom = 0, _staleTo = 0;  // rows that the graphics card has yet to get
  Format _format = Format::Color;
  bool _smooth = true;
  std::vector<uint8_t> _pixels;
  std::unique_ptr<gl::Target> _target;
  unsigned _name = 0, _context = 0;
};

}  // namespace engine
