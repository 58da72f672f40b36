#pragma once
// A rectangle of the interface: a node's place on its canvas. Everything that shows or reacts stands on a node with
// a Box. Units are the canvas's: a screen is 1080 of them high. x grows to the right, y upwards.
//
// Anchors say which part of the parent it hangs on (0 to 1 along each side), the pivot which of its own points.
// Where both anchors are the same, Size is the size; where they lie apart, it is what is added to that stretch.

#include <vector>

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {

class Canvas;
class Graphic;
class LayoutGroup;

// The nine places of a rectangle.
enum class Place { LeftTop, Top, RightTop, Left, Center, Right, LeftBottom, Bottom, RightBottom };
constexpr Vec2 PlaceOf(Place place) { return {float(int(place) % 3) / 2, 1 - float(int(place) / 3) / 2}; }

class Box : public Component {
 public:
  // --- place ---
  Vec2 AnchorMin() const { return _anchorMin; }
  Vec2 AnchorMax() const { return _anchorMax; }
  Vec2 Pivot() const { return _pivot; }
  Vec2 Position() const;  // of the pivot, from the anchor
  Vec2 Size() const { return _size; }
  void SetAnchors(Vec2 min, Vec2 max);
  void SetPivot(Vec2 pivot);
  void SetPosition(Vec2 position);
  void SetSize(Vec2 size);
  // Hangs it on a place of the parent by the same place of its own.
  void SetPlace(Place place, Vec2 position = {});
  // Fills the parent but for these margins.
  void Fill(float left = 0, float top = 0, float right = 0, float bottom = 0);

  // --- within layout groups ---
  bool fitsWidth = false, fitsHeight = false;  // as large as its content asks (also outside of groups)
  float grow = 0;                              // its share of the room that is left
  bool ignoresGroup = false;                   // keeps its own place
  Vec2 minSize;
  void MarkLayout();  // call after changing one of these

  // --- as laid out ---
  // Asks for the layout first if something has changed since.
  Vec2 ActualSize() const;
  Rect LocalRect() const;    // around the pivot
  Rect ScreenRect() const;   // pixels; around all of it when it is turned
  bool IsOnScreenPoint(Vec2 pixels) const;
  // From pixels to the units around this box's pivot.
  Vec2 FromScreen(Vec2 pixels) const;
  Vec2 ToScreen(Vec2 local) const;
  Canvas* GetCanvas() const;  // null without one
  Box* ParentBox() const { return _parent; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnMoved() override;
  void OnTreeChanged() override;

 protected:
  friend class Canvas;
  friend class Graphic;
  friend class LayoutGroup;
  friend class Ui;
  // A flat transform: x' = a x + c y + tx, y' = b x + d y + ty.
  struct Flat {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
    Vec2 operator*(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    Flat operator*(const Flat& o) const;
    Flat Inverse() const;
    bool operator==(const Flat&) const = default;
  };

  const std::vector<Box*>& ChildBoxes();
  const std::vector<Graphic*>& Graphics();
  Vec2 Measure(float width);  // what its content asks for; width < 0: as wide as it likes
  void Arrange(Vec2 parentSize, Vec2 parentPivot, bool force);
  void SetActual(Vec2 size, Vec2 pivotFromParentPivot, bool force);
  void TakeMoves();  // what others did to the node's own position
  void MarkPicture();
  Flat LocalFlat() const;

  Vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f}, _position, _size{100, 100};
  Vec2 _actual, _written;  // size, and the node position as the layout left it
  Box* _parent = nullptr;
  std::vector<Box*> _childBoxes;
  std::vector<Graphic*> _graphics;
  LayoutGroup* _group = nullptr;
  Flat _toCanvas;
  bool _childrenStale = true, _graphicsStale = true, _layoutStale = true, _hasWritten = false;
  bool _belowStale = true;
};

}  // namespace engine
