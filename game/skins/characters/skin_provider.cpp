#include "game/skins/characters/skin_provider.h"

#include <algorithm>

#include "engine/base/errors.h"
#include "game/skins/characters/skin_configuration.h"
#include "game/skins/characters/skin_service_data.h"
#include "game/skins/characters/skin_storage.h"
#include "game/state/storage/storage.h"

namespace skins {
namespace {

const SkinServiceData& Checked(const SkinServiceData* data) {
  if (!data) throw engine::NullReference("The skins have no data.");
  return *data;
}

bool Overrides(const ISkinData& element, core::SkinType type) {
  const auto& types = element.OverrideType();
  return std::find(types.begin(), types.end(), type) != types.end();
}

}  // namespace

SkinProvider::SkinProvider(state::Storage<SkinStorage>& storage, SkinServiceData* data)
    : _storage(storage),
      _data(Checked(data)),
      _database(data->allSkins),
      _defaultUnlockedSkins(data->unlockedSkins),
      _defaultSelectedSkins(data->defaultSkins) {}

void SkinProvider::AddSkin(const std::string& id) {
  _storage.GetData().AddSkin(id);
  OnSkinAddedEvent(id);
}
void SkinProvider::RemoveSkin(const std::string& id) { _storage.GetData().RemoveSkin(id); }
bool SkinProvider::IsUnlocked(const std::string& id) const { return _storage.GetData().HasSkin(id); }
const std::vector<std::string>& SkinProvider::GetSkins() const { return _storage.GetData().GetSkins(); }

std::vector<std::string> SkinProvider::CreateSkin(const std::vector<std::string>& worn,
                                                  const std::string& id) const {
  std::vector<std::string> skin = worn;
  const ISkinData* added = _database.GetOne(id);
  if (!added) return skin;
  std::erase_if(skin, [&](const std::string& other) {
    const ISkinData* element = _database.GetOne(other);
    return element &&
           (element->ElementType() == added->ElementType() || Overrides(*added, element->ElementType()));
  });
  skin.push_back(id);
  return skin;
}

std::vector<std::string> SkinProvider::FilterSkin(const std::vector<std::string>& worn) const {
  std::vector<std::string> skin;
  std::vector<core::SkinType> missing = _data.requiredTypes;
  for (const std::string& id : worn) {
    const ISkinData* element = _database.GetOne(id);
    if (!element || !IsUnlocked(id)) continue;
    if (auto filled = std::find(missing.begin(), missing.end(), element->ElementType());
        filled != missing.end())
      missing.erase(filled);
    skin.push_back(id);
  }
  if (skin.empty()) {
    for (const ISkinData* element : _defaultSelectedSkins.GetAll()) skin.push_back(element->ID());
    return skin;
  }
  for (core::SkinType type : missing) {
    auto defaults = _defaultSelectedSkins.GetList(type);
    if (!defaults.empty()) skin.push_back(defaults.front()->ID());
  }
  return skin;
}

std::vector<std::string> SkinProvider::SerializeConfiguration(const SkinConfiguration& configuration) const {
  std::vector<std::string> ids;
  for (const auto& [type, id] : configuration.GetIds()) ids.push_back(id);
  return ids;
}

engine::Task<> SkinProvider::Attach(SkinConfiguration& configuration, const std::vector<std::string>& ids) {
  for (const std::string& id : ids) {
    if (const ISkinData* element = _database.GetOne(id)) Attach(configuration, *element);
  }
  return engine::Task<>::Done();
}

// Takes off what it covers, and what covers it.
void SkinProvider::Attach(SkinConfiguration& configuration, const ISkinData& element) {
  configuration.RemoveElementId(element.ElementType());
  for (core::SkinType type : element.OverrideType()) configuration.RemoveElementId(type);
  for (const auto& [type, id] : SkinConfiguration::Ids(configuration.GetIds())) {
    const ISkinData* other = _database.GetOne(id);
    if (other && Overrides(*other, element.ElementType())) configuration.RemoveElementId(type);
  }
  configuration.AddElementId(element.ElementType(), element.ID());
}

}  // namespace skins
