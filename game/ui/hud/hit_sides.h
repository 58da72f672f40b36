#pragma once
// Red at the edge of the screen on each side from which the player or his vehicle was just hit. It turns with his look,
// so that he finds the attacker behind him.

#include <vector>

#include "engine/math/vec.h"
#include "engine/ui/graphic.h"
#include "game/core/screens/subscriptions.h"

namespace player {
class PlayerHandler;
}
namespace state {
class PlayerMachine;
}

namespace ui {

class HitSides : public engine::Graphic {
 public:
  float duration = 1.6f;  // s

  void Init(player::PlayerHandler& playerHandler, state::PlayerMachine& playerMachine);
  void AddListeners();
  void RemoveListeners();

  struct Glow {
    float angle;     // radians clockwise from straight ahead
    float strength;  // 0 to 1
  };
  std::vector<Glow> Glows();
  bool IsGlowing() const;

 private:
  struct Side {
    engine::Ref<engine::Node> attacker;
    engine::Vec3 position;  // of the attacker, the last one known
    float time;             // of his latest hit
  };
  void WatchVehicle();
  void Mark(engine::Node* attacker);
  void Draw(engine::Painter& painter, engine::Rect area) override;

  player::PlayerHandler* _player = nullptr;
  state::PlayerMachine* _playerMachine = nullptr;
  std::vector<Side> _sides;
  core::Subscriptions _listening, _listeningToVehicle;
};

}  // namespace ui
