#pragma once
// Keeps the garages of the scene as the record says.

#include "game/state/storage/storage.h"

namespace vehicles {
class GarageHandler;
}

namespace state {

struct GarageData;

class GarageLoader : public engine::Tracked {
 public:
  explicit GarageLoader(Storage<GarageData>& storage) : _storage(storage) {}
  void Init(vehicles::GarageHandler& garageHandler);
  void AddListeners();
  void RemoveListeners();

 private:
  void OnSaved();
  void OnUpdateAfterLoading();
  Storage<GarageData>& _storage;
  engine::Ref<vehicles::GarageHandler> _garageHandler;
};

}  // namespace state
