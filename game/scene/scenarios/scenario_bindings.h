#pragma once
// What the scene keeps ready for everything that the player watches. All of it is switched off until its time comes.

#include "engine/scene/node.h"

namespace engine {
class CameraBrain;
class FollowCamera;
class TimelineDirector;
}  // namespace engine

namespace scene {

struct ScenarioBindings {
  engine::Ref<engine::CameraBrain> cameraBrain;
  engine::Ref<engine::TimelineDirector> arrestProcess, deathProcess;       // where it happened
  engine::Ref<engine::TimelineDirector> prisonDirector, hospitalDirector;  // inside
  engine::Ref<engine::TimelineDirector> propertyPresentDirector, propertyOverviewDirector;
  // Cameras that are put somewhere. Their timeline may let the lens drift about that place.
  engine::Ref<engine::Node> propertyPresentCamera, propertyOverviewCamera, hospitalVirtualCamera,
      cinematicVirtualCamera;
  engine::Ref<engine::FollowCamera> bustedVirtualCamera;
  engine::Ref<engine::Node>
      bustedCameraBoom;  // its local position is where that camera stands from the actor
  engine::Ref<engine::Node> prisonStartPosition, hospitalStartPosition, hospitalCameraPosition;
};

}  // namespace scene
