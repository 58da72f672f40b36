#pragma once

#include <string>

namespace story {

class IMission {
 public:
  virtual ~IMission() = default;
  virtual std::string GetID() const = 0;  // "m5"
  virtual std::string GetTitle() const { return {}; }
};

}  // namespace story
