#include "game/minigames/rampage/invasions_settings.h"

#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/minigames/rampage/invasion/invasion_data.h"

ENGINE_ASSET(minigames::InvasionsSettings);

namespace minigames {

void InvasionsSettings::Fields(engine::Archive& a) {
  a("LaunchSessionNumber", LaunchSessionNumber)("LaunchSessionPlaytimeMinute", LaunchSessionPlaytimeMinute)(
      "PopupRepeatInUndamagedSessionNum", PopupRepeatInUndamagedSessionNum)("LootBoxPrefab", LootBoxPrefab)(
      "SpiderlingSettings", SpiderlingSettings)("InvasionMap", InvasionMap)("AllBosses", AllBosses);
}

}  // namespace minigames
