#pragma once

#include "engine/scene/node.h"

namespace player {

// Shows a property that the player has bought, from one point, for a few seconds.
class PropertyPresentRig : public engine::Component {
 public:
  engine::Ref<engine::Node> cameraPosition;
  void Present();  // nothing without a running city
};

}  // namespace player
