#pragma once
// The character skins: which there are, which the player owns, and how they go together.

#include <string>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/skins/characters/skin_database.h"
#include "game/state/storage/storage.h"

namespace skins {

struct SkinStorage;

class SkinConfiguration;

// Not built yet: the wardrobe's catalogue and the shop's pages of clothes.
class SkinProvider : public engine::Tracked {
 public:
  SkinProvider(state::Storage<SkinStorage>& storage, SkinServiceData* data);

  engine::Event<const std::string&> OnSkinAddedEvent;  // also when it was owned before

  const SkinDatabase& GetSkinsProvider() const { return _database; }
  const SkinDatabase& GetDefaultUnlockedSkins() const { return _defaultUnlockedSkins; }
  const SkinDatabase& GetDefaultSelectedSkins() const { return _defaultSelectedSkins; }

  // These change the record; whoever calls them writes it.
  void AddSkin(const std::string& id);
  void RemoveSkin(const std::string& id);
  bool IsUnlocked(const std::string& id) const;
  const std::vector<std::string>& GetSkins() const;

  // The worn list with this skin put on; as it was when the skin is unknown.
  std::vector<std::string> CreateSkin(const std::vector<std::string>& worn, const std::string& id) const;
  // The worn list without what is not owned or unknown, and with the defaults where it would leave the
  // character bare.
  std::vector<std::string> FilterSkin(const std::vector<std::string>& worn) const;

  std::vector<std::string> SerializeConfiguration(const SkinConfiguration& configuration) const;
  // Puts them on one after another; unknown ones are left out.
  engine::Task<> Attach(SkinConfiguration& configuration, const std::vector<std::string>& ids);
  // Any element, also one that the player cannot own.
  void Attach(SkinConfiguration& configuration, const ISkinData& element);

 private:
  state::Storage<SkinStorage>& _storage;
  const SkinServiceData& _data;
  SkinDatabase _database, _defaultUnlockedSkins, _defaultSelectedSkins;
};

}  // namespace skins
