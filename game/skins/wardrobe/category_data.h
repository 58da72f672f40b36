#pragma once
// One tab of the wardrobe, and what hangs there.

#include <vector>

#include "engine/content/asset.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/enums.h"
#include "game/core/base/forward.h"

namespace skins {

struct ItemData {
  core::SpriteReference iconRef;
  core::CurrencyType currency = core::CurrencyType::Soft;  // Soft is money; or Token, or Advert
  int price = 0;                                           // adverts to watch, for Advert
  bool secret = false;                                     // behind a lock of its own until it is owned
  engine::Asset* content = nullptr;                        // a SkinElement

  core::IconSource Icon() const { return iconRef; }
  void Fields(engine::Archive& a);
};

class CategoryData : public engine::Asset {
 public:
  core::SpriteReference icon;
  std::vector<ItemData> items;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

}  // namespace skins
