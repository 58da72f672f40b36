#pragma once
// The ambulance's calls and its patients. A patient stands at his address before the call rings, is taken in through
// the rear doors, and gets out at the hospital. One who is not brought there dies.

#include "game/minigames/jobs/ambulance/ambulance_target_handler.h"
#include "game/minigames/jobs/transport_job_handler.h"

namespace minigames {

class Zone;

class AmbulancePatientsHandler final : public TransportJobHandler<npc::AmbulancePatient> {
 public:
  using Patient = npc::AmbulancePatient;
  using PatientPtr = ClientPtr;

  AmbulancePatientsHandler(core::ICoroutineHandler& coroutines, const AmbulancePatientsManagerData& data);
  void Init(const JobWorld& world);
  void AddListeners();
  void RemoveListeners();

  const npc::RoleList<Patient>& Patients() const { return _list; }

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
  engine::Task<> OnEnterCarAsync(PatientPtr patient, Seat seat) override;
  void OnExitCar(Patient& patient) override;
  void Heal(const PatientPtr& patient, engine::Vec3 where);
  void DoEmergencyExit(Patient& patient);
  void OnDead(Patient& patient) override;
  void Dismiss(Patient& patient, bool isHealed);

  const AmbulancePatientsManagerData& _data;
  const AmbulancePatientsSettings& _settings;
  std::optional<AmbulanceTargetHandler> _targetHandler;
  AmbulanceState* _ambulanceState = nullptr;
  engine::Ref<Zone> _zone;
  CallClock _calls;
};

}  // namespace minigames
