#pragma once
// The two pages on which the player chooses: a track, then a vehicle. Their buttons only call the menu's actions.

#include "game/minigames/races/race_vehicles.h"
#include "game/minigames/races/races_settings.h"
#include "game/minigames/races/ui/race_reward_views.h"
#include "game/minigames/races/ui/race_route_map_view.h"

namespace core {
class ItemCardView;
}  // namespace core

namespace minigames {

class RaceRewardsService;
class RaceRouteBuilder;

struct RaceMenuActions {
  std::function<void()> ChooseVehicle;
  std::function<void(core::UnitSettings*)> SelectVehicle;  // he has tapped it himself
  std::function<void()> Start, Back, Retry, Next, ChangeVehicle;
  std::function<void()> Close;      // the whole visit
  std::function<void()> Leave;      // a running race
  std::function<void(bool)> Pause;  // or let it go on
};

struct RaceMenuLinks {
  const RacesUIConfig& config;
  RaceRouteBuilder& routes;
  const RaceVehicles& vehicles;
  const RaceRewardsService& rewards;
  RaceMenuActions actions;
};

class RaceTrackSelectionController : public engine::Tracked {
 public:
  explicit RaceTrackSelectionController(const RaceMenuLinks& links) : _links(links) {}

  engine::Event<const RaceTrackData&> OnSelectedEvent;
  engine::Ref<engine::Node> Root;

  engine::make::Element Make();
  void ShowMeeting(const RaceMeetingData& meeting);  // once; selects its first track
  void ShowAvailability(RaceVehicleAvailability availability);
  void SelectTrack(const RaceTrackData& track);  // unless it is locked
  const RaceTrackData* SelectedTrack() const { return _selectedTrack; }

 private:
  struct TrackItem {
    const RaceTrackData* Track = nullptr;
    engine::Ref<engine::Button> Button{};
    engine::Ref<engine::Label> Name{};
    RaceStarsView Stars{};
  };

  void AddItem(const NumberedRaceTrack& entry);
  static engine::Task<> ShowRouteAsync(engine::Ref<RaceTrackSelectionController> self,
                                       const RaceTrackData* track);

  const RaceMenuLinks& _links;
  const RaceMeetingData* _meeting = nullptr;
  const RaceTrackData* _selectedTrack = nullptr;
  std::vector<TrackItem> _items;
  engine::Ref<engine::Node> _content, _unavailable;
  engine::Ref<engine::Button> _chooseVehicle;
  engine::Ref<RaceRouteMapView> _routeMap;
  engine::Ref<engine::Label> _complexity, _duration, _opponents, _unavailableMessage, _unavailableDetail;
  RaceRewardsView _rewards;
};

class RaceVehicleSelectionController : public engine::Tracked {
 public:
  explicit RaceVehicleSelectionController(const RaceMenuLinks& links) : _links(links) {}

  engine::Ref<engine::Node> Root;

  engine::make::Element Make();
  void Show(const RaceVehicles::Models& models, const core::UnitSettings* selected);  // else the first
  core::UnitSettings* SelectedVehicle() const { return _selectedVehicle; }

 private:
  struct Item {
    core::UnitSettings* Model = nullptr;
    engine::Ref<core::ItemCardView> View;
  };

  void Select(core::UnitSettings* model);

  const RaceMenuLinks& _links;
  core::UnitSettings* _selectedVehicle = nullptr;
  std::vector<Item> _items;
  core::IconScope _icons;
  engine::Ref<engine::Node> _content;
  engine::Ref<engine::ScrollView> _scroll;
  engine::Ref<engine::Image> _icon;
  engine::Ref<engine::Label> _name;
  engine::Ref<engine::Button> _start;
};

}  // namespace minigames
