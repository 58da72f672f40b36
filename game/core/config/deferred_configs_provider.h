#pragma once
// Three large configuration assets stay out of the start. They load once a menu has shown, or before a
// gameplay scene at the latest.

#include <string>

#include "engine/async/routine.h"
#include "engine/content/content.h"
#include "game/core/base/forward.h"

namespace core {

class DeferredConfigsProvider {
 public:
  DeferredConfigsProvider(ProviderContainer& container, ServiceContainerData& data);

  void Begin();                   // unless they are loading or there
  engine::Routine WaitSettled();  // begins, and waits for the end
  bool IsReady() const { return _state == State::Ready; }
  bool IsFailed() const { return _state == State::Failed; }
  const std::string& FailReason() const { return _failReason; }

 private:
  enum class State { Idle, Loading, Ready, Failed };
  struct Attempt;
  engine::Routine Load();

  ProviderContainer& _container;
  ServiceContainerData& _data;
  State _state = State::Idle;
  std::string _failReason;
};

}  // namespace core
