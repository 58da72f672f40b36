#pragma once
// The story's data and the player's progress in it, for the whole run.

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace story {

struct MissionsStorage;

class MissionsProvider {
 public:
  MissionsProvider(state::Storage<MissionsStorage>& storage, MissionsServiceData* data)
      : _storage(storage), _data(data) {}

  MissionsServiceData* GetData() const { return _data; }
  state::Storage<MissionsStorage>& GetStorage() const { return _storage; }
  int GetActiveMissionsCount() const;  // still to play; below 0 for a save of a longer story

 private:
  state::Storage<MissionsStorage>& _storage;
  MissionsServiceData* _data;
};

}  // namespace story
