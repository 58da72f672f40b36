#include "game/scene/screens/screen_groups.h"

#include "engine/data/archive.h"
#include "game/core/base/enums.h"
#include "game/state/modes/player_states.h"

ENGINE_ASSET(scene::ScreenGroups);

namespace scene {

void ScreenGroups::Fields(engine::Archive& a) {
  a("all", all)("walking", walking)("driving", driving)("selfie", selfie)("ragdoll", ragdoll);
  a("beforePrison", beforePrison)("inPrison", inPrison)("outPrison", outPrison);
  a("beforeHospital", beforeHospital)("inHospital", inHospital)("outHospital", outHospital);
  a("presentProperty", presentProperty)("overviewProperty", overviewProperty)("dialogue", dialogue);
  a("cinematic", cinematic)("cinematicExtended", cinematicExtended)("pauseCanvasesState", pauseCanvasesState);
}

void ScreenGroups::Check(const std::function<void(std::string)>& report) const {
  auto check = [&](const CanvasesState& group) {
    for (const std::string& name : group) {
      if (std::ranges::find(all, name) == all.end()) report("\"" + name + "\" is missing in \"all\"");
    }
  };
  for (auto* group :
       {&walking, &driving, &selfie, &ragdoll, &beforePrison, &inPrison, &outPrison, &beforeHospital,
        &inHospital, &outHospital, &presentProperty, &overviewProperty, &dialogue, &cinematic}) {
    check(*group);
  }
  for (auto& [name, group] : cinematicExtended) {
    if (core::Cinematic kind; !engine::ParseEnum(name, kind))
      report("there is no cinematic \"" + name + "\"");
    check(group);
  }
  for (auto& [name, group] : pauseCanvasesState) {
    if (state::PlayerPauseType kind; !engine::ParseEnum(name, kind))
      report("there is no pause \"" + name + "\"");
    check(group);
  }
}

}  // namespace scene
