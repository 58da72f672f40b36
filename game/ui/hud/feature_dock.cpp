/*
 * Builds the hidden buttons of the dock and keeps their arrangement up to date. The static
 * builders only describe elements; OnCreated then finds the row, the plate and the callers by the
 * names that Make gave them, so both must agree. Each frame OnLateUpdate looks at which buttons
 * others have switched on, fits the widths to the screen, shows the plate behind at least one
 * button and leaves one caller visible.
 */
#include "game/ui/hud/feature_dock.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/ui_tweens.h"
#include "game/core/screens/keeps_markers_off.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/screen_shape.h"

namespace ui {

namespace make = engine::make;
namespace pieces = core::pieces;
using core::ScreenPlan;
using engine::Node;
using engine::Place;

constexpr float kWidth = 96, kLongWidth = 108;  // units, of a feature; and on a long phone

make::Element FeatureDock::Make(const std::vector<make::Element>& features,
                                const std::vector<make::Element>& callers) {
  auto row = make::Row(4).Named("Features").Pad({6, 0}).Component<core::KeepsMarkersOff>();
  row.With(pieces::Plate("Dock", "pill").Fill({0, 8, 0, 8})).Add(features);
  return make::Layer("Dock")
      .With(ScreenPlan::kFeatureButtons(row),
            make::Element("Callers").Size(112, 112).Add(callers).Component<core::SpotByLength>(
                ScreenPlan::kCaller, ScreenPlan::kCallerBesideRow))
      .Component<FeatureDock>();
}

make::Element FeatureDock::Feature(const char* name, const char* icon, const char* action) {
  // No higher than the strip that is drawn: close above it lie the weapon's arrows.
  auto isOnStrip = [](engine::Vec2 point) { return std::fabs(point.y) < 36; };
  // Of the button's 96 units of height only those within 36 of its middle answer, so a touch 40
  // above it is left to what lies there.
  return core::WithKey(make::IconButton(name, icon, "plain").Size(kWidth, 96), action, Place::Bottom)
      .Do([isOnStrip](Node& node) { node.Require<engine::Box>().touchFilter = isOnStrip; })
      .Hidden();
}

make::Element FeatureDock::Caller(const char* name, const char* icon) {
  auto round = [](Node& node) {
    auto& image = node.Require<engine::Image>();
    image.radius = 56;
    node.Require<engine::Button>().SetStyle([] {
      engine::ButtonStyle style = engine::TheLook().Button("primary");
      style.border = 5;
      return style;
    }());
    node.AddComponent<engine::CanvasGroup>();
    node.AddComponent<core::KeepsMarkersOff>();
  };
  return core::WithKey(make::IconButton(name, icon, "primary").Size(112, 112), "Caller", Place::LeftTop)
      .Center()
      .Do(round)
      .Hidden();
}

make::Element FeatureDock::SkinCoins() {
  auto amount = make::Text("0", "number").Named("Amount").FontSize(34).At(Place::Bottom, 0, 2);
  return ScreenPlan::kSkinCoins(core::WithKey(make::IconButton("SkinCoins", "family/skin_coin", "hud"),
                                              "SkinMachine", Place::LeftTop))
      .Size(96, 118)
      .With(amount)
      .Do([](Node& node) {
        auto& icon = node.Find("Icon")->Require<engine::Box>();
        icon.SetPosition({0, 16});
        icon.SetSize({66, 66});
      })
      .Hidden();
}

void FeatureDock::OnCreated() {
  _row = GetNode().Find("Features");
  // The layer is named Dock as well; the search from the row finds the plate.
  _plate = _row->Find("Dock");
  _callers = GetNode().Find("Callers");
}

void FeatureDock::OnLateUpdate() {
  const bool isLong = core::IsLongPhone();
  // _isLong begins at -1, equal to neither answer, so the first frame sets the widths too.
  if (std::exchange(_isLong, isLong) != isLong) {
    for (auto& button : _row->Children()) {
      auto& box = button->Require<engine::Box>();
      // Measured against the longer width, so that a button at 108 can shrink back to 96 when the
      // screen changes.
      const bool isWide = box.Size().x > kLongWidth;  // it holds more than its picture
      if (button.get() != _plate.Get() && !isWide) box.SetSize({isLong ? kLongWidth : kWidth, 96});
    }
  }
  _plate->SetActive(std::ranges::any_of(_row->Children(), [this](auto& button) {
    return button.get() != _plate.Get() && button->IsActiveSelf();
  }));
  ShowNewestCaller();
}

// Callers that are off or gone leave the list first, new ones are appended, and the last has the
// place. If A and then B is shown, B is on top; when B goes, A comes back.
void FeatureDock::ShowNewestCaller() {
  std::erase_if(_calling, [](auto& caller) { return !caller || !caller->IsActiveSelf(); });
  for (auto& caller : _callers->Children()) {
    if (!caller->IsActiveSelf() ||
        std::ranges::find(_calling, engine::Ref<Node>(caller.get())) != _calling.end())
      continue;
    _calling.emplace_back(caller.get());
    engine::ShowElement(*caller);
  }
  for (auto& caller : _calling) {
    const bool isTop = caller == _calling.back();
    auto& group = caller->Require<engine::CanvasGroup>();
    if (!isTop) group.alpha = 0;  // or it would go on to appear
    // blocksTouches also serves as the memory of who was on top. While it agrees, the top one's
    // alpha is left alone, so that its appearing can run its course.
    if (isTop == group.blocksTouches) continue;
    group.blocksTouches = group.interactable = isTop;
    group.alpha = isTop ? 1 : 0;
  }
}

}  // namespace ui
