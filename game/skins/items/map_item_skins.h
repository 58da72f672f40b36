#pragma once
// Showpieces in the city wear the rarest pattern that he owns for them. Whoever puts one up registers its model.

#include <unordered_map>

#include "engine/base/event.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"

namespace skins {

class MapItemSkins {
 public:
  struct Model {
    engine::Ref<engine::Node> model;
    state::ItemObject* item;
  };

  static inline engine::Event<engine::Node&, state::ItemObject*> OnRegisteredEvent;
  static inline engine::Event<engine::Node&> OnUnregisteredEvent;

  static void Register(engine::Node* model, state::ItemObject* item);
  static void Unregister(engine::Node* model);
  // The weapon that a stand or a pickup shows, as long as it is there: the first thing in its "ItemHolder".
  static void RegisterWeaponOf(const engine::Node& stand, state::ItemObject& item);
  static const std::unordered_map<engine::Node*, Model>& All() { return _models; }

 private:
  static inline std::unordered_map<engine::Node*, Model> _models;
};

// On a model of the city: it wears his rarest pattern for this while it is switched on.
class WearsRarestSkin : public engine::Component {
 public:
  explicit WearsRarestSkin(state::ItemObject& item) : _item(item) {}
  void OnEnabled() override { MapItemSkins::Register(&GetNode(), &_item); }
  void OnDisabled() override { MapItemSkins::Unregister(&GetNode()); }

 private:
  state::ItemObject& _item;
};

}  // namespace skins
