#include "game/core/screens/device_word.h"

#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/text/localised_text.h"

namespace core {

void DeviceWord::Set(const Words& words) {
  if (words == _words) return;
  _words = words;
  Show();
}

void DeviceWord::OnUpdate() {
  if (engine::TheInput().Device() != _device) Show();
}

void DeviceWord::Show() {
  _device = engine::TheInput().Device();
  GetNode().Require<LocalisedText>().SetWord(_words.at(size_t(_device)));
}

}  // namespace core
