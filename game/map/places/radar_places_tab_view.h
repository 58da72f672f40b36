#pragma once
// The list of places beside the full map: a row for each group, the most important first. It folds away to its tab.

#include <vector>

#include "engine/ui/make.h"
#include "game/map/places/radar_place_group_view.h"

namespace map {

class RadarPlacesTabView : public engine::Component {
 public:
  static constexpr float SnapItemOffset = 10;    // units above a row that is scrolled to
  static constexpr float CollapsedHeight = 128;  // the tab and the panel's edge around it

  struct Bindings {
    engine::Ref<engine::Button> tabButton;
    engine::Ref<engine::Image> tabArrow;
    engine::Ref<engine::Node> container;
    engine::Ref<engine::ScrollView> scrollRect;
    engine::Ref<engine::Box> content;
    const engine::Template* groupTemplate = nullptr;
  } bindings;

  engine::Event<IRadarTarget*> FocusRequested;
  engine::Event<const RadarPlaceGroupData*, RadarPlaceGroupInteractionType, IRadarTarget*> GroupInteracted;

  void Init(RadarContext context);
  // What was chosen stays so, and so do the rows: a finger may rest on one.
  void Build(const std::vector<IRadarTarget*>& targets);
  void Select(const IRadarTarget* target, bool forceScroll);
  void UnselectAll();
  void ScrollToStart();
  bool IsExpanded() const { return _expanded; }

 private:
  struct Group {
    const RadarPlaceGroupData* Data = nullptr;
    std::vector<engine::Ref<IRadarTarget>> Targets;
    bool operator==(const Group&) const = default;
  };
  static std::vector<Group> Collect(const std::vector<IRadarTarget*>& targets);
  void AddRow(const Group& group);
  void Toggle();
  void SetExpanded(bool expanded);
  engine::Routine ScrollTo(engine::Ref<engine::Box> row, bool force);
  void StopScrolling();

  std::vector<Group> _groups;
  std::vector<engine::Ref<RadarPlaceGroupView>> _views;
  engine::RoutineHandle _scrollRoutine;
  RadarContext _context;
  bool _expanded = true;
  struct VerticalAnchors {
    float Span = 0, SizeOffset = 0;
  } _expandedAnchors;
};

// The panel along the left edge of its parent. Keep its RadarPlacesTabView.
engine::make::Element PlacesTab();

}  // namespace map
