// Which trigger does what in which mode.

#include "game/minigames/mini_game_machine.h"
#include "game/minigames/states/mini_trigger.h"
#include "game/npc/roles/scripted/job_customers.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/mode.h"

namespace minigames {

namespace {

using T = MiniTrigger;
using Machine = engine::StateMachine<MiniState, MiniTrigger>;

// One that begins and ends in the street.
template <class State>
state::Mode<MiniState, T, State> Mode(Machine& machine, MiniState id, State& state, T play, T quit) {
  // The play trigger is permitted in Exploration alone, which keeps the modes apart: to get from
  // one job to another the player has to pass through the street.
  machine.In(MiniState::Exploration).Permit(play, id);
  // Before `::` the compiler looks only for namespaces and types, so this names the namespace and
  // not the parameter `state`. The result is returned so that the caller can chain the job's own
  // steps to it.
  return state::Mode(machine, id, state).Permit(quit, MiniState::Exploration);
}

void ConfigureTaxi(Machine& machine, TaxiState& state) {
  using S = TaxiState;
  Mode(machine, MiniState::Taxi, state, T::TaxiPlay, T::TaxiQuit)
      .On(T::TaxiEnterSearching, &S::OnEnterSearching)
      .On(T::TaxiExitSearching, &S::OnExitSearching)
      .On(T::TaxiEnterOrder, &S::OnEnterOrder)
      .On(T::TaxiCompleteOrder, &S::OnCompleteOrder)
      .On(T::TaxiCancelOrder, &S::OnCancelOrder)
      .On(T::TaxiUpdateRemainingDistance, &S::OnDistanceUpdated)
      .On(T::TaxiUpdateRemainingTime, &S::OnRemainingTimeUpdated)
      .On(T::TaxiUpdateBonus, &S::OnBonusUpdated);
  using Passenger = engine::Ref<npc::TaxiPassenger>;
  // The passenger travels in an engine::Ref and becomes a plain pointer again only when the
  // trigger is handled, hence a lambda instead of one more On.
  machine.In(MiniState::Taxi).Internal<Passenger>(T::TaxiSuggestPassenger, [&state](Passenger passenger) {
    state.OnSuggestPassenger(passenger.Get());
  });
}

void ConfigureAmbulance(Machine& machine, AmbulanceState& state) {
  using S = AmbulanceState;
  // Both waits, for a call and for acceptance, have a trigger for their end as well as their
  // start; picking and delivering have only the one that starts them.
  Mode(machine, MiniState::Ambulance, state, T::AmbulancePlay, T::AmbulanceQuit)
      .On(T::AmbulanceEnterWaitingCall, &S::OnEnterWaitingCall)
      .On(T::AmbulanceExitWaitingCall, &S::OnExitWaitingCall)
      .On(T::AmbulanceEnterWaitingAcceptance, &S::OnEnterWaitingAcceptance)
      .On(T::AmbulanceExitWaitingAcceptance, &S::OnExitWaitingAcceptance)
      .On(T::AmbulanceEnterPicking, &S::OnEnterPicking)
      .On(T::AmbulanceEnterDelivering, &S::OnEnterDelivering)
      .On(T::AmbulanceCompleteOrder, &S::OnCompleteOrder)
      .On(T::AmbulanceCancelOrder, &S::OnCancelOrder)
      .On(T::AmbulanceUpdateRemainingDistance, &S::OnDistanceUpdated)
      .On(T::AmbulanceUpdateRemainingTime, &S::OnRemainingTimeUpdated)
      .On(T::AmbulanceUpdateBonus, &S::OnBonusUpdated);
}

void ConfigureHunter(Machine& machine, HunterState& state) {
  using S = HunterState;
  Mode(machine, MiniState::Hunter, state, T::HunterPlay, T::HunterQuit)
      .On(T::HunterEnterAfterCompletion, &S::OnEnterAfterCompletion)
      .On(T::HunterEnterWaitingCall, &S::OnEnterWaitingCall)
      .On(T::HunterExitWaitingCall, &S::OnExitWaitingCall)
      .On(T::HunterEnterWaitingDecision, &S::OnEnterWaitingDecision)
      .On(T::HunterExitWaitingDecision, &S::OnExitWaitingDecision)
      .On(T::HunterEnterOrder, &S::OnEnterOrder)
      .On(T::HunterCompleteOrder, &S::OnCompleteOrder)
      .On(T::HunterCancelOrder, &S::OnCancelOrder)
      .On(T::HunterUpdateRemainingTime, &S::OnRemainingTimeUpdated)
      .On(T::HunterUpdateRemainingDistance, &S::OnRemainingDistanceUpdated)
      .On(T::HunterUpdateBonus, &S::OnBonusUpdated);
  // The trigger carries a single value, so the target's id and its health come packed in a
  // TargetHealth and are taken apart here.
  machine.In(MiniState::Hunter)
      .Internal<TargetHealth>(T::HunterUpdateTargetHealth,
                              [&state](TargetHealth hit) { state.OnUpdateTargetHealth(hit.id, hit.health); });
}

void ConfigureKitchen(Machine& machine, KitchenState& state) {
  using S = KitchenState;
  Mode(machine, MiniState::Kitchen, state, T::KitchenPlay, T::KitchenQuit)
      .On(T::KitchenEnterOrder, &S::OnEnterOrder)
      .On(T::KitchenCompleteOrder, &S::OnCompleteOrder)
      .On(T::KitchenCancelOrder, &S::OnCancelOrder)
      .On(T::KitchenUpdateRemainingTime, &S::OnRemainingTimeUpdated)
      .On(T::KitchenUpdateCompletionPercent, &S::OnCompletionPercentUpdated)
      .On(T::KitchenCompleteConstructionIngredient, &S::OnConstructionIngredientComplete)
      .On(T::KitchenUpdateCookingState, &S::OnCookingStateUpdated)
      .On(T::KitchenUpdateBonus, &S::OnBonusUpdated)
      .On(T::KitchenLeaveRoom, &S::OnLeaveRoom)
      .On(T::KitchenEnterRoom, &S::OnEnterRoom)
      .On(T::KitchenUpdateLeavePercent, &S::OnLeavePercentUpdated);
  // Five steps differ only in the KitchenSubState that they report, so each gets its pair of
  // triggers from here: KitchenEnterCooking ends in OnEnterSimpleState(Cooking),
  // KitchenExitCooking in OnExitSimpleState(Cooking). `step` must be captured by value, because it
  // is gone when this lambda returns, while the handlers run much later.
  auto stage = [&](KitchenSubState step, T enter, T exit) {
    machine.In(MiniState::Kitchen)
        .Internal(enter, [&state, step] { state.OnEnterSimpleState(step); })
        .Internal(exit, [&state, step] { state.OnExitSimpleState(step); });
  };
  stage(KitchenSubState::Waiting, T::KitchenEnterWaiting, T::KitchenExitWaiting);
  stage(KitchenSubState::Construction, T::KitchenEnterConstruction, T::KitchenExitConstruction);
  stage(KitchenSubState::Cooking, T::KitchenEnterCooking, T::KitchenExitCooking);
  stage(KitchenSubState::Packing, T::KitchenEnterPacking, T::KitchenExitPacking);
  // Exploration does not ignore the exit triggers of these five steps, so they have to be fired
  // while the kitchen is still the active mode.
  stage(KitchenSubState::Delivery, T::KitchenEnterDelivery, T::KitchenExitDelivery);
}

void ConfigureCollector(Machine& machine, CollectorState& state) {
  Mode(machine, MiniState::Collector, state, T::CollectorPlay, T::CollectorExit)
      .On(T::CollectorStart, &CollectorState::OnStartCollecting)
      .On(T::CollectorCollect, &CollectorState::OnCollect)
      .On(T::CollectorFinish, &CollectorState::OnFinishCollecting);
}

void ConfigureRampage(Machine& machine, RampageState& state) {
  using S = RampageState;
  // RampagePlayerDied only informs the state object. The mode itself ends with RampageExit, so a
  // death has to be followed by that trigger before another job can begin.
  Mode(machine, MiniState::Rampage, state, T::RampagePlay, T::RampageExit)
      .On(T::RampageStart, &S::InvokeStarted)
      .On(T::RampageUnitDamaged, &S::InvokeUnitDamaged)
      .On(T::RampageUnitDied, &S::InvokeUnitDied)
      .On(T::RampageBossDied, &S::InvokeBossDied)
      .On(T::RampageProgressFilled, &S::InvokeProgressFilled)
      .On(T::RampageEscapeBattle, &S::InvokeEscapeBattle)
      .On(T::RampagePlayerDied, &S::InvokePlayerDied);
}

// Does by hand what Mode does for the others, because entering needs the data of the visit and the
// race events have to enclose the state's own enter and exit. The lambdas capture the objects
// behind the reference parameters, not the parameters, so they may run after this function has
// returned.
void ConfigureRaces(Machine& machine, RacesState& state, state::EventMachine& events) {
  auto enter = [&](RaceMeetingVisit visit) {
    // Listeners hear of the races before the state is set up, and on the way out only after it has
    // been torn down.
    events.FireRacesEntered();
    state.OnEnterState(visit.place, visit.transport);
  };
  auto exit = [&] {
    // The exit event fires exactly once on either path: after a normal exit, or in the handler
    // before the exception goes on to the caller.
    try {
      state.OnExitState();
    } catch (...) {
      events.FireRacesExited();  // or the police would stay away for good
      throw;
    }
    events.FireRacesExited();
  };
  machine.In(MiniState::Exploration).Permit(T::RacesPlay, MiniState::Races);
  // The entry action is bound to RacesPlay because this trigger brings the RaceMeetingVisit; fire
  // it with one, or there is no place and transport to enter with.
  machine.In(MiniState::Races)
      .Permit(T::RacesQuit, MiniState::Exploration)
      .OnEntryFrom<RaceMeetingVisit>(T::RacesPlay, enter)
      .OnExit(exit);
}

}  // namespace

void MiniGameMachine::Configure() {
  // Nothing leads back to Init, and Exploration has no rule for Start, so Start is to be fired
  // once.
  _state.In(MiniState::Init).Permit(T::Start, MiniState::Exploration);
  auto& roaming = _state.In(MiniState::Exploration);
  // Entered on Start and again after each mode, since all of them quit to Exploration.
  // OnEnterState therefore cannot take its call as a sign that the game has just begun.
  roaming.OnEntry([this] { ExplorationState.OnEnterState(); }).OnExit([this] {
    ExplorationState.OnExitState();
  });
  // These may still arrive when their mode has just been left.
  for (T late :
       {T::RampageStart, T::RampagePlayerDied, T::RampageExit, T::HunterExitWaitingCall,
        T::HunterExitWaitingDecision, T::AmbulanceExitWaitingCall, T::AmbulanceExitWaitingAcceptance}) {
    // This holds in Exploration alone. A HunterExitWaitingCall that arrives when the taxi job is
    // already running finds no rule there.
    roaming.Ignore(late);
  }
  // The rules refer to the state objects instead of copying them. The class declares these before
  // _state, so they are destroyed after it; keep that order.
  ConfigureTaxi(_state, TaxiState);
  ConfigureAmbulance(_state, AmbulanceState);
  ConfigureHunter(_state, HunterState);
  ConfigureKitchen(_state, KitchenState);
  ConfigureCollector(_state, CollectorState);
  ConfigureRampage(_state, RampageState);
  ConfigureRaces(_state, RacesState, _links.events);
}

}  // namespace minigames
