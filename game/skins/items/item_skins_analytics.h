#pragma once
// Reports what happens to skins of weapons and vehicles.

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/skins/items/item_skin.h"

namespace skins {

struct SkinGachaSpin;

class ItemSkinsAnalytics : public engine::Tracked {
 public:
  ItemSkinsAnalytics(services::AnalyticsProvider& analytics, ItemSkinsProvider& skins,
                     SkinGachaProvider& gacha)
      : _analytics(analytics), _skins(skins), _gacha(gacha) {}
  void AddListeners();
  void RemoveListeners();

 private:
  void OnCoinsAdded(int amount, const std::string& source);
  void OnSpun(const SkinGachaSpin& spin);
  void OnPickerEquipped(ItemSkin skin, const std::string& source);

  services::AnalyticsProvider& _analytics;
  ItemSkinsProvider& _skins;
  SkinGachaProvider& _gacha;
};

}  // namespace skins
