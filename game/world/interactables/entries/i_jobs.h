#pragma once
// What the entries in the street ask of the jobs. Whoever implements it must be Tracked.

#include "game/core/base/enums.h"
#include "game/world/interactables/menu_entries.h"

namespace minigames {
class MiniGameData;
}

namespace world {

class IJobs {
 public:
  virtual ~IJobs() = default;
  virtual const minigames::MiniGameServiceData& GetServiceData() const = 0;
  virtual const minigames::MiniGameData& GetData(core::MiniGameType type) const = 0;
  virtual const minigames::MiniGameRemoteData& GetConfig(core::MiniGameType type) const = 0;
  virtual bool IsJobActive(core::MiniGameType type) const = 0;

  virtual minigames::LevelModel GetLevel(core::MiniGameType type) const = 0;
  virtual int GetLevelSumXp(core::MiniGameType type) const = 0;  // of all finished levels and the present one
  virtual float GetLevelProgress(core::MiniGameType type, int sumXp) const = 0;  // along the ladder, 0 to 1
  virtual core::IconSource GetReward(core::MiniGameType type, int level) const = 0;  // empty: none
};

}  // namespace world
