#include "game/minigames/rewards/job_vehicle_swap.h"

#include "game/minigames/mini_game_service_data.h"
#include "game/minigames/states/vehicle_job_state.h"
#include "game/npc/spawning/groups/scene_spawners.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace minigames {

namespace {

// Opens again however the swap ends.
class ExitLock {
 public:
  explicit ExitLock(VehicleJobState& job) : _job(job) { job.LockExit(); }
  ExitLock(const ExitLock&) = delete;
  ExitLock& operator=(const ExitLock&) = delete;
  ~ExitLock() {
    if (_job) _job->UnlockExit();
  }

 private:
  engine::Ref<VehicleJobState> _job;
};

}  // namespace

npc::CarUnit* JobVehicleSwap::UnitOf(const VehicleJobState* job) const {
  if (!job || !job->GetVehicle()) return nullptr;
  for (npc::CarUnit* car : _links.cars.Spawned()) {
    if (car->EnterableVehicle() == job->GetVehicle()) return car;
  }
  return nullptr;
}

void JobVehicleSwap::ReleaseLastSpawned() {
  engine::Ref<npc::CarUnit> last = std::exchange(_lastSpawnedVehicle, nullptr);
  // The pool may have given it to somebody else since.
  if (last && last->SpawnVersion() == _lastSpawnedVersion) _links.spawner.ReleaseVehicle(last.Get());
}

engine::Task<> JobVehicleSwap::Swap(VehicleJobState* job, const MiniGameLevelReward& reward) {
  npc::CarUnit* old = UnitOf(job);
  if (!old) {
    ReleaseLastSpawned();
    _links.ranks.ReplaceTemplateWithRespawn(reward.originalSettings, reward.overrideSettings);
    co_return;
  }

  engine::Ref self(this);
  ExitLock lock(*job);
  engine::Pose pose{old->Position(), old->Rotation()};
  bool wasDriven = job->IsPlayerInVehicle();
  if (wasDriven) _links.playerMachine.TryLeaveVehicle(state::VehicleExitReason::MiniGameVehicleReplace);
  old->EnterableVehicle()->ExitPassengers();
  ReleaseLastSpawned();
  _links.ranks.ReplaceTemplate(reward.originalSettings, reward.overrideSettings);
  // One that he has taken from the traffic belongs to no rank, and the new one would stand inside it.
  if (old->IsSpawned()) _links.spawner.ReleaseVehicle(old);

  npc::CarUnit* car =
      co_await _links.spawner.SpawnVehicle(reward.overrideSettings, pose.position, pose.rotation);
  if (!self || !job->IsActive()) co_return;
  if (wasDriven) {
    _lastSpawnedVehicle = car, _lastSpawnedVersion = car->SpawnVersion();
    _links.playerMachine.TryEnterVehicle(car->EnterableVehicle());
  }
  job->SetVehicle(car->EnterableVehicle());
}

}  // namespace minigames
