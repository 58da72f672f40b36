#pragma once

#include <optional>

#include "engine/scene/node.h"

namespace adventures {

// The boss takes it, eats it and is healed.
class BossMushroom : public engine::Component {
 public:
  bool IsAvailable() const { return GetNode().IsActive(); }
  // Before he moves it: remembers where it grew.
  void Take();
  void Consume() { GetNode().SetActive(false); }
  void Restore();

 private:
  struct Place {
    engine::Vec3 position, scale;
    engine::Quat rotation;
  };
  std::optional<Place> _grew;
};

}  // namespace adventures
