#pragma once
// Rich text, broken into lines and placed. All lengths in units, whatever the screen. A long word may have soft hyphens
// (U+00AD) where it can be broken.

#include <string_view>
#include <vector>

#include "engine/math/vec.h"

namespace engine {

class Font;
class Sprite;
struct TextStyle;

struct TextLayout {
  struct Glyph {
    const Font* font;
    const Sprite* sprite;  // in place of a letter
    unsigned glyph;
    float x, y, size;  // pen on the base line, from the upper left corner of the text
    Color color;       // multiplied with the label's
  };
  struct Stroke {  // through struck-out text
    float x, y, width, thickness;
    Color color;
  };
  std::vector<Glyph> glyphs;
  std::vector<Stroke> strokes;
  std::vector<float> lineWidths;
  std::vector<int> lineEnds;  // glyphs up to the end of each line
  std::vector<int> strokeLines;
  Vec2 size;
  bool breaksWord = false;  // one is longer than a line
};

// width < 0: one line for each line of the text.
TextLayout LayOutText(std::string_view text, const TextStyle& style, float size, float width, bool rich);

}  // namespace engine
