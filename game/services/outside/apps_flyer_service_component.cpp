/*
 * Notes the start of the attribution service in the journal and passes on what it learns of the
 * installation. Initialize stores the journal that the later callback writes to.
 */
#include "game/services/outside/apps_flyer_service_component.h"

#include "game/core/diagnostics/crash_logger.h"
#include "game/core/time/registration_provider.h"
#include "game/services/journal.h"
#include "game/services/service_configs.h"

namespace services {

// The developer's key is a secret and isn't written down.
void AppsFlyerServiceComponent::Initialize(const AppsFlyerServiceData& data,
                                           const core::RegistrationProvider& registration, Journal& journal) {
  _journal = &journal;
  try {
    journal.Write(Journal::AppsFlyer, "setIsDebug", data.isDebug ? "true" : "false");
    journal.Write(Journal::AppsFlyer, "initSDK", data.appId);
    journal.Write(Journal::AppsFlyer, "setCustomerUserId", registration.GetId());
    // Marks the service as started, so it comes after the settings. An exception before it leaves
    // the service unstarted and goes to the crash logger, not to the caller.
    journal.Start(Journal::AppsFlyer, "startSDK");
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
}

void AppsFlyerServiceComponent::onConversionDataSuccess(const std::string& conversionData) {
  // Filed under the metrics service, which is the one being told; data that comes before
  // Initialize is dropped.
  if (_journal)
    _journal->Write(Journal::AppMetrica, "ReportExternalAttribution", "AppsFlyer", conversionData);
}

}  // namespace services
