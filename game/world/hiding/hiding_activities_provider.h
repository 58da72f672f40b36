#pragma once
// Knows the places that wait for a profile level, in whichever scene they stand.

#include <functional>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace engine {
class Node;
}

namespace world {

class HidingActivityView;

class HidingActivitiesProvider {
 public:
  using Checker = std::function<void(HidingActivityView&)>;

  explicit HidingActivitiesProvider(profile::ProfileLevelingProvider& profileLeveling)
      : _profileLeveling(profileLeveling) {}

  engine::Event<HidingActivityView&> OnRegisteredEvent;  // also for one that was known

  void Register(HidingActivityView& view);  // ignored unless some level unlocks its feature
  void Unregister(const HidingActivityView& view);
  void CheckActivities(const Checker& checker);
  void CheckActivities(core::ProfileLevelingUnlockableFeature feature, const Checker& checker);
  void SetLookTarget(engine::Node* target);
  void RemoveDestroyedActivities();

 private:
  profile::ProfileLevelingProvider& _profileLeveling;
  std::vector<engine::Ref<HidingActivityView>> _hidingActivities;
};

}  // namespace world
