/*
 * Settles whether a crash reporter is connected and lets waiting callbacks run or drops them.
 * Initialize starts Check, which waits one frame and passes the answer to CompleteInitialization;
 * the flags set there decide what OnReady does from then on.
 */
#include "game/services/firebase_module.h"

#include <utility>

#include "game/core/diagnostics/crash_logger.h"

namespace services {

void FirebaseModule::Initialize() {
  if (_initializing || _isReady) return;
  _initializing = true;
  Check().Forget();
}

engine::Task<> FirebaseModule::Check() {
  engine::Ref<FirebaseModule> self(this);
  co_await engine::NextFrame();
  if (self) CompleteInitialization(core::CrashLogger::HasReporter());
}

void FirebaseModule::CompleteInitialization(bool available) {
  _initializing = false;
  _isReady = true;
  _isAvailable = available;
  // The list is emptied and the flags are set first, so a callback that calls OnReady again
  // doesn't change the list being walked.
  for (auto& callback : std::exchange(_waiting, {})) {
    if (!available) continue;
    try {
      callback();
    } catch (...) {
      core::CrashLogger::LogException(std::current_exception());
    }
  }
  core::CrashLogger::OnFirebaseInitialized(available);
}

void FirebaseModule::OnReady(std::function<void()> callback) {
  if (!_isReady) {
    _waiting.push_back(std::move(callback));
  } else if (_isAvailable) {
    callback();
  }
}

void FirebaseModule::AttachRegistration(core::RegistrationProvider&) {}

}  // namespace services
