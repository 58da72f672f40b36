/*
 * Lists the messages for the machine in one flat enum, with small structs for those that carry a
 * pair of values. Apart from Start, each name begins with the mode it concerns and goes on with
 * what happens there. The include of races_state.h brings in the types that describe a visit to a
 * race meeting.
 */
#pragma once
// What the MiniGameMachine is told. Only for its own files.

#include "game/minigames/states/races_state.h"

namespace minigames {

// Many Enter names have an Exit partner, as KitchenEnterCooking has KitchenExitCooking, but an
// order ends with CompleteOrder or CancelOrder instead. Each mode's group runs from its Play to
// its Quit or Exit.
ENGINE_ENUM(MiniTrigger, Start, TaxiPlay, TaxiEnterSearching, TaxiExitSearching, TaxiEnterOrder,
            TaxiCompleteOrder, TaxiCancelOrder, TaxiUpdateRemainingDistance, TaxiSuggestPassenger,
            TaxiUpdateRemainingTime, TaxiUpdateBonus, TaxiQuit, AmbulancePlay, AmbulanceEnterWaitingCall,
            AmbulanceExitWaitingCall, AmbulanceEnterWaitingAcceptance, AmbulanceExitWaitingAcceptance,
            AmbulanceEnterPicking, AmbulanceEnterDelivering, AmbulanceCompleteOrder, AmbulanceCancelOrder,
            AmbulanceUpdateRemainingDistance, AmbulanceUpdateRemainingTime, AmbulanceUpdateBonus,
            AmbulanceQuit, HunterPlay, HunterEnterAfterCompletion, HunterEnterWaitingCall,
            HunterExitWaitingCall, HunterEnterWaitingDecision, HunterExitWaitingDecision, HunterEnterOrder,
            HunterCompleteOrder, HunterCancelOrder, HunterUpdateRemainingTime, HunterUpdateRemainingDistance,
            HunterUpdateTargetHealth, HunterUpdateBonus, HunterQuit, KitchenPlay, KitchenEnterWaiting,
            KitchenExitWaiting, KitchenEnterConstruction, KitchenExitConstruction, KitchenEnterCooking,
            KitchenExitCooking, KitchenEnterPacking, KitchenExitPacking, KitchenEnterDelivery,
            KitchenExitDelivery, KitchenEnterOrder, KitchenCompleteOrder, KitchenCancelOrder,
            KitchenUpdateRemainingTime, KitchenUpdateCompletionPercent, KitchenCompleteConstructionIngredient,
            KitchenUpdateCookingState, KitchenUpdateBonus, KitchenLeaveRoom, KitchenEnterRoom,
            KitchenUpdateLeavePercent, KitchenQuit, CollectorPlay, CollectorStart, CollectorCollect,
            CollectorFinish, CollectorExit, RampagePlay, RampageStart, RampageUnitDamaged, RampageUnitDied,
            RampageBossDied, RampageProgressFilled, RampageEscapeBattle, RampagePlayerDied, RampageExit,
            RacesPlay, RacesQuit);

// The arguments of the two triggers that have two.
struct TargetHealth {
  // Neither field has a default, so give both when building one, as in TargetHealth{2, 50}.
  int id;
  float health;
};
// Holds the same two values, in the same order, as RacesState::OnEnterState takes.
struct RaceMeetingVisit {
  RacingMeetingPlace place;
  RacingMeetingTransport transport;
};

}  // namespace minigames
