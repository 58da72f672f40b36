#pragma once

#include "engine/scene/component.h"

namespace ui {

// An animation of the interface.
class AbstractRunnable : public engine::Component {
 public:
  virtual void SetStartState() = 0;
  virtual void Run() = 0;
};

}  // namespace ui
