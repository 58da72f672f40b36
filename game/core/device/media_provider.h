#pragma once

#include <string>

#include "game/core/base/forward.h"

namespace core {

// Opens the pages where the community meets. Who offers them asks first whether the page has an address.
class MediaProvider {
 public:
  explicit MediaProvider(MediaServiceData* data) : _data(data) {}
  bool HasYoutube() const;
  bool HasDiscord() const;
  bool HasTelegram() const;
  void OpenYoutube();
  void OpenDiscord();
  void OpenTelegram();
  void OpenURL(const std::string& url);  // only https; others are refused and logged
  WordIDs GetDisclaimer() const;

 private:
  MediaServiceData* _data;
};

}  // namespace core
