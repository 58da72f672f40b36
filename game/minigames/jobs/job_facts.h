#pragma once

#include "engine/scene/component.h"
#include "game/world/interactables/entries/i_jobs.h"

namespace minigames {

class MiniGameHandler;
class MiniGameMachine;

// Stands beside a job's entry and answers it from the scene's handlers. Ask it only about jobs with levels.
class JobFacts : public engine::Component, public world::IJobs {
 public:
  using Job = core::MiniGameType;

  JobFacts(MiniGameHandler& handler, MiniGameMachine& machine);

  const MiniGameServiceData& GetServiceData() const override;
  const MiniGameData& GetData(Job job) const override;
  const MiniGameRemoteData& GetConfig(Job job) const override;
  bool IsJobActive(Job job) const override;
  LevelModel GetLevel(Job job) const override;
  int GetLevelSumXp(Job job) const override;
  float GetLevelProgress(Job job, int sumXp) const override;
  core::IconSource GetReward(Job job, int level) const override;

 private:
  engine::Ref<MiniGameHandler> _handler;
  engine::Ref<MiniGameMachine> _machine;
};

}  // namespace minigames
