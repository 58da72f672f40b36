#pragma once
// A battle against waves of gangsters and their boss. The state counts the attempt and notes why the battle ended.

#include <string>

#include "game/core/base/forward.h"
#include "game/minigames/states/mini_game_state.h"

namespace state {
template <class T>
class Storage;
}

namespace minigames {

struct RampageStorage;

struct RampageStateData {
  int CurrentLevel = 0, AttemptNumber = 0;
  std::string Reason;
  int Progress = 0;  // written by the battle's handlers
};

struct RampageUnitDeathData {
  int CurrentUnitsCount = 0;  // gangsters that are left, with the boss
  core::UnitSettings* UnitSettings = nullptr;
};

class RampageState final : public state::BaseState {
 public:
  static constexpr auto Feature = core::ProfileLevelingUnlockableFeature::RampageMode;
  static constexpr const char *ReasonSuccess = "success", *ReasonEscape = "escape", *ReasonDie = "die";

  RampageState(state::Storage<RampageStorage>& storage, JobApplicant player)
      : _storage(storage), _player(std::move(player)) {}

  RampageStateData Data;
  engine::Event<int> OnStartedEvent, OnUnitDamagedEvent, OnBossDiedEvent;  // each with the progress
  engine::Event<const RampageUnitDeathData&> OnUnitDiedEvent;
  engine::Event<> OnProgressFilledEvent, OnBattleEscapedEvent, OnPlayerDiedEvent;

  bool IsValid() const { return _player.featureUnlocked(Feature); }
  void OnEnterState() override;
  void AddAttempt();
  void InvokeStarted(int progress) { OnStartedEvent(progress); }
  void InvokeUnitDamaged(int progress) { OnUnitDamagedEvent(progress); }
  void InvokeUnitDied(const RampageUnitDeathData& data) { OnUnitDiedEvent(data); }
  void InvokeProgressFilled() { OnProgressFilledEvent(); }
  void InvokeBossDied(int remainingProgress);
  void InvokeEscapeBattle();
  void InvokePlayerDied();

 private:
  state::Storage<RampageStorage>& _storage;
  const JobApplicant _player;
};

}  // namespace minigames
