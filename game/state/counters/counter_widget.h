#pragma once

#include "engine/scene/component.h"

namespace engine {
class Label;
}

namespace state {

// The number on a button; it hides when there is nothing to count.
class CounterWidget : public engine::Component {
 public:
  engine::Ref<engine::Label> counterText;
  void UpdateCounter(int count);
};

}  // namespace state
