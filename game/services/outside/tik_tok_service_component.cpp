#include "game/services/outside/tik_tok_service_component.h"

#include "engine/base/log.h"
#include "engine/data/json.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/services/journal.h"
#include "game/services/service_configs.h"

namespace services {

bool TikTokServiceComponent::Initialize(TikTokServiceData* data, Journal& journal) {
  _data = data;
  _journal = &journal;
  return InitializeSDK();
}

bool TikTokServiceComponent::InitializeSDK() {
  if (!_data) {
    engine::log::Error("[TikTokServiceComponent] TikTokServiceData is not assigned!");
    return false;
  }
  engine::Json config = engine::Json::Map();  // without the access token, which is a secret
  config.Set("androidAppId", _data->AndroidAppId);
  config.Set("androidTikTokAppId", _data->AndroidTikTokAppId);
  config.Set("disableTrack", true);
  _journal->Start(Journal::TikTok, "InitializeSdk", config.Write());
  OnSdkStarted(true, 0, "");
  return true;
}

void TikTokServiceComponent::OnSdkStarted(bool success, int code, const std::string& message) {
  _isSdkReady = success;
  if (success) {
    engine::log::Info("[TikTokServiceComponent] TikTok SDK initialized successfully");
  } else {
    engine::log::Error("[TikTokServiceComponent] TikTok SDK init failed: code={}, message={}", code, message);
  }
}

void TikTokServiceComponent::StartTrack() {
  if (!std::exchange(_isTrackRequested, true)) StartCoroutine(StartTrackWhenReady());
}

engine::Routine TikTokServiceComponent::StartTrackWhenReady() {
  while (!_isSdkReady) co_yield engine::Wait::Frame();
  try {
    _journal->Write(Journal::TikTok, "StartTrack");
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
}

}  // namespace services
