#include "game/core/screens/windows/page.h"

#include <algorithm>

#include "engine/render/cameras/camera.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/takes_menu_key.h"
#include "game/scene/objects/game_objects.h"

namespace core {

namespace make = engine::make;
using engine::Camera;
using engine::Place;
using Align = engine::LayoutGroup::Align;

namespace {

struct RestingCamera {
  engine::Ref<Camera> camera;
  uint32_t layers;
  Camera::Clear clear;
  bool hasShadows, hasEffects;
};
// Of all pages that are open: the last to close wakes the cameras.
std::vector<RestingCamera> resting;
int pages = 0;

}  // namespace

void RestsStreet::OnEnabled() {
  if (++pages > 1) return;
  resting.clear();
  for (auto* camera : scene::GameObjects::GetSceneObjects<Camera>()) {
    if (camera->target) continue;
    resting.push_back({camera, camera->layers, camera->clear, camera->hasShadows, camera->hasEffects});
    camera->layers = 0;
    camera->clear = Camera::Clear::Nothing;
    camera->hasShadows = camera->hasEffects = false;
  }
}

void RestsStreet::OnDisabled() {
  if (--pages > 0) return;
  for (const RestingCamera& seen : std::exchange(resting, {})) {
    if (!seen.camera) continue;
    seen.camera->layers = seen.layers;
    seen.camera->clear = seen.clear;
    seen.camera->hasShadows = seen.hasShadows;
    seen.camera->hasEffects = seen.hasEffects;
  }
}

namespace pieces {

Element Page(std::string name, const WindowNeeds& needs) {
  return make::Screen(std::move(name), CanvasOrder::kWindows)
      .Component<RestsStreet>()
      .Component<TakesMenuKey>()
      .Component<HoldsGame>(needs);
}

Element Sky() {
  return make::Picture("Sky", 0, 0).Fill(-400).Do([](engine::Node& node) {
    auto& sky = node.Require<engine::Image>();
    sky.blocksTouches = true;
    sky.hasGradient = true;
    sky.color = engine::TheLook().ColorOf("sky low");
    sky.gradient = engine::TheLook().ColorOf("sky top");
  });
}

Element Head(const std::string& title, engine::Ref<engine::Button>& close, const Element& balances,
             const Element& tabs) {
  auto side = [] { return Element("Side").Size(0, PagePlan::kTabHeight).Grow(); };
  // It shrinks before it reaches the tabs.
  auto words = make::Title(title, "shout").FontSize(60).Fill({0, 0, 0, 12}).Align(Place::Left).OneLine(36);
  auto out = make::IconButton("Close", "close", "hud")
                 .Size(112, 112)
                 .Component<PressedByKey>(std::string("Menu"))
                 .With(KeyHint("Esc").At(Place::Bottom, 0, -20))
                 .Keep(close);
  return make::Layer("Head").With(
      make::Row(32)
          .Edge(Place::Top, PagePlan::kTabHeight, {PagePlan::kEdge + 8, 20, PagePlan::kEdge + 8, 0})
          .With(side().With(words), tabs, side()),
      ScreenPlan::kBalances(balances), ScreenPlan::kPause(out));
}

Element PageTabs(Element tabs) { return tabs.At(Place::LeftTop, PagePlan::kEdge, PagePlan::kHead); }

Element About(const std::string& name, float up) {
  return make::Column(16)
      .Named("About")
      .Width(PagePlan::kAct)
      .At(Place::RightBottom, PagePlan::kEdge, up)
      .Across(Align::Start)
      .With(make::Title(name, "shout").OneLine(36));
}

Element Stat(const std::string& icon, const std::string& value, float share) {
  auto bar = make::Bar("Bar", "text").Size(216, 20).Do([share](engine::Node& node) {
    node.Require<engine::Slider>().SetValue(share);
  });
  return make::Row(16).With(make::Icon(icon, 44), bar, make::Text(value, "hud small"));
}

}  // namespace pieces
}  // namespace core
