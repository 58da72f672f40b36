/*
 * Watches the main thread from a second one and reports stalls, pauses, adverts shown and how
 * earlier runs ended. Tick and OnPause move _heartbeat; Watch polls it and, when it stands still
 * too long, leaves a Stall in _pendingStall for the main thread to log. Exit records are read in
 * the background and queue in _exits until Tick sends them. Logging needs Initialize first, and
 * Dispose must join the watchdog before the fields it uses go away.
 */
#include "game/services/telemetry/anr_telemetry_provider.h"

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <sstream>
#include <utility>

#include "engine/app/application.h"
#include "engine/app/run_record.h"
#include "engine/async/background.h"
#include "engine/async/routine.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/diagnostics/anr_breadcrumbs.h"
#include "game/core/start/provider_container.h"
#include "game/services/analytics_provider.h"
#include "game/services/telemetry/app_exit_record.h"

namespace services {

using core::AnrBreadcrumbs;

namespace {

constexpr const char* kNoAd = "none";

// Times are stored as text; a key without a readable number gives 0.
int64_t ReadTime(const char* key) {
  return std::strtoll(engine::ThePreferences().GetText(key).c_str(), nullptr, 10);
}

// Converts the system's kilobytes, so 2097152 becomes 2048. Gives -1 if the file, the line or its
// number cannot be read.
int64_t AvailableMemoryMb() {
  std::ifstream file("/proc/meminfo");
  for (std::string line; std::getline(file, line);) {
    std::istringstream words(line);
    std::string name;
    int64_t kilobytes = 0;
    if (words >> name && name == "MemAvailable:") return words >> kilobytes ? kilobytes / 1024 : -1;
  }
  return -1;
}

// By the system's own clock, also beside a simulated one.
int64_t TickCount() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

}  // namespace

AnrTelemetryProvider::AnrTelemetryProvider(core::ProviderContainer& host) : _host(host) {
  engine::Preferences& store = engine::ThePreferences();
  _launchTs = engine::TheClock().UnixMilliseconds();
  // Must be read before the next line overwrites it with this launch.
  _previousLaunchTs = ReadTime(LastLaunchKey);
  store.Set(LastLaunchKey, std::to_string(_launchTs));
  _scene = engine::TheScenes().Active().Name();
  engine::TheScenes().OnActiveChanged.Add(this, &AnrTelemetryProvider::OnSceneChanged);
  _lastFrameTime = engine::TheClock().RealTime();
  _heartbeat = _lastFrameTime;
  // Started last, because the thread reads the heartbeat at once.
  _watchdog = std::thread([this] { Watch(); });
}

AnrTelemetryProvider::~AnrTelemetryProvider() { Dispose(); }

// Can be called again: after the first join the thread is no longer joinable and the call returns.
void AnrTelemetryProvider::Dispose() {
  if (!_watchdog.joinable()) return;
  {
    std::lock_guard lock(_mutex);
    // Changed under the lock so that the watchdog cannot miss the wake-up between testing the flag
    // and falling asleep.
    _running = false;
  }
  _ends.notify_all();
  _watchdog.join();
  // Only after the join can no new stall appear in the slot.
  delete _pendingStall.exchange(nullptr);
  engine::TheScenes().OnActiveChanged.Remove(this, &AnrTelemetryProvider::OnSceneChanged);
}

void AnrTelemetryProvider::Initialize(AnalyticsProvider& analytics) { _analytics = &analytics; }

void AnrTelemetryProvider::OnSceneChanged(engine::Scene& scene) {
  std::lock_guard lock(_mutex);
  _scene = scene.Name();
}

// While no config is loaded, telemetry counts as enabled.
bool AnrTelemetryProvider::Enabled() {
  return !core::ConfigProvider::Config || core::ConfigProvider::Config->AnrTelemetryEnabled;
}

void AnrTelemetryProvider::Log(const char* name, std::vector<Param> parameters) {
  if (Enabled() && _analytics) _analytics->LogEvent(name, std::move(parameters));
}

// --- the watchdog's thread -------------------------------------------------------------------------------------------

bool AnrTelemetryProvider::WaitForPoll() {
  std::unique_lock lock(_mutex);
  // True when the poll time ran out with the provider still running, false once Dispose has
  // cleared the flag.
  return !_ends.wait_for(lock, std::chrono::milliseconds(WatchdogPollMs), [this] { return !_running; });
}

void AnrTelemetryProvider::Watch() {
  double lastSeen = _heartbeat;
  int64_t lastChange = TickCount();
  bool reported = false;
  while (WaitForPoll()) {
    const double heartbeat = _heartbeat;
    const int64_t now = TickCount();
    // A pause counts as a sign of life, so time in the background does not add up to a stall.
    if (heartbeat != lastSeen || _paused) {
      lastSeen = heartbeat;
      lastChange = now;
      reported = false;
      engine::RunRecord::NoteAlive();
      continue;
    }
    const int64_t silence = now - lastChange;
    // Noted at each poll of a long silence, even when the stall itself is already reported.
    if (silence > HangMs) engine::RunRecord::NoteSilence();
    if (reported || silence <= StallThresholdMs) continue;
    // One stall for each silence; a moved heartbeat arms it again.
    reported = true;
    auto stall = std::make_unique<Stall>();
    stall->SilenceMs = silence;
    // Goes back to where the silence began: at 60000 with 5000 of silence this is 55000.
    stall->SinceStartMs = AnrBreadcrumbs::NowMs() - silence;
    stall->Phase = AnrBreadcrumbs::Phase();
    {
      std::lock_guard lock(_mutex);
      stall->Scene = _scene;
    }
    stall->MemAvailableMb = AvailableMemoryMb();
    stall->Ads = AnrBreadcrumbs::Snapshot();
    // Gathering the details took time; if the main thread has moved on meanwhile, the stall is
    // dropped.
    if (_heartbeat != heartbeat || _paused) continue;
    Stall* none = nullptr;
    // Fills the slot only if it is empty and then gives up ownership. Otherwise the earlier stall
    // stays and this one is freed.
    if (_pendingStall.compare_exchange_strong(none, stall.get())) (void)stall.release();
  }
}

// --- the main thread -------------------------------------------------------------------------------------------------

void AnrTelemetryProvider::Tick() {
  const double now = engine::TheClock().RealTime();
  const auto gap = int64_t((now - _lastFrameTime) * 1000);
  _lastFrameTime = now;
  _heartbeat = now;
  // A long gap between frames is the stall's full length and replaces the watchdog's figure, taken
  // while it still lasted: 9000 instead of 5200, say.
  TakeStall(gap >= StallThresholdMs ? std::optional(gap) : std::nullopt);
  // Shows and exits stay queued until analytics is there.
  if (!_analytics) return;
  for (core::AdShow show; AnrBreadcrumbs::TryDequeueShow(show);) _host.StartCoroutine(ReportShow(show));
  if (!_exits.empty()) ReportExits();
}

void AnrTelemetryProvider::TakeStall(const std::optional<int64_t>& durationMs) {
  std::unique_ptr<Stall> stall(_pendingStall.exchange(nullptr));
  if (stall) ReportStall(*stall, durationMs.value_or(stall->SilenceMs));
}

void AnrTelemetryProvider::ReportStall(const Stall& stall, int64_t durationMs) {
  // A stall refused here is lost, since TakeStall has already emptied the slot; it does not use up
  // a number.
  if (_stallsSent >= MaxStallEvents || !Enabled() || !_analytics) return;
  ++_stallsSent;
  Log(EventMainThreadStall, {{"duration_ms", durationMs},
                             {"phase", stall.Phase},
                             {"scene", stall.Scene},
                             {"since_start_ms", stall.SinceStartMs},
                             {"mem_available_mb", stall.MemAvailableMb},
                             {"stall_num", _stallsSent},
                             {"ad_lifecycle", stall.Ads}});
}

void AnrTelemetryProvider::OnPause(bool paused) {
  const double now = engine::TheClock().RealTime();
  if (paused) {
    // No later frame will measure this stall, so the time up to the pause is its length.
    TakeStall(int64_t((now - _lastFrameTime) * 1000));
    _paused = true;
    _pauseStartMs = AnrBreadcrumbs::NowMs();
    _pauseAd = AnrBreadcrumbs::CurrentFullscreen();
    AnrBreadcrumbs::Mark(AnrBreadcrumbs::PhasePause);
    return;
  }
  _lastFrameTime = now;  // the time away is no gap between frames
  // Moved before _paused is cleared, so the watchdog finds a fresh heartbeat when it starts
  // counting silence again.
  _heartbeat = now;
  _paused = false;
  AnrBreadcrumbs::Mark(AnrBreadcrumbs::PhaseResume);
  // A resume without a pause before it has nothing to report.
  if (_pauseStartMs < 0) return;
  const int64_t resumedAt = AnrBreadcrumbs::NowMs();
  if (!_pauseAd) _pauseAd = AnrBreadcrumbs::FullscreenSince(_pauseStartMs);
  // The exchange resets the start to -1, so a second resume is not reported. Paused at 10000 and
  // resumed at 14500 gives 4500.
  const int64_t duration = resumedAt - std::exchange(_pauseStartMs, -1);
  _host.StartCoroutine(
      ReportPause(duration, std::exchange(_pauseAd, std::nullopt).value_or(kNoAd), resumedAt));
}

// Waits for the end of the frame so that resume_to_frame_ms includes it. The ad's name is taken by
// value, as the routine outlives its caller's variables.
engine::Routine AnrTelemetryProvider::ReportPause(int64_t duration, std::string ad, int64_t resumedAt) {
  co_yield engine::Wait::EndOfFrame();
  Log(EventAppPauseDuration,
      {{"duration_ms", duration}, {"ad", ad}, {"resume_to_frame_ms", AnrBreadcrumbs::NowMs() - resumedAt}});
}

engine::Routine AnrTelemetryProvider::ReportShow(core::AdShow show) {
  co_yield engine::Wait::EndOfFrame();
  Log(EventAdLifecycle, {{"format", show.Format},
                         {"unit", show.Unit},
                         {"shown_ms", show.ShownMs},
                         {"hidden_to_frame_ms", AnrBreadcrumbs::NowMs() - show.HiddenAtMs},
                         {"breadcrumbs", AnrBreadcrumbs::Snapshot()}});
}

// --- how earlier runs ended ------------------------------------------------------------------------------------------

void AnrTelemetryProvider::ReportExitInfo() {
  if (!Enabled()) return;
  const int64_t told = ReadTime(LastExitKey);
  // Ahead of now: the date was wrong then, and none would be told for years.
  const int64_t after = told > _launchTs ? _previousLaunchTs : told;
  // The last told time goes along too: when the search starts from the previous launch, that exit
  // could turn up again and must be filtered out.
  ReadExits(this, engine::TheApplication().DataFolder(), after, told).Forget();
}

// The provider may be gone when the read ends, hence the check of self; the background part uses
// only its own copies.
engine::Task<> AnrTelemetryProvider::ReadExits(engine::Ref<AnrTelemetryProvider> self, std::string folder,
                                               int64_t after, int64_t told) {
  try {
    auto exits =
        co_await engine::InBackground([folder, after] { return AppExitRecord::Read(folder, after); });
    std::erase_if(exits, [told](const AppExitRecord& exit) { return exit.Timestamp == told; });
    if (self) self->_exits.insert(self->_exits.end(), exits.begin(), exits.end());
  } catch (const std::exception& error) {
    engine::log::Warning("[AnrTelemetry] exit info failed: {}", error.what());
  }
}

void AnrTelemetryProvider::ReportExits() {
  bool sent = false;
  while (!_exits.empty()) {
    const AppExitRecord exit = std::move(_exits.front());
    _exits.pop_front();
    // With telemetry off, exits are dropped unsent and the stored time does not advance for them.
    if (!Enabled()) continue;
    // Sent as -1 if no previous launch is known or the exit came before it: launch 1000000 and
    // exit 1045000 give 45000, exit 990000 gives -1.
    const int64_t sinceLaunch = exit.Timestamp - _previousLaunchTs;
    Log(EventAppExitInfo,
        {{"reason", exit.Reason},
         {"reason_name", AppExitRecord::ReasonName(exit.Reason)},
         {"status", exit.Status},
         {"importance", exit.Importance},
         {"pss_kb", exit.PssKb},
         {"rss_kb", exit.RssKb},
         {"description", exit.Description},
         {"exit_ts", exit.Timestamp},
         {"since_prev_launch_ms", _previousLaunchTs < 1 || sinceLaunch < 0 ? -1 : sinceLaunch},
         {"before_launch_ms", _launchTs - exit.Timestamp}});
    // The trace travels in an event of its own, joined to the first by exit_ts.
    if (exit.Trace) Log(EventAppExitAnrTrace, {{"exit_ts", exit.Timestamp}, {"trace", *exit.Trace}});
    // Keeps the latest time, so the order of the records does not matter.
    _exitsMaxTs = std::max(_exitsMaxTs, exit.Timestamp);
    sent = true;
  }
  if (!sent) return;
  engine::ThePreferences().Set(LastExitKey, std::to_string(_exitsMaxTs));
  engine::ThePreferences().Commit();  // a kill must not have them told again
}

}  // namespace services
