#include "game/npc/traffic/spawn_pace.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/config/config.h"
#include "game/core/device/weak_profile.h"

namespace npc {

using engine::Vec3;

int SpawnPace::Limit(const core::SpawnSettings& settings) {
  return core::WeakProfile::ScaleAmbientLimit(settings.totalSpawnLimit);
}

int SpawnPace::DrawBurstSize(const core::SpawnSettings& settings) {
  return engine::TheRandom().Range(settings.minSpawnCount, settings.maxSpawnCount + 1);
}

float SpawnPace::DrawDelay(const core::SpawnSettings& settings) {
  return engine::TheRandom().Range(settings.minSpawnDelay, settings.maxSpawnDelay);
}

std::optional<SpawnPace::Movement> SpawnPace::TryBeginBurst(const core::SpawnSettings& settings, Vec3 camera,
                                                            bool isEmpty) {
  const float now = engine::TheClock().Time(), passed = now - _lastPositionTime;
  const Vec3 way = camera - _lastPosition;
  if (!isEmpty && way.Length() < settings.playerDistanceDelta && passed < settings.playerMaxHoldingTime) {
    return std::nullopt;
  }
  _lastPosition = camera;
  _lastPositionTime = now;
  return Movement{way, passed > 0 ? way.Length() / passed : 0};
}

bool SpawnPace::IsNearRecentSpawn(Vec3 position, float distance) const {
  return std::ranges::any_of(_lastSpawns,
                             [&](Vec3 other) { return Vec3::Distance(other, position) <= distance; });
}

void SpawnPace::RememberSpawn(Vec3 position) {
  _lastSpawns.push_back(position);
  if (_lastSpawns.size() > HistoryCount) _lastSpawns.pop_front();
}

}  // namespace npc
