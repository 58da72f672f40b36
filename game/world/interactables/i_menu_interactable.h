#pragma once
// Something that opens a menu while the player looks at it. What it offers is said by an entry beside it
// (menu_entries.h).

#include <string>

#include "engine/scene/node.h"
#include "game/core/base/enums.h"

namespace world {

using core::MenuType;

class IMenuInteractable {
 public:
  virtual ~IMenuInteractable() = default;
  virtual void Init(std::string eventId, MenuType menuType) = 0;
  virtual std::string GetEventId() const = 0;  // showing its menu is reported under this name
  virtual int GetId() const = 0;               // never 0, and no other has it
  virtual MenuType GetMenuType() const = 0;
  // Null when it has no such entry.
  template <class Entry>
  Entry* GetInteractionComponent() const {
    return EntriesNode().GetComponent<Entry>();
  }

 protected:
  virtual engine::Node& EntriesNode() const = 0;
};

// The usual one: its entries stand on its own node.
class InteractiveMenu : public engine::Component, public IMenuInteractable {
 public:
  explicit InteractiveMenu(MenuType menuType = MenuType::None, std::string eventId = {})
      : _menuType(menuType), _eventId(std::move(eventId)) {}

  void Init(std::string eventId, MenuType menuType) override {
    _eventId = std::move(eventId);
    _menuType = menuType;
  }
  std::string GetEventId() const override { return _eventId; }
  int GetId() const override { return GetNode().ObjectId(); }
  MenuType GetMenuType() const override { return _menuType; }

 private:
  engine::Node& EntriesNode() const override { return GetNode(); }
  MenuType _menuType;
  std::string _eventId;
};

}  // namespace world
