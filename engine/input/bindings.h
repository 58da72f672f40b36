#pragma once
// Which keys mean what: the asset "input/keys" in content/input/.

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/content/asset.h"
#include "engine/input/keys.h"

namespace engine {

struct AxisKeys {
  std::vector<Key> negative, positive;
  std::string stick;  // "LeftX", "LeftY", "RightX", "RightY" of a gamepad, or empty
  void Fields(Archive& a);
};

class KeyBindings : public Asset {
 public:
  std::unordered_map<std::string, std::vector<engine::Key>> actions;
  std::unordered_map<std::string, AxisKeys> axes;
  void Fields(Archive& a) override;
};

}  // namespace engine
