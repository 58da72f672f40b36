#pragma once

#include <functional>
#include <map>
#include <set>

#include "engine/base/event.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace profile {

struct ProfileLevelingStorage;

// Not built yet: the profile has no levels, and no feature waits for one.
class ProfileLevelingProvider {
 public:
  ProfileLevelingProvider(state::EventMachine&, state::Storage<ProfileLevelingStorage>&,
                          core::RegistrationProvider&, shop::GiftsProvider&, ProfileLevelingData*,
                          state::InventoryMachine&, state::InventoryMapperProvider&, state::PlayerProvider&,
                          skins::SkinProvider&, shop::UniteShopProvider&, core::TimeScaleProvider&,
                          shop::NewMonetizationProvider&, story::MissionsProvider&, skins::SkinCoinRewards&) {
  }
  using Feature = core::ProfileLevelingUnlockableFeature;
  bool HasFeatureReward(Feature feature) const { return _levels.contains(feature); }  // some level unlocks it
  int LevelOfFeature(Feature feature) const { return HasFeatureReward(feature) ? _levels.at(feature) : 1; }
  // For the levels to call, once there are any.
  void LockFeature(Feature feature, int untilLevel) {
    _levels[feature] = untilLevel;
    _locked.insert(feature);
  }
  void UnlockFeature(Feature feature) {
    if (_locked.erase(feature)) OnFeatureUnlockedEvent(feature);
  }
  void Initialize() {}
  void ShowRewards() {}
  void TryLevelUp(std::function<void()> onComplete) {
    if (onComplete) onComplete();
  }
  bool FeatureUnlocked(Feature feature) const { return !_locked.contains(feature); }
  engine::Event<core::ProfileLevelingUnlockableFeature> OnFeatureUnlockedEvent;
  bool ExpDisabled = false;  // by a tutorial: gains are ignored
  bool IsRewardsOpened() const { return false; }
  void AddListeners() {}
  void RemoveListeners() {}

 private:
  std::map<Feature, int> _levels;
  std::set<Feature> _locked;
};

}  // namespace profile
