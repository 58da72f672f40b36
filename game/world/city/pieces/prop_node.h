#pragma once
// A prop as a node of its own, for whoever builds scenes: chests, dumpsters, lift platforms, stands.

#include <string>

#include "game/world/city/parts.h"

namespace engine {
class Node;
}

namespace world {

struct Shape;

struct PropStyle {
  int variant = 0;
  Color color{0, 0, 0, 0};
  bool shines = false;  // by night, as a prop of the city does
};

// Gives the node a shape's model and colliders, and its body if it is loose.
void AddShape(engine::Node& node, const Shape& shape, Color color);
// The soft shine round its lamps.
void AddGlows(engine::Node& node, const Part& part);

// Under the parent, at a pose in the world, with its model and its colliders. Throws KeyNotFound for an unknown kind.
// The layer of the node is that of its first collider; a loose prop gets a body.
engine::Node& MakeProp(const std::string& kind, engine::Node* parent, const Pose& pose,
                       const PropStyle& style = {});
// Only what is seen of it, at the parent's place: for what is carried about, or shown on something else.
engine::Node& MakePropLook(const std::string& kind, engine::Node& parent, int variant = 0);

}  // namespace world
