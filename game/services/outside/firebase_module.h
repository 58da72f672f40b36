#pragma once
// Tells when the second back-end and the crash reporter can be used. Their check takes a moment of the start, and its
// outcome is final.

#include <atomic>
#include <functional>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/object.h"
#include "game/core/base/forward.h"

namespace services {

class Journal;

class FirebaseModule : public engine::Tracked {
 public:
  explicit FirebaseModule(Journal& journal) : _journal(journal) {}
  void Initialize();                                // once
  Journal& GetJournal() const { return _journal; }  // where all outside services are written down
  // At once when the services are ready; later when they become so; never when there are none.
  void OnReady(std::function<void()> callback);
  void AttachRegistration(core::RegistrationProvider& registration);
  bool IsReady() const { return _isReady; }  // settled, available or not; readable from any thread
  bool IsAvailable() const { return _isAvailable; }

 private:
  static engine::Task<> CheckAndFixDependencies(engine::Ref<FirebaseModule> self);
  void CompleteInitialization(bool available);
  void TrySetUserId();

  Journal& _journal;
  core::RegistrationProvider* _registrationProvider = nullptr;
  std::vector<std::function<void()>> _actions;
  bool _initializing = false;
  std::atomic<bool> _isReady = false, _isAvailable = false;
};

}  // namespace services
