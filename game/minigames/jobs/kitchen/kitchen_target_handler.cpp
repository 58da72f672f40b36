/*
 * Turns the kitchen state's events into hints for the cook, one for each stage of his work. The
 * handler keeps no stage of its own: it asks the state for the current order when an event comes,
 * and hands it to the guide with the words.
 */
#include "game/minigames/jobs/kitchen/kitchen_target_handler.h"

#include "game/core/text/word_ids.h"
#include "game/minigames/mini_game_machine.h"

namespace minigames {

using core::WordIDs;

KitchenTargetHandler::KitchenTargetHandler(const JobWorld& world)
    : _state(world.machine.KitchenState), _guide(world.events, world.navigator) {}

void KitchenTargetHandler::AddListeners() {
  // The hint is copied into the listener, as the parameter is gone when the event fires. The
  // event's own arguments are ignored.
  auto say = [this](auto& event, WordIDs hint) {
    _listening.Add(event, [this, hint](const auto&...) { _guide.Say(*_state.Order(), hint); });
  };
  _listening.Add(_state.OnEnterStateEvent, [this] { _guide.StopLeading(); });
  _listening.Add(_state.OnExitStateEvent, [this] { _guide.Leave(); });
  // No order exists yet, so the hint goes under a fixed name.
  _listening.Add(_state.OnEnterWaitingEvent, [this] {
    _guide.Say("kitchen_waiting_order", WordIDs::kitchen_wait_order);
    _guide.StopLeading();  // a mission that goes on in here would lead him to the door
  });
  say(_state.OnEnterOrderEvent, WordIDs::kitchen_assemble_pizza);
  say(_state.OnEnterCookingEvent, WordIDs::kitchen_bake_pizz);
  say(_state.OnEnterPackingEvent, WordIDs::kitchen_pack_pizza);
  say(_state.OnEnterDeliveryEvent, WordIDs::kitchen_serve_pizza);
  // Order() must still return the finished order while these two events are raised, because the
  // listener dereferences it.
  say(_state.OnCompleteOrderEvent, WordIDs::kitchen_serve_pizza);
  say(_state.OnCancelOrderEvent, WordIDs::kitchen_serve_pizza);
  _listening.Add(_state.OnRemainingTimeUpdatedEvent,
                 [this](float left) { _guide.ShowTime(*_state.Order(), left); });
}

}  // namespace minigames
