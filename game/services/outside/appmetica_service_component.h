#pragma once

#include <string>

#include "engine/scene/component.h"

namespace services {

// The settings of the metrics service. The key stays empty while the journal stands in its place.
class AppmeticaServiceComponent : public engine::Component {
 public:
  std::string apiKey;
};

}  // namespace services
