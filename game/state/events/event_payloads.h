#pragma once
// The records that belong to the event hub itself; all others belong to the feature that raises them.

#include "engine/base/object.h"
#include "engine/data/enum.h"
#include "engine/math/vec.h"

namespace engine {
class Node;
}

namespace state {

struct MessageBubbleData {
  engine::Ref<engine::Node> Transform;  // the bubble hangs on it
  float Duration = 0;                   // seconds
};

struct PositionData {
  engine::Vec3 Position;
  engine::Quat Rotation;
};
struct SkinCustomizationStartData {
  PositionData Position;  // where the customisation scene stands
};

// Where the settings were opened from.
ENGINE_ENUM(SettingsShowContext, MainMenu, Gameplay);

}  // namespace state
