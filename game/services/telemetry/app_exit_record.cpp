#include "game/services/telemetry/app_exit_record.h"

#include <array>
#include <sstream>

#include "engine/app/run_record.h"

namespace services {

constexpr int kInFront = 100, kBehind = 400;

constexpr std::array ReasonNames = {"unknown",
                                    "exit_self",
                                    "signaled",
                                    "low_memory",
                                    "crash",
                                    "crash_native",
                                    "anr",
                                    "initialization_failure",
                                    "permission_change",
                                    "excessive_resource_usage",
                                    "user_requested",
                                    "user_stopped",
                                    "dependency_died",
                                    "other",
                                    "freezer",
                                    "package_state_change",
                                    "package_updated"};

std::string AppExitRecord::ReasonName(int code) {
  return code >= 0 && code < int(ReasonNames.size()) ? ReasonNames[size_t(code)] : std::to_string(code);
}

std::vector<AppExitRecord> AppExitRecord::Read(const std::string& folder, int64_t after) {
  std::vector<AppExitRecord> result;
  for (const engine::PastRun& run : engine::RunRecord::Read(folder)) {
    if (run.Timestamp <= after) continue;
    AppExitRecord next;
    next.Reason = int(run.Reason);
    next.Status = run.Status;
    next.Importance = run.HadFocus ? kInFront : kBehind;
    next.RssKb = run.RssKb;
    next.Description = run.Description.substr(0, DescriptionMaxLength);
    next.Timestamp = run.Timestamp;
    if (next.Reason == ReasonAnr) next.Trace = ReadTrace(run.Trace);
    result.push_back(std::move(next));
  }
  return result;
}

void AppExitRecord::AppendLimited(std::string& text, const std::string& line, size_t limit) {
  if (text.size() + !text.empty() + line.size() > limit) return;
  if (!text.empty()) text += '\n';
  text += line;
}

std::optional<std::string> AppExitRecord::ReadTrace(const std::string& trace) {
  std::optional<std::string> block;
  std::istringstream lines(trace);
  std::string line;
  for (int i = 0; i < TraceMaxLines && std::getline(lines, line); ++i) {
    if (block && line.empty()) break;
    if (!block && line.starts_with(MainThreadHeader)) block.emplace();
    if (block) AppendLimited(*block, line, MainTraceMaxChars);
  }
  return block;
}

}  // namespace services
