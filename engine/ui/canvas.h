#pragma once
// What boxes are drawn on: the screen, or a sheet in the world.
//
// On the screen its size follows the window: 1080 units high, and wider or narrower with the screen's shape. A long
// phone is lower than others of its width, so there the units grow: it is only 960 of them high.
// In the world it stands at its node with the size of its box; one unit is as long as the node's scale says,
// in metres. A canvas below another one is a box of that one, drawn in an order of its own.

#include "engine/ui/box.h"

namespace engine {

class Camera;
class Painter;

class Canvas : public Box {
 public:
  explicit Canvas(int order = 0, bool inWorld = false) : _order(order), _inWorld(inWorld) {}
  static constexpr float kHeight = 1080;      // units, up to 16:9
  static constexpr float kLeastHeight = 960;  // from 20:9 on
  static constexpr float kLeastWidth = 1440;  // narrower screens see everything smaller

  // Higher ones lie on top; equal ones in the order in which they were shown.
  int Order() const { return _order; }
  void SetOrder(int order);
  bool IsInWorld() const { return _inWorld; }
  bool safeArea = false;  // keeps clear of notches and round corners at the sides
  static float Scale();   // pixels a unit, on the screen
  void ForceLayout();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class Box;
  friend class Ui;
  bool IsCanvas() const override { return true; }
  void Fit();  // to the screen
  Vec2 ToPixels(Vec2 onCanvas) const;
  bool FromPixels(Vec2 pixels, Vec2& onCanvas) const;
  void Paint(Painter& painter);
  void PaintBox(Painter& painter, Box& box, const Flat& place, float alpha);
  Box* Touched(Vec2 pixels);
  Box* TouchedIn(Box& box, Vec2 point);

  int _order, _shown = 0;
  bool _inWorld, _layingOut = false;
  Vec2 _screen;  // that it was fitted to
  Rect _safe;
};

// Fades, greys out or lets through all that lies below its node.
class CanvasGroup : public Component {
 public:
  float alpha = 1;
  bool interactable = true;          // else buttons below look disabled and do nothing
  bool blocksTouches = true;         // else fingers pass through
  void SetInteractable(bool value);  // also shows it on the buttons
  void OnEnabled() override;
  void OnDisabled() override;
};

// Cuts off what lies below its node and outside of its box.
class Mask : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace engine
