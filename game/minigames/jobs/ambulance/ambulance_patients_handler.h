#pragma once
// The ambulance's calls and its patients. A patient stands at his address before the call rings, is taken in through
// the rear doors, and gets out at the hospital. One who is not brought there dies.

#include "game/core/time/worker.h"
#include "game/minigames/jobs/ambulance/ambulance_target_handler.h"
#include "game/minigames/jobs/job_clients.h"
#include "game/npc/roles/scripted/job_customers.h"
#include "game/npc/spawning/releaser.h"

namespace minigames {

class AmbulancePatientsManagerData;
class AmbulancePatientsSettings;
class Zone;

class AmbulancePatientsHandler : public engine::Tracked {
 public:
  using Patient = npc::AmbulancePatient;
  using PatientPtr = std::shared_ptr<Patient>;

  AmbulancePatientsHandler(core::ICoroutineHandler& coroutines, const AmbulancePatientsManagerData& data);
  void Init(const JobWorld& world);
  void AddListeners();
  void RemoveListeners();
  void Starting();

  const npc::RoleList<Patient>& Patients() const { return _patients; }

 private:
  // --- calls ---
  void UpdateOrderDelay();
  engine::Routine OrderProcess();
  engine::Task<> RequestOrderAsync();
  AmbulanceOrderPtr CreateOrder(engine::Vec3 from) const;
  void AddPatient(npc::HumanBotUnit& unit, engine::Vec3 point);
  static engine::Routine ExtraInitialDelayed(PatientPtr patient);
  void CancelPatients();

  // --- an order ---
  void BrainProcessing();
  void UpdateGameStateData();
  void AwaitAmbulance(Patient& patient);
  void Ride(Patient& patient);
  engine::Task<> OnEnterCarAsync(PatientPtr patient, engine::Ref<player::RigUniversal> seat);
  void OnExitCar(Patient& patient);
  void Heal(const PatientPtr& patient, engine::Vec3 where);
  void DoEmergencyExit(Patient& patient);
  void OnDead(Patient& patient);
  void Dismiss(Patient& patient, bool isHealed);
  static engine::Routine ResetDelivered(PatientPtr patient, bool isHealed);

  const AmbulancePatientsManagerData& _data;
  const AmbulancePatientsSettings& _settings;
  std::optional<JobWorld> _world;
  std::optional<JobClients> _clients;
  std::optional<AmbulanceTargetHandler> _targetHandler;
  AmbulanceState* _ambulanceState = nullptr;
  npc::RoleList<Patient> _patients;
  engine::Ref<Zone> _zone;
  CallClock _calls;
  SpawnState _spawning;
  SpawnHistory _lastSpawnPositions;
  core::Worker _spawnWorker, _brainsWorker;
  core::Subscriptions _listening;
};

}  // namespace minigames
