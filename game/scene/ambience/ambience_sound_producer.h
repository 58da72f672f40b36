#pragma once

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace scene {

// A place with a sound of its own: the shore, a park.
class AmbienceSoundProducer : public engine::Component {
 public:
  AmbienceSoundProducer(const core::AmbienceClips& clips, float innerRadius, float outerRadius)
      : Clips(clips), InnerRadius(innerRadius), OuterRadius(outerRadius) {}
  const core::AmbienceClips& Clips;
  const float InnerRadius,
      OuterRadius;  // metres: nothing else is heard within the first, it isn't beyond the second
};

}  // namespace scene
