/*
 * Shows a hint about calling a car shortly after the player leaves prison or hospital. Both exits
 * lead to OnFree, which starts a coroutine; that one waits, checks whether the hint is still of
 * use and fires a quick message.
 */
#include "game/ui/phone/call_reminder.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "game/core/assets/icon_source.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/coroutine_handler.h"
#include "game/player/player_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/ui/phone/app_my_vehicles.h"

namespace ui {

CallReminder::CallReminder(state::PlayerMachine& machine, const player::PlayerHandler& player,
                           const AppMyVehicles& vehicles, core::ICoroutineHandler& coroutines,
                           state::EventMachine& events)
    : _player(player), _vehicles(vehicles), _coroutines(coroutines), _events(events) {
  _listening.Add(machine.PrisonState.OnExitStateEvent, this, &CallReminder::OnFree);
  _listening.Add(machine.HospitalState.OnExitStateEvent, this, &CallReminder::OnFree);
}

void CallReminder::OnFree() { _coroutines.StartCoroutine(Remind()); }

engine::Routine CallReminder::Remind() {
  constexpr float kUncovered = 2;  // s: he looks round first
  engine::Ref self(this);
  co_yield engine::Wait::Seconds(kUncovered);
  // Tested after the wait, so a car called or entered in those two seconds stops the hint. The
  // test of self must come first, because the others read members.
  if (!self || !_player.IsWalker() || _vehicles.HasCalledOne() || !_vehicles.OwnsCar()) co_return;
  // Read only now, so the text fits the device in use when it appears.
  const bool hasKeys = engine::TheInput().Device() == engine::InputDevice::Keys;
  _events.FireQuickMessageWithIcon(
      core::Ln::Get(hasKeys ? core::WordIDs::phone_brings_car_keys : core::WordIDs::phone_brings_car_touch),
      core::SpriteReference{"atlases/icons", "car"});
}

}  // namespace ui
