#include "game/skins/items/map_item_skins.h"

namespace skins {

using engine::Node;

void MapItemSkins::Register(Node* model, state::ItemObject* item) {
  if (!model || !item) return;
  _models.insert_or_assign(model, Model{model, item});
  OnRegisteredEvent(*model, item);
}

void MapItemSkins::Unregister(Node* model) {
  if (model && _models.erase(model)) OnUnregisteredEvent(*model);
}

void MapItemSkins::RegisterWeaponOf(const Node& stand, state::ItemObject& item) {
  Node* holder = stand.FindBelow("ItemHolder");
  if (holder && !holder->Children().empty()) holder->Child(0).AddComponent<WearsRarestSkin>(item);
}

}  // namespace skins
