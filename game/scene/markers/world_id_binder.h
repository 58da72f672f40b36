#pragma once

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace scene {

// Names the object it sits on, for saves and missions.
class WorldIdBinder : public engine::Component {
 public:
  core::WorldId* worldId = nullptr;
};

}  // namespace scene
