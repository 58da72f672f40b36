#pragma once
// Draws the scenes.

namespace engine {

class Application;
struct EngineOptions;

class Renderer {
 public:
  Renderer(const EngineOptions&, Application&) {}
  void Draw() {}
};

}  // namespace engine
