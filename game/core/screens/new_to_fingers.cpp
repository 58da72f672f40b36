#include "game/core/screens/new_to_fingers.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/finger_rules.h"

namespace core {

void NewToFingers::OnCreated() { GetNode().AddComponent<engine::ClosedToFingers>(); }

void NewToFingers::OnEnabled() {
  _since = engine::TheClock().UnscaledTime();
  OnUpdate();
}

void NewToFingers::OnUpdate() { GetNode().Require<engine::ClosedToFingers>().SetEnabled(IsNew()); }

bool NewToFingers::IsNew() const { return engine::TheClock().UnscaledTime() - _since < _seconds; }

}  // namespace core
