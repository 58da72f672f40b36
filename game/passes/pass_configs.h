#pragma once

#include <string>
#include <vector>

#include "game/core/base/forward.h"

namespace passes {

struct BattlePassRemoteConfig {
  bool offerInMenu = false;
  int offerAfterSession = 9;
  int startAfterSession = 2;
  void Fields(engine::Archive& a);
};
struct QuestsConfig {
  std::vector<std::string> blackList = {"loot", "memes", "event_action"};  // rules that are never drawn
  bool autoReward = false;
  bool variation = false;  // draws among a rule's targets
  int skipLimit = 3;       // a day
  int activityStartSession = 0;
  void Fields(engine::Archive& a);
};
struct SbpRemoteConfig {
  int sbpDuration = 25;  // days
  void Fields(engine::Archive& a);
};

}  // namespace passes
