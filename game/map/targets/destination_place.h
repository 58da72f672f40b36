#pragma once
// Where an order of a job may lead.

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace map {

class DestinationPlace : public engine::Component {
 public:
  explicit DestinationPlace(const core::PlaceSettings* placeSettings) : _placeSettings(placeSettings) {}
  const core::PlaceSettings* GetSettings() const { return _placeSettings; }

 private:
  const core::PlaceSettings* _placeSettings;
};

}  // namespace map
