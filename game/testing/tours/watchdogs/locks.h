#pragma once
// What the game may take from the player for a while: each lock, and what alone explains it.

#include <span>
#include <string_view>

namespace scene {
class GamePlayHandler;
}

namespace game::test::tours {

struct Lock {
  std::string_view what;
  // While he has control: it holds, and nothing that would explain it goes on.
  bool (*isStray)(scene::GamePlayHandler& game);
};

std::span<const Lock> Locks();

}  // namespace game::test::tours
