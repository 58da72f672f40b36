#include "game/services/outside/tik_tok_provider.h"

#include "engine/base/log.h"
#include "game/core/device/consent_provider.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/services/outside/tik_tok_service_component.h"

namespace services {

void TikTokProvider::Initialize(core::ConsentProvider& consent) {
  if (std::exchange(_isInitialized, true)) return;
  try {
    if (!_component->Initialize(_data, _journal)) return;
  } catch (...) {
    return core::CrashLogger::LogException(std::current_exception());
  }
  _consentProvider = &consent;
  consent.OnConsentUpdated.Add(this, &TikTokProvider::TryStartTrack);
  TryStartTrack();
  engine::log::Info("[TikTokProvider] Initialized");
}

void TikTokProvider::TryStartTrack() {
  if (_isTracking || !_consentProvider->IsResolved() || !_consentProvider->AllowDataCollection()) return;
  _isTracking = true;
  _component->StartTrack();
}

void TikTokProvider::Dispose() {
  if (_consentProvider) _consentProvider->OnConsentUpdated.Remove(this, &TikTokProvider::TryStartTrack);
}

}  // namespace services
