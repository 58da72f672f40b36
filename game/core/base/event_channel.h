#pragma once
// An event that exists as an asset, so that code and scene objects can meet on it by its name.

#include <string>

#include "engine/base/event.h"
#include "engine/content/asset.h"

namespace core {

template <class... Args>
class EventChannel : public engine::Asset {
 public:
  engine::Channel<Args...> OnRaised;
  void Fields(engine::Archive&) override {}
};
using VoidEventChannel = EventChannel<>;
using TextEventChannel = EventChannel<const std::string&>;

}  // namespace core
