#pragma once
// Reports where the game hung, how long it was put away, how long adverts were up, and how its last runs ended. A
// thread of its own notices when no frame comes to its end; everything else happens on the main thread.

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/core/base/forward.h"

namespace engine {
class Routine;
class Scene;
}  // namespace engine
namespace core {
struct AdShow;
}

namespace services {

struct AppExitRecord;
struct Param;

class AnrTelemetryProvider : public engine::Tracked {
 public:
  static constexpr const char *EventMainThreadStall = "main_thread_stall",
                              *EventAppPauseDuration = "app_pause_duration",
                              *EventAdLifecycle = "ad_lifecycle", *EventAppExitInfo = "app_exit_info",
                              *EventAppExitAnrTrace = "app_exit_anr_trace";
  static constexpr const char *LastLaunchKey = "anr_telemetry.last_launch_ts",
                              *LastExitKey = "anr_telemetry.last_exit_ts";
  static constexpr int StallThresholdMs = 2000, WatchdogPollMs = 250, MaxStallEvents = 20;
  static constexpr int HangMs = 5000;  // from then on a kill counts as the end of a hung run

  explicit AnrTelemetryProvider(core::ProviderContainer& host);
  ~AnrTelemetryProvider();
  void Initialize(AnalyticsProvider& analytics);
  void Tick();                // each frame
  void OnPause(bool paused);  // the player has put the game away, or taken it up again
  void ReportExitInfo();      // once a run: how those before have ended
  void Dispose();

 private:
  struct Stall {
    int64_t SilenceMs = 0, SinceStartMs = 0;
    std::string Phase, Scene;
    int64_t MemAvailableMb = -1;
    std::string Ads;
  };

  static bool Enabled();
  void Log(const char* name, std::vector<Param> parameters);
  void Watch();
  bool WaitForPoll();  // false: it is over
  void TakeStall(const std::optional<int64_t>& longerMs);
  void ReportStall(const Stall& stall, int64_t durationMs);
  void ReportExits();
  engine::Routine ReportShow(core::AdShow show);
  engine::Routine ReportPause(int64_t duration, std::string ad, int64_t resumedAt);
  static engine::Task<> ReadExits(engine::Ref<AnrTelemetryProvider> self, std::string folder, int64_t after,
                                  int64_t told);
  void OnSceneChanged(engine::Scene& scene);

  core::ProviderContainer& _host;
  AnalyticsProvider* _analytics = nullptr;

  // Shared with the watchdog.
  std::atomic<double> _heartbeat = 0;  // real seconds since the start, at the latest frame
  std::atomic<bool> _paused = false;
  std::mutex _mutex;  // guards the next three
  std::condition_variable _ends;
  bool _running = true;
  std::string _scene;
  std::atomic<Stall*> _pendingStall = nullptr;
  std::thread _watchdog;

  double _lastFrameTime = 0;
  int _stallsSent = 0;
  int64_t _pauseStartMs = -1;  // no pause is open
  std::optional<std::string> _pauseAd;
  std::deque<AppExitRecord> _exits;
  int64_t _launchTs = 0, _previousLaunchTs = 0, _exitsMaxTs = 0;  // Unix milliseconds
};

}  // namespace services
