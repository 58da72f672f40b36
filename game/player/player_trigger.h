#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace player {

class PlayerHandler;

// Stands beside a trigger, and tells when the player comes into it, on foot or in his vehicle.
class PlayerTrigger : public engine::Component {
 public:
  engine::Event<> onTriggerEnter;
  bool triggerOnlyVehicle = false;

  void OnCreated() override;
  void OnTriggerEnter(engine::Collider& other) override;

 private:
  engine::Ref<PlayerHandler> _playerHandler;
};

}  // namespace player
