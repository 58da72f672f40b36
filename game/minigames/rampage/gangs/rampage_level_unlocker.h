#pragma once
// After a win all glows rest for a while, also over a restart of the game.

#include <cstdint>
#include <vector>

#include "engine/async/routine.h"
#include "engine/base/object.h"

namespace core {
class ICoroutineHandler;
}

namespace minigames {

class RampageTriggerView;

class RampageLevelUnlocker : public engine::Tracked {
 public:
  using Views = std::vector<engine::Ref<RampageTriggerView>>;
  explicit RampageLevelUnlocker(core::ICoroutineHandler& coroutines) : _coroutines(coroutines) {}

  void Init(Views triggers) { _triggers = std::move(triggers); }
  void CheckLevel(int64_t unlockTime);  // Unix seconds
  static bool IsLevelUnlocked(int64_t unlockTime);
  void Unlock();

 private:
  void StartTimer(int64_t unlockTime);
  engine::Routine CountDown();
  void Stop();

  core::ICoroutineHandler& _coroutines;
  Views _triggers;
  engine::RoutineHandle _counting;
  int64_t _unlockTimestamp = 0;
};

}  // namespace minigames
