#pragma once
// The interface on the screen: which widget is under which finger, and the pictures of all canvases.
// make.h builds screens in a few lines; box.h says how places work.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/object.h"
#include "engine/math/vec.h"
#include "engine/scene/node.h"
#include "engine/ui/pointer.h"
#include "engine/ui/stray_taps.h"

namespace engine {

class Box;
class Canvas;
class Input;
class PictureSheet;
class Renderer;
struct Touch;

class Ui {
 public:
  Ui(Renderer& renderer, Input& input);
  ~Ui();

  // The topmost thing that keeps touches at this place of the screen; null: the game gets them.
  Box* BoxAt(Vec2 pixels);
  // Whether this finger is on such a thing now, or so close to a button that it means that.
  bool IsOver(int finger);
  // Whether it has slid off a button in this frame and presses nothing: from now on it is the game's.
  bool HasSlidOff(int finger) const;
  // What a touch means by where it is.
  struct Target {
    Box* box = nullptr;
    Node* pressed = nullptr;  // there or above
  };
  Target TargetOf(const Touch& touch);
  // What a thumb that lands there would press.
  Node* PressedBy(Vec2 thumb);
  // Whether a finger that has pressed this still rests on it, even if it was away meanwhile.
  bool IsPressed(const Node& node) const;
  // What was pressed or edited last.
  Node* Selected() const { return _selected.Get(); }
  void Select(Node* node) { _selected = node; }

  // --- for tests and tutorials ---
  // The first active element of this name ("Settings/Close" narrows it down); null when there is none.
  Node* FindElement(std::string_view name) const;
  // Where to tap it. Throws InvalidOperation when it is missing, off the screen or covered, and says by what.
  Vec2 TapPoint(std::string_view name);

  Vec2 ScreenSize() const;  // pixels
  Rect SafeArea() const;    // pixels: the screen without notches and round corners at its sides
  void SetInsets(float left, float right) { _insets = {left, right}; }  // pixels
  void ForceLayout();                                                   // of all canvases, now

  // For the frame loop.
  void HandleInput();
  void Layout(bool draws = true);

 private:
  friend class Canvas;
  struct Press {
    Pointer pointer;
    Ref<Node> hit, pressed, dragged, over;
    double began = 0;        // real time
    bool isWaiting = false;  // whether it presses or slides
    int slidInFrame = -1;
  };
  void Add(Canvas& canvas);
  void Remove(Canvas& canvas);
  void MarkOrder() { _orderStale = true; }
  const std::vector<Canvas*>& Canvases();
  Box* BoxForThumb(Vec2 pixels);
  bool IsTooLate(const Touch& touch);
  void Begin(const Touch& touch);
  void LookRound(const Touch& stray);
  void Move(Press& press, const Touch& touch);
  void End(Press& press, const Touch& touch);
  void PressDown(Press& press);
  void SlideOff(Press& press);
  void LetGo(Press& press);
  Box* BoxBelow(Node& button, Vec2 pixels);
  void Hover();

  Renderer& _renderer;
  Input& _input;
  std::unique_ptr<PictureSheet> _sheet;
  std::vector<Canvas*> _canvases;  // the lowest first
  std::vector<Press> _presses;
  StrayTaps _strays{*this};
  Ref<Node> _selected, _hovered;
  Vec2 _insets;
  int _lastShown = 0;
  bool _orderStale = false;
};

}  // namespace engine
