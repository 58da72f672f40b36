#pragma once
// While it lives the player neither walks nor drives; afterwards his controls are as they were.

#include "engine/base/object.h"

namespace player {
class InputManager;
class PlayerController;
class PlayerHandler;
}  // namespace player
namespace vehicles {
class PlayerVehicleInput;
}  // namespace vehicles

namespace minigames {

class RacePreviewInput {
 public:
  explicit RacePreviewInput(player::PlayerHandler& player);
  RacePreviewInput(const RacePreviewInput&) = delete;
  RacePreviewInput& operator=(const RacePreviewInput&) = delete;
  ~RacePreviewInput() { Release(true); }

  void Reset();                              // in every frame
  void AllowDriving();                       // he may rev on the grid
  void ReleaseForRace() { Release(false); }  // the pedal that he holds stays down

 private:
  void Release(bool resetDriving);

  engine::Ref<player::InputManager> _input;
  engine::Ref<player::PlayerController> _walking;
  engine::Ref<vehicles::PlayerVehicleInput> _driving;
  bool _walkingEnabled, _drivingEnabled;
  bool _allowDriving = false, _released = false;
};

}  // namespace minigames
