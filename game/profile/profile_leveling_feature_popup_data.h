#pragma once

#include "engine/scene/node.h"

namespace profile {

// The player has pressed something that his level has not unlocked yet.
struct ProfileLevelingFeaturePopupData {
  engine::Vec2 Position;             // of the control, in pixels of the screen
  int Level = 0;                     // that unlocks it
  engine::Ref<engine::Node> Parent;  // the control; may be empty
};

}  // namespace profile
