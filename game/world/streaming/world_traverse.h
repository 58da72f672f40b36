/*
 * Picks the streaming numbers that hold now from two quality profiles and an optional override.
 * The getters look them up at each call, so a switch of quality shows the next time a value is
 * asked for, with no need to tell those who hold the object.
 */
#pragma once
// The radii, rates and budgets of streaming that hold now.

#include <optional>

#include "game/world/world_settings.h"

namespace world {

class WorldTraverse {
 public:
  WorldTraverse(const WorldTraverseSettings& normalQuality, const WorldTraverseSettings& lowQuality)
      : _normalQuality(normalQuality), _lowQuality(lowQuality) {}

  float Radius() const { return Values().cellsObserveRadius; }
  float UnloadRadius() const { return Values().cellsUnloadRadius; }
  int Siblings() const { return Values().sectionsSiblingsCount; }
  float Rate() const { return Values().observeRate; }
  float ExpireTime() const { return Values().sectionExpireTime; }
  int MaxCellsPerIteration() const { return Values().maxCellsPerIteration; }
  // This and the next bypass the override, which has no values for them, and follow the quality
  // alone.
  int CleanCellsRateCount() const { return Current().cleanCellsRateCount; }
  float CleanCellsRateTime() const { return Current().cleanCellsRateTime; }

  bool IsLowQuality() const { return _isLowQuality; }
  void SwitchToLowQuality() { _isLowQuality = true; }
  void SwitchToNormalQuality() { _isLowQuality = false; }
  // For the debug panel; it holds for good.
  void OverrideSettings(int siblings, float radius, float unloadRadius, float rate, float expireTime,
                        int maxCellsPerIteration) {
    // Replaces any earlier override as a whole. Fields not named here keep the defaults of the
    // struct.
    _overriden = {.cellsObserveRadius = radius,
                  .cellsUnloadRadius = unloadRadius,
                  .sectionExpireTime = expireTime,
                  .sectionsSiblingsCount = siblings,
                  .observeRate = rate,
                  .maxCellsPerIteration = maxCellsPerIteration};
  }

 private:
  const WorldTraverseSettings& Current() const { return _isLowQuality ? _lowQuality : _normalQuality; }
  // While an override is set, switching the quality changes nothing that is read through here.
  const WorldTraverseSettings& Values() const { return _overriden ? *_overriden : Current(); }

  WorldTraverseSettings _normalQuality, _lowQuality;
  bool _isLowQuality = false;
  std::optional<WorldTraverseSettings> _overriden;
};

}  // namespace world
