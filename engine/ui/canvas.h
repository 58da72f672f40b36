#pragma once
// What boxes are drawn on: the screen, or a sheet in the world.
//
// On the screen its size follows the window: 1080 units high, and wider or narrower with the screen's shape.
// In the world it stands at its node, one unit as long as the node's scale says, in metres.

#include "engine/render/overlay.h"
#include "engine/ui/box.h"

namespace engine {

class Sheet;
class CanvasGroup;

class Canvas : public Box {
 public:
  explicit Canvas(int order = 0, bool inWorld = false) : _order(order), _inWorld(inWorld) {}
  static constexpr float kHeight = 1080;

  // Higher ones lie on top; equal ones in the order in which they were shown.
  int Order() const { return _order; }
  void SetOrder(int order);
  bool IsInWorld() const { return _inWorld; }
  // Keeps clear of notches and rounded corners on both sides.
  bool safeArea = false;
  float Scale() const;  // pixels a unit
  void ForceLayout();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class Box;
  friend class Graphic;
  friend class CanvasGroup;
  friend class Ui;
  struct Look;
  void Layout();  // what has changed
  void Paint();
  void PaintBox(Box& box, const Flat& above, const Look& look);

  int _order, _shown = 0;
  bool _inWorld;
  bool _pictureStale = true, _movedBelow = true, _layingOut = false;
  OverlayLayer _layer;
};

// Fades, greys out or lets through all that lies below its node.
class CanvasGroup : public Component {
 public:
  float Alpha() const { return _alpha; }
  void SetAlpha(float alpha);
  bool interactable = true;   // else buttons below look disabled and do nothing
  bool blocksTouches = true;  // else fingers pass through
  void SetInteractable(bool value);
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Mark();
  float _alpha = 1;
};

// Cuts off what lies below its node and outside of its box.
class Mask : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace engine
