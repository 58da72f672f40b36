#include "game/map/places/radar_places_tab_view.h"
#include "game/core/screens/scroll_rect_extensions.h"

#include <algorithm>

#include "engine/content/content.h"

namespace map {

using engine::ScrollView;

void RadarPlacesTabView::Init(RadarContext context) {
  _context = context;
  bindings.tabButton->OnClick.Add(this, &RadarPlacesTabView::Toggle);
}

std::vector<RadarPlacesTabView::Group> RadarPlacesTabView::Collect(
    const std::vector<IRadarTarget*>& targets) {
  std::vector<Group> groups;
  for (IRadarTarget* target : targets) {
    if (!target->Icon() || !target->Icon()->IsListed() || !target->IsAvailable()) continue;
    auto group = std::ranges::find(groups, target->Icon()->Group, &Group::Data);
    if (group == groups.end()) group = groups.insert(group, {target->Icon()->Group, {}});
    group->Targets.push_back(target);
  }
  std::ranges::stable_sort(groups, std::greater(), [](const Group& group) { return group.Data->Priority; });
  return groups;
}

void RadarPlacesTabView::Build(const std::vector<IRadarTarget*>& targets) {
  std::vector<Group> groups = Collect(targets);
  if (groups == _groups) return;
  _groups = std::move(groups);
  std::vector<engine::Ref<RadarPlaceGroupView>> old = std::exchange(_views, {});
  for (const Group& group : _groups) {
    auto known = std::ranges::find(old, group.Data, [](auto& view) { return view ? view->Data() : nullptr; });
    if (known == old.end()) {
      AddRow(group);
    } else {
      (*known)->SetTargets(group.Targets);
      _views.push_back(std::exchange(*known, {}));
    }
    engine::Node& row = _views.back()->GetNode();
    const int place = int(_views.size()) - 1;
    if (&bindings.content->GetNode().Child(place) != &row) row.SetSiblingIndex(place);
  }
  for (engine::Ref<RadarPlaceGroupView>& gone : old) {
    if (gone) gone->GetNode().Destroy();
  }
}

void RadarPlacesTabView::AddRow(const Group& group) {
  const engine::Template& look =
      group.Data->ViewTemplate ? *group.Data->ViewTemplate : *bindings.groupTemplate;
  auto& view = engine::Node::Build("Group " + group.Data->Id, &bindings.content->GetNode(), look.build)
                   .Require<RadarPlaceGroupView>();
  view.Bind(_context, *group.Data, group.Targets);
  view.FocusRequested.Add(this, [this](IRadarTarget* target) {
    Select(target, false);
    FocusRequested(target);
  });
  view.Interacted.Add(this, [this](RadarPlaceGroupInteractionType interaction, IRadarTarget* target) {
    GroupInteracted(target && target->Icon() ? target->Icon()->Group : nullptr, interaction, target);
  });
  _views.push_back(view);
}

void RadarPlacesTabView::Toggle() {
  SetExpanded(!_expanded);
  if (!_expanded) UnselectAll();
}

// The lower edge stays where it is.
void RadarPlacesTabView::SetExpanded(bool expanded) {
  bindings.container->SetActive(expanded);
  if (std::exchange(_expanded, expanded) == expanded) return;
  auto& panel = GetNode().Require<engine::Box>();
  if (!expanded) _expandedAnchors = {panel.AnchorMax().y - panel.AnchorMin().y, panel.Size().y};
  VerticalAnchors next = expanded ? _expandedAnchors : VerticalAnchors{0, CollapsedHeight};
  float bottom = panel.Position().y - panel.Pivot().y * panel.Size().y;
  panel.SetAnchors(panel.AnchorMin(), {panel.AnchorMax().x, panel.AnchorMin().y + next.Span});
  panel.SetPivot({panel.Pivot().x, 0});
  panel.SetSize({panel.Size().x, next.SizeOffset});
  panel.SetPosition({panel.Position().x, bottom});
  bindings.tabArrow->SetSprite(expanded ? "down" : "up");
}

void RadarPlacesTabView::Select(const IRadarTarget* target, bool forceScroll) {
  SetExpanded(true);
  RadarPlaceGroupView* found = nullptr;
  for (engine::Ref<RadarPlaceGroupView>& view : _views) {
    if (view->Contains(target)) {
      view->Select(target, false);
      found = view.Get();
    } else {
      view->Unselect();
    }
  }
  if (!found || !IsActive()) return;
  StopScrolling();
  _scrollRoutine = StartCoroutine(ScrollTo(found->GetNode().Require<engine::Box>(), forceScroll));
}

engine::Routine RadarPlacesTabView::ScrollTo(engine::Ref<engine::Box> row, bool force) {
  ScrollView& scroll = *bindings.scrollRect;
  scroll.movement = ScrollView::Movement::Clamped;
  co_yield engine::Wait::Frame();  // the row has opened by then
  if (row) {
    engine::Box& content = *bindings.content;
    float below =
        core::ScrollRectExtensions::GetSnapVerticalPosition(scroll, *row).y - row->LocalRect().Top();
    float wanted = below - SnapItemOffset, now = content.Position().y, height = scroll.ViewSize().y;
    bool isCutOff = wanted < now || below + row->ActualSize().y > now + height;
    float most = std::max(scroll.ContentSize().y - height, 0.0f);
    if (force || isCutOff) content.SetPosition({content.Position().x, engine::Clamp(wanted, 0.0f, most)});
  }
  co_yield engine::Wait::Frame();
  scroll.movement = ScrollView::Movement::Elastic;
}

void RadarPlacesTabView::StopScrolling() {
  StopCoroutine(std::exchange(_scrollRoutine, {}));
  bindings.scrollRect->movement = ScrollView::Movement::Elastic;
}

void RadarPlacesTabView::UnselectAll() {
  StopScrolling();
  for (engine::Ref<RadarPlaceGroupView>& view : _views) {
    if (view->SelectedTarget()) view->Unselect();
  }
}

void RadarPlacesTabView::ScrollToStart() {
  StopScrolling();
  bindings.scrollRect->StopMovement();
  bindings.content->SetPosition({bindings.content->Position().x, 0});
}

}  // namespace map
