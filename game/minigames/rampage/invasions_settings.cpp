#include "game/minigames/rampage/invasions_settings.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"

ENGINE_ASSET(minigames::InvasionsSettings);

namespace minigames {

void InvasionsSettings::Fields(engine::Archive& a) {
  a("LaunchSessionNumber", LaunchSessionNumber)("LaunchSessionPlaytimeMinute", LaunchSessionPlaytimeMinute)(
      "PopupRepeatInUndamagedSessionNum", PopupRepeatInUndamagedSessionNum)(
      "SpiderlingSettings", SpiderlingSettings)("AllBosses", AllBosses);
}

}  // namespace minigames
