#pragma once

#include <utility>

#include "engine/base/event.h"

namespace core {

// Tells once that the screen is ready for adverts; the resolution itself stays.
class ScreenResolutionProvider : public engine::Tracked {
 public:
  engine::Event<> OnInitialized;
  void Initialize() {
    if (!std::exchange(_initialized, true)) OnInitialized();
  }
  bool IsInitialized() const { return _initialized; }

 private:
  bool _initialized = false;
};

}  // namespace core
