#pragma once
// Diagnostics of the start; they work only in detailed mode (StartupTimeline::Detailed) and cost nothing else. What
// they find is kept until the first loader screen goes, so that logging does not disturb what is measured.

#include <chrono>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace core {

class StartupProbes {
 public:
  static constexpr const char* ObjectCountFlag = "startup_probe_objects";
  static constexpr const char* ResidentFlag = "startup_probe_resident";

  // Times the steps of one stage.
  class Laps {
   public:
    Laps() = default;  // ignores every call
    explicit Laps(std::string scope);
    void Lap(std::string_view name);
    void Flush();

   private:
    double Now() const;
    std::string _scope;
    std::chrono::steady_clock::time_point _stopwatch;
    std::vector<std::pair<std::string, double>> _items;  // milliseconds
    double _last = 0;
    bool _isActive = false;
  };

  // First of all in a run.
  static void EarlyInit();
  static Laps BeginLaps(std::string scope);
  static void Note(std::string line);
  // Records every load of content from now on.
  static void EnableOpTrace();
  static void CountObjects(const std::string& label);
  // Writes all that was found to the log. From then on nothing is collected.
  static void Dump();
};

// Times the first frames of the run.
class StartupFrameProbe {
 public:
  static constexpr int Capacity = 96;
  static constexpr int TrackedFrames = 3;

  static void Install();  // before the first scene; records in detailed mode
  static void OnBegin();
  static void Mark(std::string_view name);
  static void Finish();
};

}  // namespace core
