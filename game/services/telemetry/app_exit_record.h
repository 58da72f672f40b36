#pragma once
// How an earlier run of the game ended, in the numbering of the reports.

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace services {

struct AppExitRecord {
  static constexpr int ReasonAnr = 6;
  static constexpr size_t DescriptionMaxLength = 200, MainTraceMaxChars = 4000;
  static constexpr int TraceMaxLines = 4000;
  static constexpr const char* MainThreadHeader = "\"main\" prio=";

  int Reason = 0, Status = 0;
  int Importance = 0;  // 100 in front, 400 behind others
  int64_t PssKb = 0, RssKb = 0;
  std::string Description;
  int64_t Timestamp = 0;             // Unix milliseconds
  std::optional<std::string> Trace;  // of a main thread that hung

  // Those that are newer than `after`. Any thread.
  static std::vector<AppExitRecord> Read(const std::string& folder, int64_t after);
  static std::string ReasonName(int code);
  // The main thread's block of a trace; nothing when there is none.
  static std::optional<std::string> ReadTrace(const std::string& trace);
  // A line that would make the text longer than the limit is left out.
  static void AppendLimited(std::string& text, const std::string& line, size_t limit);
};

}  // namespace services
