#pragma once
// The tasks that are fights.

#include "game/adventures/enemies/adventure_enemy_group.h"

namespace adventures {

// Some enemies to beat.
class KillCountTask : public AdventureTask {
 public:
  KillCountTask(const KillCountTaskSettings& settings, const AdventureTaskContext& context);

  bool TryGetNavigationTarget(engine::Vec3 from, engine::Vec3& target) override;
  void Start() override;
  void Stop() override { _enemies.Release(); }
  void UpdateFrame() override;

 private:
  const KillCountTaskSettings& _settings;
  AdventureEnemyGroup _enemies;
};

// He pulls a switch and stands against one wave after the other. Then a gate opens.
class WavesTask : public AdventureTask {
 public:
  WavesTask(const WavesTaskSettings& settings, const AdventureTaskContext& context);

  bool TryGetNavigationTarget(engine::Vec3 from, engine::Vec3& target) override;
  void Start() override;
  void Stop() override;
  void UpdateFrame() override;

  void StartWaves();
  int Wave() const { return _wave; }  // how many have begun
  int TotalEnemies() const;

 private:
  void StartWave();
  void Open();
  class BiomeGate* FindGate() const;

  const WavesTaskSettings& _settings;
  AdventureEnemyGroup _enemies;
  engine::Ref<AdventureInteractable> _switch;
  int _wave = 0, _killed = 0;  // killed in the waves before
};

}  // namespace adventures
