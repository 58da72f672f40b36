#include "game/core/start/startup_boost.h"

#include <optional>

#include "engine/app/application.h"
#include "engine/async/task.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "game/core/diagnostics/startup_timeline.h"

namespace core {
namespace {

constexpr auto kBoostPriority = engine::LoadingPriority::Normal;
constexpr int kBoostFrameRate = 60;
constexpr double kTimeoutSeconds = 20;

struct State {
  bool active = false;
  engine::Performance saved;
  std::optional<int> pendingFrameRate;
  int session = 0;  // ties a time-out to its own boost
} state;

engine::Task<> RunTimeout(int session) {
  co_await engine::Delay(kTimeoutSeconds, engine::TimeKind::Real);
  if (!state.active || state.session != session) co_return;
  engine::log::Warning("[StartupBoost] timeout {:.0f}s without End(), restoring settings", kTimeoutSeconds);
  StartupBoost::End();
}

}  // namespace

void StartupBoost::Begin() {
  engine::Performance& now = engine::TheApplication().performance;
  state.saved = now;
  state.pendingFrameRate.reset();
  now.loading = kBoostPriority;
  now.vSync = 0;
  now.frameRate = kBoostFrameRate;
  state.active = true;
  RunTimeout(++state.session).Forget();
  engine::log::Info("[StartupBoost] begin saved bgPrio={} vSync={} targetFrameRate={}",
                    NameOf(state.saved.loading), state.saved.vSync, state.saved.frameRate);
}

void StartupBoost::End() {
  if (!state.active) return;
  state.active = false;
  engine::Performance& now = engine::TheApplication().performance;
  if (now.loading == kBoostPriority) now.loading = state.saved.loading;  // somebody else's choice stays
  now.vSync = state.saved.vSync;
  now.frameRate = state.pendingFrameRate.value_or(state.saved.frameRate);
  engine::log::Info("[StartupBoost] end bgPrio={} vSync={} targetFrameRate={} t={:.0f}", NameOf(now.loading),
                    now.vSync, now.frameRate, StartupTimeline::NowMs());
}

void StartupBoost::SetTargetFrameRate(int frameRate) {
  if (state.active) {
    state.pendingFrameRate = frameRate;
  } else {
    engine::TheApplication().performance.frameRate = frameRate;
  }
}

bool StartupBoost::IsActive() { return state.active; }

}  // namespace core
