#pragma once
// How runs of this program have ended, also those that could say nothing any more. A run keeps one page of its data
// folder in memory, which the system writes back whatever happens; the next run makes a record of it.
//
// engine::Run makes the one RunRecord of a process. Without it all calls do nothing.

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

enum class RunEnd : int {
  Quit = 1,          // Status: the exit code
  Killed = 2,        // without a word; Status: 9
  LowMemory = 3,     // the same while memory was low
  Error = 4,         // an exception that nobody caught
  Crash = 5,         // Status: the signal
  Silent = 6,        // killed while the main thread hung; Trace says where
  Asked = 10,        // Status: the signal that asked for the end
  MachineEnded = 13  // under the running program
};

struct PastRun {
  RunEnd Reason = RunEnd::Killed;
  int Status = 0;
  bool HadFocus = false;
  int64_t RssKb = 0;      // resident memory at its last sign of life
  int64_t Timestamp = 0;  // of its end or last sign of life, Unix milliseconds
  std::string Description, Trace;

  template <class A>
  void Fields(A& a) {
    a("Reason", Reason)("Status", Status)("HadFocus", HadFocus)("RssKb", RssKb)("Timestamp", Timestamp)(
        "Description", Description)("Trace", Trace);
  }
};

class RunRecord {
 public:
  static constexpr size_t MostRuns = 5;

  // Notes how the last run in this folder ended, then begins this one's page. Catches the signals of crashes: each is
  // noted, then does its usual work. A folder that can't be written is left alone.
  explicit RunRecord(const std::string& folder);
  ~RunRecord();
  RunRecord(const RunRecord&) = delete;
  RunRecord& operator=(const RunRecord&) = delete;

  // Any thread, and signal handlers too. The first end that is noted counts.
  static void End(RunEnd reason, int status, const char* description = "");
  static void SetFocus(bool hasFocus);

  // For whoever watches the main thread, from another one and a few times a second.
  static void NoteAlive();
  static void NoteSilence();  // it has hung for a while: keeps its call stack, until it lives again

  // The newest runs that have ended, the latest first.
  static std::vector<PastRun> Read(const std::string& folder);
};

}  // namespace engine
