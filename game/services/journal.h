#pragma once
// Stands for every outside service: it notes what the game would have told them, and nothing leaves the machine. The
// newest entries stay in memory. Callable from any thread.

#include <deque>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "game/core/diagnostics/crash_logger.h"

namespace services {

class Journal : public core::CrashReporter, public core::ErrorReports {
 public:
  // The services, as the entries name them.
  static constexpr const char *AppMetrica = "appmetrica", *Firebase = "firebase",
                              *Crashlytics = "crashlytics", *AppsFlyer = "appsflyer", *Facebook = "facebook",
                              *TikTok = "tiktok", *GameServices = "game_services";
  static constexpr size_t Capacity = 2000;

  // The one of this run of the game; the crash logger writes there from now on. It stays until the next run begins.
  static Journal& Begin();

  struct Entry {
    std::string Service, Call;
    std::string Name;  // of the event, or the one value of the call
    std::string Json;  // the rest
  };

  void Write(const char* service, std::string call, std::string name = {}, std::string json = {});
  std::vector<Entry> Entries() const;

  // Whether a service has been started is its wrapper's to say.
  void Start(const char* service, std::string call, std::string json = {});
  bool IsStarted(const char* service) const;
  // What comes while a service's collection is off is dropped.
  void SetCollecting(const char* service, bool isCollecting);

  void Log(const std::string& line) override;
  void RecordException(const std::exception_ptr& error) override;
  void SetCustomKey(const std::string& key, const std::string& value) override;
  void ReportError(const std::string& message) override;
  void ReportUnhandledException(const std::exception_ptr& error) override;

 private:
  mutable std::mutex _mutex;
  std::deque<Entry> _entries;
  std::set<std::string> _started, _silent;
};

}  // namespace services
