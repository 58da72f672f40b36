#include "game/skins/items/item_skins_analytics.h"

#include <algorithm>

#include "game/services/analytics_provider.h"
#include "game/skins/items/gacha/skin_gacha_provider.h"
#include "game/skins/items/item_skins_provider.h"
#include "game/state/inventory/items.h"

namespace skins {
namespace {

std::vector<services::Param> About(const ItemSkin& skin) {
  std::string rarity = engine::NameOf(skin.Rarity());
  std::ranges::transform(rarity, rarity.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  return {{"item_id", skin.Item->Key()}, {"skin_id", skin.Id()}, {"rarity", rarity}};
}

}  // namespace

void ItemSkinsAnalytics::AddListeners() {
  _gacha.OnCoinsAddedEvent.Add(this, &ItemSkinsAnalytics::OnCoinsAdded);
  _gacha.OnSpunEvent.Add(this, &ItemSkinsAnalytics::OnSpun);
  _skins.OnPickerEquippedEvent.Add(this, &ItemSkinsAnalytics::OnPickerEquipped);
}
void ItemSkinsAnalytics::RemoveListeners() {
  _gacha.OnCoinsAddedEvent.Remove(this, &ItemSkinsAnalytics::OnCoinsAdded);
  _gacha.OnSpunEvent.Remove(this, &ItemSkinsAnalytics::OnSpun);
  _skins.OnPickerEquippedEvent.Remove(this, &ItemSkinsAnalytics::OnPickerEquipped);
}

void ItemSkinsAnalytics::OnCoinsAdded(int amount, const std::string& source) {
  _analytics.LogEvent(services::Event("skin_coin_get", {{"source", source}, {"amount", amount}}), true);
}
void ItemSkinsAnalytics::OnSpun(const SkinGachaSpin& spin) {
  _analytics.LogEvent(services::Event("skin_gacha_spin", About(spin.Result())), true);
}
void ItemSkinsAnalytics::OnPickerEquipped(ItemSkin skin, const std::string& source) {
  std::vector<services::Param> values = About(skin);
  values.emplace_back("source", source);
  _analytics.LogEvent(services::Event("skin_picker_equip", values), true);
}

}  // namespace skins
