#pragma once
// Lets the player's handler copy its state into the record before it is written, and read it after it was
// loaded.

#include "game/state/storage/storage.h"

namespace state {

struct PlayerData;

class PlayerLoader : public engine::Tracked {
 public:
  explicit PlayerLoader(Storage<PlayerData>& storage) : _storage(storage) {}
  engine::Event<> OnSerializeEvent, OnDeserializeEvent;
  void AddListeners();
  void RemoveListeners();

 private:
  void Serialize() { OnSerializeEvent(); }
  void Deserialize() { OnDeserializeEvent(); }
  Storage<PlayerData>& _storage;
};

}  // namespace state
