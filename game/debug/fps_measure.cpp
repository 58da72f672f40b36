#include "game/debug/fps_measure.h"

#include <fmt/core.h>

#include <algorithm>
#include <array>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/make.h"
#include "game/core/screens/screen_plan.h"
#include "game/scene/objects/game_objects.h"

namespace debug {

const std::string& FpsMeasure::GetCounterValue(int value) {
  static const auto texts = [] {
    std::array<std::string, 301> all;
    for (size_t i = 0; i < all.size(); ++i) all[i] = fmt::format("{:02}", i);
    return all;
  }();
  return texts[value >= 0 && value <= 300 ? size_t(value) : 0];
}

bool FpsMeasure::IsShown() { return scene::GameObjects::GetSceneObject<FpsMeasure>() != nullptr; }

void FpsMeasure::ShowCounter(bool shown) {
  if (auto* counter = scene::GameObjects::GetSceneObject<FpsMeasure>(); counter && !shown)
    counter->GetNode().Parent()->Destroy();
  if (!shown || IsShown()) return;
  namespace make = engine::make;
  make::Screen("FrameCounter", core::CanvasOrder::kWindows + 1)
      .With(make::Text("", "heading").At(engine::Place::LeftBottom, 24, 24).Component<FpsMeasure>())
      .Build(engine::Node::Create("FrameCounter"));
}

void FpsMeasure::OnStarted() {
  _text = GetNode().GetComponent<engine::Label>();
  if (!_text) engine::log::Warning("FPSCounter requires a GUIText component.");
  _timeLeft = updateInterval;
}

void FpsMeasure::OnUpdate() {
  const float delta = engine::TheClock().DeltaTime();
  if (!_text || delta <= 0) return;  // a pause says nothing about the rate
  ++_frames;
  _sum += engine::TheClock().TimeScale() / delta;
  _timeLeft -= delta;
  if (_timeLeft > 0) return;
  _currentFPS = int(std::clamp(_sum / float(_frames), 0.0f, 300.0f));
  _frames = 0, _sum = 0;
  ++_readings;
  _average += (_currentFPS - _average) / _readings;
  _timeLeft = updateInterval;
  switch (mode) {
    case Modes::Instant:
      return _text->SetText(GetCounterValue(_currentFPS));
    case Modes::MovingAverage:
      return _text->SetText(GetCounterValue(_average));
    case Modes::InstantAndMovingAverage:
      return _text->SetText(GetCounterValue(_currentFPS) + " / " + GetCounterValue(_average));
  }
}

}  // namespace debug
