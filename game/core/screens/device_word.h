#pragma once
// Beside a LocalisedText: says how to do something with what he plays with now, a finger, the keys or a gamepad.

#include <array>

#include "engine/input/input.h"
#include "engine/scene/component.h"
#include "game/core/text/word_ids.h"

namespace core {

class DeviceWord : public engine::Component {
 public:
  using Words = std::array<WordIDs, 3>;  // in the order of InputDevice

  explicit DeviceWord(const Words& words) : _words(words) {}
  void Set(const Words& words);

  void OnEnabled() override { Show(); }
  void OnUpdate() override;

 private:
  void Show();

  Words _words;
  engine::InputDevice _device{};
};

}  // namespace core
