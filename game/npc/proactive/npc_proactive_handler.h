#pragma once
// Keeps a handful of proactive people round the player while the settings' switch is on: makes them one by one at the
// spawn point nearest to him, lets them think in turn, and replaces those who are dead or left behind.

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/async/routine.h"
#include "game/npc/proactive/behavior/behavior_controller.h"
#include "game/npc/proactive/behavior/blackboard.h"
#include "game/npc/proactive/proactive.h"
#include "game/scene/objects/updatable.h"

namespace npc {

class PedestrianStunHandler;
template <class T>
class UnitManager;

struct NpcProactiveBindings {
  engine::Ref<engine::Node> spawnsParent;  // its children are the spawn points
  std::vector<engine::Ref<engine::Node>> playerSpawnPoints;
};

class NpcProactiveHandler : public engine::Tracked, public scene::IUpdatable {
 public:
  using Vec3 = engine::Vec3;

  static constexpr float SpawnRadius = 10, SpawnVerticalOffset = 0.2f, ReleaseDistance = 120;  // m
  static constexpr float ReleaseDeadTime = 5, RegularReleaseTime = 5, ReleaseCheckRate = 1;    // s
  static constexpr float AIUpdateTime = 2;  // s from one thought of somebody to his next
  static constexpr float MinSpawnDelay = 0.5f, MaxSpawnDelay = 2;  // s

  struct Links {
    Blackboard::Links world;
    UnitManager<HumanBotUnit>& npcManager;
    PedestrianStunHandler& stunHandler;
    core::ConfigProvider& configProvider;
    core::SettingsProvider& settingsProvider;
  };

  NpcProactiveHandler(const NpcProactiveProvider& provider, const NpcProactiveBindings& bindings);
  void Init(const Links& links);
  void AddListeners();
  void RemoveListeners();
  void Starting();
  void UpdateFrame() override;

  const std::vector<Proactive*>& Units() const { return _blackboard ? _blackboard->Units() : NoUnits; }
  const engine::BehaviorTree* GetBehaviorTree(size_t index) const;  // of that unit; null past the end
  Vec3 GetSpawnOrigin(Vec3 source) const;

 private:
  using Counts = std::map<BehaviorType, int>;
  using Waits = std::array<float, 5>;  // seconds, drawn once
  struct CreationRoutineState {
    engine::RoutineHandle Routine;
    int Version = 0;
    bool InProgress = false;
  };
  static inline const std::vector<Proactive*> NoUnits;

  void OnConfigUpdated();
  void OnBotsStateChanged(bool) { OnConfigUpdated(); }
  void OnPlayerTeleported(Vec3 position);
  void OnNpcReleased(HumanBotUnit& unit);

  void TryStartBrains();
  void ApplyConfigs();
  void RefreshNpcTypes();
  int GetRequiredTotalNpcCount() const;
  void InitializeAi();
  void UninitializeAi();
  void Think();

  bool IsCloseToSpawn(Vec3 point) const;
  Vec3 GetPlayersOrigin() const { return GetSpawnOrigin(_blackboard->Player()->Position()); }
  Vec3 GetSpawnPosition(Vec3 origin) const;
  void RestoreControllers(Vec3 position, bool useSpawnWaiter);
  engine::Routine CreateControllers(Vec3 position, Counts missing, bool useSpawnWaiter);
  engine::Task<> CreateController(BehaviorType type, Vec3 position, int version);
  void StopCreationRoutine();
  Proactive::MeleeWeapons GetMeleeWeapons();
  Proactive::RangedWeapons GetRangedWeapons();
  void UpdateSkin(skins::SkinConfiguration& configuration);

  void ReleaseDeadControllers(float time);
  void RegularReleaseFarControllers();
  void ReleaseFarControllers(Vec3 origin);
  bool ReleaseControllers(const std::function<bool(const Proactive&)>& isDue, bool releaseUnits = true);
  void ReleaseAllControllers();

  skins::SkinProvider& _skinProvider;
  const NpcProactiveServiceData& _data;
  const NpcServiceData& _serviceData;
  std::vector<Vec3> _spawnPoints, _playerPoints;
  std::optional<Links> _links;
  std::unique_ptr<Blackboard> _blackboard;
  scene::PoolHandler<NpcRangedWeapon> _rangedWeaponsPool;
  scene::PoolHandler<NpcMeleeWeapon> _meleeWeaponsPool;
  std::vector<std::unique_ptr<BehaviorController>> _controllers;  // the oldest first
  Counts _types;                                                  // how many there are to be
  Waits _spawnWaiters{}, _spawnDelayers{};
  CreationRoutineState _creation;
  Vec3 _lastSpawnOrigin;
  float _nextRegularReleaseTime = 0, _releaseCheckDuration = 0, _aiUpdateTimer = 0, _aiUpdateInterval = 0;
  size_t _aiIndex = 0;
  bool _aiInitialized = false, _started = false;
};

}  // namespace npc
