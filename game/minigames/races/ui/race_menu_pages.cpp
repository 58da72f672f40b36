#include "game/minigames/races/ui/race_menu_pages.h"

#include <fmt/format.h>

#include "game/core/catalogues/unit_settings.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/races/rewards/race_rewards_service.h"
#include "game/minigames/races/tracks/race_route_builder.h"
#include "game/state/inventory/items.h"

namespace minigames {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::Ln;
using core::WordIDs;
using engine::Node;
using engine::Place;
using make::Element;
using Align = engine::LayoutGroup::Align;

namespace {

constexpr engine::Vec2 kMapSize{376, 232}, kTrackItemSize{276, 112};
constexpr float kLockedWidth = 184;  // its name isn't told yet

Element Fact(const char* icon, const char* color, engine::Ref<engine::Label>& label) {
  return make::Row(14).With(pieces::Badge(icon, color, 56), make::Text("").OneLine(18).Grow().Keep(label));
}

WordIDs TitleOf(RaceTrackComplexity complexity) {
  if (complexity == RaceTrackComplexity::Hard) return WordIDs::hard_title;
  return complexity == RaceTrackComplexity::Medium ? WordIDs::medium_title : WordIDs::easy_title;
}

}  // namespace

Element RaceTrackSelectionController::Make() {
  auto facts =
      make::Column(24).Grow().With(Fact("steering", "orange", _complexity), Fact("clock", "sky", _duration),
                                   Fact("people", "purple", _opponents));
  auto unavailable =
      make::Panel("Unavailable", "well")
          .Gap(8)
          .Pad(16)
          .Keep(_unavailable)
          .With(make::Row().With(
                    make::Text("", "heading").Grow().Keep(_unavailableMessage),
                    pieces::WordButton("Confirm", WordIDs::button_ok).OnClick(this, _links.actions.Close)),
                make::Text("", "small").Keep(_unavailableDetail));
  return make::Column(16)
      .Named("TrackSelection")
      .Keep(Root)
      .With(make::Scroll("Tracks", make::Row(10).Keep(_content), true).Height(kTrackItemSize.y),
            make::Row(24).With(RaceRouteMapView::Make(_links.config, kMapSize).Keep(_routeMap), facts),
            _rewards.Make(), unavailable,
            core::WithKey(pieces::WordButton("ChooseVehicle", WordIDs::races_choose_vehicle, "primary"),
                          "AcceptCall")
                .OnClick(this, _links.actions.ChooseVehicle)
                .Keep(_chooseVehicle));
}

void RaceTrackSelectionController::ShowMeeting(const RaceMeetingData& meeting) {
  _meeting = &meeting;
  const bool isAir = meeting.Transport == RacingMeetingTransport::Air;
  _unavailableMessage->SetText(
      Ln::Get(isAir ? WordIDs::no_air_vehicle_message : WordIDs::no_vehicle_message));
  _unavailableDetail->SetText(Ln::Get(isAir ? WordIDs::no_air_vehicle_detail : WordIDs::no_vehicle_detail));
  for (const NumberedRaceTrack& entry : meeting.GetOrderedTracks()) AddItem(entry);
  if (!_items.empty()) SelectTrack(*_items.front().Track);
}

void RaceTrackSelectionController::AddItem(const NumberedRaceTrack& entry) {
  const RaceTrackData* track = entry.Track;
  const bool unlocked = _links.rewards.IsTrackUnlocked(_meeting, track);
  TrackItem& item = _items.emplace_back(TrackItem{track});
  auto label =
      make::Text(fmt::format("{}. {}", entry.Number, Ln::Get(unlocked ? track->Name : WordIDs::locked_title)),
                 "message")
          .Align(Place::Center)
          .OneLine(24)
          .Keep(item.Name);
  auto mark = make::Row().Along(Align::Center).With(item.Stars.Make(44).Do([=](Node& node) {
    node.SetActive(unlocked);
  }));
  if (!unlocked) mark.Add(make::Icon("lock", 44).Tint("muted"));
  make::Button(fmt::format("RaceTrackItem_{}", entry.Number), "", "tab")
      .Size(unlocked ? kTrackItemSize.x : kLockedWidth, kTrackItemSize.y)
      .With(make::Column(4).Fill(10).Along(Align::Center).With(label, mark))
      .OnClick(this, [this, track] { SelectTrack(*track); })
      .Keep(item.Button)
      .Build(*_content);
  const RaceTrackRecord* record = _links.rewards.GetRecord(*track);
  item.Stars.SetStars(record ? record->BestStars : 0);
  item.Button->SetInteractable(unlocked);
}

void RaceTrackSelectionController::ShowAvailability(RaceVehicleAvailability availability) {
  _rewards.Root->SetActive(availability == RaceVehicleAvailability::Available);
  _unavailable->SetActive(availability != RaceVehicleAvailability::Available);
  _chooseVehicle->SetInteractable(availability == RaceVehicleAvailability::Available);
}

void RaceTrackSelectionController::SelectTrack(const RaceTrackData& track) {
  if (&track == _selectedTrack || !_links.rewards.IsTrackUnlocked(_meeting, &track)) return;
  _selectedTrack = &track;
  for (TrackItem& item : _items) {
    const engine::ButtonStyle& style = engine::TheLook().Button(item.Track == &track ? "chosen tab" : "tab");
    item.Button->SetStyle(style);
    item.Name->color = style.text;
  }
  _complexity->SetText(Ln::Get(TitleOf(track.Complexity)));
  _duration->SetText(Ln::Get(WordIDs::minutes_title, track.MinDuration, track.MaxDuration));
  _opponents->SetText(Ln::Get(WordIDs::opponents_title, track.OpponentsCount()));
  _rewards.Show(_links.rewards.GetPreview(*_meeting, track));
  _routeMap->ClearRoute();
  OnSelectedEvent(track);
  ShowRouteAsync(this, &track).Forget();
}

engine::Task<> RaceTrackSelectionController::ShowRouteAsync(engine::Ref<RaceTrackSelectionController> self,
                                                            const RaceTrackData* track) {
  RaceRouteRef route;
  try {
    route = co_await self->_links.routes.BuildAsync(*track);
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
  if (!self || !self->Root || self->Root->IsBeingDestroyed() || self->_selectedTrack != track) co_return;
  route ? self->_routeMap->ShowRoute(*route) : self->_links.actions.Close();
}

// --- vehicles ---

Element RaceVehicleSelectionController::Make() {
  return make::Column(20)
      .Named("VehicleSelection")
      .Keep(Root)
      .With(make::Panel("Showcase", "showcase")
                .Height(270)
                .With(make::Picture("Picture", 0, 0).Fill(8).Keep(_icon)),
            make::Text("", "title").Named("VehicleName").Align(Place::Center).OneLine(28).Keep(_name),
            make::Scroll("Vehicles", make::Row(16).Pad(6).Keep(_content), true).Height(244).Keep(_scroll),
            make::Row().With(
                pieces::WordButton("Back", WordIDs::app_back, "normal", "back")
                    .OnClick(this, _links.actions.Back),
                core::WithKey(pieces::WordButton("StartRace", WordIDs::track_start, "primary"), "AcceptCall")
                    .Grow()
                    .OnClick(this, _links.actions.Start)
                    .Keep(_start)));
}

void RaceVehicleSelectionController::Show(const RaceVehicles::Models& models,
                                          const core::UnitSettings* selected) {
  for (Item& item : std::exchange(_items, {})) item.View->GetNode().Destroy();
  _icons.Dispose();
  for (core::UnitSettings* model : models) {
    auto card =
        pieces::ItemCard(fmt::format("RaceVehicleItem_{}", model->id), 220, 232).OnClick(this, [this, model] {
          Select(model);
          _links.actions.SelectVehicle(model);
        });
    auto& view = card.Build(*_content).Require<core::ItemCardView>();
    _icons.Bind(view.icon, _links.vehicles.GetItem(model)->Icon());
    _items.push_back({model, view});
  }
  auto chosen = std::ranges::find(_items, selected, &Item::Model);
  if (chosen == _items.end()) chosen = _items.begin();
  Select(_items.empty() ? nullptr : chosen->Model);
  if (!_items.empty()) _scroll->ScrollTo(chosen->View->GetNode().Require<engine::Box>(), true);
}

void RaceVehicleSelectionController::Select(core::UnitSettings* model) {
  _selectedVehicle = model;
  for (Item& item : _items) {
    item.View->SetSelected(item.Model == model);
    item.View->SetTexts(_links.vehicles.GetItem(item.Model)->GetNameTranslation(),
                        item.Model == model ? Ln::Get(WordIDs::races_selected) : "");
  }
  const state::ItemObject* item = _links.vehicles.GetItem(model);
  _name->SetText(item ? item->GetNameTranslation() : "");
  _icons.Bind(_icon, item ? item->Icon() : core::IconSource());
  _start->SetInteractable(item != nullptr);
}

}  // namespace minigames
