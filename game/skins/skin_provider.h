#pragma once

#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace skins {

// Not built yet: the catalogue of skins, so none is known and none can be put on. What is owned is kept.
class SkinProvider : public engine::Tracked {
 public:
  SkinProvider(state::Storage<state::SkinStorage>& storage, SkinServiceData*) : _storage(storage) {}
  engine::Event<const std::string&> OnSkinAddedEvent;
  void AddSkin(const std::string& id);
  void RemoveSkin(const std::string& id);
  bool IsUnlocked(const std::string& id) const;
  const std::vector<std::string>& GetSkins() const;
  // The worn list with this skin put on: as it was, since the skin is unknown.
  std::vector<std::string> CreateSkin(const std::vector<std::string>& worn, const std::string& id) const {
    (void)id;
    return worn;
  }
  std::vector<std::string> FilterSkin(const std::vector<std::string>& worn) const;

 private:
  state::Storage<state::SkinStorage>& _storage;
};

}  // namespace skins
