#include "engine/ui/text/label.h"

#include <cmath>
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

// True when that is another one. A field that is typed into says all of it in every frame.
template <class T>
bool Renew(T& field, T value) {
  return std::exchange(field, value) != value;
}

}  // namespace

Label::Label() = default;
Label::~Label() = default;

void Label::Change() {
  _layout.reset();
  MarkLayout();
}
void Label::SetText(std::string text) {
  if (_text == text) return;
  _text = std::move(text);
  Change();
}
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

Vec2 Label::Measure(float width) {
  return LayOutText(_text, _style, _style.size, _wraps ? width : -1, _rich).size;
}

const TextLayout& Label::LayoutFor(Vec2 room) {
  // A little more room never changes the lines that a fitting box was measured for.
  if (_layout && std::fabs(_room.x - room.x) < 0.01f && std::fabs(_room.y - room.y) < 0.01f) return *_layout;
  _room = room;
  _size = _style.size;
  while (true) {
    _layout =
        std::make_unique<TextLayout>(LayOutText(_text, _style, _size, _wraps ? room.x + 0.05f : -1, _rich));
    bool fits = _layout->size.x <= room.x + 0.1f && _layout->size.y <= room.y + 0.1f;
    if (fits || _smallest <= 0 || _size <= _smallest) return *_layout;
    _size = std::max(_smallest, _size * 0.92f);
  }
}

int Label::LineCount() { return int(LayoutFor(GetBox().ActualSize()).lineWidths.size()); }

float Label::ShownSize() {
  LayoutFor(GetBox().ActualSize());
  return _size;
}

void Label::Draw(Painter& painter, Rect area) {
  if (_text.empty()) return;
  const TextLayout& text = LayoutFor({area.width, area.height});
  Vec2 corner(area.x, area.Top() - (area.height - text.size.y) * (1 - _alignment.y));
  Color tint(color.r * _style.color.r, color.g * _style.color.g, color.b * _style.color.b,
             color.a * _style.color.a);
  bool upright = !painter.world && painter.place.IsUpright();
  bool exact = upright && std::fabs(painter.place.a - painter.resolution) < 0.001f;
  std::vector<UiPoint> points;
  TextureRef texture;
  auto flush = [&] {
    if (!points.empty()) painter.Triangles(points, texture);
    points.clear();
  };
  auto quad = [&](const SheetPicture& picture, Vec2 pen, float scale, Color with) {
    if (!picture.texture) return;
    if (texture != picture.texture) {
      flush();
      texture = picture.texture;
    }
    if (exact) {  // whole pixels keep the letters sharp
      Vec2 seen = painter.place * pen;
      pen = {(std::round(seen.x) - painter.place.tx) / painter.place.a,
             (std::round(seen.y) - painter.place.ty) / painter.place.d};
    }
    Vec2 low = pen + picture.offset * scale, high = low + picture.size * scale;
    const Rect& uv = picture.uv;
    UiPoint a{low, {uv.x, uv.y}, with}, b{{high.x, low.y}, {uv.Right(), uv.y}, with};
    UiPoint c{high, {uv.Right(), uv.Top()}, with}, d{{low.x, high.y}, {uv.x, uv.Top()}, with};
    for (const UiPoint& p : {a, b, c, a, c, d}) points.push_back(p);
  };
  auto write = [&](Vec2 offset, float outline, const Color* only) {
    size_t line = 0;
    for (size_t i = 0; i < text.glyphs.size(); ++i) {
      while (int(i) >= text.lineEnds[line]) ++line;
      const auto& glyph = text.glyphs[i];
      Color with =
          only ? *only
               : Color(tint.r * glyph.color.r, tint.g * glyph.color.g, tint.b * glyph.color.b, tint.a);
      if (!only && glyph.color != Color()) with = glyph.color.WithAlpha(glyph.color.a * tint.a);
      Vec2 pen(corner.x + glyph.x + (area.width - text.lineWidths[line]) * _alignment.x, corner.y - glyph.y);
      pen += offset;
      if (glyph.sprite) {
        if (only) continue;
        float size = glyph.size;
        flush();
        int pixels = Clamp(int(std::lround(size * painter.resolution)), 1, 512);
        const SheetPicture& picture = painter.Sheet().Picture(*glyph.sprite, pixels, pixels);
        if (picture.texture) {
          painter.Picture({pen.x + size * 0.05f, pen.y - size * 0.14f, size, size}, picture.texture,
                          picture.uv, Color(1, 1, 1, tint.a));
        }
        continue;
      }
      int pixels = Clamp(int(std::lround(glyph.size * painter.resolution)), 4, 200);
      float grown = (outline / glyph.size + _style.weight) * float(pixels);
      quad(painter.Sheet().Glyph(*glyph.font, glyph.glyph, pixels, grown), pen, glyph.size / float(pixels),
           with);
    }
  };
  if (_style.shadow != Vec2()) {
    Color shade = _style.shadowColor.WithAlpha(_style.shadowColor.a * tint.a);
    write(_style.shadow, _style.outline, &shade);
  }
  if (_style.outline > 0) {
    Color edge = _style.outlineColor.WithAlpha(_style.outlineColor.a * tint.a);
    write({}, _style.outline, &edge);
  }
  write({}, 0, nullptr);
  flush();
  for (size_t i = 0; i < text.strokes.size(); ++i) {
    const auto& stroke = text.strokes[i];
    float x =
        corner.x + stroke.x + (area.width - text.lineWidths[size_t(text.strokeLines[i])]) * _alignment.x;
    Color with = stroke.color == Color() ? tint : stroke.color.WithAlpha(stroke.color.a * tint.a);
    painter.Panel({x, corner.y - stroke.y - stroke.thickness / 2, stroke.width, stroke.thickness}, with, 0);
  }
}

}  // namespace engine
