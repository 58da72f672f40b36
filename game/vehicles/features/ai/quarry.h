#pragma once

#include <functional>

#include "engine/math/vec.h"

namespace engine {
class Node;
}
namespace player {
class PlayerHandler;
}

namespace vehicles {

// The player, as an armed driver sees him.
class Quarry {
 public:
  Quarry(player::PlayerHandler& playerHandler);
  Quarry(std::function<engine::Node*()> node, std::function<bool()> isWanted)
      : _node(std::move(node)), _isWanted(std::move(isWanted)) {}

  bool IsWanted() const { return _isWanted(); }
  engine::Vec3 Position() const;  // his own, or that of his vehicle
  engine::Vec3 AimPoint(engine::Vec3 shiftingShotRobot) const;

 private:
  std::function<engine::Node*()> _node;
  std::function<bool()> _isWanted;
};

}  // namespace vehicles
