#pragma once

#include <functional>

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
  void Initialize() {}
  void TryLevelUp(std::function<void()> onComplete) {
    if (onComplete) onComplete();
  }
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace profile
