#pragma once

#include <string>

namespace engine {

class Asset;

// An asset that holds others, as an atlas holds sprites. References and loads name them as "key#part".
class AssetParts {
 public:
  virtual ~AssetParts() = default;
  virtual Asset* FindPart(const std::string& name) = 0;  // null when there is none
};

}  // namespace engine
