#pragma once

#include "engine/scene/component.h"

namespace scene {

// Lies over the smile of whoever talks, and opens and shuts with his babble.
class TalkingMouth : public engine::Component {
 public:
  static TalkingMouth& Add(engine::Node& headBone);

  void OnEnabled() override { StartCoroutine(Babble()); }

 private:
  engine::Routine Babble();
};

}  // namespace scene
