#pragma once
// What the display keeps for features that it need not know. All of it is off, and takes no room, until its feature
// switches it on.
//
//   engine::Node& slot = *scene::GameObjects::GetSceneObject<core::DisplaySlots>()->radar;

#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace core {

class DisplaySlots : public engine::Component {
 public:
  engine::Ref<engine::Node> radar;
  engine::Node* Button(std::string_view feature) const { return GetNode().FindBelow(feature); }
};

}  // namespace core
