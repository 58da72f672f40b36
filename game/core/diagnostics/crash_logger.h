#pragma once
// The one entry for diagnostics: log lines, errors, caught exceptions. Callable from any thread. What is
// meant for the crash reporter waits until that service has settled; the latest 32 entries are kept.

#include <exception>
#include <string>

namespace core {

// The outside services that receive reports beside the log. A call may throw: the report is then lost,
// nothing else.
class CrashReporter {
 public:
  virtual ~CrashReporter() = default;
  virtual void Log(const std::string& line) = 0;
  virtual void RecordException(const std::exception_ptr& error) = 0;
  virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
};
class ErrorReports {
 public:
  virtual ~ErrorReports() = default;
  virtual void ReportError(const std::string& message) = 0;
  virtual void ReportUnhandledException(const std::exception_ptr& error) = 0;
};

class CrashLogger {
 public:
  static void Log(const std::string& message);
  static void LogError(const std::string& message);
  // In a catch block: LogException(std::current_exception()). A cancellation is left out.
  static void LogException(const std::exception_ptr& error);
  static void SetCustomKey(const std::string& key, const std::string& value);
  template <class Pointer>
  static void LogIfNull(const Pointer& reference, const std::string& message) {
    if constexpr (requires { reference.IsEmpty(); }) {
      if (reference.IsEmpty()) Log(message);  // a destroyed object is not an empty reference
    } else {
      if (!reference) Log(message);
    }
  }
  // The crash reporter has settled: hands over what waited, or drops it. Only the first call counts.
  static void OnFirebaseInitialized(bool available);

  // Either may be null. They live until they are replaced.
  static void Connect(CrashReporter* reporter, ErrorReports* errors);
  static bool HasReporter();
  // For tests: as at the start of the process.
  static void Reset();
};

}  // namespace core
