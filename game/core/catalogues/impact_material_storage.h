#pragma once

#include "engine/scene/component.h"
#include "game/core/base/enums.h"

namespace core {

// Says what an object is made of, whatever its layer and tag say.
class ImpactMaterialStorage : public engine::Component {
 public:
  ImpactMaterial material = ImpactMaterial::None;
};

}  // namespace core
