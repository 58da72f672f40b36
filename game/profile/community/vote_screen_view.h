#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace core {
class PriceButtonView;
}
namespace engine {
class Button;
class Image;
class Label;
class Slider;
}  // namespace engine

namespace profile {

class VoteScreenView : public engine::Component {
 public:
  static void Build(engine::Node& node);
  void ConfirmFeedback();

  engine::Event<> OnDisableEvent;  // also when it is destroyed
  engine::Ref<engine::Button> closeButton;
  engine::Ref<core::PriceButtonView> voteButton;
  engine::Ref<engine::Image> background, icon;
  engine::Ref<engine::Label> title, type, description, remainingTime, currentVotes, requiredVotes, votedTimes,
      filledPercents;
  engine::Ref<engine::Slider> progress;

  void OnDisabled() override { OnDisableEvent(); }
};

}  // namespace profile
