#pragma once
// The screen of one visit to a meeting: either the menu at the right, on one of its three pages, or the race's display.

#include "game/minigames/races/ui/race_menu_pages.h"
#include "game/minigames/races/ui/races_hud_controller.h"

namespace minigames {

class RacesUIController : public engine::Tracked {
 public:
  RacesUIController(RaceMenuLinks links, map::MiniMapModule* miniMap, player::PlayerHandler& player);

  void ShowMeeting(const RaceMeetingData& meeting, RaceVehicleAvailability availability);
  void ShowTrackSelection(RaceVehicleAvailability availability);
  void ShowVehicles(const RaceVehicles::Models& models, const core::UnitSettings* selected);
  void ShowResults(const RaceRewardReceipt& receipt, const core::UnitSettings* vehicle,
                   const RaceTrackData* next, bool canNext);
  void SetBusy(bool busy) { _interaction->SetInteractable(!busy); }
  void HideMenu() { _panel->SetActive(false); }
  const RaceTrackData* SelectedTrack() const { return _tracks.SelectedTrack(); }
  core::UnitSettings* SelectedVehicle() const { return _vehicles.SelectedVehicle(); }

  void ShowRace(std::shared_ptr<IRaceSession> session);
  void SetCountdown(int seconds) { _hud.SetCountdown(seconds); }
  void ShowStartTitle() { _hud.ShowStartTitle(); }
  void SetResumeCountdown(int seconds) { _hud.SetResumeCountdown(seconds); }

  void UpdateFrame(float deltaTime);
  void Dispose();

 private:
  void ShowPage(const engine::Node& page, const std::string& title, const char* color);
  void SetMiniMapRacing(bool racing);

  const RaceMenuLinks _links;
  engine::Ref<map::MiniMapModule> _miniMap;
  RaceTrackSelectionController _tracks;
  RaceVehicleSelectionController _vehicles;
  RaceResultsView _results;
  RacesHudView _hudView;
  RacesHudController _hud;
  engine::Ref<engine::Node> _screen, _menu, _panel, _mapSlot;
  engine::Ref<engine::Node> _mapHome;  // where the mini map hangs outside a race
  float _deafTime = 0;                 // seconds until the results take touches
  engine::Ref<engine::CanvasGroup> _interaction;
  engine::Ref<engine::Label> _title;
};

}  // namespace minigames
