#pragma once
// Carries the inventory between its record and the live game.

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace state {

struct InventoryData;

class InventoryLoader : public engine::Tracked {
 public:
  InventoryLoader(Storage<InventoryData>& storage, InventorySettings& settings)
      : _storage(storage), _settings(settings) {}

  engine::Event<InventoryData&> OnSerialize;    // the record has been filled and is about to be written
  engine::Event<InventoryData&> OnDeserialize;  // the inventory has been filled from the record

  void AddListeners();
  void RemoveListeners();

 private:
  void Serialize();
  void Deserialize();
  void Rebuild();
  void ChooseDefaultItem();

  Storage<InventoryData>& _storage;
  InventorySettings& _settings;
  bool _isRebuilding = false, _savedMeanwhile = false;
};

}  // namespace state
