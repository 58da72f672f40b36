#pragma once

#include <string>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace services {

class Journal;

class TikTokServiceComponent : public engine::Component {
 public:
  bool Initialize(TikTokServiceData* data, Journal& journal);
  void StartTrack();  // once it is ready

 private:
  bool InitializeSDK();
  void OnSdkStarted(bool success, int code, const std::string& message);
  engine::Routine StartTrackWhenReady();

  TikTokServiceData* _data = nullptr;
  Journal* _journal = nullptr;
  bool _isSdkReady = false, _isTrackRequested = false;
};

}  // namespace services
