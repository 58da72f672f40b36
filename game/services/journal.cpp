/*
 * Keeps calls to the services as a bounded list of entries, with two sets of names beside it for
 * the services that are started and silenced. One mutex guards all three. The crash logger's
 * overrides end in Write like any other call.
 */
#include "game/services/journal.h"

#include <memory>
#include <utility>

#include "engine/base/errors.h"

namespace services {

Journal& Journal::Begin() {
  static std::unique_ptr<Journal> current;
  auto next = std::make_unique<Journal>();
  // The logger is pointed at the new journal before the assignment destroys the old one, so it
  // doesn't hold a dead pointer in between. References from an earlier Begin end here.
  core::CrashLogger::Connect(next.get(), next.get());
  current = std::move(next);
  return *current;
}

void Journal::Write(const char* service, std::string call, std::string name, std::string json) {
  std::lock_guard lock(_mutex);
  // Checked before the capacity, so a dropped entry pushes no older one out.
  if (_silent.contains(service)) return;
  if (_entries.size() == Capacity) _entries.pop_front();
  _entries.push_back({service, std::move(call), std::move(name), std::move(json)});
}

std::vector<Journal::Entry> Journal::Entries() const {
  std::lock_guard lock(_mutex);
  return {_entries.begin(), _entries.end()};
}

void Journal::Start(const char* service, std::string call, std::string json) {
  // Write takes the mutex itself, and a std::mutex can't be locked twice by one thread, so the
  // lock here must come after it. A silenced service still counts as started.
  Write(service, std::move(call), {}, std::move(json));
  std::lock_guard lock(_mutex);
  _started.insert(service);
}
bool Journal::IsStarted(const char* service) const {
  std::lock_guard lock(_mutex);
  return _started.contains(service);
}
void Journal::SetCollecting(const char* service, bool isCollecting) {
  std::lock_guard lock(_mutex);
  isCollecting ? void(_silent.erase(service)) : void(_silent.insert(service));
}

void Journal::Log(const std::string& line) { Write(Crashlytics, "Log", line); }
void Journal::RecordException(const std::exception_ptr& error) {
  Write(Crashlytics, "RecordException", engine::TypeNameOf(error) + ": " + engine::MessageOf(error));
}
void Journal::SetCustomKey(const std::string& key, const std::string& value) {
  Write(Crashlytics, "SetCustomKey", key, value);
}
void Journal::ReportError(const std::string& message) { Write(AppMetrica, "ReportError", message); }
void Journal::ReportUnhandledException(const std::exception_ptr& error) {
  Write(AppMetrica, "ReportUnhandledException", engine::TypeNameOf(error) + ": " + engine::MessageOf(error));
}

}  // namespace services
