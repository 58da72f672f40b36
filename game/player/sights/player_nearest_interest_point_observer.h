/*
 * Runs the search for the nearest point of interest as part of the scene's frame updates and
 * publishes the result as an event.
 */
#pragma once

#include "engine/base/event.h"
#include "game/player/sights/point_of_interest.h"
#include "game/scene/objects/updatable.h"

namespace player {

class PlayerHandler;

class PlayerNearestInterestPointObserver : public scene::IUpdatable {
 public:
  PlayerNearestInterestPointObserver(PlayerHandler& playerHandler,
                                     const std::vector<PointsOfInterestContainer*>& containers);

  engine::Event<const PointOfInterestArgs&> OnChanged;  // in every frame, whether it has or not
  void UpdateFrame() override { UpdatePoint(); }

 private:
  void UpdatePoint();

  PlayerHandler& _playerHandler;
  // Filled only by the constructor, so points created later are not considered; an entry that has
  // become null is skipped.
  std::vector<engine::Ref<PointOfInterest>> _points;
};

}  // namespace player
