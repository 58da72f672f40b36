#pragma once

#include "engine/scene/component.h"

namespace engine {
class Label;
namespace make {
class Element;
}
}  // namespace engine

namespace state {

// The number on a button; it hides when there is nothing to count.
class CounterWidget : public engine::Component {
 public:
  static engine::make::Element Look();
  engine::Ref<engine::Label> counterText;
  void UpdateCounter(int count);
};

}  // namespace state
