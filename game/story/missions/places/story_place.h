#pragma once
// A place that missions name: where somebody stands, a course's gates, a trigger, a thing to find or to look at.
// Each becomes a node of the gameplay scene. They lie in content/story/places.json.

#include "game/core/catalogues/catalogues.h"

namespace story {

class StoryPlace : public core::WorldId {
 public:
  struct Child {
    engine::Vec2 at;
    float yaw = 0;
    void Fields(engine::Archive& a);
  };

  std::string place;            // one of the city's, by its name; without one, `at` counts
  engine::Vec2 at;              // x and z
  float height = -1;            // metres; below 0: on the ground
  float yaw = 0;                // degrees
  std::vector<Child> children;  // gates or waypoints, on the ground

  bool isHidden = false;  // until a mission or a lifetime action shows it
  core::TemplateReference look;
  float triggerRadius = 0;              // metres within which the player counts as there
  bool isPointer = false;               // arrow and line lead here until he is
  state::ItemObject* pickup = nullptr;  // he gets it there

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace story
