#include "game/minigames/races/ui/races_ui_controller.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/pictures/sprite.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/screens/frees_cursor.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/map/mini_map_module.h"
#include "game/minigames/races/ui/races_ui_config.h"

namespace minigames {

namespace make = engine::make;
using core::Ln;
using core::WordIDs;
using Self = RacesUIController;

namespace {

constexpr float kPanelWidth = 830;
constexpr float kDeafTime = 1;  // s: the results appear under a thumb that is still working the pedals
constexpr int kOrder = core::CanvasOrder::kWindows + 1;  // above the map

}  // namespace

Self::RacesUIController(RaceMenuLinks links, map::MiniMapModule* miniMap, player::PlayerHandler& player)
    : _links(std::move(links)),
      _miniMap(miniMap),
      _tracks(_links),
      _vehicles(_links),
      _hud(_hudView, _links.config, _links.actions, miniMap, player) {
  auto header = make::Row().With(make::Text("", "title").Named("Title").OneLine(32).Grow().Keep(_title),
                                 core::WithKeyCap(make::IconButton("CloseRaces", "close", "danger"), "Esc")
                                     .OnClick(this, _links.actions.Close));
  auto panel = make::Panel("RightPanel", "window")
                   .Width(kPanelWidth)
                   .Gap(16)
                   // It comes up at the wheel: his thumb goes on where the pedals are.
                   .At(engine::Place::Right, core::ScreenPlan::kThumbWidth * core::SizedForThumbs::Scale())
                   .Hidden()
                   .Component<engine::CanvasGroup>()
                   .Keep(_interaction)
                   .Keep(_panel)
                   .With(header, _tracks.Make(), _vehicles.Make(), _results.Make());
  // The shade is not seen; it keeps fingers from the controls behind the menu.
  auto menu = make::Layer("RaceMenu").Component<core::FreesCursor>().Keep(_menu).With(make::Shade(0), panel);
  auto mapSlot = make::Element("MapSlot")
                     .Size(core::ScreenPlan::kRadarSize, core::ScreenPlan::kRadarSize)
                     .Keep(_mapSlot);
  _screen = make::Screen("RacesScreen", kOrder)
                .Component<core::TakesMenuKey>()
                .With(core::ScreenPlan::kStatus(mapSlot), _hudView.Make(), menu)
                .Build();

  _results.RetryButton->OnClick.Add(this, _links.actions.Retry);
  _results.NextButton->OnClick.Add(this, _links.actions.Next);
  _results.ChangeVehicleButton->OnClick.Add(this, _links.actions.ChangeVehicle);
  _tracks.OnSelectedEvent.Add(this,
                              [this](const RaceTrackData& track) { _title->SetText(Ln::Get(track.Name)); });
}

void Self::ShowMeeting(const RaceMeetingData& meeting, RaceVehicleAvailability availability) {
  if (_miniMap)
    _miniMap->MiniScreen();  // he may have rolled in while he read the map; it would cover the race
  ShowTrackSelection(availability);
  _tracks.ShowMeeting(meeting);
  PlayRaceSound(*_screen, "races/open");
}

void Self::ShowTrackSelection(RaceVehicleAvailability availability) {
  ShowPage(*_tracks.Root, SelectedTrack() ? Ln::Get(SelectedTrack()->Name) : "", "accent");
  _tracks.ShowAvailability(availability);
}

void Self::ShowVehicles(const RaceVehicles::Models& models, const core::UnitSettings* selected) {
  ShowPage(*_vehicles.Root, Ln::Get(WordIDs::races_choose_vehicle), "text");
  _vehicles.Show(models, selected);
}

void Self::ShowResults(const RaceRewardReceipt& receipt, const core::UnitSettings* vehicle,
                       const RaceTrackData* next, bool canNext) {
  if (_hudView.Root->IsActiveSelf()) {
    PlayRaceSound(*_screen, receipt.Stars > 0 ? "ui/mission_won" : "ui/cash");
    _deafTime = kDeafTime;
    SetBusy(true);
  }
  _hud.Bind(nullptr);
  ShowPage(*_results.Root, Ln::Get(WordIDs::race_completed_title), "text");
  _results.Show(receipt, next == nullptr);
  _results.SetContinuation(_links.vehicles.GetItem(vehicle), next, canNext);
}

void Self::ShowPage(const engine::Node& page, const std::string& title, const char* color) {
  _hudView.Root->SetActive(false);
  _menu->SetActive(true);
  if (_miniMap) _miniMap->SetMiniMapClickEnabled(false);  // the shade stops fingers, but not the map's key
  for (auto& each : {_tracks.Root, _vehicles.Root, _results.Root}) each->SetActive(each == &page);
  _title->SetText(title);
  _title->color = engine::TheLook().ColorOf(color);
  if (!_panel->IsActiveSelf()) engine::ShowElement(*_panel);
}

void Self::ShowRace(std::shared_ptr<IRaceSession> session) {
  SetMiniMapRacing(true);
  _menu->SetActive(false);
  _hudView.Root->SetActive(true);
  _hud.Bind(std::move(session));
}

void Self::SetMiniMapRacing(bool racing) {
  if (!_miniMap || !_miniMap->MiniMapRect() || racing == _mapHome.IsAlive()) return;
  // The usual display is hidden during a race, and only the gates lead the player.
  engine::Node& map = _miniMap->MiniMapRect()->GetNode();
  if (racing) {
    _mapHome = map.Parent();
    map.SetParent(_mapSlot.Get(), false);
  } else {
    map.SetParent(std::exchange(_mapHome, nullptr).Get(), false);
  }
  _miniMap->SetSilent(racing);
  const std::string& sprite = _links.config.PlayerRadarSprite;
  _miniMap->SetCompassVisible(!racing);
  _miniMap->SetPlayerIcon(racing && !sprite.empty() ? engine::FindSprite(sprite) : nullptr);
  _miniMap->SetMiniMapSizeMultiplier(racing ? _links.config.MiniMapSizeMultiplier : 1);
}

void Self::UpdateFrame(float deltaTime) {
  _hud.UpdateFrame(deltaTime);
  if (_deafTime > 0 && (_deafTime -= deltaTime) <= 0) SetBusy(false);
  if (!engine::TheInput().WentDown("Menu")) return;
  if (_hudView.Root->IsActiveSelf())
    return _hudView.SetLeaveConfirmation(!_hudView.IsLeaveConfirmationShown());
  _links.actions.Close();
}

void Self::Dispose() {
  engine::Guard("Race display", [&] { _hud.Bind(nullptr); });
  SetMiniMapRacing(false);
  if (_screen) _screen->Destroy();
}

}  // namespace minigames
