#pragma once
// On a screen of controls, on foot or in a vehicle: opens the settings by the menu key, unless another screen closes by it.

#include <functional>
#include <utility>

#include "engine/scene/component.h"

namespace player {

class SettingsKey : public engine::Component {
 public:
  explicit SettingsKey(std::function<void()> open) : _open(std::move(open)) {}
  void OnUpdate() override;

 private:
  std::function<void()> _open;
  bool _wasTaken = false;
};

}  // namespace player
