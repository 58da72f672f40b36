/*
 * Checks one frame after Initialize whether a crash reporter is connected, then runs the waiting
 * callbacks or drops them. It also notes the user id, for which both the registration and an
 * available reporter are needed, in whichever order they come.
 */
#include "game/services/outside/firebase_module.h"

#include <utility>

#include "engine/base/log.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/time/registration_provider.h"
#include "game/services/journal.h"

namespace services {

void FirebaseModule::Initialize() {
  if (_initializing || _isReady) return;
  _initializing = true;
  CheckAndFixDependencies(this).Forget();
}

engine::Task<> FirebaseModule::CheckAndFixDependencies(engine::Ref<FirebaseModule> self) {
  co_await engine::NextFrame();
  // The module may be destroyed during the frame's wait, so no member is touched before this
  // check.
  if (!self) co_return;
  if (!core::CrashLogger::HasReporter()) {
    self->CompleteInitialization(false);
    engine::log::Warning("Firebase dependencies unavailable: {}", "UnavailableMissing");
    co_return;
  }
  // Goes before the callbacks, so the user id is noted ahead of the events they release.
  self->TrySetUserId();
  self->CompleteInitialization(true);
}

void FirebaseModule::CompleteInitialization(bool available) {
  _initializing = false;
  _isAvailable = available;
  // Set before the callbacks run, so an OnReady made inside one is called at once and not queued.
  _isReady = true;
  for (auto& callback : std::exchange(_actions, {})) {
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
  // Calling an empty std::function throws, so it is turned away here.
  if (!callback) return;
  if (!_isReady) {
    _actions.push_back(std::move(callback));
  } else if (_isAvailable) {
    callback();
  }
}

void FirebaseModule::AttachRegistration(core::RegistrationProvider& registration) {
  _registrationProvider = &registration;
  // Covers a registration that comes after the check; one attached earlier is handled by the check
  // itself.
  if (_isReady && _isAvailable) TrySetUserId();
}

void FirebaseModule::TrySetUserId() {
  if (_registrationProvider) _journal.Write(Journal::Firebase, "SetUserId", _registrationProvider->GetId());
}

}  // namespace services
