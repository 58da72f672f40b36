#pragma once

#include "engine/scene/node.h"
#include "game/player/movement/player_controller.h"

namespace player {

// Takes the player along with what he stands on: lifts, decks, roofs of cars. Who jumps off keeps their speed.
class PlatformMovement : public engine::Component {
 public:
  static constexpr float MinCarrySqr = 1e-6f;  // m²: what moves less in a frame stands still

  bool mechanicEnabled = true;
  float YawDelta = 0;  // how far the carrier has turned in this frame, in degrees

  void Carry();                     // before the player's own step
  void Track();                     // after it
  float SunkSinceLastStep() const;  // metres by which the carrier has gone down from under him
  void ResetPlatform();
  void EnableMovementMechanic(bool enabled) { mechanicEnabled = enabled; }

  void OnCreated() override;
  void OnStarted() override;
  void OnDisabled() override { ResetPlatform(); }

 private:
  engine::Node* FindPlatform() const;
  static bool IsCarrier(const engine::Hit& hit);

  PlayerController* _playerController = nullptr;
  int _mechanicIndex = 0;
  engine::Ref<engine::Node> _platform;
  engine::Vec3 _localPoint, _lastPoint, _platformVelocity, _inheritedVelocity;
  float _lastYaw = 0;
};

}  // namespace player
