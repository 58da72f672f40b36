#pragma once
// Takes in what FireExpGained brings, and knows when it is enough for the next level.

#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/profile/leveling/exp_change_data.h"
#include "game/profile/leveling/exp_gain_trackers.h"
#include "game/state/storage/storage.h"

namespace profile {

struct ExpGainData;
struct ProfileLevelingStorage;

class ProfileLevelingExpController : public engine::Tracked {
 public:
  ProfileLevelingExpController(const ProfileLevelingProvider& provider, state::EventMachine& eventMachine,
                               state::Storage<ProfileLevelingStorage>& storage,
                               const ProfileLevelingData& data)
      : _provider(provider), _eventMachine(eventMachine), _storage(storage), _data(data) {}
  void AddListeners();
  void RemoveListeners();
  bool ExpReachedMax() const;

  engine::Event<const ExpChangeData&> OnExpChangedEvent;
  engine::Event<> OnExpReachedMaxEvent;

 private:
  void OnExpGained(const ExpGainData& gain);

  const ProfileLevelingProvider& _provider;
  state::EventMachine& _eventMachine;
  state::Storage<ProfileLevelingStorage>& _storage;
  const ProfileLevelingData& _data;
};

// Owns a tracker for each rule.
class ProfileLevelingExpGainController {
 public:
  ProfileLevelingExpGainController(const ProfileLevelingData& data, state::EventMachine& eventMachine,
                                   story::MissionsProvider& missions);
  void AddListeners();
  void RemoveListeners();

 private:
  std::vector<std::unique_ptr<IExpGainTracker>> _trackers;
};

}  // namespace profile
