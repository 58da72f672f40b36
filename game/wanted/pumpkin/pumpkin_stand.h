#pragma once
// The stand at the Fair: a bar that counts pumpkin heads, and two chests under a giant pumpkin.

#include "engine/scene/component.h"

namespace engine {
class Label;
class Slider;
}  // namespace engine

namespace wanted {

class PumpkinStand : public engine::Component {
 public:
  engine::Ref<engine::Node> RewardContainer, RewardCover;
  engine::Ref<engine::Slider> ProgressBar;
  engine::Ref<engine::Label> ProgressText;

  void ShowProgress(int heads, int of) const;
};

struct PumpkinBindings {
  engine::Ref<PumpkinStand> Stand;
};

}  // namespace wanted
