#pragma once
// Promo codes of the partner.

#include <cstdint>
#include <string>

#include "engine/data/field_rule.h"
#include "game/core/time/saved_time.h"
#include "game/state/storage/amounts.h"

namespace profile {

struct HamsterStorage {
  std::string clientId;  // at the partner's service
  bool welcomeShowed = false;
  std::string promoCode, lastCopiedPromoCode;
  int activationsCount = 0, creationsCount = 0;
  int eventsStrike = 0;          // events since the last code
  int keysStrike = 0;            // codes of the day below
  int64_t lastKeyDateStamp = 0;  // Unix seconds of that day
  float timeSpend = 0;           // seconds of play

  template <class A>
  void Fields(A& a) {
    a("clientId", clientId);
    a("welcomeShowed", welcomeShowed);
    a("promoCode", promoCode);
    a("lastCopiedPromoCode", lastCopiedPromoCode);
    a("activationsCount", activationsCount, engine::Count);
    a("creationsCount", creationsCount, engine::Count);
    state::SavedAmount(a, "eventsStrike", eventsStrike);
    a("keysStrike", keysStrike, engine::UsedUp);
    core::SavedTime(a, "lastKeyDateStamp", lastKeyDateStamp, core::kUtcMidnights);
    a("timeSpend", timeSpend, engine::AtLeast(0));
    core::MendNever(a, lastKeyDateStamp, keysStrike > 0, core::kUtcMidnights);
  }
};

}  // namespace profile
