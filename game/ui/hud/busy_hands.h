#pragma once

#include "engine/scene/component.h"

namespace player {
class PlayerHandler;
}

namespace ui {

// Closes the buttons of the big windows below its node to fingers while he drives or fights: a thumb that lands there
// then means the weapon or the view. They grow faint; their keys open them all the same.
class BusyHands : public engine::Component {
 public:
  static constexpr float kCalmAfter = 8;  // seconds since the last shot or blow

  explicit BusyHands(player::PlayerHandler& player) : _player(player) {}
  void OnCreated() override;
  void OnUpdate() override;

 private:
  bool IsBusy() const;

  player::PlayerHandler& _player;
  float _lastFight = -kCalmAfter;
};

}  // namespace ui
