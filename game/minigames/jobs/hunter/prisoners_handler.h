#pragma once
// The police hunter's calls. Each puts a group of criminals into a zone, whole or not at all; the order is done when the
// last of them is dead.

#include "game/core/time/worker.h"
#include "game/minigames/jobs/hunter/prisoners_target_handler.h"
#include "game/npc/roles/scripted/mission_roles.h"
#include "game/npc/spawning/releaser.h"

namespace minigames {

class HunterSettings;
class Zone;

class PrisonersHandler : public engine::Tracked {
 public:
  using PrisonerPtr = std::shared_ptr<npc::Prisoner>;

  PrisonersHandler(core::ICoroutineHandler& coroutines, const HunterSettings& settings);
  void Init(const JobWorld& world);
  void AddListeners();
  void RemoveListeners();
  void Starting() { _spawnWorker.Start(); }

  const npc::RoleList<npc::Prisoner>& CurrentGroup() const { return _currentGroup; }  // those who still live

 private:
  void UpdateOrderDelay();
  engine::Routine OrderProcess();
  engine::Task<> RequestOrderAsync();
  HunterOrderPtr CreateOrder(engine::Vec3 from) const;
  std::optional<engine::Vec3> FindSpot(engine::Vec3 centre) const;
  engine::Task<bool> SpawnAsync(HunterOrderPtr order);
  void AddPrisoner(int id, npc::HumanBotUnit& unit, engine::Vec3 centre);
  engine::Routine ExtraInitialDelayed(PrisonerPtr prisoner, engine::Vec3 centre);

  void HuntingProcess();
  void OnDead(npc::Prisoner& prisoner);
  void EndHunt();
  void CancelPrisoners();
  void DropGroup();
  void ReleasePrisoner(npc::Prisoner& prisoner);

  const HunterSettings& _settings;
  std::optional<JobWorld> _world;
  std::optional<PrisonersTargetHandler> _targetHandler;
  HunterState* _hunterState = nullptr;
  npc::RoleList<npc::Prisoner> _prisoners, _currentGroup;
  engine::Ref<Zone> _zone;
  CallClock _calls;
  SpawnState _spawning;
  SpawnHistory _lastSpawnPositions;
  core::Worker _spawnWorker, _huntingWorker;
  core::Subscriptions _listening;
};

}  // namespace minigames
