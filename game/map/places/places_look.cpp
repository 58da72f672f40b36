// How the list of places and its rows are built.

#include "engine/content/content.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/word_ids.h"
#include "game/map/places/radar_places_tab_view.h"
#include "game/scene/objects/pool_handler.h"

namespace map {
namespace {

namespace make = engine::make;
using core::ScreenPlan;
using engine::Node;
using engine::Place;

constexpr float kWidth = 420, kBadge = 56;

make::Element Heading(RadarPlaceGroupView::Bindings& row) {
  auto badge = make::Picture("Badge", kBadge, kBadge)
                   .Keep(row.badge)
                   .Do([](Node& node) { node.Require<engine::Image>().radius = kBadge / 2; })
                   .With(make::Picture("Icon", 34, 34).Center().Keep(row.icon));
  return make::Panel("Heading", "card")
      .Pad({16, 24})
      .Component<engine::Button>()
      .Keep(row.groupButton)
      .With(make::Row().With(badge, make::Text("").Named("Title").OneLine(20).Grow().Keep(row.title)));
}

make::Element Stepper(RadarPlaceGroupView::Bindings& row) {
  return make::Row(0)
      .Keep(row.counterContainer)
      .With(make::IconButton("Previous", "back").Keep(row.previousButton),
            make::Text("", "heading").Named("Counter").Align(Place::Center).Grow().Keep(row.counter),
            make::IconButton("Next", "next").Keep(row.nextButton));
}

// The arrows stand above the texts: those differ in length, and he taps on without looking.
void BuildRow(Node& node, RadarPlaceGroupView& view, const std::vector<make::Element>& names) {
  RadarPlaceGroupView::Bindings& row = view.bindings;
  auto& box = node.AddComponent<engine::Box>();
  box.fitsWidth = box.fitsHeight = true;
  node.AddComponent<engine::LayoutGroup>();
  Heading(row).Build(node);
  make::Column(8)
      .Named("Chosen")
      .Pad({16, 12})
      .Keep(row.selectedPlaceContainer)
      .With(Stepper(row))
      .Add(names)
      .With(make::Text("", "small").Named("Description").Keep(row.description))
      .Build(node);
}

make::Element Name(engine::Ref<engine::Label>& label) {
  return make::Text("").Named("Name").Tint("accent").Keep(label);
}

void BuildPlaceRow(Node& node) {
  auto& view = node.AddComponent<RadarPlaceGroupView>();
  BuildRow(node, view, {Name(view.bindings.selectedPlaceTitle)});
}
ENGINE_TEMPLATE("map/place_row", BuildPlaceRow);

// For groups whose description is the place's name already.
ENGINE_TEMPLATE("map/name_row",
                [](Node& node) { BuildRow(node, node.AddComponent<RadarPlaceGroupView>(), {}); });

void BuildMissionRow(Node& node) {
  auto& view = node.AddComponent<RadarMissionGroupView>();
  BuildRow(node, view, {Name(view.currentMissionTitle)});
}
ENGINE_TEMPLATE("map/mission_row", BuildMissionRow);

}  // namespace

make::Element PlacesTab() {
  auto tab = make::Panel("PlacesTab", "card")
                 .Pad({24, 24})
                 .Component<engine::Button>()
                 .With(make::Row().With(core::pieces::Word(core::WordIDs::map_places, "heading").Grow(),
                                        make::Icon("down", 48).Named("Arrow")));
  constexpr float kMargin = ScreenPlan::kMargin;
  return make::Panel("Places")
      .Pad(16)
      .Edge(Place::Left, kWidth, {kMargin, kMargin, 0, kMargin})
      .With(tab, make::Scroll("List", make::Column(8).Named("Rows")).Grow())
      .Do([](Node& node) {
        RadarPlacesTabView::Bindings& bindings = node.AddComponent<RadarPlacesTabView>().bindings;
        bindings.tabButton = node.FindBelow("PlacesTab")->Require<engine::Button>();
        bindings.tabArrow = node.FindBelow("Arrow")->Require<engine::Image>();
        bindings.container = node.FindBelow("List");
        bindings.scrollRect = bindings.container->Require<engine::ScrollView>();
        bindings.content = node.FindBelow("Rows")->Require<engine::Box>();
        bindings.groupTemplate = &scene::ObjectPool::TemplateOf("map/place_row");
      });
}

}  // namespace map
