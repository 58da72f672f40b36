/*
 * Lays a text out for its box, shrinks it where it must fit, and draws it with shadow, rim and
 * strokes. Changes to text or size drop the layout, and LayoutFor makes it anew when drawing or a
 * question about the shown text needs it. Measure lays out on its own and keeps nothing. Draw
 * hands the layout to a Writer, which turns glyphs into triangles and gathers them as long as they
 * share a texture.
 */
#include "engine/ui/text/label.h"

#include <cmath>
#include <optional>
#include <utility>

#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/pictures/painter.h"
#include "engine/ui/pictures/picture_sheet.h"
#include "engine/ui/pictures/sprite.h"
#include "engine/ui/text/font.h"
#include "engine/ui/text/text_layout.h"

namespace engine {
namespace {

// The smallest letters that are read on a phone, in units. What would need smaller ones in one line takes two.
constexpr float kReadable = 29;

std::optional<TextLayout> LayOutInTwo(const std::string& text, TextStyle style, float size, float width,
                                      bool rich) {
  // The lines move closer so that two fit where one was meant to stand.
  style.lineHeight = std::min(style.lineHeight, 1.1f);
  TextLayout layout = LayOutText(text, style, size, width, rich);
  // Only exactly two lines with whole words will do; anything else counts as no layout.
  if (layout.lineWidths.size() != 2 || layout.breaksWord) return {};
  return layout;
}

// True when that is another one. A field that is typed into says all of it in every frame.
template <class T>
bool Renew(T& field, T value) {
  // Stores the new value in any case and compares the old one with it.
  return std::exchange(field, value) != value;
}

// Draws a text that has been laid out. Letters that lie in one sheet are gathered and drawn at once.
class Writer {
 public:
  // `_corner` is the upper left of the text, with y upwards: 60 units of spare height and an
  // alignment of 0.5 put it 30 below the top. The layout is held by reference and must outlive the
  // writer.
  Writer(Painter& painter, const TextLayout& text, Rect area, Vec2 alignment, float weight)
      : _painter(painter),
        _text(text),
        _weight(weight),
        _width(area.width),
        _align(alignment.x),
        _corner(area.x, area.Top() - (area.height - text.size.y) * (1 - alignment.y)) {
    const bool isUpright = !painter.world && painter.place.IsUpright();
    // Only here does a pixel of the sheet meet one of the screen, so only here does AddLetter
    // round positions.
    _isExact = isUpright && std::fabs(painter.place.a - painter.resolution) < 0.001f;
  }

  // The letters alone and in one colour, as a shadow or a rim below the text itself.
  void WriteUnder(Color color, Vec2 offset, float outline) {
    // Nothing is flushed at the end: these points stay in front of the next layer's, so that layer
    // covers them, in one draw if the texture is the same.
    ForEachGlyph([&](const TextLayout::Glyph& glyph, Vec2 pen) {
      if (!glyph.sprite) AddLetter(glyph, pen + offset, outline, color);
    });
  }

  void Write(Color tint) {
    ForEachGlyph([&](const TextLayout::Glyph& glyph, Vec2 pen) {
      if (glyph.sprite) {
        AddPicture(glyph, pen, tint.a);
      } else {
        AddLetter(glyph, pen, 0, Tinted(glyph.color, tint));
      }
    });
    // The last letters must be out before the strokes, which would otherwise lie below them.
    Flush();
    for (size_t i = 0; i < _text.strokes.size(); ++i) {
      const auto& stroke = _text.strokes[i];
      const float x = _corner.x + stroke.x + Indent(size_t(_text.strokeLines[i]));
      _painter.Panel({x, _corner.y - stroke.y - stroke.thickness / 2, stroke.width, stroke.thickness},
                     Tinted(stroke.color, tint), 0);
    }
  }

 private:
  // White parts take the label's colour, others keep their own.
  static Color Tinted(Color own, Color tint) { return own == Color() ? tint : own.WithAlpha(own.a * tint.a); }
  // A line of 200 in a width of 300 starts 50 in when centred.
  float Indent(size_t line) const { return (_width - _text.lineWidths[line]) * _align; }

  template <class Visit>
  void ForEachGlyph(Visit visit) {
    // Glyphs stand in line order, and an end is the index behind a line's last glyph. With ends 3,
    // 3, 5 glyph 3 passes the empty line and lands in the third.
    size_t line = 0;
    for (size_t i = 0; i < _text.glyphs.size(); ++i) {
      while (int(i) >= _text.lineEnds[line]) ++line;
      const auto& glyph = _text.glyphs[i];
      visit(glyph, Vec2(_corner.x + glyph.x + Indent(line), _corner.y - glyph.y));
    }
  }

  void AddLetter(const TextLayout::Glyph& glyph, Vec2 pen, float outline, Color color) {
    // 28 units at a resolution of 2 are drawn with 56 pixels and a scale of 0.5. Beyond the limits
    // the picture is stretched instead.
    const int pixels = Clamp(int(std::lround(glyph.size * _painter.resolution)), 4, 200);
    // The outline goes from units to a share of the size to pixels: 2 units on 28 at 56 pixels
    // make 4. The weight is such a share already.
    const float grown = (outline / glyph.size + _weight) * float(pixels), scale = glyph.size / float(pixels);
    const SheetPicture& picture = _painter.Sheet().Glyph(*glyph.font, glyph.glyph, pixels, grown);
    if (!picture.texture) return;
    if (_texture != picture.texture) {
      // Before the texture changes, as Flush draws with the old one.
      Flush();
      _texture = picture.texture;
    }
    if (_isExact) {  // whole pixels keep the letters sharp
      // To the screen, rounded, and back again; the scales `a` and `d` suffice because the place
      // is upright.
      const Vec2 seen = _painter.place * pen;
      pen = {(std::round(seen.x) - _painter.place.tx) / _painter.place.a,
             (std::round(seen.y) - _painter.place.ty) / _painter.place.d};
    }
    const Vec2 low = pen + picture.offset * scale, high = low + picture.size * scale;
    const Rect& uv = picture.uv;
    const UiPoint a{low, {uv.x, uv.y}, color}, b{{high.x, low.y}, {uv.Right(), uv.y}, color};
    const UiPoint c{high, {uv.Right(), uv.Top()}, color}, d{{low.x, high.y}, {uv.x, uv.Top()}, color};
    _points.insert(_points.end(), {a, b, c, a, c, d});
  }

  void AddPicture(const TextLayout::Glyph& glyph, Vec2 pen, float alpha) {
    // Pending letters go first, so that what overlaps keeps the order of the text.
    Flush();
    const float size = glyph.size;
    const int pixels = Clamp(int(std::lround(size * _painter.resolution)), 1, 512);
    const SheetPicture& picture = _painter.Sheet().Picture(*glyph.sprite, pixels, pixels);
    if (!picture.texture) return;
    _painter.Picture({pen.x + size * 0.05f, pen.y - size * 0.14f, size, size}, picture.texture, picture.uv,
                     Color(1, 1, 1, alpha));
  }

  void Flush() {
    if (!_points.empty()) _painter.Triangles(_points, _texture);
    _points.clear();
  }

  Painter& _painter;
  const TextLayout& _text;
  const float _weight, _width, _align;
  const Vec2 _corner;
  bool _isExact = false;
  std::vector<UiPoint> _points;
  TextureRef _texture;
};

}  // namespace

Label::Label() = default;
Label::~Label() = default;

void Label::Change() {
  // Colour and alignment don't come through here: they are read at drawing and leave the lines as
  // they are.
  _layout.reset();
  MarkLayout();
}
void Label::SetText(std::string text) {
  if (_text == text) return;
  _text = std::move(text);
  Change();
}
// Styles aren't compared, so each call costs a new layout.
void Label::SetStyle(const TextStyle& style) { _style = style, Change(); }
void Label::SetFontSize(float size) {
  if (Renew(_style.size, size)) Change();
}
void Label::SetWraps(bool wraps) {
  if (Renew(_wraps, wraps)) Change();
}
void Label::SetSmallest(float size) {
  if (Renew(_smallest, size)) Change();
}
void Label::SetRich(bool rich) {
  if (Renew(_rich, rich)) Change();
}

// Makes `size` smaller where the longest word needs it.
TextLayout Label::LayOut(float& size, float width) const {
  constexpr float kLeast = 0.6f;  // of the style's
  while (true) {
    TextLayout layout = LayOutText(_text, _style, size, _wraps ? width : -1, _rich);
    // Gives up at 60% of the style's size, 18 for 30, or when not even one letter's size fits the
    // width. A negative width, which means no limit, ends here at once.
    if (!layout.breaksWord || width < size || size <= _style.size * kLeast) return layout;
    size *= 0.985f;
  }
}

Vec2 Label::Measure(float width) {
  float size = _style.size;
  const Vec2 asked = LayOut(size, width).size;
  // Estimates the line at the smallest readable size: 600 wide at size 40 is 435 at 29. A width of
  // 450 keeps one line and leaves the shrinking to LayoutFor; 400 asks for the height of two.
  if (_wraps || _smallest <= 0 || width < 0 || asked.x * std::min(1.0f, kReadable / size) <= width)
    return asked;
  const auto two = LayOutInTwo(_text, _style, kReadable, width, _rich);
  return two ? two->size : asked;
}

const TextLayout& Label::LayoutFor(Vec2 room) {
  // A little more room never changes the lines that a fitting box was measured for.
  if (_layout && std::fabs(_room.x - room.x) < 0.01f && std::fabs(_room.y - room.y) < 0.01f) return *_layout;
  _room = room;
  _size = _style.size;
  while (true) {
    _layout = std::make_unique<TextLayout>(LayOut(_size, room.x + 0.05f));
    bool fits = _layout->size.x <= room.x + 0.1f && _layout->size.y <= room.y + 0.1f;
    if (fits || _smallest <= 0 || _size <= _smallest) break;
    const bool isWide = !_wraps && _layout->size.x > room.x;
    // One line that is too wide jumps by proportion, 500 in 400 to 80%; everything else goes down
    // in steps of 3%. The cap of 0.999 makes each round smaller, and `_smallest` ends the loop.
    _size = std::max(_smallest, _size * (isWide ? std::min(0.999f, room.x / _layout->size.x) : 0.97f));
  }
  const bool isCut = _layout->size.x > room.x + 0.1f;
  // Two lines are tried only for a label that doesn't wrap but may shrink, when its letters got
  // too small to read or still stick out.
  if (_wraps || _smallest <= 0 || (_size >= std::min(kReadable, _style.size) && !isCut)) return *_layout;
  constexpr float kSpare = 0.2f;  // of the size, above the first line and below the last one
  // Breaking must pay: from size 20 the two lines have to be larger than 21. A cut text takes
  // smaller ones too.
  const float least = isCut ? std::min(kReadable, _smallest) : _size * 1.05f;
  // From large to small, so the first that fits is the largest tried. If none does, the one line
  // stays.
  for (float size = _style.size; size > least; size *= 0.97f) {
    auto two = LayOutInTwo(_text, _style, size, room.x + 0.05f, _rich);
    if (!two || two->size.y > room.y + size * kSpare) continue;
    _size = size;
    *_layout = *std::move(two);
    break;
  }
  return *_layout;
}

int Label::LineCount() { return int(LayoutFor(GetBox().ActualSize()).lineWidths.size()); }

float Label::ShownSize() {
  // Called for its side effect: it brings `_size` up to date.
  LayoutFor(GetBox().ActualSize());
  return _size;
}

Rect Label::WrittenArea() {
  const Rect area = GetBox().LocalRect();
  const Vec2 size = LayoutFor({area.width, area.height}).size;
  return {area.x + (area.width - size.x) * _alignment.x, area.y + (area.height - size.y) * _alignment.y,
          size.x, size.y};
}

void Label::Draw(Painter& painter, Rect area) {
  if (_text.empty()) return;
  const Color tint(color.r * _style.color.r, color.g * _style.color.g, color.b * _style.color.b,
                   color.a * _style.color.a);
  Writer writer(painter, LayoutFor({area.width, area.height}), area, _alignment, _style.weight);
  // Shadow and rim fade along with the label.
  auto under = [&](Color shade) { return shade.WithAlpha(shade.a * tint.a); };
  // The shadow is grown by the outline as well, so it has the shape of the rimmed letters. Shadow,
  // rim, text: each covers the one before.
  if (_style.shadow != Vec2()) writer.WriteUnder(under(_style.shadowColor), _style.shadow, _style.outline);
  if (_style.outline > 0) writer.WriteUnder(under(_style.outlineColor), {}, _style.outline);
  writer.Write(tint);
}

}  // namespace engine
