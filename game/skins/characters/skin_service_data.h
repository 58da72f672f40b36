#pragma once

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"
#include "game/skins/characters/i_skin_data.h"

namespace skins {

class CategoryData;
class SkinCatalogData;

// Something to wear. SkinDresser shows it on a character.
class SkinElement : public engine::Asset, public ISkinData {
 public:
  core::SkinType elementType = core::SkinType::None;
  std::vector<core::SkinType> overrideType;  // what it takes the place of
  const std::string& ID() const override { return Key(); }
  core::SkinType ElementType() const override { return elementType; }
  const std::vector<core::SkinType>& OverrideType() const override { return overrideType; }
  const engine::Asset* Data() const override { return this; }
  void Fields(engine::Archive& a) override;
};
// Elements that are owned and put on together.
class SkinKit : public engine::Asset {
 public:
  core::SpriteReference iconRef;
  state::ItemObject* item = nullptr;  // what the shop sells
  std::vector<SkinElement*> elements;
  const std::string& ID() const { return Key(); }
  core::IconSource Icon() const;  // its own, or its item's
  void Fields(engine::Archive& a) override;
};

class SkinServiceData : public engine::Asset {
 public:
  std::vector<SkinElement*> defaultSkins;   // what a new player wears
  std::vector<SkinElement*> unlockedSkins;  // and owns
  std::vector<SkinElement*> allSkins;
  std::vector<SkinKit*> allKits;
  std::vector<core::SkinType> requiredTypes;  // never bare
  SkinCatalogData* catalog = nullptr;         // may be none
  std::vector<CategoryData*> shopCategories;  // the wardrobe's tabs
  void Fields(engine::Archive& a) override;
};

}  // namespace skins
