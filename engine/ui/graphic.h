#pragma once
// What can be seen of the interface: panels and pictures here, text in label.h. A graphic stands beside a
// Box.

#include <string>

#include "engine/content/reference.h"
#include "engine/math/vec.h"
#include "engine/render/texture.h"
#include "engine/scene/component.h"

namespace engine {

class Box;
class Painter;
class Sprite;

class Graphic : public Component {
 public:
  Color color;
  bool blocksTouches = false;  // keeps them from what lies behind it
  Box& GetBox() const;         // adds one when there is none

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  friend class Box;
  friend class Canvas;
  virtual void Draw(Painter& painter, Rect area) = 0;
  // What it asks for in a box that fits its content; width < 0: as wide as it likes.
  virtual Vec2 Measure(float width) {
    (void)width;
    return {};
  }
  void MarkLayout();  // it asks for another size now
};

// A plain or rounded panel, a sprite, or part of either.
class Image : public Graphic {
 public:
  enum class Filling { None, Right, Up, Radial };  // Radial: clockwise from the top
  Image() { blocksTouches = true; }

  void SetSprite(const Sprite* sprite);     // null: a panel
  void SetSprite(const std::string& name);  // FindSprite's names
  // Of an atlas that may still be loading, or by itself.
  void SetSprite(const ContentReference<Sprite>& reference);
  const Sprite* GetSprite() const { return _sprite.Get(); }
  TextureRef texture;  // in place of a sprite: a camera's picture

  // All of these may change at any time.
  float radius = 0;  // units; of panels
  float border = 0;
  Color borderColor;
  bool roundCorners[4] = {true, true, true, true};  // from the upper left one, clockwise
  float shadow = 0;                                 // units that a soft shadow reaches
  Color shadowColor{0, 0, 0, 0.3f};
  bool hasGradient = false;  // from `color` at the bottom to this at the top
  Color gradient;
  float gradientAngle = 0;     // degrees, clockwise: at 90 it runs from left to right
  float gradientOffset = 0;    // -1 to 1: above 0 there is more of `gradient`
  float lip = 0;               // units of a darker lower edge, which make a panel look raised
  void SetGloss(float share);  // a gradient from the present colour to one so much lighter
  Filling filling = Filling::None;
  float fill = 1;               // how much of it shows
  bool fillsBackwards = false;  // from the other end, or counter-clockwise
  float grey = 0;               // 0 to 1: how much of its colour a picture loses; not on sheets in the world
  bool keepsShape = true;       // a sprite is never stretched out of its proportions

 protected:
  void Draw(Painter& painter, Rect area) override;
  Vec2 Measure(float width) override;

 private:
  void DrawSprite(Painter& painter, Rect area) const;
  void DrawPanel(Painter& painter, Rect area) const;
  Rect FilledPart(Rect area) const;
  Color ColorAt(Rect area, Vec2 point) const;
  void DrawFan(Painter& painter, Rect area, const TextureRef& texture, Rect uv) const;
  Ref<const Sprite> _sprite;
  int _request = 0;  // the latest one for a sprite
};

}  // namespace engine
