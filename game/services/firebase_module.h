#pragma once
// Tells when the crash reporter can be used. Its check takes a moment of the start.

#include <functional>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/object.h"
#include "game/core/base/forward.h"

namespace services {

// Not built yet: the crash reporter itself. The check finds one only when CrashLogger::Connect was given one.
class FirebaseModule : public engine::Tracked {
 public:
  void Initialize();  // once
  // At once when the reporter is ready; later when it becomes so; never when there is none.
  void OnReady(std::function<void()> callback);
  void AttachRegistration(core::RegistrationProvider& registration);
  bool IsReady() const { return _isReady; }  // settled, available or not
  bool IsAvailable() const { return _isAvailable; }

 private:
  engine::Task<> Check();
  void CompleteInitialization(bool available);
  std::vector<std::function<void()>> _waiting;
  bool _initializing = false, _isReady = false, _isAvailable = false;
};

}  // namespace services
