/*
 * Turns a job's hints into events for the goal widget and routes for the navigator. Say sets the
 * line, ShowTime its clock, LeadTo and Suggest the way; Leave clears both at the end. It stores
 * nothing about the current goal, so the caller has to repeat a hint when a step changes.
 */
#include "game/minigames/orders/job_guide.h"

#include "game/core/text/ln.h"
#include "game/map/navigation/navigator_module.h"
#include "game/map/targets/radar_target.h"
#include "game/state/events/event_machine.h"

namespace minigames {

// Looked up at each call; the target keeps only the word's id.
std::string MiniGameStateTarget::GetTitle() const { return core::Ln::Get(_title); }

JobGuide::JobGuide(state::EventMachine& events, map::NavigatorModule& navigator,
                   map::RadarTargetBehaviour* icon, float radius)
    : _events(events), _navigator(navigator), _icon(icon), _radius(radius) {}

void JobGuide::Say(const char* id, core::WordIDs title) const {
  MiniGameStateTarget goal(id, title);
  // The goal lives on the stack, so its pointer is good only during this call.
  _events.FireTargetChanged(&goal);
}

void JobGuide::Say(const OrderTerms& order, core::WordIDs hint) const {
  MiniGameOrderTarget goal(order, hint);
  _events.FireTargetChanged(&goal);
}

void JobGuide::ShowTime(const OrderTerms& order, float seconds) const {
  // A clock that has run over, say to -0.2, is shown as 0.
  _events.FireTargetTimerUpdated(order.Id, std::max(seconds, 0.0f));
}

void JobGuide::LeadTo(const Order& order) const {
  auto route = std::make_shared<map::TargetList>(order.Id);
  route->AddTarget(order.Destination.Transform.Get(),
                   map::TargetOptions{.MarkerType = map::MapMarkerType::Target,
                                      .Radius = _radius,
                                      .Highlight = false,
                                      .Line = true,
                                      .Icon = _icon});
  _navigator.Navigate(route);
}

void JobGuide::Suggest(const char* id, engine::Node& target) const {
  auto route = std::make_shared<map::TargetList>(id);
  // Has to be set before the route is handed over, as LeadTo leaves it unset.
  route->GivesWay = true;
  route->AddTarget(&target, map::TargetOptions{.Radius = _radius, .Highlight = false, .Line = true});
  _navigator.Navigate(route);
}

void JobGuide::StopLeading() const { _navigator.Release(); }

// In this order: the story leads him again as soon as it has the widget back.
void JobGuide::Leave() const {
  StopLeading();
  _events.FireTargetChanged(nullptr);
}

}  // namespace minigames
