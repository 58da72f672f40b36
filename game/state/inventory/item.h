#pragma once

#include <string>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace state {

// Marks an object of a scene as standing for something in the catalogue.
class Item : public engine::Component {
 public:
  ItemObject* item = nullptr;
};

// What an object says of itself to those who may use it.
class InteractableSettings : public engine::Component {
 public:
  std::string interactInfo;
};

}  // namespace state
