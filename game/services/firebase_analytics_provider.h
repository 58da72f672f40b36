#pragma once

#include "game/core/base/forward.h"

namespace services {

// Not built yet: events are not sent to the crash reporter's analytics.
class FirebaseAnalyticsProvider {
 public:
  explicit FirebaseAnalyticsProvider(FirebaseModule&) {}
};

}  // namespace services
