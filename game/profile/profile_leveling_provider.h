#pragma once

#include <functional>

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
  int LevelOfFeature(core::ProfileLevelingUnlockableFeature) const { return 1; }  // that unlocks it
  void Initialize() {}
  void ShowRewards() {}
  void TryLevelUp(std::function<void()> onComplete) {
    if (onComplete) onComplete();
  }
  bool FeatureUnlocked(core::ProfileLevelingUnlockableFeature) const { return true; }
  engine::Event<core::ProfileLevelingUnlockableFeature> OnFeatureUnlockedEvent;
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace profile
