#pragma once
// The interface on the screen.

namespace engine {

class Input;
class Renderer;

class Ui {
 public:
  Ui(Renderer&, Input&) {}
  void HandleInput() {}
  void Layout() {}
};

}  // namespace engine
