#pragma once

#include <functional>

#include "engine/base/object.h"

namespace shop {

// Not built yet: no offer is ever shown, so the game goes on at once.
class GameStartOffersHandler : public engine::Tracked {
 public:
  void Starting(std::function<void()> onComplete) { onComplete(); }
};

}  // namespace shop
