#pragma once

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace skins {
class ISkinData;
}

namespace profile {

struct ProfileLevelingStorage;

// Tells reports when a piece of clothing is worn for the first time.
class SkinEquipTrackingController : public engine::Tracked {
 public:
  SkinEquipTrackingController(state::EventMachine& eventMachine, skins::SkinProvider& skins,
                              state::Storage<ProfileLevelingStorage>& storage)
      : _eventMachine(eventMachine), _skins(skins), _storage(storage) {}
  void AddListeners();
  void RemoveListeners();

 private:
  void OnSkinPutOn(skins::ISkinData* skin);

  state::EventMachine& _eventMachine;
  skins::SkinProvider& _skins;
  state::Storage<ProfileLevelingStorage>& _storage;
};

}  // namespace profile
