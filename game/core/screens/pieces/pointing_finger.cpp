#include "game/core/screens/pieces/pointing_finger.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/ui/make.h"

namespace core {
namespace {

using engine::Box;
using engine::Rect;
using engine::Vec2;

// Stands on the control. The finger itself lies on all of the page, since what follows in a list would cover it.
class Pointing : public engine::Component {
 public:
  void OnEnabled() override {
    constexpr float kSize = 112;
    constexpr Vec2 kTip(0.36f, 0.92f);  // in the picture
    _page = GetNode().GetInParents<engine::Canvas>();
    if (!_page) return;
    _finger =
        engine::make::Icon("weapons/finger", kSize).Named("PointingFinger").Center().Build(_page->GetNode());
    _finger->Require<Box>().SetPivot(kTip);
    OnLateUpdate();
  }
  void OnDisabled() override {
    if (_finger) _finger->Destroy();
  }

  // From below, so that all that is written on the control can be read, and left of what ends the next line.
  void OnLateUpdate() override {
    if (!_finger || !_page) return;
    constexpr float kOver = 14, kIn = 56, kWay = 20, kTap = 0.9f;  // units, seconds
    auto& box = GetNode().Require<Box>();
    const Rect area = box.LocalRect();
    const float time = engine::TheClock().UnscaledTime() / kTap;
    const float away = kWay * (0.5f - 0.5f * std::cos(2 * engine::kPi * time));
    const Vec2 edge = _page->FromScreen(box.ToScreen({area.x + std::min(area.width / 2, kIn), area.y}));
    _finger->Require<Box>().SetPosition(edge + Vec2(0, kOver - away) - _page->LocalRect().Center());
    _finger->SetActive(IsInView(box.ToScreen(area.Center())));
  }

 private:
  bool IsInView(Vec2 middle) const {
    for (const engine::Node* node = GetNode().Parent(); node; node = node->Parent()) {
      if (node->GetComponent<engine::ScrollView>() && !node->Require<Box>().ScreenRect().Contains(middle))
        return false;
    }
    return true;
  }

  engine::Ref<engine::Canvas> _page;
  engine::Ref<engine::Node> _finger;
};

}  // namespace

void PointAt(engine::Node& control) {
  if (control.GetComponent<Pointing>()) return;
  auto& pointing = control.AddComponent<Pointing>();
  if (auto* button = control.GetComponent<engine::Button>())
    button->OnClick.Add(&pointing, [&control] { StopPointingAt(control); });
}

void StopPointingAt(engine::Node& control) {
  if (auto* pointing = control.GetComponent<Pointing>()) control.RemoveComponent(*pointing);
}

}  // namespace core
