/*
 * Finds out from the memory size and a flag file whether the device is weak, and keeps the answer
 * in variables of this file until Reset. Queries go through Evaluate first, so no separate
 * start-up call is needed.
 */
#include "game/core/device/weak_profile.h"

#include <algorithm>
#include <filesystem>

#include "engine/app/application.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/engine.h"

namespace core {
namespace {

constexpr int kMaxRamMb = 2560;
constexpr int kAmbientDivisor = 2;
constexpr const char* kForceFlag = "weak_profile";

bool evaluated = false, forced = false, isActive = false;

void Evaluate() {
  if (evaluated) return;
  std::error_code error;
  // With an error code, exists returns false instead of throwing: a folder that cannot be read
  // counts as no flag.
  forced = std::filesystem::exists(engine::TheApplication().DataFolder() + "/" + kForceFlag, error);
  // The limit itself is still weak: 2560 MB is, 2561 MB is not. The flag can only add weakness,
  // not take it away.
  isActive = forced || engine::TheApplication().SystemMemoryMb() <= kMaxRamMb;
  evaluated = true;
}

}  // namespace

bool WeakProfile::IsActive() {
  Evaluate();
  return isActive;
}
bool WeakProfile::Forced() {
  Evaluate();
  return forced;
}
int WeakProfile::ClampQualityLevel(int level) { return IsActive() ? std::min(level, 0) : level; }
int WeakProfile::ScaleAmbientLimit(int limit) {
  // Whole-number halving: 5 becomes 2 and 2 becomes 1. Limits of 1 and less stay, since half of 1
  // would be 0.
  return IsActive() && limit > 1 ? limit / kAmbientDivisor : limit;
}

void WeakProfile::ApplyAtStartup() {
  engine::Guard("the weak-device profile", [] {
    engine::Performance& now = engine::TheApplication().performance;
    // A copy for the log, whereas the reference above changes the application's own settings.
    engine::Performance before = now;
    if (IsActive()) now.quality = engine::QualityLevel::Low;
    engine::log::Info("[WeakProfile] active={} forced={} ram={} level={}->{} name={} mipLimit={}->{}",
                      isActive, forced, engine::TheApplication().SystemMemoryMb(), int(before.quality),
                      int(now.quality), NameOf(now.quality), before.mipLimit, now.mipLimit);
  });
}

void WeakProfile::Reset() { evaluated = forced = isActive = false; }

}  // namespace core
