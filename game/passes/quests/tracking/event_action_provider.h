#pragma once

#include "game/passes/pass_service_data.h"

namespace passes {

class EventActionProvider {
 public:
  explicit EventActionProvider(EventActionServiceData* data) : _data(*data) {}
  const core::TemplateReference& GetAttractorPrefabRef() const { return _data.attractorPrefabRef; }

 private:
  const EventActionServiceData& _data;
};

}  // namespace passes
