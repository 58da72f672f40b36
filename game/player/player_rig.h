#pragma once
// The walking player as he stands in the scene before it wakes (the scene part "Player"): read it with
// GamePlayHandler::Bindings<PlayerRig>(). Body and eyes sleep at first: PlayerController::Init comes first, then walking
// mode switches both on.

#include <vector>

#include "engine/base/object.h"
#include "engine/scene/node.h"

namespace engine {
class Camera;
}

namespace vehicles {
class PlayerVehicleInput;
class VehicleCamera;
}  // namespace vehicles

namespace player {

class PlayerRigSettings;
class InputManager;
class PlayerAITarget;
class PlayerController;
class PlayerWalkingCamera;

struct PlayerRig {
  engine::Ref<PlayerController> playerController;  // its node carries health, checks and mechanics too
  engine::Ref<PlayerWalkingCamera> playerCamera;   // its node's yaw is the player's heading
  engine::Ref<InputManager> inputManager;
  engine::Ref<engine::Camera> camera;  // what is seen, tagged "MainCamera"
  engine::Ref<PlayerAITarget> playerAITarget;
  engine::Ref<vehicles::VehicleCamera> vehicleCamera;
  engine::Ref<vehicles::PlayerVehicleInput> vehicleController;

  // What walking mode shows: body, eyes and input.
  std::vector<engine::Ref<engine::Node>> WalkerElements() const;
};

// Makes the node the walking player's body, with his eyes at the other one.
PlayerController& BuildPlayerBody(engine::Node& node, engine::Node& eyes, const PlayerRigSettings& data);

}  // namespace player
