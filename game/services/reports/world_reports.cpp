// The map, the way, vehicles, where he is, and the guarded zones.

#include <cmath>

#include "game/core/device/memory_observer_provider.h"
#include "game/core/settings/adaptive_quality_provider.h"
#include "game/core/start/provider_container.h"
#include "game/map/mini_map_module.h"
#include "game/map/navigation/navigator_module.h"
#include "game/map/radar/radar_map_controller.h"
#include "game/player/observers/player_location_observer.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/reports/city_reports.h"
#include "game/services/reports/economy_reports.h"
#include "game/shop/offers/discount_offer_provider.h"
#include "game/shop/offers/sale/discount_offer_handler.h"
#include "game/shop/rent/police/rent_spawn_provider.h"
#include "game/shop/rent/rent_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/features/observers/player_vehicle_observer.h"
#include "game/wanted/zones/zone_step.h"
#include "game/wanted/zones/zones_handler.h"

namespace services {
namespace {

// Rounds to the nearest whole number instead of cutting off, so 59.6 gives 60. In the default
// rounding mode a half goes to the even neighbour: 2.5 gives 2.
int Whole(float value) { return int(std::nearbyint(value)); }
// Sends a flag as text. Other flags in these reports go out as 0 or 1, so keep the form each event
// already has.
std::string TrueOrFalse(bool value) { return value ? "True" : "False"; }

// Reports the player's way through the city: map, mission widgets, sale and rent offers, vehicles,
// location and zones. AddListeners skips a source that the scene lacks, and handlers read mission,
// level and frame rate when an event comes, not when they subscribe.
class WorldReports final : public CityReports {
 public:
  using CityReports::CityReports;

  void AddListeners() override {
    if (_game.MiniMapModule) FollowMap(*_game.MiniMapModule);
    FollowMissionWidgets();
    if (auto* sale = _game.Find<shop::DiscountOfferHandler>()) {
      // The group in the event is ignored; the parameters are built from the offer provider's
      // state at that moment.
      Listen(sale->OnAttractorSpawnedEvent, [this](const shop::DiscountOfferGroupData&) {
        _provider.LogEvent("discount_attractor_spawn",
                           SaleParams(*_game.ProviderContainer->DiscountOfferProvider));
      });
    }
    if (auto* offers = _game.Find<shop::RentSpawnProvider>()) FollowWantedOffers(*offers);
    FollowVehicles();
    if (auto* observer = _game.Find<player::PlayerLocationObserver>())
      Listen(observer->OnLocateEvent, &WorldReports::OnPlayerLocate);
    if (auto* zones = _game.Find<wanted::ZonesHandler>())
      Listen(zones->OnStepEvent, &WorldReports::OnZoneStep);
  }

 private:
  // Takes the event's own parameters by value and adds the current mini-game and mission behind
  // them, so that map events share this context without each handler repeating it.
  void LogMapEvent(const char* name, std::vector<Param> params = {}) {
    params.emplace_back("mini_game", GetCurrentMiniGame());
    params.emplace_back("msn_id", GetCurrentMissionId());
    _provider.LogEvent(name, std::move(params));
  }

  void FollowMap(map::MiniMapModule& map) {
    Listen(map.OnMapOpenedEvent, [this] { LogMapEvent("map_opened"); });
    Listen(map.OnMapClosedEvent, [this] { LogMapEvent("map_closed"); });
    Listen(map.OnMapIconClickedEvent, [this](const std::string& icon) {
      // A click that names no icon is dropped.
      if (!icon.empty()) LogMapEvent("map_icon_click", {{"icon_id", icon}});
    });
    Listen(map.OnMapGroupInteractedEvent, [this](map::RadarPlaceGroupInteractionType type,
                                                 const std::string& group, const std::string& icon) {
      // Indexed by the enum's value, so the names must stand in the enum's order, and a new
      // interaction type needs its name here or the index runs past the array.
      constexpr const char* kNames[] = {"map_group_click", "map_group_icon_next", "map_group_icon_prev"};
      // Both names are required; an interaction with only one of them is not logged.
      if (!group.empty() && !icon.empty())
        LogMapEvent(kNames[int(type)], {{"group_id", group}, {"icon_id", icon}});
    });
    Listen(map.OnMapActionClickedEvent, [this](map::RadarMapActionType type) {
      // Tied to the order of RadarMapActionType in the same way.
      constexpr const char* kNames[] = {"map_set_gps", "map_unset_gps", "map_show_me", "map_show_target"};
      LogMapEvent(kNames[int(type)]);
    });
    Listen(map.Navigator().OnTargetMet, [this](const std::string& list, const std::string& target) {
      LogMapEvent("map_target_met", {{"title", list}, {"subtitle", target}});
    });
  }

  void FollowMissionWidgets() {
    // Makes the handler for either widget. The flag is fixed when subscribing, the mission's ID is
    // read at the click.
    auto click = [this](bool isSubmission) {
      return [this, isSubmission] {
        _provider.LogEvent("mission_widget_click",
                           {{"msn_id", GetCurrentMissionId()}, {"is_submission", int(isSubmission)}});
      };
    };
    Listen(_game.EventMachine->OnMissionWidgetClicked, click(false));
    Listen(_game.EventMachine->OnSubmissionWidgetClicked, click(true));
  }

  void FollowWantedOffers(shop::RentSpawnProvider& offers) {
    using Item = shop::RentSpawnCollectionItem;
    // The listeners below keep copies of this lambda, but it holds the offers by reference, so the
    // provider must outlive them. The wanted level is the one at the time of the event.
    auto log = [this, &offers](const char* name, const Item& item) {
      _provider.LogEvent(
          name, {{"title", offers.GetOfferName(item)}, {"wanted_level", _game.Machine->WantedState.Level()}});
    };
    // The start event may come with a null item, which is not reported; the stack event passes a
    // reference and needs no check.
    Listen(offers.OnOfferStartEvent, [log](const Item* item) {
      if (item) log("wanted_offer_show", *item);
    });
    Listen(offers.OnOfferStackEvent, [log](const Item& item) { log("wanted_offer_stack", item); });
  }

  void FollowVehicles() {
    player::PlayerHandler& player = *_game.PlayerHandler;
    Listen(player.OnPlayerVehicleEnter, [this, &player](vehicles::IEnterableVehicle*) {
      // Read from the player and not from the vehicle in the event. A count of 1 makes first_time
      // "True", 2 or more "False".
      const int count = player.GetCurrentVehicleEnterCount();
      _provider.LogEvent("vehicle_enter", {{"first_time", TrueOrFalse(count == 1)}, {"count", count}});
    });
    Listen(player.OnPlayerVehicleExitEvent, [this, &player](state::VehicleExitReason reason) {
      const int count = player.GetCurrentVehicleEnterCount();
      // Looked up at each exit, so the observer need not exist when subscribing; without one the
      // drive time is sent as 0.
      const auto* observer = _game.Find<vehicles::PlayerVehicleObserver>();
      _provider.LogEvent("vehicle_exit", {{"reason", std::string(engine::NameOf(reason))},
                                          {"first_time", TrueOrFalse(count == 1)},
                                          {"count", count},
                                          {"drive_time", observer ? double(observer->DriveTime()) : 0.0}});
    });
  }

  // Sends a snapshot of performance with each location event. The rounded rate goes to the nearest
  // multiple of five: 57.6 is sent as 58 in fps_rate, while 57.6 / 5 = 11.52 becomes 12 and then
  // 60.
  void OnPlayerLocate() {
    const core::ProviderContainer& services = *_game.ProviderContainer;
    const core::AdaptiveQualityProvider& quality = *services.AdaptiveQualityProvider;
    _provider.LogEvent("player_location",
                       {{"quality_profile", quality.GetQualityProfileName()},
                        {"low_memory", int(services.MemoryObserverProvider->IsLowMemory())},
                        {"fps_avg", Whole(quality.GetFPSAvgRate())},
                        {"fps_rate", Whole(quality.GetFPSRate())},
                        {"fps_rate_rounded", Whole(quality.GetFPSRate() / 5) * 5},
                        {"mini_game", GetCurrentMiniGame()}});
  }

  // Every step sends its zone; the conditions below add what the particular step has to tell. A
  // step that matches none of them goes out with the zone alone.
  void OnZoneStep(const wanted::ZoneStepData& data) {
    using enum wanted::ZoneStep;
    // Indexed by the step's value, so this order must follow ZoneStep, and a step added there
    // needs a name at the same place here.
    constexpr const char* kNames[] = {"zone_soldiers_warning", "zone_alarm",
                                      "zone_chase_start",      "zone_chase_end",
                                      "zone_jet_chase_start",  "zone_stolen_vehicle_destroyed",
                                      "zone_jet_chase_end"};
    const char* zone = data.Zone == wanted::ZoneType::MilitaryBase ? "military_base"
                       : data.Zone == wanted::ZoneType::Airport    ? "airport"
                                                                   : "unknown";
    std::vector<Param> params{{"zone", zone}};
    auto add = [&](std::vector<Param> more) { params.insert(params.end(), more.begin(), more.end()); };
    // The alarm's Reason is sent under "target", while the ends of chases send the same field as
    // "reason".
    if (data.Step == Alarm) add({{"target", data.Reason}});
    // Count changes its meaning with the step: soldiers killed here, vehicles destroyed at the end
    // of a jet chase.
    if (data.Step == ChaseEnd)
      add({{"reason", data.Reason}, {"seconds", data.Seconds}, {"soldiers_killed", data.Count}});
    if (data.Step == JetChaseStart || data.Step == StolenVehicleDestroyed)
      add({{"vehicle", data.Vehicle}, {"seconds", data.Seconds}});
    if (data.Step == JetChaseEnd)
      add({{"reason", data.Reason},
           {"seconds", data.Seconds},
           {"vehicles_destroyed", data.Count},
           {"jets_lost", data.JetsLost}});
    _provider.LogEvent(kNames[int(data.Step)], std::move(params));
  }
};

}  // namespace

std::unique_ptr<EventFamily> MakeWorldReports(AnalyticsProvider& provider, scene::GamePlayHandler& game) {
  return std::make_unique<WorldReports>(provider, game);
}

}  // namespace services
