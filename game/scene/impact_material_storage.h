#pragma once

#include "engine/scene/component.h"
#include "game/core/enums.h"

namespace scene {

// Says what an object is made of, whatever its layer and tag say.
class ImpactMaterialStorage : public engine::Component {
 public:
  core::ImpactMaterial material = core::ImpactMaterial::None;
};

}  // namespace scene
