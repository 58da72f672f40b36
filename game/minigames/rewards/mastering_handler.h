#pragma once
// The player's level in each of the four jobs. It grows with the stars of his orders, raises their pay, and brings
// better vehicles.

#include <optional>

#include "game/core/base/enums.h"
#include "game/minigames/mastery_levels.h"
#include "game/minigames/mini_game_service_data.h"

namespace state {
struct PlayerStats;
}

namespace minigames {

class MasteringHandler : public engine::Tracked, public IMasteryLevels {
 public:
  using Stats = std::function<state::PlayerStats&(const std::string& key)>;  // of the player's record
  using Job = core::MiniGameType;

  MasteringHandler(Stats stats, const MiniGameRemoteConfig& config)
      : _stats(std::move(stats)), _config(config) {}

  // Jobs without levels give none, null and 0.
  LevelModel GetLevel(LevelType type) const override;
  std::optional<LevelModel> GetLevel(Job job) const;
  const MiniGameRemoteData* GetConfig(Job job) const;
  int GetXpByStars(Job job, int stars) const;
  int GetTotalXp(Job job) const;            // that reaches the top level
  int GetCurrentLevelSumXp(Job job) const;  // all that he has
  float GetCurrentLevelProgress(Job job,
                                int xp) const;  // 0 to 1 along the ladder, whose steps are equally long

  // What lies beyond the top level is lost. The caller saves.
  void IncrementXp(Job job, int xp);

 private:
  Stats _stats;
  const MiniGameRemoteConfig& _config;
};

}  // namespace minigames
