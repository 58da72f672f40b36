#pragma once

#include <functional>

#include "engine/base/object.h"

namespace shop {

// Not built yet: no gifts are due, so their window never opens.
class GiftsController : public engine::Tracked {
 public:
  void AutoShow(std::function<void()> onClosed) { onClosed(); }
  bool IsScreenOpen() const { return false; }
};

}  // namespace shop
