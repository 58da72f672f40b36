#pragma once

#include "engine/scene/node.h"

namespace scene {

// Names the top of a character, where a balloon is tied.
class CharacterGeometricPointsExtension : public engine::Component {
 public:
  engine::Ref<engine::Node> topPoint;
  engine::Node& GetTopPoint() const { return topPoint ? *topPoint : GetNode(); }
};

}  // namespace scene
