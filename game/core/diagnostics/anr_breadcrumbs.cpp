/*
 * Keeps a trail of what the application is doing: the current phase, the latest advert steps and
 * the finished full-screen shows. Ad feeds all of it, while Mark, Begin and End touch only the
 * phase; the other methods read the trail, and TryDequeueShow also takes shows out. All callers
 * share one Trail and its mutex, and its times are milliseconds of a steady clock, which changes
 * of the system time do not disturb.
 */
#include "game/core/diagnostics/anr_breadcrumbs.h"

#include <fmt/format.h>

#include <chrono>
#include <deque>
#include <map>
#include <mutex>
#include <utility>

namespace core {
namespace {

constexpr size_t kAdCapacity = 30;

struct AdEntry {
  std::string event, format, unit;
  int64_t elapsedMs, atMs;
};

struct Trail {
  std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
  std::mutex mutex;  // guards all below
  std::string phase = AnrBreadcrumbs::PhaseStartup;
  std::deque<AdEntry> ads;
  std::map<std::string, int64_t> requests;  // the time of each unit's last request
  std::deque<AdShow> shows;
  std::optional<std::string> fullscreen, fullscreenUnit;
  // -1 while no display has been reported, since 0 is a valid time.
  int64_t displayedAtMs = -1;
};
Trail& TheTrail() {  // never destroyed: the watchdog may still read it at the end
  static auto* trail = new Trail;
  return *trail;
}

}  // namespace

// Needs no lock: start is set when the trail is made and not changed afterwards.
int64_t AnrBreadcrumbs::NowMs() {
  auto passed = std::chrono::steady_clock::now() - TheTrail().start;
  return std::chrono::duration_cast<std::chrono::milliseconds>(passed).count();
}

std::string AnrBreadcrumbs::Phase() {
  std::lock_guard lock(TheTrail().mutex);
  return TheTrail().phase;
}
void AnrBreadcrumbs::Mark(const std::string& phase) { Begin(phase); }
std::string AnrBreadcrumbs::Begin(const std::string& phase) {
  std::lock_guard lock(TheTrail().mutex);
  return std::exchange(TheTrail().phase, phase);
}
void AnrBreadcrumbs::End(const std::string& phase, const std::string& previous) {
  std::lock_guard lock(TheTrail().mutex);
  // Begin("saving") during "startup" returns "startup". If another thread marks "pause" before the
  // End, the phase stays "pause".
  if (TheTrail().phase == phase) TheTrail().phase = previous;
}

void AnrBreadcrumbs::Ad(const std::string& event, const std::string& format, const std::string& unit) {
  int64_t now = NowMs();
  Trail& t = TheTrail();
  std::lock_guard lock(t.mutex);
  if (event == "request") t.requests[unit] = now;
  // Looked up after the time was stored, so a request itself gets 0 ms. A unit that was not
  // requested before gets -1.
  auto request = t.requests.find(unit);
  t.ads.push_back({event, format, unit, request == t.requests.end() ? -1 : now - request->second, now});
  if (t.ads.size() > kAdCapacity) t.ads.pop_front();
  // Banner steps enter the trail and the phase but leave the full-screen state alone, so one that
  // arrives during a full-screen advert does not end it.
  if (format != Banner) {
    if (event == "show" || event == "displayed") {
      t.fullscreen = format;
      t.fullscreenUnit = unit;
      if (event == "displayed") t.displayedAtMs = now;
    } else if (event == "hidden" || event == "display_failed") {
      // The time counts from "displayed", not from "show": displayed at 5000 and hidden at 35000
      // gives 30000 ms. A failed display, or a "hidden" without a display, records no show but
      // still clears the state below.
      if (t.displayedAtMs >= 0 && event == "hidden") {
        t.shows.push_back({format, t.fullscreenUnit.value_or(unit), now - t.displayedAtMs, now});
      }
      t.fullscreen.reset();
      t.fullscreenUnit.reset();
      t.displayedAtMs = -1;
    }
  }
  // Nothing restores the phase from before: after "hidden" of an interstitial it stays
  // "ad_hidden_inter" until somebody sets another.
  t.phase = "ad_" + event + "_" + format;
}

std::optional<std::string> AnrBreadcrumbs::CurrentFullscreen() {
  std::lock_guard lock(TheTrail().mutex);
  return TheTrail().fullscreen;
}
std::optional<std::string> AnrBreadcrumbs::FullscreenSince(int64_t sinceMs) {
  Trail& t = TheTrail();
  std::lock_guard lock(t.mutex);
  if (t.fullscreen) return t.fullscreen;
  // Runs from the newest step back and stops at the first one before sinceMs. Only steps that
  // prove a display count, not a request or a load, and it sees no further back than the steps
  // still kept.
  for (auto ad = t.ads.rbegin(); ad != t.ads.rend() && ad->atMs >= sinceMs; ++ad) {
    if (ad->format != Banner && (ad->event == "displayed" || ad->event == "hidden")) return ad->format;
  }
  return std::nullopt;
}

bool AnrBreadcrumbs::TryDequeueShow(AdShow& show) {
  Trail& t = TheTrail();
  std::lock_guard lock(t.mutex);
  if (t.shows.empty()) return false;
  show = std::move(t.shows.front());
  t.shows.pop_front();
  return true;
}

std::string AnrBreadcrumbs::Snapshot() {
  int64_t now = NowMs();
  Trail& t = TheTrail();
  std::lock_guard lock(t.mutex);
  std::string text;
  for (const AdEntry& ad : t.ads) {
    if (!text.empty()) text += ';';
    // The minus is plain text before the age. Requested at 1000, loaded at 4000 and read at 9000,
    // the second step ends in ":3000:-5000".
    text += fmt::format("{}:{}:{}:{}:-{}", ad.event, ad.format, ad.unit, ad.elapsedMs, now - ad.atMs);
  }
  return text;
}

}  // namespace core
