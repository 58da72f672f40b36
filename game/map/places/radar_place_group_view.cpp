#include "game/map/places/radar_place_group_view.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/scene/node.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/core/text/ln.h"
#include "game/story/missions/i_mission.h"
#include "game/story/missions/missions_handler.h"

namespace map {

using core::Ln;
using Interaction = RadarPlaceGroupInteractionType;

void RadarPlaceGroupView::Bind(RadarContext context, const RadarPlaceGroupData& data,
                               std::vector<engine::Ref<IRadarTarget>> targets) {
  _context = context;
  _data = &data;
  bindings.icon->SetSprite(data.Icon);
  bindings.groupButton->OnClick.Add(this, [this] { Step(0, Interaction::GroupClick); });
  bindings.nextButton->OnClick.Add(this, [this] { Step(1, Interaction::Next); });
  bindings.previousButton->OnClick.Add(this, [this] { Step(-1, Interaction::Previous); });
  SetTargets(std::move(targets));
}

void RadarPlaceGroupView::SetTargets(std::vector<engine::Ref<IRadarTarget>> targets) {
  const IRadarTarget* chosen = SelectedTarget();
  _targets = std::move(targets);
  _index = 0;
  if (Current()) bindings.badge->color = Current()->Icon()->Color;
  Contains(chosen) ? Select(chosen, false) : Unselect();
}

IRadarTarget* RadarPlaceGroupView::Current() const {
  return _targets.empty() ? nullptr : _targets[size_t(_index)].Get();
}

bool RadarPlaceGroupView::Contains(const IRadarTarget* target) const {
  return target && std::find(_targets.begin(), _targets.end(), target) != _targets.end();
}

void RadarPlaceGroupView::Select(const IRadarTarget* target, bool notify) {
  if (!Contains(target)) return;
  _index = int(std::find(_targets.begin(), _targets.end(), target) - _targets.begin());
  SetSelected(true);
  if (notify) FocusRequested(Current());
}

void RadarPlaceGroupView::Step(int by, Interaction interaction) {
  int count = int(_targets.size());
  if (count == 0) return;
  _index = (_index + count + by) % count;
  SetSelected(true);
  Interacted(interaction, Current());
  FocusRequested(Current());
}

void RadarPlaceGroupView::SetSelected(bool selected) {
  if (!_data) return;
  _selected = selected && Current();
  bool hasSeveral = _targets.size() > 1;
  bindings.selectedPlaceContainer->SetActive(_selected);
  bindings.groupButton->SetInteractable(!_selected);
  bindings.counterContainer->SetActive(_selected && hasSeveral);
  bindings.title->SetText(Ln::Get(_data->Title));
  if (!_selected) return;
  if (bindings.selectedPlaceTitle) bindings.selectedPlaceTitle->SetText(Ln::Get(Current()->Icon()->Title));
  bindings.counter->SetText(fmt::format("{0}/{1}", _index + 1, _targets.size()));
  DisplayDescription(*Current());
  bindings.nextButton->GetNode().SetActive(hasSeveral);
  bindings.previousButton->GetNode().SetActive(hasSeveral);
}

void RadarPlaceGroupView::DisplayDescription(const IRadarTarget& target) {
  const RadarPlaceDescriptionProvider* provider = _data->DescriptionProvider;
  bindings.description->SetText(provider ? provider->GetDescription(&target)
                                         : Ln::Get(target.Icon()->Description));
}

void RadarMissionGroupView::DisplayDescription(const IRadarTarget& target) {
  RadarPlaceGroupView::DisplayDescription(target);
  story::IMission* mission = _context.Missions ? _context.Missions->GetCurrentMission() : nullptr;
  currentMissionTitle->GetNode().SetActive(mission != nullptr);
  if (mission) currentMissionTitle->SetText(mission->GetTitle());
}

}  // namespace map
