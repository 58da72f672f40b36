#include "game/profile/leveling/profile_leveling_exp_controller.h"

#include <cmath>

#include "engine/base/log.h"
#include "game/profile/exp_gain_data.h"
#include "game/profile/leveling/exp_gain_rules.h"
#include "game/profile/leveling/profile_leveling_data.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/profile/profile_leveling_storage.h"
#include "game/state/events/event_machine.h"

namespace profile {

void ProfileLevelingExpController::AddListeners() {
  _eventMachine.OnExpGained.Add(this, &ProfileLevelingExpController::OnExpGained);
}
void ProfileLevelingExpController::RemoveListeners() {
  _eventMachine.OnExpGained.Remove(this, &ProfileLevelingExpController::OnExpGained);
}

bool ProfileLevelingExpController::ExpReachedMax() const {
  return _storage.GetData().Exp >= _provider.GetNextRewardRequiredExp();
}

void ProfileLevelingExpController::OnExpGained(const ExpGainData& gain) {
  if (_provider.ExpDisabled || _provider.ReachedMaxLevel()) return;
  ProfileLevelingStorage& record = _storage.GetData();
  const float old = record.Exp;
  record.Exp = std::nearbyint(old + gain.Amount);
  _storage.RequestFlush();
  const float now = record.Exp;
  OnExpChangedEvent({old, now, now - old, gain.Placement, gain.Amount});
  if (_data.logging) engine::log::Info("[Leveling] Gained exp {} {}", gain.Placement, gain.Amount);
  if (ExpReachedMax()) OnExpReachedMaxEvent();
}

ProfileLevelingExpGainController::ProfileLevelingExpGainController(const ProfileLevelingData& data,
                                                                   state::EventMachine& eventMachine,
                                                                   story::MissionsProvider& missions) {
  const ExpGainTrackerFactory factory(eventMachine, missions);
  for (BaseExpGainRule* rule : data.rules) _trackers.push_back(factory.CreateExpGainTracker(*rule));
}
void ProfileLevelingExpGainController::AddListeners() {
  for (auto& tracker : _trackers) tracker->StartTracking();
}
void ProfileLevelingExpGainController::RemoveListeners() {
  for (auto& tracker : _trackers) tracker->StopTracking();
}

}  // namespace profile
