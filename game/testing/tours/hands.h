#pragma once
// The fingers and the whims of a player, which work on any screen and outlast every scene.

#include <functional>
#include <span>

#include "engine/base/rng.h"
#include "engine/input/input.h"
#include "engine/testing/game_run.h"
#include "game/testing/tours/diary.h"

namespace engine {
class Box;
}

namespace game::test::tours {

class Hands {
 public:
  Hands(engine::test::GameRun& run, Diary& diary, uint64_t seed)
      : run(run), diary(diary), random(seed * 2654435761u + 5), _finger(run.engine, 31) {}

  engine::test::GameRun& run;
  Diary& diary;
  engine::Rng random;

  template <class List>
  auto Any(const List& list) {
    return std::data(list)[random.Range(0, int(std::size(list)))];
  }

  void For(double seconds, const std::function<void()>& beforeEachFrame);
  void Wait(float least, float most) { run.Seconds(random.Range(least, most)); }  // seconds
  // False when no finger reaches such a button.
  bool Tap(std::string_view button);
  bool TapAny(std::string_view nameBeginning = "") { return TapAny(std::span(&nameBeginning, 1)); }
  bool TapAny(std::span<const std::string_view> namesBeginning);
  bool TapWayOn();
  void Hold(const char* button);  // from the next frame on; null lets go
  void Swipe();                   // anywhere
  void Strike(engine::Key key);
  void LetGoOfEverything();

 private:
  void Tap(engine::Box& button);

  engine::test::Finger _finger;
};

}  // namespace game::test::tours
