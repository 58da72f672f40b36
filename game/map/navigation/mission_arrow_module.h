#pragma once
// Points arrow and line at one thing for a while, ahead of whatever the navigator leads to.

#include "engine/base/object.h"

namespace engine {
class Node;
}  // namespace engine

namespace map {

class MiniMapModule;

class MissionArrowModule {
 public:
  explicit MissionArrowModule(MiniMapModule& map) : _map(map) {}
  void Activate(engine::Node& target);
  void Deactivate();
  void Deactivate(const engine::Node& target);  // unless it points at something else by now

 private:
  MiniMapModule& _map;
  engine::Ref<engine::Node> _lastTarget;
};

}  // namespace map
