#pragma once
// Touches, keys and the mouse, frame by frame.

namespace engine {

class Application;

class Input {
 public:
  explicit Input(Application& application) : _application(application) {}
  void BeginFrame() {}

 private:
  [[maybe_unused]] Application& _application;
};

}  // namespace engine
