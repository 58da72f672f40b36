#include "game/ui/hud/locked_feature_keys.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui/ui.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/profile/profile_leveling_feature_popup_data.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/state/events/event_machine.h"

namespace ui {

void LockedFeatureKeys::OnUpdate() {
  using Feature = core::ProfileLevelingUnlockableFeature;
  static constexpr std::pair<const char*, Feature> kKeys[] = {
      {"Pass", Feature::Sbp}, {"Quests", Feature::Sbp}, {"Upgrades", Feature::Progression}};
  for (auto [action, feature] : kKeys) {
    if (!engine::TheInput().WentDown(action) || _levels.FeatureUnlocked(feature) || core::IsGameCovered())
      continue;
    _events.FireProfileLevelingFeatureBlocked(
        {.Position = engine::TheUi().ScreenSize() * 0.5f,
         .Level = _levels.LevelOfReward(_levels.GetFeatureReward(feature))});
  }
}

}  // namespace ui
