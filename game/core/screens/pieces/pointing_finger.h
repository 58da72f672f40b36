#pragma once
// A finger that taps at a control until he has pressed it, or somebody takes it away.
//
//   core::PointAt(_claim->GetNode());
//   core::StopPointingAt(_claim->GetNode());

#include <string>

#include "engine/scene/node.h"

namespace core {

void PointAt(engine::Node& control);
void StopPointingAt(engine::Node& control);

}  // namespace core
