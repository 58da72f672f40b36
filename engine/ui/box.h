#pragma once
// A rectangle of the interface: a node's place on its canvas. Everything that shows or reacts stands on a
// node with a Box. Units are the canvas's: a screen is 960 to 1080 of them high. x grows to the right, y upwards.
//
// Anchors say which part of the parent it hangs on (0 to 1 along each side), the pivot which of its own
// points. Where both anchors are the same, Size is the size; where they lie apart, it is what is added to
// that stretch.
//
// The layout moves the node's local position; tweens may move, turn and scale the node on top of it.

#include <functional>
#include <vector>

#include "engine/math/vec.h"
#include "engine/scene/component.h"
#include "engine/ui/pictures/flat.h"

namespace engine {

class Canvas;
class CanvasGroup;
class Graphic;
class LayoutGroup;
class Mask;

// The nine places of a rectangle.
enum class Place { LeftTop, Top, RightTop, Left, Center, Right, LeftBottom, Bottom, RightBottom };
constexpr Vec2 PlaceOf(Place place) { return {float(int(place) % 3) / 2, 1 - float(int(place) / 3) / 2}; }

class Box : public Component {
 public:
  ~Box() override;

  // --- place ---
  Vec2 AnchorMin() const { return _anchorMin; }
  Vec2 AnchorMax() const { return _anchorMax; }
  Vec2 Pivot() const { return _pivot; }
  Vec2 Position() const { return _position + Moves(); }  // of the pivot, from the anchor
  Vec2 Size() const { return _size; }
  void SetAnchors(Vec2 min, Vec2 max);
  void SetPivot(Vec2 pivot);
  void SetPosition(Vec2 position);
  void SetSize(Vec2 size);
  // Hangs it on a place of the parent by the same place of its own.
  void SetPlace(Place place, Vec2 position = {});
  // Fills the parent but for these margins.
  void Fill(float left = 0, float top = 0, float right = 0, float bottom = 0);

  // --- call MarkLayout after changing one of these ---
  bool fitsWidth = false, fitsHeight = false;  // as large as its content asks
  Vec2 minSize;                                // of one that fits
  float grow = 0;                              // its share of the room that is left in a row or column
  bool ignoresGroup = false;                   // keeps its own place
  void MarkLayout();

  // --- as laid out ---
  // Asks for the layout first if something has changed since.
  Vec2 ActualSize();
  Rect LocalRect();   // around the pivot
  Rect ScreenRect();  // pixels; around all of it when it is turned
  // Between pixels and the units around this box's pivot.
  Vec2 FromScreen(Vec2 pixels);
  Vec2 ToScreen(Vec2 local);
  Canvas* GetCanvas() const;  // null without one
  Box* ParentBox() const { return _parent; }

  bool blocksTouches = false;  // an invisible area for fingers; graphics have a switch of their own
  // For what is no rectangle: whether a point inside, in units around the pivot, counts as touched.
  std::function<bool(Vec2)> touchFilter;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnTreeChanged() override;
  void PartsChanged() { _partsStale = true; }  // graphics, groups and masks beside it

 protected:
  friend class Canvas;
  friend class LayoutGroup;
  friend class Ui;

  virtual bool IsCanvas() const { return false; }
  const std::vector<Box*>& ChildBoxes();
  void FindParts();
  Vec2 Measure(float width);  // what its content asks for; width < 0: as wide as it likes
  void SetActual(Vec2 size, Vec2 pivotInParent);
  void PlaceFreely();  // by its anchors
  void Settle();       // lays out what has changed in it and below
  Vec2 Moves() const;  // what others did to the node's position since the layout
  Flat Local() const;  // from around this pivot to around the parent's
  Flat ToCanvas() const;
  void EnsureLayout();

  Vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f}, _position, _size{100, 100};
  Vec2 _actual, _written;  // as laid out: size, and where that put the node
  Box* _parent = nullptr;
  std::vector<Box*> _childBoxes;
  std::vector<Graphic*> _graphics;
  LayoutGroup* _group = nullptr;
  CanvasGroup* _fade = nullptr;
  Mask* _mask = nullptr;
  struct Measured {
    float width = -2;  // -2: unknown
    Vec2 size;
  } _measured[2];
  bool _childrenStale = true, _partsStale = true;
  bool _layoutStale = true, _belowStale = true, _hasWritten = false;
};

}  // namespace engine
