#pragma once
// The channels of the event hub that scenes can be wired to as well.

#include "game/core/event_channel.h"

namespace core {

class EventsSettings : public engine::Asset {
 public:
  TextEventChannel* onFailNotifyEvent = nullptr;
  TextEventChannel* onSuccessNotifyEvent = nullptr;
  TextEventChannel* onVisitMountain = nullptr;
  VoidEventChannel* onMapOpenEvent = nullptr;

  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace core
