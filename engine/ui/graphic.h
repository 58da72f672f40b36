#pragma once
// What can be seen of the interface: pictures here, text in label.h. A graphic stands beside a Box.

#include <functional>
#include <string>
#include <vector>

#include "engine/math/vec.h"
#include "engine/render/overlay.h"
#include "engine/scene/component.h"

namespace engine {

class Box;
class Sprite;

// Triangles around a box's pivot, kept until the graphic changes.
struct Shape {
  std::vector<OverlayVertex> vertices;
  std::vector<uint32_t> indices;
  OverlayTexture texture = 0;
  void Clear() { vertices.clear(), indices.clear(), texture = 0; }
  void Quad(Rect place, Vec2 uvMin, Vec2 uvMax, const uint8_t (&color)[4]);
};

class Graphic : public Component {
 public:
  engine::Color Color() const { return _color; }
  void SetColor(engine::Color color);
  // Whether it keeps touches from what lies behind it.
  bool blocksTouches = false;
  // A second colour that the first one turns into, at this angle (0: from left to right, 90: upwards).
  void SetGradient(engine::Color to, float degrees = 90);
  void ClearGradient();
  void Mark();  // it looks different now

  Box& GetBox() const;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  friend class Box;
  friend class Canvas;
  // The triangles for a box of this size; `scale` is how many pixels a unit will be.
  virtual void Draw(Shape& shape, Rect rect, float scale) = 0;
  virtual Vec2 Measure(float width) { (void)width; return {}; }  // what it asks for in a box that fits its content
  void MarkLayout();

  engine::Color _color;

 private:
  Shape _shape;
  Vec2 _shapeSize{-1, -1};
  float _shapeScale = 0;
  uint32_t _sheetVersion = 0;
  mutable Ref<Box> _box;
  engine::Color _gradient;
  float _gradientAngle = 0;
  bool _hasGradient = false, _stale = true;
};

// A sprite, a plain or rounded panel, or part of either.
class Image : public Graphic {
 public:
  enum class Filling { None, Right, Up, Radial };  // Radial: clockwise from the top
  Image() { blocksTouches = true; }

  void SetSprite(const Sprite* sprite);          // null: a plain panel
  void SetSprite(const std::string& name);       // from any atlas
  const Sprite* GetSprite() const { return _sprite.Get(); }
  void SetTexture(OverlayTexture texture);       // a camera's picture, a photo
  void SetRadius(float radius, float border = 0, engine::Color borderColor = {});
  void SetCorners(bool leftTop, bool rightTop, bool rightBottom, bool leftBottom);  // which ones are round
  float Fill() const { return _fill; }
  void SetFill(float amount, Filling direction);
  void SetFill(float amount) { SetFill(amount, _filling == Filling::None ? Filling::Right : _filling); }
  void SetBackwards(bool backwards);             // fills from the other end, or counter-clockwise
  bool keepsShape = true;                        // a sprite is never stretched out of its proportions

 protected:
  void Draw(Shape& shape, Rect rect, float scale) override;
  Vec2 Measure(float width) override;

 private:
  void DrawPanel(Shape& shape, Rect rect, float scale) const;
  Ref<const Sprite> _sprite;
  OverlayTexture _texture = 0;
  float _radius = 0, _border = 0, _fill = 1;
  engine::Color _borderColor;
  Filling _filling = Filling::None;
  bool _backwards = false, _corners[4] = {true, true, true, true};
};

}  // namespace engine
