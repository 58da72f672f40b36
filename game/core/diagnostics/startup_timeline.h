#pragma once
// How long the start took: named marks and measured spans from the loader's first frame to the end of loading. Each
// is logged as it happens; Finish sends one line with all of them.

#include <string>
#include <string_view>

namespace core {

class StartupTimeline {
 public:
  static constexpr const char* Tag = "[StartupTimeline]";
  static constexpr const char* DetailedFlag = "startup_probe_detailed";

  // A span that is measured until Close or its end, whichever comes first.
  class Scope {
   public:
    explicit Scope(std::string name);
    Scope(Scope&& other) noexcept;
    Scope& operator=(Scope&&) = delete;
    ~Scope() { Close(); }
    void Close();

   private:
    std::string _name;
    float _start;
    bool _disposed = false;
  };

  static void Begin();
  static void Mark(std::string_view name);
  [[nodiscard]] static Scope Measure(std::string name);
  static void Note(std::string key, std::string value);
  static void MemorySnapshot(std::string_view label);
  static void DumpResident(std::string_view label);
  static void Finish();

  static std::string LastMark();
  static double NowMs();
  static float Elapsed();

  // More diagnostics: in a debug build, or when the flag file lies in the data folder. Decided at the first use.
  static bool Detailed();
  static void SetDetailed(bool detailed);  // for tests
};

}  // namespace core
