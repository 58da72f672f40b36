#include "game/skins/characters/skin_database.h"

#include "engine/base/errors.h"
#include "game/skins/characters/skin_service_data.h"

namespace skins {

SkinDatabase::SkinDatabase(const std::vector<SkinElement*>& elements) {
  for (const SkinElement* element : elements) {
    if (!element) continue;
    if (!_byId.emplace(element->ID(), element).second)
      throw engine::ArgumentError("The skin " + element->ID() + " is there twice.");
    _all.push_back(element);
  }
}

const ISkinData* SkinDatabase::GetOne(const std::string& id) const {
  auto found = _byId.find(id);
  return found == _byId.end() ? nullptr : found->second;
}

std::vector<const ISkinData*> SkinDatabase::GetList(core::SkinType type) const {
  std::vector<const ISkinData*> list;
  for (const ISkinData* element : _all) {
    if (element->ElementType() == type) list.push_back(element);
  }
  return list;
}

}  // namespace skins
