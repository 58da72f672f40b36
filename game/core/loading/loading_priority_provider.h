#pragma once
// Loading in the background is fast while somebody asks for it, and else leaves the frame its time.

#include "engine/base/event.h"

namespace core {

class LoadingPriorityProvider : public engine::Tracked {
 public:
  engine::Event<> OnFastModeEvent, OnPerformantModeEvent;
  void Fast();         // counts one request
  void Performance();  // gives one back
  bool IsFastMode() const { return _isFast; }

 private:
  int _fastCounter = 0;
  bool _isFast = false;
};

}  // namespace core
