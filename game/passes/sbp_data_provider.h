#pragma once

#include "game/passes/quests/quest_drawing.h"

namespace passes {

// The seasons of the starter pass, and what he has won in them.
// Not built yet: seasons. None is ever active, so no reward waits.
class SbpDataProvider : public engine::Tracked, public IQuestSeason {
 public:
  bool HasActiveSeason() const override { return false; }
  int GetCurrentLevelNum() const override { return 0; }
  int GetNextLevelNum() const override { return 0; }
  LevelInfo GetQuestsInfo(int level) const override { return {.Level = level}; }
  virtual int GetActiveRewardsCount() const { return 0; }  // of the active season: ready to be collected
};

}  // namespace passes
