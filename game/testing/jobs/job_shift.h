#pragma once
// A whole game in which somebody works: the streets are his, and he follows the navigator by touches.

#include <optional>

#include "game/minigames/mini_game_machine.h"
#include "game/minigames/orders/order_complete_data.h"
#include "game/testing/driver.h"

namespace scene {
class GamePlayHandler;
}

namespace game::test {

class JobShift {
 public:
  explicit JobShift(engine::test::GameRun& run);

  engine::test::GameRun& run;
  Walker walker;
  Driver driver;
  scene::GamePlayHandler& game;
  minigames::MiniGameMachine& jobs;
  std::optional<minigames::OrderCompleteData> completed;  // the last order

  // Wakes up beside the nearest such vehicle of the city's ranks, and gets in.
  bool Take(const std::string& unit);
  bool WalkTo(const std::string& place);  // along the pavements, until he is near it
  bool GetIntoNearest(const std::string& unit);
  // Drives along the navigator's line and stops at its end, until `done`.
  bool FollowLine(const std::function<bool()>& done, float kmh = 60);
  // Without fingers: he and his vehicle stand there.
  void Appear(Vec3 ground);
  int Money() const;

 private:
  void TurnTowards(Vec2 point);
};

}  // namespace game::test
