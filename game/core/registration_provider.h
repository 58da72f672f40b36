#pragma once

#include <string>

#include "game/core/forward.h"

namespace core {

// Not built yet: every session counts as the first.
class RegistrationProvider {
 public:
  void Initialize(SessionTimerProvider&) {}
  void AddListeners() {}
  void RemoveListeners() {}
  int GetSessions() const { return 1; }
  std::string GetId() const { return {}; }
};

}  // namespace core
