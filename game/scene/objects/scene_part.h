#pragma once
// What a feature puts into the gameplay scene before it wakes: nodes, components, and the references that it binds
// for its scene object. One line in the feature's own .cpp file:
//
//   static const ScenePart part("Lifts", [](SceneBuild& build) {
//     for (const world::Place* place : build.city.FindAll(world::PlaceKind::Lift)) ...
//   });
//
// Parts are built in the order of SceneOrder::kParts; one that is not named there comes last.

#include <memory>
#include <vector>

#include "engine/scene/node.h"

namespace world {
class City;
class CityView;
struct Place;
}  // namespace world

namespace scene {

class GamePlayHandler;

struct SceneBuild {
  engine::Scene& scene;
  GamePlayHandler& game;  // Bind is open, nothing else is there yet
  const world::City& city;
  world::CityView& view;
  const world::Place& start;  // of the player

  // A node at the top of the scene.
  engine::Node& Add(std::string name) { return engine::Node::Create(std::move(name), scene); }
};

class ScenePart {
 public:
  using Build = void (*)(SceneBuild&);
  ScenePart(const char* name, Build build);
  static void BuildAll(SceneBuild& build);
};

}  // namespace scene
