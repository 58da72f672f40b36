#include "game/world/hiding/hiding_activities_provider.h"

#include <algorithm>

#include "game/profile/profile_leveling_provider.h"
#include "game/world/hiding/hiding_activity_view.h"

namespace world {

void HidingActivitiesProvider::Register(HidingActivityView& view) {
  if (view.feature == Feature::None || !_profileLeveling.GetFeatureReward(view.feature)) return;
  if (std::ranges::none_of(_hidingActivities, [&](auto& known) { return known == &view; }))
    _hidingActivities.emplace_back(view);
  OnRegisteredEvent(view);
}

void HidingActivitiesProvider::Unregister(const HidingActivityView& view) {
  std::erase_if(_hidingActivities, [&](auto& known) { return known.Get() == &view; });
}

void HidingActivitiesProvider::CheckActivities(const Checker& checker) {
  RemoveDestroyedActivities();
  for (auto& view : std::vector(_hidingActivities)) {  // what is switched on may bring more
    if (view) checker(*view);
  }
}

void HidingActivitiesProvider::CheckActivities(Feature feature, const Checker& checker) {
  CheckActivities([&](HidingActivityView& view) {
    if (view.feature == feature) checker(view);
  });
}

void HidingActivitiesProvider::SetLookTarget(engine::Node* target) {
  CheckActivities([=](HidingActivityView& view) { view.SetLookTarget(target); });
}

void HidingActivitiesProvider::RemoveDestroyedActivities() {
  std::erase_if(_hidingActivities, [](auto& view) { return !view; });
}

}  // namespace world
