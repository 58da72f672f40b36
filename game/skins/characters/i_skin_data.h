#pragma once

#include <string>
#include <vector>

#include "game/core/base/enums.h"

namespace engine {
class Asset;
}

namespace skins {

// One piece of a character's look. Saves know it by its id.
class ISkinData {
 public:
  virtual ~ISkinData() = default;
  virtual const std::string& ID() const = 0;
  virtual core::SkinType ElementType() const = 0;
  virtual const std::vector<core::SkinType>& OverrideType() const = 0;  // what else it takes the place of
  virtual const engine::Asset* Data() const = 0;                        // what the inventory's item points at
};

}  // namespace skins
