#pragma once

#include <functional>
#include <string>

#include "game/core/assets/icon_source.h"

namespace state {

// A note that a reward was unlocked, with a button that leads to it.
struct RewardUnlockToastData {
  core::IconSource Icon;
  std::string HeadlineText, SubtitleText, GoButtonText;
  std::function<void()> OnGoClicked;
  std::function<bool()> CanGo;  // the button is there only while it says so; none: always
  bool ShowAdsIcon = false;
  core::IconSource BadgeIcon;
  std::string BadgeText;
  float DisplayDuration = 0;  // seconds
  std::function<void()> OnDismissed;
};

}  // namespace state
