#pragma once
// The two buttons of a tour through a property: the next camera, and the end.

#include "engine/scene/component.h"
#include "game/core/screens/subscriptions.h"

namespace engine {
class Button;
}
namespace state {
class PlayerMachine;
}

namespace ui {

class AbstractRunnable;

class PropertyOverviewScreen : public engine::Component {
 public:
  static PropertyOverviewScreen& Build(engine::Node& node);
  void Init(state::PlayerMachine& playerMachine);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  void SetShown(bool shown);

  engine::Ref<state::PlayerMachine> _playerMachine;
  engine::Ref<engine::Button> _stopOverview, _nextCamera;
  engine::Ref<AbstractRunnable> _showControls, _hideControls;
  core::Subscriptions _listening;
};

}  // namespace ui
