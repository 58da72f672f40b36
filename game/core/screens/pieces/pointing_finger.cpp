#include "game/core/screens/pieces/pointing_finger.h"

#include "engine/engine.h"
#include "engine/ui/make.h"

namespace core {

namespace make = engine::make;

static constexpr const char* kName = "PointingFinger";

void PointAt(engine::Node& control) {
  if (control.Find(kName)) return;
  constexpr float kSize = 128, kWay = 22;
  constexpr engine::Vec2 kTip(0.36f, 0.92f);  // in the picture
  engine::Node& finger = make::Icon("weapons/finger", kSize).Named(kName).Center().Build(control);
  auto& box = finger.Require<engine::Box>();
  box.SetPivot(kTip);
  engine::TheTweens().Run(&box, [&box](float share) { box.SetPosition(engine::Vec2(0, kWay * share)); },
                          {.duration = 0.45f, .loop = engine::Loop::PingPong, .unscaled = true});
  if (auto* button = control.GetComponent<engine::Button>())
    button->OnClick.Add(&box, [&control] { StopPointingAt(control); });
}

void StopPointingAt(engine::Node& control) {
  if (engine::Node* finger = control.Find(kName)) finger->Destroy();
}

}  // namespace core
