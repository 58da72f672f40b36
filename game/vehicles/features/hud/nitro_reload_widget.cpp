#include "game/vehicles/features/hud/nitro_reload_widget.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/physics/rigid_body.h"
#include "engine/ui/controls.h"
#include "game/core/config/config_provider.h"
#include "game/ui/offers/refill_button.h"

namespace vehicles {

engine::make::Element NitroReloadWidget::Make(float size) {
  return ui::RefillButton("NitroReload", "bolt", size, engine::make::Icon("film", 40).Named("Info"),
                          "RefillNitro", "K")
      .Hidden()
      .Do([](engine::Node& node) {
        auto& widget = node.AddComponent<NitroReloadWidget>();
        node.Require<engine::Button>().OnClick.Add(&widget, [&widget] { widget.OnClicked(); });
      });
}

// Without a dialog, the button itself must say that an advert follows.
void NitroReloadWidget::OnEnabled() {
  GetNode().Find("Info")->SetActive(!core::ConfigProvider::Config->NitroReloadShowConfirm);
}

// A thumb that lands there while he drives wants nitro, and no window over the road: he has to stand for a moment.
void NitroReloadWidget::OnUpdate() {
  constexpr float kRolling = 1, kStop = 1;  // m/s, s
  const auto* body = _vehicle ? _vehicle->GetComponent<engine::RigidBody>() : nullptr;
  const float now = engine::TheClock().Time();
  const bool byTouch = engine::TheInput().Device() == engine::InputDevice::Touch;
  if (body && body->Velocity().Length() > kRolling) {
    if (byTouch && now - _rolledAt > kStop) OnDrivenOff();
    _rolledAt = now;
  }
  GetNode().Require<engine::Button>().SetInteractable(now - _rolledAt > kStop || !byTouch);
}

}  // namespace vehicles
