#pragma once
// Things that stand before a camera fade away, with all who sit in them, and come back when nobody asks any more.

#include <utility>
#include <vector>

#include "engine/base/object.h"

namespace engine {
class MeshRenderer;
class Node;
}  // namespace engine

namespace scene {

class Fading {
 public:
  // Opacity of a vehicle: its lamps and its shadow stay, so some of it has to.
  static constexpr float VehicleOpacity = 0.2f;

  void Hide(engine::Node& thing, float opacity);  // in this frame
  bool Contains(const engine::Node& thing) const;
  void Advance(float seconds);  // once a frame, when all are named
  void ShowAll();               // at once

 private:
  struct Faded {
    explicit Faded(engine::Node& thing);
    void SetOpacity(float share);

    engine::Ref<engine::Node> thing;
    float opacity = 1, goal = 1;
    std::vector<std::pair<engine::Ref<engine::MeshRenderer>, float>> meshes;  // and their usual opacity
  };
  std::vector<Faded> _faded;
};

}  // namespace scene
