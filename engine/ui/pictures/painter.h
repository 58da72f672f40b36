#pragma once
// Draws graphics where their boxes stand: on the screen, or on a sheet in the world.

#include <vector>

#include "engine/render/ui_canvas.h"
#include "engine/ui/pictures/flat.h"

namespace engine {

class PaintedSheet;
class PictureSheet;

class Painter {
 public:
  Painter(UiCanvas& canvas, PictureSheet& sheet) : _canvas(canvas), _sheet(sheet) {}

  PictureSheet& Sheet() { return _sheet; }
  void SetGrey(float grey) { _canvas.grey = grey; }  // of the pictures drawn next; not on sheets in the world
  // For the graphic that is drawn next. `resolution`: pixels that a unit has while nothing is animated.
  Flat place;
  float alpha = 1, resolution = 1;
  PaintedSheet* world = nullptr;  // set for a sheet in the world; null: the screen

  // Units around the box's pivot.
  void Panel(Rect area, Color color, float radius, float border = 0, float softness = 0);
  // With a colour for each corner, from the lower left one counter-clockwise.
  void Panel(Rect area, std::array<Color, 4> colors, float radius, float border = 0, float softness = 0);
  // A border of which only some corners are round; corners by Image's order.
  void Outline(Rect area, Color color, float radius, float border, const bool (&corners)[4]);
  void Picture(Rect area, const TextureRef& texture, Rect uv, Color color);
  void Triangles(std::vector<UiPoint>& points, const TextureRef& texture);  // changes the points
  void PushClip(Rect area);
  void PopClip();
  // Nothing of it can be seen inside the present clip.
  bool IsCutOff(Rect area) const;

 private:
  Rect OnScreen(Rect area) const;
  Rect Around(Rect area) const;
  Color Faded(Color color) const { return color.WithAlpha(color.a * alpha); }
  UiCanvas& _canvas;
  PictureSheet& _sheet;
  std::vector<Rect> _clips;
};

// The outline of a rounded rectangle from its lower left corner, counter-clockwise; corners by Image's order.
std::vector<Vec2> RoundedOutline(Rect area, float radius, const bool (&corners)[4], int steps = 6);

}  // namespace engine
