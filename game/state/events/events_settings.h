#pragma once
// The channels of the event hub that scenes can be wired to as well.

#include "game/core/base/event_channel.h"

namespace state {

class EventsSettings : public engine::Asset {
 public:
  core::TextEventChannel* onFailNotifyEvent = nullptr;
  core::TextEventChannel* onSuccessNotifyEvent = nullptr;
  core::TextEventChannel* onVisitMountain = nullptr;
  core::VoidEventChannel* onMapOpenEvent = nullptr;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace state
