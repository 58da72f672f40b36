#pragma once
// How well the player has mastered each job, as screens ask for it.

#include "engine/base/event.h"
#include "engine/data/enum.h"

namespace minigames {

ENGINE_ENUM(LevelType, Taxi, Kitchen, Hunter, Ambulance, Rampage);

struct LevelModel {
  int Level = 1;
  int Xp = 0, RequiredXp = 0;  // within this level
  float Percent = 0;           // 0 to 1
  float Multiplier = 1;        // of the pay
};

// Whoever has it must be Tracked.
class IMasteryLevels {
 public:
  virtual ~IMasteryLevels() = default;
  virtual LevelModel GetLevel(LevelType type) const = 0;
  engine::Event<LevelType, const LevelModel&> OnLevelChanged;  // also for experience within a level
};

}  // namespace minigames
