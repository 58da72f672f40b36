#pragma once
// Drawings that are made anew in each frame: characters, games, whatever moves more than a widget does.
//
//   Drawn("Moon", [](const Pen& pen, Vec2 size) { pen.Disc({}, size.y / 2, Color::Hex(0xF7E2BE)); })
//       .Size(200, 200)

#include <functional>
#include <string>
#include <vector>

#include "engine/ui/make.h"
#include "engine/ui/pictures/painter.h"

namespace core {

// Draws around a place, in units and with y upwards. All but pictures goes into one draw call.
struct Pen {
  engine::Painter& painter;
  engine::Flat place;

  // Degrees, counter-clockwise.
  Pen At(engine::Vec2 at, float turn = 0, engine::Vec2 scale = {1, 1}) const;

  void Box(engine::Rect area, engine::Color low, engine::Color top, float radius = 0) const;
  void Box(engine::Rect area, engine::Color color, float radius = 0) const {
    Box(area, color, color, radius);
  }
  void Frame(engine::Rect area, engine::Color color, float radius, float width) const;
  void Disc(engine::Vec2 at, float radius, engine::Color color) const;
  void Glow(engine::Vec2 at, float radius, engine::Color color) const;
  void Oval(engine::Vec2 at, engine::Vec2 radii, engine::Color low, engine::Color top) const;
  void Line(engine::Vec2 from, engine::Vec2 to, float width, engine::Color color) const;
  // Clockwise from the top, of an opaque colour.
  void Arc(engine::Vec2 at, float radius, float width, float share, engine::Color color) const;
  // Any outline of which its first point sees all, with a soft edge.
  void Shape(const std::vector<engine::Vec2>& outline, engine::Color low, engine::Color top) const;
  void Shape(const std::vector<engine::Vec2>& outline, engine::Color color) const {
    Shape(outline, color, color);
  }
  // A smooth outline through a few points.
  void Soft(const std::vector<engine::Vec2>& through, engine::Color low, engine::Color top) const;
  // Keep the size from frame to frame, or the sheet of pictures fills; scale the pen instead.
  void Picture(const std::string& sprite, engine::Vec2 at, float size, engine::Color tint = {}) const;
};

// Whatever a pen draws in a box, around its middle.
class Drawing : public engine::Graphic {
 public:
  std::function<void(const Pen&, engine::Vec2 size)> draw;

 protected:
  void Draw(engine::Painter& painter, engine::Rect area) override;
};
engine::make::Element Drawn(std::string name, std::function<void(const Pen&, engine::Vec2)> draw);

}  // namespace core
