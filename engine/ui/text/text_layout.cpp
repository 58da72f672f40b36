#include "engine/ui/text/text_layout.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <optional>
#include <string>

#include "engine/ui/pictures/sprite.h"
#include "engine/ui/style.h"
#include "engine/ui/text/font.h"

namespace engine {
namespace {

struct Look {
  bool bold = false, struck = false, low = false;
  float size = 1;  // units
  Color color{};
  bool isWhite = true;  // keeps the label's colour
};

struct Piece {  // a letter or a picture before it has a place
  char32_t letter = 0;
  const Sprite* sprite = nullptr;
  Look look;
};

std::optional<Color> ColorNamed(std::string_view name) {
  if (name.starts_with('#') && (name.size() == 7 || name.size() == 9)) {
    unsigned long value = 0;
    for (char c : name.substr(1)) {
      int digit = c >= '0' && c <= '9'                 ? c - '0'
                  : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10
                                                       : -1;
      if (digit < 0) return std::nullopt;
      value = value << 4 | unsigned(digit);
    }
    float alpha = name.size() == 9 ? float(value & 255) / 255 : 1;
    return Color::Hex(unsigned(name.size() == 9 ? value >> 8 : value), alpha);
  }
  // Gentle ones, as the rest of the look.
  static const std::map<std::string_view, Color> named = {
      {"white", Color::Hex(0xFFFFFF)},  {"black", Color::Hex(0x14203A)},  {"red", Color::Hex(0xFF5A5A)},
      {"green", Color::Hex(0x7BE07A)},  {"blue", Color::Hex(0x6FA8FF)},   {"yellow", Color::Hex(0xFFC531)},
      {"orange", Color::Hex(0xFFA14A)}, {"purple", Color::Hex(0xC79BFF)}, {"grey", Color::Hex(0xB8C4DC)},
      {"gray", Color::Hex(0xB8C4DC)},
  };
  auto found = named.find(name);
  return found == named.end() ? std::nullopt : std::optional(found->second);
}

class Reader {
 public:
  Reader(const TextStyle& style, float size) : _style(style) { _looks.push_back({.size = size}); }

  std::vector<Piece> Read(std::string_view text, bool rich) {
    std::vector<Piece> pieces;
    for (size_t at = 0; at < text.size();) {
      if (rich && text[at] == '<') {
        size_t end = text.find('>', at);
        if (end != std::string_view::npos && Tag(text.substr(at + 1, end - at - 1), pieces)) {
          at = end + 1;
          continue;
        }
      }
      char32_t letter = NextLetter(text, at);
      if (letter != '\r') pieces.push_back({letter, nullptr, _looks.back()});
    }
    return pieces;
  }

 private:
  bool Tag(std::string_view tag, std::vector<Piece>& pieces) {
    if (tag.starts_with('/')) {
      std::string_view name = tag.substr(1);
      for (size_t i = _open.size(); i-- > 0;) {
        if (_open[i] != name) continue;
        _open.resize(i);
        _looks.resize(i + 1);
        return true;
      }
      return IsKnown(name);  // an end without a beginning
    }
    size_t equals = tag.find('=');
    std::string_view name = tag.substr(0, equals);
    std::string value(equals == std::string_view::npos ? "" : tag.substr(equals + 1));
    std::erase(value, '"');
    if (name == "sprite") {
      if (value.ends_with('/')) value.pop_back();
      const Sprite* sprite = !value.empty() && value.find_first_not_of("0123456789") == std::string::npos
                                 ? SpriteNumber(std::atoi(value.c_str()))
                                 : FindSprite(value);
      if (sprite) pieces.push_back({0, sprite, _looks.back()});
      return true;
    }
    Look look = _looks.back();
    if (name == "b") {
      look.bold = true;
    } else if (name == "s") {
      look.struck = true;
    } else if (name == "sub") {
      look.low = true;
      look.size *= 0.65f;
    } else if (name == "size") {
      float size = std::strtof(value.c_str(), nullptr);
      if (size <= 0) return false;
      look.size = value.ends_with('%') ? look.size * size / 100 : size * _looks.front().size / _style.size;
    } else if (name == "color") {
      auto color = ColorNamed(value);
      if (!color) return false;
      look.color = *color;
      look.isWhite = false;
    } else {
      return false;
    }
    _open.emplace_back(name);
    _looks.push_back(look);
    return true;
  }
  static bool IsKnown(std::string_view name) {
    return name == "b" || name == "s" || name == "sub" || name == "size" || name == "color";
  }

  const TextStyle& _style;
  std::vector<Look> _looks;
  std::vector<std::string> _open;
};

}  // namespace

TextLayout LayOutText(std::string_view text, const TextStyle& style, float size, float width, bool rich) {
  std::vector<Piece> pieces = Reader(style, size).Read(text, rich);
  const Font& plain = Font::Named(style.font);
  const Font* bold = nullptr;
  TextLayout out;
  float y = 0, x = 0, lineSize = size;
  size_t lineStart = 0;                   // first glyph of the line
  size_t breakGlyph = 0, breakPiece = 0;  // where the line may be broken, right after a space
  float breakWidth = 0;
  const Font* lastFont = nullptr;
  unsigned lastGlyph = 0;
  std::vector<bool> struck;

  auto endLine = [&](float lineWidth) {
    // The base line hangs so that capitals stand in the middle of the line.
    float height = lineSize * style.lineHeight, base = y + height / 2 + plain.CapHeight() * lineSize / 2;
    for (size_t i = lineStart; i < out.glyphs.size(); ++i) out.glyphs[i].y += base;
    for (size_t i = lineStart; i < out.glyphs.size(); ++i) {
      if (!struck[i]) continue;
      size_t last = i;
      while (last + 1 < out.glyphs.size() && struck[last + 1]) ++last;
      const auto& first = out.glyphs[i];
      float end = last + 1 < out.glyphs.size() ? out.glyphs[last + 1].x : lineWidth;
      out.strokes.push_back(
          {first.x, first.y - first.size * 0.3f, end - first.x, first.size * 0.09f, first.color});
      out.strokeLines.push_back(int(out.lineWidths.size()));
      i = last;
    }
    out.lineWidths.push_back(lineWidth);
    out.lineEnds.push_back(int(out.glyphs.size()));
    out.size.x = std::max(out.size.x, lineWidth);
    y += height;
    x = 0;
    lineStart = out.glyphs.size();
    lineSize = size;
    breakPiece = 0;
    lastFont = nullptr;
  };

  for (size_t i = 0; i < pieces.size(); ++i) {
    const Piece& piece = pieces[i];
    const Look& look = piece.look;
    if (piece.letter == '\n') {
      endLine(x);
      continue;
    }
    lineSize = std::max(lineSize, look.size);
    const Font* font = nullptr;
    unsigned glyph = 0;
    float advance = look.size * 1.1f, kerning = 0;
    if (!piece.sprite) {
      if (look.bold && !bold) bold = &Font::Named(style.font == "title" ? "title" : style.font + " bold");
      font = &Font::With(piece.letter, look.bold ? *bold : plain);
      glyph = font->GlyphOf(piece.letter);
      advance = font->Advance(glyph) * look.size;
      if (font == lastFont) kerning = font->Kerning(lastGlyph, glyph) * look.size;
    }
    bool isSpace = piece.letter == ' ';
    if (width >= 0 && x + kerning + advance > width + 0.01f && !isSpace && out.glyphs.size() > lineStart) {
      if (breakPiece > 0) {  // the last word moves down
        out.glyphs.resize(breakGlyph);
        struck.resize(breakGlyph);
        i = breakPiece - 1;
        endLine(breakWidth);
        continue;
      }
      endLine(x);  // a word longer than the line
      lineSize = std::max(lineSize, look.size);
      kerning = 0;
    }
    x += kerning;
    float low = look.low ? look.size * 0.2f : 0;
    Color color = look.isWhite ? Color() : look.color;
    out.glyphs.push_back({font, piece.sprite, glyph, x, low, look.size, color});
    struck.push_back(look.struck);
    float before = x;
    x += advance;
    lastFont = font;
    lastGlyph = glyph;
    if (isSpace || piece.letter == '-') {
      breakGlyph = out.glyphs.size();
      breakPiece = i + 1;
      breakWidth = isSpace ? before : x;
    }
  }
  endLine(x);
  out.size.y = y;
  return out;
}

}  // namespace engine
