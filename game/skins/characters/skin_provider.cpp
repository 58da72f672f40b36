#include "game/skins/characters/skin_provider.h"

#include <algorithm>

#include "engine/base/errors.h"
#include "game/skins/characters/skin_configuration.h"
#include "game/skins/characters/skin_service_data.h"
#include "game/skins/wardrobe/category_data.h"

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
      _defaultSelectedSkins(data->defaultSkins),
      _visibility(
          *this, [this] { return activeOffer ? activeOffer() : nullptr; },
          [this] { return activeSeason ? activeSeason() : nullptr; }) {}

void SkinProvider::AddSkin(const std::string& id) {
  _storage.GetData().AddSkin(id);
  OnSkinAddedEvent(id);
}
void SkinProvider::RemoveSkin(const std::string& id) { _storage.GetData().RemoveSkin(id); }
bool SkinProvider::IsUnlocked(const std::string& id) const { return _storage.GetData().HasSkin(id); }
const SkinProvider::Ids& SkinProvider::GetSkins() const { return _storage.GetData().GetSkins(); }
RewardSkinsDict& SkinProvider::GetRewardSkins() { return _storage.GetData().rewardSkins; }

SkinProvider::Ids SkinProvider::CreateSkin(Ids worn, const Ids& added) const {
  for (const std::string& id : added) worn = CreateSkin(worn, id);
  return worn;
}

SkinProvider::Ids SkinProvider::CreateSkin(const Ids& worn, const std::string& id) const {
  Ids skin = worn;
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

SkinProvider::Ids SkinProvider::FilterSkin(const Ids& worn) const {
  Ids skin;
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

SkinProvider::Ids SkinProvider::SerializeConfiguration(const SkinConfiguration& configuration) const {
  Ids ids;
  for (const auto& [type, id] : configuration.GetIds()) ids.push_back(id);
  return ids;
}

void SkinProvider::DeserializeConfiguration(SkinConfiguration& configuration, const Ids& worn) {
  Attach(configuration, FilterSkin(worn)).Forget();
}

engine::Task<> SkinProvider::Attach(SkinConfiguration& configuration, const Ids& ids) {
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

// --- the wardrobe ------------------------------------------------------------------------------------------

const SkinCatalogEntryData* SkinProvider::GetCatalogEntry(const engine::Asset* content) const {
  return _data.catalog ? _data.catalog->GetEntry(content) : nullptr;
}

bool SkinProvider::TryGetShopSource(const engine::Asset* content, SkinAcquisitionSourceType& source) const {
  source = SkinAcquisitionSourceType::None;
  for (const CategoryData* category : _data.shopCategories) {
    for (const ItemData& item : category->items) {
      if (!content || item.content != content || item.secret) continue;
      source = item.currency == core::CurrencyType::Soft     ? SkinAcquisitionSourceType::SoftShop
               : item.currency == core::CurrencyType::Advert ? SkinAcquisitionSourceType::RewardedAdvert
               : item.currency == core::CurrencyType::Token  ? SkinAcquisitionSourceType::TokenShop
                                                             : SkinAcquisitionSourceType::None;
      return source != SkinAcquisitionSourceType::None;
    }
  }
  return false;
}

std::vector<CategoryDataProvider> SkinProvider::GetCategories() const {
  std::vector<CategoryDataProvider> categories;
  const SkinCatalogData* catalog = _data.catalog;
  bool showsKits = catalog && catalog->kitsCategoryIcon.IsValid() &&
                   std::ranges::any_of(catalog->kits, [&](auto* kit) { return GetKitState(kit).IsVisible; });
  for (const CategoryData* category : _data.shopCategories) {
    categories.emplace_back(*category, *this);
    if (!showsKits || category->Key() != "Faces") continue;
    categories.emplace_back(*catalog, *this);
    showsKits = false;
  }
  if (showsKits) categories.emplace_back(*catalog, *this);
  return categories;
}

}  // namespace skins
