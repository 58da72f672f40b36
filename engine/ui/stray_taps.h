#pragma once

#include <string>
#include <vector>

#include "engine/base/object.h"
#include "engine/math/vec.h"

namespace engine {

class Canvas;
class Node;
class Ui;
struct Touch;

// Touches that don't mean what lies below them now: he taps on where a screen or a button has come up or gone meanwhile,
// or was about to press what has closed by itself.
class StrayTaps {
 public:
  explicit StrayTaps(Ui& ui) : _ui(ui) {}
  void OnShown(const Canvas& canvas);
  void OnGone(const Canvas& canvas);
  void OnTapped(const Touch& touch, Node& button);
  void OnStray(const Touch& touch);

  // Whoever pauses, or keeps his finger there longer, means what lies there after all.
  bool Has(const Touch& touch) const { return IsEcho(touch) || IsForWhatWas(touch); }

 private:
  struct Tap {
    Vec2 position;
    double time = -1, lastEcho = -1, covered = -1;  // real time
    Ref<Canvas> screen;                             // that it was on
    int order = 0;                                  // of that
    std::string button;
    Rect area;  // where that was
  };
  struct Gone {  // a button whose screen has closed
    Rect area;
    int order;
    double time;
  };
  bool IsEcho(const Touch& touch) const;
  bool IsForWhatWas(const Touch& touch) const;

  Ui& _ui;
  Tap _last;
  std::vector<Gone> _gone;
};

}  // namespace engine
