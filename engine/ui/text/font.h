#pragma once
// A typeface: measures in shares of the text size, and glyphs as pictures.

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/vec.h"

namespace engine {

// Coverage, one byte a pixel, rows from the top down.
struct Bitmap {
  int width = 0, height = 0;
  int left = 0, top = 0;  // of the picture from the pen: to the right, and upwards to its upper edge
  std::vector<uint8_t> pixels;
};

class Font {
 public:
  // Throws IoError when the file is no font.
  explicit Font(const std::string& path);
  ~Font();

  unsigned GlyphOf(char32_t letter) const;  // 0 when it has none
  float Advance(unsigned glyph) const;
  float Kerning(unsigned left, unsigned right) const;
  float CapHeight() const { return _capHeight; }
  int Id() const { return _id; }
  // `outline`: pixels that the shape grows on all sides.
  Bitmap Draw(unsigned glyph, int pixels, float outline) const;

  // The face of that name in the look ("title", "text", "text bold"), made once; any other font rather than
  // none.
  static const Font& Named(const std::string& name);
  // In this font, or in the first other one that has the letter.
  static const Font& With(char32_t letter, const Font& preferred);

 private:
  struct Face;
  std::unique_ptr<Face> _face;
  float _capHeight = 0.7f;
  int _id;
};

// The next letter of UTF-8 text; moves `at` on. Broken bytes become U+FFFD.
char32_t NextLetter(std::string_view text, size_t& at);
// The start of the letter before this place.
size_t PreviousLetter(std::string_view text, size_t at);
size_t CountLetters(std::string_view text);
void AppendLetter(std::string& text, char32_t letter);

}  // namespace engine
