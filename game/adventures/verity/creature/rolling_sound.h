#pragma once

#include "engine/scene/component.h"

namespace engine {
class AudioSource;
}

namespace adventures {

// A ball is heard while it rolls, the louder the faster.
class RollingSound : public engine::Component {
 public:
  static void AddTo(engine::Node& ball);
  explicit RollingSound(engine::AudioSource& source) : _source(source) {}
  void OnEnabled() override;
  void OnUpdate() override;

 private:
  engine::AudioSource& _source;
  engine::Vec3 _last;
};

}  // namespace adventures
