/*
 * Turns what the player does, and what the job managers report, into triggers of one state machine
 * that holds the mini-game modes. Driving jobs are tried when the player drives, after a short
 * wait in exploration, or when a pause ends; walking away, leaving exploration or a pause can end
 * them. Once a mode runs, the taxi, ambulance, hunter and kitchen calls go through Step, which
 * drops a trigger whose mode is not active. A change of phase is therefore often a pair of
 * triggers, one to leave the old phase and one to enter the next.
 */
#include "game/minigames/mini_game_machine.h"

#include "engine/engine.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/start/provider_container.h"
#include "game/minigames/jobs/job_manager_data.h"
#include "game/minigames/states/mini_trigger.h"
#include "game/npc/roles/scripted/job_customers.h"
#include "game/player/player_handler.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/state/saved_game/save_machine.h"

namespace minigames {

using Self = MiniGameMachine;
using T = MiniTrigger;

// HunterState gets a way to end its own mode. It goes through Step, so calling it while the mode
// is not active does nothing.
Self::MiniGameMachine(const Links& links)
    : TaxiState(links.player, links.taxi),
      AmbulanceState(links.player, links.ambulance),
      HunterState([this] { HunterQuit(); }, links.player, links.hunter),
      KitchenState(links.player),
      RampageState(links.rampageStorage, links.player),
      _links(links) {
  Configure();
}

void Self::AddListeners() {
  state::PlayerMachine& player = _links.playerMachine;
  player.ExplorationState.OnDrivingEvent.Add(this, &Self::TryEnterMiniGame);
  player.ExplorationState.OnWalkingEvent.Add(this, &Self::OnPlayerWalking);
  player.ExplorationState.OnExitStateEvent.Add(this, &Self::OnPlayerExitExploration);
  // Leaving exploration does not end the kitchen, so prison and hospital each need a listener that
  // does.
  player.PrisonState.OnEnterStateEvent.Add(this, &Self::KitchenQuit);
  player.HospitalState.OnEnterStateEvent.Add(this, &Self::OnEnterHospital);
  // This is the machine's own ExplorationState, not the player's state of the same name used
  // above.
  ExplorationState.OnEnterStateEvent.Add(this, &Self::OnEnterExplorationState);
}

// Mirrors AddListeners pair for pair: a listener added there and not removed here would still be
// called afterwards. A waiting AutoEnter is stopped too, or it would try to start a job after its
// delay.
void Self::RemoveListeners() {
  state::PlayerMachine& player = _links.playerMachine;
  player.ExplorationState.OnDrivingEvent.Remove(this, &Self::TryEnterMiniGame);
  player.ExplorationState.OnWalkingEvent.Remove(this, &Self::OnPlayerWalking);
  player.ExplorationState.OnExitStateEvent.Remove(this, &Self::OnPlayerExitExploration);
  player.PrisonState.OnEnterStateEvent.Remove(this, &Self::KitchenQuit);
  player.HospitalState.OnEnterStateEvent.Remove(this, &Self::OnEnterHospital);
  ExplorationState.OnEnterStateEvent.Remove(this, &Self::OnEnterExplorationState);
  engine::TheRoutines().StopAll(*this);
}

void Self::Start() { _state.Fire(T::Start); }

// Null for a type that is not listed, so the caller has to test the result.
state::BaseState* Self::GetState(core::MiniGameType type) {
  switch (type) {
    case core::MiniGameType::Kitchen:
      return &KitchenState;
    case core::MiniGameType::Taxi:
      return &TaxiState;
    case core::MiniGameType::Ambulance:
      return &AmbulanceState;
    case core::MiniGameType::Hunter:
      return &HunterState;
    case core::MiniGameType::Collector:
      return &CollectorState;
    case core::MiniGameType::Races:
      return &RacesState;
    default:
      return nullptr;
  }
}

// The mode is tested anew for each trigger, so when the first of a pair ends the mode, the second
// is dropped. It does not ask CanFire: a trigger that does not fit the phase of an active mode can
// throw InvalidTransition, which TaxiSuggestPassenger catches.
template <class... Argument>
void Self::Step(const state::BaseState& mode, MiniTrigger trigger, Argument... argument) {
  if (!mode.IsActive()) return;
  if constexpr (sizeof...(Argument) == 0) {
    _state.Fire(trigger);
  } else {
    _state.FireWith(trigger, std::move(argument)...);
  }
}

// --- into a mode ---

void Self::PauseDrivingJobs(bool isPaused) {
  // The exchange stores the new value and returns early if it was already set. The flag has to be
  // set before the jobs quit: should that lead back to exploration, the AutoEnter it starts finds
  // the flag and enters nothing.
  if (std::exchange(_hasPausedDrivingJobs, isPaused) == isPaused) return;
  // The player may already be sitting in a job vehicle and so raise no new driving event, which is
  // why ending the pause schedules a try.
  if (!isPaused) return OnEnterExplorationState();
  TaxiQuit();
  AmbulanceQuit();
  HunterQuit();
}

void Self::TryEnterMiniGame() {
  if (_hasPausedDrivingJobs) return;
  TryEnterOrResume(TaxiState, T::TaxiPlay);
  TryEnterOrResume(AmbulanceState, T::AmbulancePlay);
  // CanFire comes first because CanEnterMiniGame raises an event that can bring up an advert,
  // which must not happen when the mode could not start anyway. Unlike the two above, the hunter
  // has no countdown to stop on return.
  if (_state.CanFire(T::HunterPlay) && CanEnterMiniGame(HunterState)) _state.Fire(T::HunterPlay);
}

bool Self::CanEnterMiniGame(VehicleJobState& job) {
  if (!job.IsValid()) return false;
  // Raised after the vehicle has proved valid and before the lock is read, so a listener can set
  // the lock or offer to remove it. MiniGameUnlocker relies on this order.
  OnTryEnterMiniGame(job);
  return !job.IsLocked;
}

void Self::TryEnterOrResume(TransportJobState& job, MiniTrigger play) {
  // A job that is already active skips CanFire, since it needs no new start, only its countdown
  // stopped.
  if ((!job.IsActive() && !_state.CanFire(play)) || !CanEnterMiniGame(job)) return;
  if (!job.IsActive()) return _state.Fire(play);
  // His client sits in the job's own vehicle, not in any of its kind.
  if (job.IsPlayerInVehicle()) job.StopOrderCancelTimer();
}

void Self::KitchenPlay() {
  if (_state.CanFire(T::KitchenPlay) && KitchenState.IsValid()) _state.Fire(T::KitchenPlay);
}

void Self::TryEnterCollectorState() {
  if (_state.CanFire(T::CollectorPlay)) _state.Fire(T::CollectorPlay);
}

void Self::RampagePlay() {
  // Both machines must agree: the player has to be exploring, and the current mode has to allow a
  // rampage.
  bool isFree = _links.playerMachine.ExplorationState.IsActive() && _state.CanFire(T::RampagePlay);
  if (isFree && RampageState.IsValid()) _state.Fire(T::RampagePlay);
}

bool Self::CanStartRace() const {
  const state::ExplorationState& player = _links.playerMachine.ExplorationState;
  // Changes nothing, so it can be asked at any time, for instance to decide whether to offer a
  // race.
  return _state.CanFire(T::RacesPlay) && player.IsActive() && !player.IsPause() && !RacesState.IsLocked;
}

bool Self::TryEnterRacesState(RacingMeetingPlace place, RacingMeetingTransport transport) {
  if (!CanStartRace()) return false;
  _state.FireWith(T::RacesPlay, RaceMeetingVisit{place, transport});
  return true;
}

// --- what the player does ---

void Self::OnPlayerWalking() {
  // Without an order the job ends at once, unless its exit is locked. With one, a countdown starts
  // and is never restarted while it runs: with a grace of 30, walking at 0, taking another car at
  // 10 and leaving it at 20 still leaves 10.
  auto leave = [this](TransportJobState& job, float grace, MiniTrigger quit) {
    if (!job.IsActive()) return;
    if (!job.IsOrder()) return job.IsExitLocked() ? void() : _state.Fire(quit);
    // Getting into another vehicle and out again wins him no time.
    if (!job.IsCancelOrderStarted()) job.StartOrderCancelTimer(grace);
  };
  leave(AmbulanceState, _links.ambulance.orderCancelTime, T::AmbulanceQuit);
  leave(TaxiState, _links.taxi.orderCancelTime, T::TaxiQuit);
  // The hunter gets no countdown: an order goes on while he is on foot, and only a job without one
  // ends here.
  if (!HunterState.IsOrder() && !HunterState.IsExitLocked()) HunterQuit();
}

// No grace here: an open order ends with its job. All four can be called blindly, because Step
// ignores those that are not active.
void Self::OnPlayerExitExploration() {
  AmbulanceQuit();
  TaxiQuit();
  HunterQuit();
  RacesQuit();
}

void Self::OnEnterHospital() {
  KitchenQuit();
  RampagePlayerDied();
}

void Self::OnEnterExplorationState() {
  // The machine can return to exploration while the player himself is elsewhere, such as in
  // hospital. Then nothing is scheduled.
  if (_links.playerMachine.ExplorationState.IsActive()) engine::TheRoutines().Start(AutoEnter(), this);
}

engine::Routine Self::AutoEnter() {
  // The player may change vehicles or start something else during the wait, so nothing is decided
  // before it: TryEnterMiniGame makes all its tests afterwards.
  co_yield engine::Wait::Seconds(MiniGameAutoEnterDelay);
  TryEnterMiniGame();
}

// --- the taxi ---

void Self::TaxiSuggestPassenger(npc::TaxiPassenger* passenger) {
  // A passenger can be suggested when the taxi is active but in a phase that does not take one.
  // That suggestion is logged and dropped, and the job goes on.
  try {
    Step(TaxiState, T::TaxiSuggestPassenger, engine::Ref(passenger));
  } catch (const engine::InvalidTransition& error) {
    core::CrashLogger::Log(error.what());
  }
}

// The searching phase is left before the order is entered, and each trigger finds the machine in
// the phase it expects. KitchenCooking and KitchenPacking work the same way.
void Self::TaxiEnterOrder(OrderPtr order) {
  Step(TaxiState, T::TaxiExitSearching);
  Step(TaxiState, T::TaxiEnterOrder, std::move(order));
}

void Self::TaxiUpdateRemainingDistance(float distance) {
  Step(TaxiState, T::TaxiUpdateRemainingDistance, distance);
}
void Self::TaxiUpdateRemainingTime(float time) { Step(TaxiState, T::TaxiUpdateRemainingTime, time); }

void Self::TaxiCompleteOrder(const Bonus& bonus) {
  // The bonus is passed on while the order is still open, since the next trigger completes it.
  if (bonus) Step(TaxiState, T::TaxiUpdateBonus, *bonus);
  Step(TaxiState, T::TaxiCompleteOrder);
  Step(TaxiState, T::TaxiEnterSearching);
  // A countdown still running means the player has not returned to his taxi, so the job ends
  // instead of looking for another passenger.
  if (TaxiState.IsCancelOrderStarted()) TaxiQuit();
}

void Self::TaxiCancelOrder() {
  Step(TaxiState, T::TaxiCancelOrder);
  Step(TaxiState, T::TaxiEnterSearching);
}

void Self::TaxiQuit() { Step(TaxiState, T::TaxiQuit); }

// --- the ambulance ---

void Self::AmbulanceRequestAcceptance(AmbulanceOrderPtr order) {
  Step(AmbulanceState, T::AmbulanceExitWaitingCall);
  Step(AmbulanceState, T::AmbulanceEnterWaitingAcceptance, std::move(order));
}

// The flag travels with the exit trigger and tells a refusal from other ends of the wait.
// AmbulanceAccept leaves the same phase and passes false.
void Self::AmbulanceCancelAcceptance(bool isRefused) {
  Step(AmbulanceState, T::AmbulanceExitWaitingAcceptance, isRefused);
  Step(AmbulanceState, T::AmbulanceEnterWaitingCall);
}

void Self::AmbulanceAccept() {
  // A second acceptance, or one that comes after the call has lapsed, finds another phase and is
  // ignored. Step alone would not stop it, since the job is still active.
  if (!AmbulanceState.IsWaitingAcceptance()) return;
  Step(AmbulanceState, T::AmbulanceExitWaitingAcceptance, false);
  Step(AmbulanceState, T::AmbulanceEnterPicking);
}

// Picking up and delivering belong to the same order, so no completion or cancelling comes between
// them.
void Self::AmbulanceDelivery() { Step(AmbulanceState, T::AmbulanceEnterDelivering); }

void Self::AmbulanceUpdateRemainingDistance(float distance) {
  Step(AmbulanceState, T::AmbulanceUpdateRemainingDistance, distance);
}

void Self::AmbulanceUpdateRemainingTime(float time) {
  Step(AmbulanceState, T::AmbulanceUpdateRemainingTime, time);
}

void Self::AmbulanceCompleteOrder(const Bonus& bonus) {
  if (bonus) Step(AmbulanceState, T::AmbulanceUpdateBonus, *bonus);
  Step(AmbulanceState, T::AmbulanceCompleteOrder);
  Step(AmbulanceState, T::AmbulanceEnterWaitingCall);
  // As with the taxi, a patient delivered while the driver's countdown still runs is the last one
  // of this shift.
  if (AmbulanceState.IsCancelOrderStarted()) AmbulanceQuit();
}

void Self::AmbulanceCancelOrder() {
  Step(AmbulanceState, T::AmbulanceCancelOrder);
  Step(AmbulanceState, T::AmbulanceEnterWaitingCall);
}

void Self::AmbulanceQuit() { Step(AmbulanceState, T::AmbulanceQuit); }

// --- the hunter ---

void Self::HunterRequestDecision(HunterOrderPtr order) {
  Step(HunterState, T::HunterExitWaitingCall);
  Step(HunterState, T::HunterEnterWaitingDecision, std::move(order));
}

void Self::HunterCancelDecision(bool isRefused) {
  // The decision may already have been made when this arrives. Without the test, the exit trigger
  // would be fired in a phase that is not waiting for one.
  if (!HunterState.IsWaitingDecision()) return;
  Step(HunterState, T::HunterExitWaitingDecision, isRefused);
  Step(HunterState, T::HunterEnterWaitingCall);
}

void Self::HunterAcceptDecision() {
  if (!HunterState.IsWaitingDecision()) return;
  Step(HunterState, T::HunterExitWaitingDecision, false);
  Step(HunterState, T::HunterEnterOrder);
}

void Self::HunterUpdateTargetHealth(int id, float health) {
  Step(HunterState, T::HunterUpdateTargetHealth, TargetHealth{id, health});
}

void Self::HunterUpdateRemainingTime(float time) { Step(HunterState, T::HunterUpdateRemainingTime, time); }

void Self::HunterUpdateRemainingDistance(float distance) {
  Step(HunterState, T::HunterUpdateRemainingDistance, distance);
}

void Self::HunterCompleteOrder(const Bonus& bonus) {
  if (bonus) Step(HunterState, T::HunterUpdateBonus, *bonus);
  Step(HunterState, T::HunterCompleteOrder);
  // A finished hunt goes to a phase of its own and not straight back to waiting for a call, as the
  // ambulance does.
  Step(HunterState, T::HunterEnterAfterCompletion);
}

void Self::HunterQuit() { Step(HunterState, T::HunterQuit); }

// --- the kitchen ---

void Self::KitchenEnterOrder(KitchenOrderPtr order) {
  Step(KitchenState, T::KitchenExitWaiting);
  // The order goes in before construction starts, so the construction phase already has one to
  // work on.
  Step(KitchenState, T::KitchenEnterOrder, std::move(order));
  Step(KitchenState, T::KitchenEnterConstruction);
}

void Self::KitchenCompleteConstructionIngredient(int index) {
  Step(KitchenState, T::KitchenCompleteConstructionIngredient, index);
}

void Self::KitchenCooking() {
  Step(KitchenState, T::KitchenExitConstruction);
  Step(KitchenState, T::KitchenEnterCooking);
}

void Self::KitchenUpdateCookingState(const KitchenCookingState& cooking) {
  Step(KitchenState, T::KitchenUpdateCookingState, cooking);
}

void Self::KitchenPacking() {
  Step(KitchenState, T::KitchenExitCooking);
  Step(KitchenState, T::KitchenEnterPacking);
}

void Self::KitchenDelivery() {
  Step(KitchenState, T::KitchenExitPacking);
  Step(KitchenState, T::KitchenEnterDelivery);
}

void Self::KitchenUpdateRemainingTime(float time) { Step(KitchenState, T::KitchenUpdateRemainingTime, time); }

void Self::KitchenUpdateCompletionPercent(float percent) {
  Step(KitchenState, T::KitchenUpdateCompletionPercent, percent);
}

void Self::KitchenCompleteOrder(const Bonus& bonus) {
  if (bonus) Step(KitchenState, T::KitchenUpdateBonus, *bonus);
  Step(KitchenState, T::KitchenCompleteOrder);
  // The kitchen has no vehicle to return to and so no countdown to check: it simply waits for the
  // next order.
  Step(KitchenState, T::KitchenEnterWaiting);
}

void Self::KitchenCancelOrder() {
  Step(KitchenState, T::KitchenCancelOrder);
  Step(KitchenState, T::KitchenEnterWaiting);
}

// Leaving the room does not end the job by itself. The player can come back through
// KitchenEnterRoom, and only KitchenQuit fires the trigger to quit.
void Self::KitchenLeaveRoom() { Step(KitchenState, T::KitchenLeaveRoom); }
void Self::KitchenEnterRoom() { Step(KitchenState, T::KitchenEnterRoom); }
void Self::KitchenUpdateLeavePercent(float percent) {
  Step(KitchenState, T::KitchenUpdateLeavePercent, percent);
}
void Self::KitchenQuit() { Step(KitchenState, T::KitchenQuit); }

// --- the others ---

void Self::CollectorStartCollecting(const CollectorStartData& data) {
  // The collector's triggers are fired without the test in Step, so the caller must know that the
  // mode is active and in the right phase.
  _state.FireWith(T::CollectorStart, data);
}
void Self::CollectorCollect(const CollectorCollectData& data) { _state.FireWith(T::CollectorCollect, data); }
void Self::CollectorFinishCollecting(const CollectorFinishData& data) {
  _state.FireWith(T::CollectorFinish, data);
}
void Self::CollectorQuit() { _state.Fire(T::CollectorExit); }

// Reports from the fight are fired directly as well, and are meant for a rampage that is under
// way.
void Self::RampageStart(int progress) { _state.FireWith(T::RampageStart, progress); }
void Self::RampageUnitDamaged(int progress) { _state.FireWith(T::RampageUnitDamaged, progress); }
void Self::RampageUnitDied(const RampageUnitDeathData& data) { _state.FireWith(T::RampageUnitDied, data); }
void Self::RampageBossDied(int remainingProgress) { _state.FireWith(T::RampageBossDied, remainingProgress); }
void Self::RampageProgressFilled() { _state.Fire(T::RampageProgressFilled); }
void Self::RampageEscapeBattle() { _state.Fire(T::RampageEscapeBattle); }
// This one needs Step, because OnEnterHospital calls it on each visit to the hospital, with or
// without a rampage.
void Self::RampagePlayerDied() { Step(RampageState, T::RampagePlayerDied); }
void Self::RampageExit() { Step(RampageState, T::RampageExit); }

// Called whenever the player leaves exploration, and so often when there is no race to quit.
void Self::RacesQuit() { Step(RacesState, T::RacesQuit); }

static const scene::SceneObject<MiniGameMachine> row(
    "MiniGameMachine",
    [](scene::GamePlayHandler& game) {
      // Both functions look things up at each call, so the states see the vehicle and the unlocked
      // features of that moment. They hold the game by reference, so it must outlive the machine.
      JobApplicant player{[&game] { return game.PlayerHandler->GetCurrentVehicle(); },
                          [&game](auto feature) {
                            return game.ProviderContainer->ProfileLevelingProvider->FeatureUnlocked(feature);
                          }};
      // The player's machine, the saved game and the managers' data are dereferenced here, so they
      // must exist before this object is made.
      return std::make_unique<Self>(Self::Links{
          *game.PlayerMachine, *game.EventMachine, player, *game.SaveMachine->RampageStorage,
          *game.Data->taxiPassengersManagerData->settings, *game.Data->ambulancePatientsManagerData->settings,
          *game.Data->prisonersManagerData->settings});
    },
    nullptr, &scene::GamePlayHandler::MiniGameMachine);

}  // namespace minigames
