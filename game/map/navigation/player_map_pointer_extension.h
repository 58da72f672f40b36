#pragma once
// Draws arrow and line to itself while it is active, and goes when the player enters its trigger. While he works at
// something else, such as a job, it leads him nowhere.

#include "engine/scene/component.h"

namespace player {
class PlayerHandler;
}  // namespace player

namespace story {
class ITargetItem;
}  // namespace story

namespace map {

class MiniMapModule;

class PlayerMapPointerExtension : public engine::Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnTriggerEnter(engine::Collider& other) override;

 private:
  void OnGoalTaken(story::ITargetItem* goal);

  engine::Ref<player::PlayerHandler> _playerHandler;
  engine::Ref<MiniMapModule> _map;
};

}  // namespace map
