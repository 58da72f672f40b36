#pragma once

#include "engine/scene/component.h"

namespace player {

class PlayerHandler;

// Closes the buttons of the big windows below its node to fingers while he drives or fights: a thumb that lands there
// then means the weapon or the view. They grow faint; their keys open them all the same.
class BusyHands : public engine::Component {
 public:
  static constexpr float kCalmAfter = 8;  // seconds since the last shot or blow
  enum class AtTheWheel { Closed, OpenWhileItStands };

  explicit BusyHands(PlayerHandler& player, AtTheWheel atTheWheel = AtTheWheel::Closed)
      : _player(player), _atTheWheel(atTheWheel) {}
  void OnCreated() override;
  void OnUpdate() override;
  bool IsBusy() const;
  bool HasFought() const;  // a moment ago

 private:
  PlayerHandler& _player;
  const AtTheWheel _atTheWheel;
  float _lastFight = -kCalmAfter;
};

}  // namespace player
