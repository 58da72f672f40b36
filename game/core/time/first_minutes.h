#pragma once
// In his first minutes nobody asks a player to watch or to buy anything.

#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "game/core/time/registration_provider.h"

namespace core {

constexpr int kFirstMinutes = 20;  // of play, over all sessions

inline bool IsInFirstMinutes() {
  return engine::ThePreferences().GetInt(RegistrationProvider::PlayTimeMinutesKey) < kFirstMinutes;
}

}  // namespace core
