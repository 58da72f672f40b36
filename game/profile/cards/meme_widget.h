#pragma once
// On the display: how long the circle on the map stays in which a card lies.

#include "engine/ui/make.h"
#include "game/core/screens/subscriptions.h"

namespace engine {
class Label;
}

namespace profile {

class MemesHintController;

class MemeWidget : public engine::Component {
 public:
  static engine::make::Element Make();
  void Init(MemesHintController& hints) { _hints = &hints; }
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }

 private:
  engine::Ref<engine::Label> _timerText;
  MemesHintController* _hints = nullptr;
  core::Subscriptions _listening;
};

}  // namespace profile
