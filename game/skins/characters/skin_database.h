#pragma once
// Skin elements by id and by type, in the order of their list.

#include <string>
#include <unordered_map>
#include <vector>

#include "game/skins/characters/i_skin_data.h"

namespace skins {

class SkinElement;

class SkinDatabase {
 public:
  // Throws when an id is there twice.
  explicit SkinDatabase(const std::vector<SkinElement*>& elements);

  const std::vector<const ISkinData*>& GetAll() const { return _all; }
  const ISkinData* GetOne(const std::string& id) const;  // null when there is none
  std::vector<const ISkinData*> GetList(core::SkinType type) const;

 private:
  std::vector<const ISkinData*> _all;
  std::unordered_map<std::string, const ISkinData*> _byId;
};

}  // namespace skins
