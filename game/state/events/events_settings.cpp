#include "game/state/events/events_settings.h"

#include "engine/data/archive.h"

namespace state {

ENGINE_ASSET(core::TextEventChannel);
ENGINE_ASSET(core::VoidEventChannel);
ENGINE_ASSET(EventsSettings);

void EventsSettings::Fields(engine::Archive& a) {
  a("onFailNotifyEvent", onFailNotifyEvent)("onSuccessNotifyEvent", onSuccessNotifyEvent);
  a("onVisitMountain", onVisitMountain)("onMapOpenEvent", onMapOpenEvent);
}

void EventsSettings::Check(const std::function<void(std::string)>& report) const {
  if (!onFailNotifyEvent || !onSuccessNotifyEvent || !onVisitMountain || !onMapOpenEvent) {
    report("every channel must be set");
  }
}

}  // namespace state
