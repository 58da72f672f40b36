/*
 * Keeps the owned skins in the saved storage and answers from there, holding no copy of its own.
 */
#include "game/skins/skin_provider.h"

#include "game/state/skin_storage.h"
#include "game/state/storage.h"

namespace skins {

void SkinProvider::AddSkin(const std::string& id) {
  _storage.GetData().AddSkin(id);
  // Raised after storing, so a listener already finds the skin unlocked. Removing one raises
  // nothing.
  OnSkinAddedEvent(id);
}
void SkinProvider::RemoveSkin(const std::string& id) { _storage.GetData().RemoveSkin(id); }
bool SkinProvider::IsUnlocked(const std::string& id) const { return _storage.GetData().HasSkin(id); }
const std::vector<std::string>& SkinProvider::GetSkins() const { return _storage.GetData().GetSkins(); }

std::vector<std::string> SkinProvider::FilterSkin(const std::vector<std::string>& worn) const {
  std::vector<std::string> kept;
  for (const std::string& id : worn) {
    // Order and repeats stay as they were worn.
    if (IsUnlocked(id)) kept.push_back(id);
  }
  return kept;
}

}  // namespace skins
