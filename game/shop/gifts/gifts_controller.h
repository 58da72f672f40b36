#pragma once

#include <functional>

#include "engine/base/event.h"

namespace shop {

// Not built yet: no gifts are due, so their window never opens.
class GiftsController : public engine::Tracked {
 public:
  engine::Event<> OnFunGunsChestTakenEvent;  // whoever hands out that chest raises it

  void AutoShow(std::function<void()> onClosed) { onClosed(); }
  bool IsScreenOpen() const { return false; }
};

}  // namespace shop
