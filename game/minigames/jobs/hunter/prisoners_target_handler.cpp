#include "game/minigames/jobs/hunter/prisoners_target_handler.h"

#include "game/core/text/word_ids.h"
#include "game/map/targets/radar_target.h"
#include "game/minigames/mini_game_machine.h"

namespace minigames {

using core::WordIDs;
using Self = PrisonersTargetHandler;

// The navigator shows and hides it with the route.
static map::RadarTargetBehaviour* AddZoneIcon(const JobWorld& world, float radius) {
  map::RadarTargetBehaviour& icon = world.AddIcon("map/icons/search_zone");
  icon.SetSize(2 * radius);
  return &icon;
}

Self::PrisonersTargetHandler(const JobWorld& world, float zoneRadius)
    : _state(world.machine.HunterState),
      _guide(world.events, world.navigator, AddZoneIcon(world, zoneRadius), zoneRadius) {}

void Self::AddListeners() {
  auto say = [this](WordIDs hint) { return [this, hint] { _guide.Say(*_state.Order()->Order, hint); }; };
  _listening.Add(_state.OnEnterWaitingCallEvent, [this] {
    _guide.StopLeading();
    _guide.Say("hunter_waiting_call", WordIDs::ambulance_searching);
  });
  _listening.Add(_state.OnEnterOrderEvent, [this](const HunterOrderPtr& hunt) {
    _guide.LeadTo(*hunt->Order);
    _guide.Say(*hunt->Order, WordIDs::follow_to_crime_zone);
  });
  _listening.Add(_state.OnEnterSearchingZoneEvent, say(WordIDs::eliminate_criminals));
  _listening.Add(_state.OnExitSearchingZoneEvent, say(WordIDs::follow_to_crime_zone));
  _listening.Add(_state.OnCompleteOrderEvent, this, &Self::OnOrderEnded);
  _listening.Add(_state.OnCancelOrderEvent, this, &Self::OnOrderEnded);
  _listening.Add(_state.OnVehicleStateUpdatedEvent, [this](VehicleState car) {
    if (car != VehicleState::Broken) return;
    _guide.StopLeading();
    _guide.Say("hunter_fix", WordIDs::police_fix);
  });
  _listening.Add(_state.OnRemainingTimeUpdatedEvent,
                 [this](float left) { _guide.ShowTime(*_state.Order()->Order, left); });
  _listening.Add(_state.OnExitStateEvent, [this] { _guide.Leave(); });
}

void Self::OnOrderEnded(const HunterOrderPtr& hunt) {
  _guide.StopLeading();
  _guide.Say(*hunt->Order, WordIDs::eliminate_criminals);
}

}  // namespace minigames
