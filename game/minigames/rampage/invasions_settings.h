#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/forward.h"

namespace engine {
class Template;
}

namespace minigames {

class InvasionData;

class InvasionsSettings : public engine::Asset {
 public:
  int LaunchSessionNumber = 3;          // the first giant may come from this session on
  int LaunchSessionPlaytimeMinute = 3;  // and after so many minutes of it
  int PopupRepeatInUndamagedSessionNum = 3;
  const engine::Template* LootBoxPrefab = nullptr;
  core::UnitSettings* SpiderlingSettings = nullptr;
  std::vector<InvasionData*> InvasionMap;  // one after the other
  std::vector<core::UnitSettings*> AllBosses;
  void Fields(engine::Archive& a) override;
};

}  // namespace minigames
