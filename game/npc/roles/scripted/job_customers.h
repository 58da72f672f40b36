/*
 * Holds the state of one carried customer, with a common base and a concrete class for each job.
 * The base keeps the unit, the actor, the vehicle, the destination and two separate timers, and
 * asks the concrete class through private hooks whether he is aboard and how to announce his
 * death. A typical course is construction, AddListeners, state changes by the handler as the
 * vehicle's events come in, and RemoveListeners before the unit is released. The setters check no
 * order, so the handler is responsible for a sensible one.
 */
#pragma once
// Those whom the player carries for a job. The job's handler moves them through their states; the role keeps what it
// needs between frames. While one rides, his NPC is hidden and an actor sits in the seat.

#include <memory>

#include "engine/base/event.h"
#include "game/npc/roles/role_contracts.h"
#include "game/scene/objects/pool_handler.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace npc {

class HumanActorUnit;
class HumanBotUnit;

// What the taxi's passengers and the ambulance's patients share.
class JobCustomer : public engine::Tracked,
                    public std::enable_shared_from_this<JobCustomer>,
                    public IRoleDirty,
                    public IMapEntity,
                    public IRoleMortal,
                    public IRolePositioned,
                    public IRoleActivated,
                    public vehicles::IVehiclePassenger,
                    public IReleasable,
                    public IUnitProvider {
 public:
  // The base plays this and the dance emotes for passengers and patients alike, so the motions of
  // either template must answer to these numbers.
  static constexpr int SimpleIdleAnimation = 1;
  static constexpr int EmoteDanceAnimations[] = {4, 5, 6, 7};

  npc::HumanBotUnit* HumanBotUnit() const;
  npc::HumanActorUnit* HumanActorUnit() const;
  // Set the actor before HideActor or ShowActor is called, as they use it without a test.
  // GetPosition manages without one.
  void SetHumanActorUnit(npc::HumanActorUnit* actor);
  void AddListeners();
  void RemoveListeners();

  int GetUnitID() const override;
  IUnit* GetUnit() const override;
  float GetLifeTime() const override;
  engine::Vec3 GetPosition() const override;
  bool CanMove() const override;
  bool IsActive() const override;
  bool IsDead() const override;  // or lost: one who was stunned is no customer any more
  ITimeMark& GetDeadMark() override { return _deadMark; }
  ITimeMark& GetDirtyMark() override { return _dirtyMark; }
  void ShowOnMap() override;
  void HideOnMap() override;

  void SetVehicle(vehicles::IEnterableVehicle* vehicle) { _vehicle = vehicle; }
  vehicles::IEnterableVehicle* GetVehicle() const { return _vehicle.Get(); }
  void SetDestination(engine::Node* destination) { _destination = destination; }
  engine::Node* GetDestination() const { return _destination.Get(); }
  // Can be taken back with false, whereas SetOnGoal has no way back and holds for the life of the
  // role.
  void SetEmergencyExit(bool value = true) { _isEmergencyExit = value; }
  bool IsEmergencyExit() const { return _isEmergencyExit; }
  void SetOnGoal() { _isOnGoal = true; }
  bool IsOnGoal() const { return _isOnGoal; }

  // Game time. A second start keeps the first time.
  void StartBoarding(float time) { _boarding.Activate(time); }
  // After this the duration is 0, and the next start takes a new time instead of keeping the old
  // one.
  void CancelBoarding() { _boarding.Deactivate(); }
  bool IsStartedBoarding() const { return _boarding.IsActive(); }
  // Started at 10 and again at 12, it gives 5 at time 15, since the first start counts.
  float GetBoardingDuration(float time) const { return _boarding.Duration(time); }
  // Runs on a mark of its own: starting it neither stops nor resets the boarding timer.
  void StartUnBoarding(float time) { _unBoarding.Activate(time); }
  void CancelUnBoarding() { _unBoarding.Deactivate(); }
  bool IsStartedUnBoarding() const { return _unBoarding.IsActive(); }
  float GetUnBoardingDuration(float time) const { return _unBoarding.Duration(time); }

  void HideNpc();
  void ShowNpc();
  void HideActor();
  void SetSimpleIdle();
  void PlaySuccessEmotion();
  void UpdateStartingPosition();

 protected:
  explicit JobCustomer(npc::HumanBotUnit& unit);

  engine::Ref<npc::HumanBotUnit> _unit;
  engine::Ref<npc::HumanActorUnit> _actor;

 private:
  // Each job has its own state enum, so the base can't compare states itself. The answer decides
  // whether GetPosition follows the actor.
  virtual bool IsBoarded() const = 0;
  // Called from OnDead, for stunned customers as well as dead ones.
  virtual void RaiseDead() = 0;
  void OnDead();
  void OnStunned(npc::HumanBotUnit&);

  // The first two are driven by the start and cancel methods above. The dead and dirty marks are
  // only handed out by reference, and OnDead doesn't activate the dead one.
  TimeMark _boarding, _unBoarding, _deadMark, _dirtyMark;
  engine::Ref<vehicles::IEnterableVehicle> _vehicle;
  engine::Ref<engine::Node> _destination;
  bool _isEmergencyExit = false, _isOnGoal = false, _isLost = false;
};

// The values are explicit and skip 2, so don't count through them or use them as an index into a
// packed table.
enum class PassengerState { Waiting = 0, Boarding = 1, Boarded = 3, Delivered = 4 };

// His template needs the motions "motions/taxi_customer".
class TaxiPassenger final : public JobCustomer {
 public:
  static constexpr int WavingAnimations[] = {2, 3}, EmoteAngryAnimations[] = {8, 9};
  static constexpr int RotationDuration = 5;  // s

  // He is picked up where he stands now.
  TaxiPassenger(npc::HumanBotUnit& unit, scene::PooledObject* zone);

  engine::Event<TaxiPassenger&, player::RigUniversal&> OnEnterCarEvent;
  engine::Event<TaxiPassenger&> OnExitCarEvent, OnDeadEvent;

  // Only stores the state. Showing or hiding the NPC, the actor and the zone are separate calls
  // for the handler.
  void SetState(PassengerState state) { _state = state; }
  PassengerState GetState() const { return _state; }
  // A waiting or delivered passenger may be released; one who is getting in or riding may not,
  // because the ride still needs his unit.
  bool CanRelease() const override { return _state != PassengerState::Boarding && !IsBoarded(); }
  void OnEnterVehicle(player::RigUniversal& seat) override;
  // Leaves the state, the marker and the hidden NPC as they are; the listeners bring him back.
  void OnExitVehicle() override { OnExitCarEvent(*this); }

  void ShowActor();
  void SetWavingIdle();
  void PlayFailEmotion();
  scene::PooledObject* GetZone() const { return _zone.Get(); }
  void ShowZone();
  void HideZone();
  bool CanAutoRotate() const;
  void RotateTowards(engine::Node* target);
  void StopRotateTowards();
  float GetOriginDistance() const;
  // GetOriginDistance measures to this same spot, so it can tell how far he still has to walk.
  void ReturnToOrigin() { FollowToPosition(_boardingSpotPosition); }
  void FollowToPosition(engine::Vec3 position);

 private:
  bool IsBoarded() const override { return _state == PassengerState::Boarded; }
  void RaiseDead() override { OnDeadEvent(*this); }

  PassengerState _state = PassengerState::Waiting;
  // A copy taken in the constructor and not changed afterwards, however far he walks.
  engine::Vec3 _boardingSpotPosition;
  engine::Ref<scene::PooledObject> _zone;
};

// The order is not that of the journey: Boarding comes last with the value 4, after Canceled with
// 3. Compare for equality, not with less or greater.
enum class PatientState { Waiting, Boarded, Delivered, Canceled, Boarding };

// His template needs the motions "motions/patient".
class AmbulancePatient final : public JobCustomer {
 public:
  static constexpr int InjuredAnimations[] = {2, 3, 4};

  explicit AmbulancePatient(npc::HumanBotUnit& unit) : JobCustomer(unit) {}

  engine::Event<AmbulancePatient&, player::RigUniversal&> OnEnterCarEvent;
  engine::Event<AmbulancePatient&> OnExitCarEvent, OnDeadEvent;

  void SetState(PatientState state) { _state = state; }
  PatientState GetState() const { return _state; }
  // Stricter than for a passenger: a patient who is still waiting is kept too, until he is
  // delivered or the job is canceled.
  bool CanRelease() const override {
    return _state == PatientState::Delivered || _state == PatientState::Canceled;
  }
  void OnEnterVehicle(player::RigUniversal& seat) override;
  void OnExitVehicle() override { OnExitCarEvent(*this); }

  void SetInjuredIdle();
  void Kill();

 private:
  // Boarding doesn't count yet, so until he is seated his position is that of the unit.
  bool IsBoarded() const override { return _state == PatientState::Boarded; }
  void RaiseDead() override { OnDeadEvent(*this); }

  PatientState _state = PatientState::Waiting;
};

}  // namespace npc
