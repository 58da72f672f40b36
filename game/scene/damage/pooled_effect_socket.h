#pragma once

#include "engine/scene/component.h"

namespace scene {

// Not built yet: no effect follows it.
class PooledEffectSocket : public engine::Component {
 public:
  void Play() {}
  void Stop() {}
};

}  // namespace scene
