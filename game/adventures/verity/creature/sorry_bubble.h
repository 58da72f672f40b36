#pragma once

#include "engine/scene/node.h"

namespace engine {
class AudioSource;
}

namespace adventures {

// "Sorry!" above Verity, hidden, and the voice that says it. Whoever shows it turns its forward to the camera.
struct SorryBubble {
  engine::Ref<engine::Node> view;
  engine::Ref<engine::AudioSource> voice;
  static SorryBubble Make(engine::Node& over, float height);
};

}  // namespace adventures
