#include "game/core/screens/new_to_fingers.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "engine/ui/finger_rules.h"

namespace core {

void NewToFingers::OnCreated() { GetNode().AddComponent<engine::ClosedToFingers>(); }

void NewToFingers::OnEnabled() {
  _since = _tapped = engine::TheClock().UnscaledTime();
  OnUpdate();
}

void NewToFingers::OnUpdate() {
  auto begins = [](const engine::Touch& touch) { return touch.phase == engine::TouchPhase::Began; };
  if (IsNew() && _untilHeRests && std::ranges::any_of(engine::TheInput().Touches(), begins))
    _tapped = engine::TheClock().UnscaledTime();
  GetNode().Require<engine::ClosedToFingers>().SetEnabled(IsNew());
}

bool NewToFingers::IsNew() const {
  const float now = engine::TheClock().UnscaledTime();
  return now - _tapped < _seconds && now - _since < 2 * _seconds;
}

}  // namespace core
