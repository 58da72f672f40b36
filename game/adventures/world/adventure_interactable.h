#pragma once
// A spot on an island with one thing to do: a switch, a part to take. Whoever looks at it gets its button.

#include <functional>
#include <string>

#include "engine/scene/node.h"
#include "game/world/interactables/i_menu_interactable.h"
#include "game/world/interactables/menu_entries.h"

namespace adventures {

class AdventureInteractable : public engine::Component,
                              public world::IMenuInteractable,
                              public world::ISimpleInteraction {
 public:
  static constexpr float UsualSize = 1.2f;  // metres

  // On its own node, standing on the point. Destroy that node to take it away.
  static AdventureInteractable& Create(engine::Node& point, std::string label,
                                       std::function<void()> onInteract, float size = UsualSize);
  AdventureInteractable(std::string label, std::function<void()> onInteract)
      : _label(std::move(label)), _onInteract(std::move(onInteract)) {}

  void SetLabel(std::string label) { _label = std::move(label); }

  void Init(std::string, core::MenuType) override {}
  std::string GetEventId() const override { return {}; }
  int GetId() const override { return GetNode().ObjectId(); }
  core::MenuType GetMenuType() const override { return core::MenuType::SimpleInteraction; }
  std::string GetButtonText() const override { return _label; }
  void Interact() override;

 private:
  engine::Node& EntriesNode() const override { return GetNode(); }

  std::string _label;
  std::function<void()> _onInteract;
};

}  // namespace adventures
