#pragma once
// Draws arrow and line to itself while it is active, and goes when the player enters its trigger.

#include "engine/scene/component.h"

namespace player {
class PlayerHandler;
}  // namespace player

namespace map {

class MiniMapModule;

class PlayerMapPointerExtension : public engine::Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnTriggerEnter(engine::Collider& other) override;

 private:
  engine::Ref<player::PlayerHandler> _playerHandler;
  engine::Ref<MiniMapModule> _map;
};

}  // namespace map
