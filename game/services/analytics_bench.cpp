// What one report costs whoever raises it.

#include "engine/base/errors.h"
#include "engine/testing/bench.h"
#include "engine/testing/test_engine.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/services/analytics_provider.h"
#include "game/testing/reports.h"

namespace services {
namespace {

// Waits until the provider collects, because LogEvent returns at once before that and the figure
// would time an empty call. The hundred events are timed together and divided, which evens out
// single slow calls. The journal is counted after the clock has stopped, so the check adds nothing
// to the figure, yet a run that wrote too little fails.
ENGINE_BENCH(analytics_event) {
  constexpr int kEvents = 100;
  engine::test::TestEngine running;
  core::StartInMenu();
  running.RunUntil([] {
    auto* game = core::ProviderContainer::Instance;
    return game && game->AnalyticsProvider && game->AnalyticsProvider->IsCollecting();
  });
  AnalyticsProvider& analytics = *core::ProviderContainer::Instance->AnalyticsProvider;
  const double all = engine::test::Milliseconds([&] {
    for (int i = 0; i < kEvents; ++i) analytics.LogEvent("bench", {{"title", "x"}, {"count", i}});
  });
  if (game::test::Reports::Named("bench").size() < kEvents)
    throw engine::InvalidOperation("The reports have not been written down.");
  engine::test::Figure("analytics_event", all / kEvents, "ms");
}

}  // namespace
}  // namespace services
