/*
 * Answers the question of the platform with constants: the name is Android's, and iOS is denied.
 */
#pragma once

#include <string>

namespace core {

class PlatformProvider {
 public:
  static constexpr const char* TitleIos = "ios";
  static constexpr const char* TitleAndroid = "android";
  std::string GetPlatform() const { return TitleAndroid; }
  bool IsIos() const { return false; }
};

}  // namespace core
