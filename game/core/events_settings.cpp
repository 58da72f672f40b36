/*
 * Passes the four channels to the archive by key and checks that they are set.
 */
#include "game/core/events_settings.h"

#include "engine/data/archive.h"

namespace core {

ENGINE_ASSET(core::TextEventChannel);
ENGINE_ASSET(core::VoidEventChannel);
ENGINE_ASSET(core::EventsSettings);

void EventsSettings::Fields(engine::Archive& a) {
  a("onFailNotifyEvent", onFailNotifyEvent)("onSuccessNotifyEvent", onSuccessNotifyEvent);
  a("onVisitMountain", onVisitMountain)("onMapOpenEvent", onMapOpenEvent);
}

void EventsSettings::Check(const std::function<void(std::string)>& report) const {
  // One missing channel is enough, and the single report does not say which.
  if (!onFailNotifyEvent || !onSuccessNotifyEvent || !onVisitMountain || !onMapOpenEvent) {
    report("every channel must be set");
  }
}

}  // namespace core
