#pragma once
// Decides which job or game the player is in: at most one, each entered from free roaming and left back to it. The
// steps within a job change only its state object, to whose events everybody listens. The driving jobs start by
// themselves when he gets into one of their vehicles.

#include <array>
#include <optional>

#include "engine/base/state_machine.h"
#include "game/minigames/states/ambulance_state.h"
#include "game/minigames/states/collector_state.h"
#include "game/minigames/states/hunter_state.h"
#include "game/minigames/states/kitchen_state.h"
#include "game/minigames/states/races_state.h"
#include "game/minigames/states/rampage_state.h"
#include "game/minigames/states/taxi_state.h"

namespace minigames {

ENGINE_ENUM(MiniState, Init, Exploration, Taxi, Ambulance, Hunter, Kitchen, Collector, Rampage, Races);
enum class MiniTrigger : int;

class MiniGameMachine : public engine::Tracked {
 public:
  static constexpr float MiniGameAutoEnterDelay = 5;  // seconds after a mode has ended
  using Bonus = std::optional<core::OrderBonus>;

  struct Links {
    state::PlayerMachine& playerMachine;
    state::EventMachine& events;
    JobApplicant player;
    state::Storage<RampageStorage>& rampageStorage;
    const TaxiPassengersSettings& taxi;
    const AmbulancePatientsSettings& ambulance;
    const HunterSettings& hunter;
  };
  explicit MiniGameMachine(const Links& links);
  void AddListeners();
  void RemoveListeners();
  void Start();

  MiniGameExplorationState ExplorationState;
  ::minigames::TaxiState TaxiState;
  ::minigames::AmbulanceState AmbulanceState;
  ::minigames::HunterState HunterState;
  ::minigames::KitchenState KitchenState;
  ::minigames::CollectorState CollectorState;
  ::minigames::RampageState RampageState;
  ::minigames::RacesState RacesState;
  const std::array<VehicleJobState*, 3> MiniGameStates{&TaxiState, &AmbulanceState, &HunterState};
  state::BaseState* GetState(core::MiniGameType type);  // null for None and Any

  // Right before it looks whether a driving job is locked; a listener may unlock it.
  engine::Event<IMiniGameState&> OnTryEnterMiniGame;

  // --- into a mode; nothing happens while another runs ---
  void TryEnterMiniGame();  // the job of the vehicle that he drives
  // Who races for the story has none, and his taxi is a car like others.
  void PauseDrivingJobs(bool isPaused);
  void KitchenPlay();
  void TryEnterCollectorState();
  void RampagePlay();
  bool CanStartRace() const;
  bool TryEnterRacesState(RacingMeetingPlace place, RacingMeetingTransport transport);

  // --- the steps of the four jobs; outside their job they do nothing ---
  void TaxiSuggestPassenger(npc::TaxiPassenger* passenger);
  void TaxiEnterOrder(OrderPtr order);
  void TaxiUpdateRemainingDistance(float distance);
  void TaxiUpdateRemainingTime(float time);
  void TaxiCompleteOrder(const Bonus& bonus);
  void TaxiCancelOrder();
  void TaxiQuit();

  void AmbulanceRequestAcceptance(AmbulanceOrderPtr order);
  void AmbulanceCancelAcceptance(bool isRefused = true);  // or the call ends without him
  void AmbulanceAccept();
  void AmbulanceDelivery();
  void AmbulanceUpdateRemainingDistance(float distance);
  void AmbulanceUpdateRemainingTime(float time);
  void AmbulanceCompleteOrder(const Bonus& bonus);
  void AmbulanceCancelOrder();
  void AmbulanceQuit();

  void HunterRequestDecision(HunterOrderPtr order);
  void HunterCancelDecision(bool isRefused = true);
  void HunterAcceptDecision();
  void HunterUpdateTargetHealth(int id, float health);
  void HunterUpdateRemainingTime(float time);
  void HunterUpdateRemainingDistance(float distance);
  void HunterCompleteOrder(const Bonus& bonus);
  void HunterQuit();

  void KitchenEnterOrder(KitchenOrderPtr order);
  void KitchenCompleteConstructionIngredient(int index);
  void KitchenCooking();
  void KitchenUpdateCookingState(const KitchenCookingState& cooking);
  void KitchenPacking();
  void KitchenDelivery();
  void KitchenUpdateRemainingTime(float time);
  void KitchenUpdateCompletionPercent(float percent);
  void KitchenCompleteOrder(const Bonus& bonus);
  void KitchenCancelOrder();
  void KitchenLeaveRoom();
  void KitchenEnterRoom();
  void KitchenUpdateLeavePercent(float percent);
  void KitchenQuit();

  // --- outside their mode these throw InvalidTransition ---
  void CollectorStartCollecting(const CollectorStartData& data);
  void CollectorCollect(const CollectorCollectData& data);
  void CollectorFinishCollecting(const CollectorFinishData& data);
  void CollectorQuit();
  void RampageStart(int progress);
  void RampageUnitDamaged(int progress);
  void RampageUnitDied(const RampageUnitDeathData& data);
  void RampageBossDied(int remainingProgress);
  void RampageProgressFilled();
  void RampageEscapeBattle();

  // --- and these do nothing ---
  void RampagePlayerDied();
  void RampageExit();
  void RacesQuit();

 private:
  void Configure();
  // Fires it while this mode is active.
  template <class... Argument>
  void Step(const state::BaseState& mode, MiniTrigger trigger, Argument... argument);
  bool CanEnterMiniGame(VehicleJobState& job);
  void TryEnterOrResume(TransportJobState& job, MiniTrigger play);
  void OnPlayerWalking();
  void OnPlayerExitExploration();
  void OnEnterHospital();
  void OnEnterExplorationState();
  engine::Routine AutoEnter();

  const Links _links;
  bool _hasPausedDrivingJobs = false;
  engine::StateMachine<MiniState, MiniTrigger> _state{MiniState::Init};
};

}  // namespace minigames
