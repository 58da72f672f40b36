#pragma once
// Small signs on the corner of a button: how much waits behind it, and a red dot that calls him.
//
//   pieces::SetCount(button.GetNode(), 4);      0 takes it away
//   pieces::SetAlert(button.GetNode(), true);

#include "engine/math/vec.h"

namespace engine {
class Node;
}

namespace core::pieces {

void SetCount(engine::Node& control, int count, engine::Vec2 inwards = {-8, -8});
void SetAlert(engine::Node& control, bool alert, engine::Vec2 inwards = {-6, -6});

}  // namespace core::pieces
