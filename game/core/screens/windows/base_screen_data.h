#pragma once

#include <string>

namespace core {

// What a screen is opened with. Screens add what they show; reports name it by these two.
struct BaseScreenData {
  virtual ~BaseScreenData() = default;
  std::string ScreenId;
  std::string PlacementId;  // from where it was opened: a button, or by itself
};

}  // namespace core
