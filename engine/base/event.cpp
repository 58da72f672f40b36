#include "engine/base/event.h"

#include "engine/base/errors.h"
#include "engine/base/log.h"

namespace engine {

void ReportRepeatedListener(const std::type_info& callback) {
  log::Error("An event: the same owner subscribes again and again, with {}. Who takes it out?",
             TypeNameOf(callback));
}

}  // namespace engine
