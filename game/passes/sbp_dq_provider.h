#pragma once

#include "game/passes/sbp_dq_storage.h"
#include "game/state/storage/storage.h"

namespace passes {

// The starter pass's daily quests.
// Not built yet: the quests and their bundle, so none is ever finished.
class SbpDqProvider {
 public:
  explicit SbpDqProvider(state::Storage<SbpDqStorage>& storage) : _storage(storage) {}
  virtual ~SbpDqProvider() = default;

  state::Storage<SbpDqStorage>& GetStorage() const { return _storage; }
  // A quest of the current bundle is finished, and its reward not yet received.
  virtual bool HasReadyRewards() const { return false; }

 private:
  state::Storage<SbpDqStorage>& _storage;
};

}  // namespace passes
