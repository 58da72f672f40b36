#pragma once
// What the application was doing when it froze: its phase and the latest steps of adverts. Callable from any thread.

#include <cstdint>
#include <optional>
#include <string>

namespace core {

struct AdShow {  // a full-screen advert from its display to its end
  std::string Format, Unit;
  int64_t ShownMs = 0, HiddenAtMs = 0;
};

class AnrBreadcrumbs {
 public:
  static constexpr const char* Interstitial = "inter";
  static constexpr const char* Rewarded = "rewarded";
  static constexpr const char* Banner = "banner";
  static constexpr const char* PhaseStartup = "startup";
  static constexpr const char* PhaseSceneLoading = "scene_loading";
  static constexpr const char* PhaseSceneLoaded = "scene_loaded";
  static constexpr const char* PhaseSaving = "saving";
  static constexpr const char* PhasePause = "pause";
  static constexpr const char* PhaseResume = "resume";

  static std::string Phase();
  static void Mark(const std::string& phase);
  // Sets the phase and returns the one before; End gives that back unless somebody set another meanwhile.
  static std::string Begin(const std::string& phase);
  static void End(const std::string& phase, const std::string& previous);

  // Milliseconds since the first use.
  static int64_t NowMs();
  // "request", "loaded", "failed", "show", "displayed", "display_failed", "hidden" or "clicked".
  static void Ad(const std::string& event, const std::string& format, const std::string& unit);
  // The format of the full-screen advert that is up, or has been since then.
  static std::optional<std::string> CurrentFullscreen();
  static std::optional<std::string> FullscreenSince(int64_t sinceMs);
  static bool TryDequeueShow(AdShow& show);
  // The latest 30 steps, oldest first: event:format:unit:ms since its request:-age in ms; ...
  static std::string Snapshot();
};

}  // namespace core
