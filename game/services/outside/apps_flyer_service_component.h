#pragma once

#include <string>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace services {

class Journal;

// Where the attribution service starts, and what it says of the installation.
class AppsFlyerServiceComponent : public engine::Component {
 public:
  void Initialize(const AppsFlyerServiceData& data, const core::RegistrationProvider& registration,
                  Journal& journal);

  void onConversionDataSuccess(const std::string& conversionData);
  void onConversionDataFail(const std::string&) {}
  void onAppOpenAttribution(const std::string&) {}
  void onAppOpenAttributionFailure(const std::string&) {}

 private:
  Journal* _journal = nullptr;
};

}  // namespace services
