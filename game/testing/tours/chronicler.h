#pragma once
// Keeps the diary: where the player is, what the game says that he has done, and the prints of it all.

#include "engine/base/object.h"
#include "game/testing/tours/diary.h"

namespace scene {
class GamePlayHandler;
}

namespace game::test::tours {

class Chronicler : public engine::Tracked {
 public:
  explicit Chronicler(Diary& diary) : _diary(diary) {}
  void AfterFrame();

 private:
  void Listen(scene::GamePlayHandler& game);

  Diary& _diary;
  engine::Ref<engine::Tracked> _scene;
  uint64_t _print = 0;
};

}  // namespace game::test::tours
