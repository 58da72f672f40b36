#pragma once
// Tells the player, in whatever scene, what the device would not do for him: keep his progress, or open an address.

#include <string>

#include "engine/scene/component.h"

namespace core {

class DeviceNotices : public engine::Component {
 public:
  void OnCreated() override;
  void OnUpdate() override;

 private:
  void OnNotOpened(const std::string& address);
  engine::Routine Show(std::string text, std::string icon = "warning", std::string tint = "danger");
  engine::Ref<engine::Node> _notice;
  bool _toldNotSaved = false, _toldLost = false;
};

}  // namespace core
