#include "game/skins/characters/skin_acquisition_source_text_provider.h"

#include <climits>

#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/skins/characters/skin_catalog_visibility_provider.h"

namespace skins {
namespace {

using core::WordIDs;

struct Source {
  int priority;  // the lowest wins
  WordIDs word;
};
constexpr Source kSources[] = {
    {INT_MAX, core::kEmptyWord},                // None
    {10, WordIDs::skin_source_shop},            // SoftShop
    {9, WordIDs::skin_source_token_shop},       // TokenShop
    {8, WordIDs::skin_source_rewarded_advert},  // RewardedAdvert
    {0, WordIDs::skin_source_city_chest},       // CityChest
    {1, WordIDs::skin_source_daily_reward},     // DailyReward
    {2, WordIDs::skin_source_profile_level},    // ProfileLevel
    {3, WordIDs::skin_source_activity},         // Activity
    {6, WordIDs::skin_source_limited_offer},    // LimitedOffer
    {7, WordIDs::skin_source_battle_pass},      // BattlePass
    {11, WordIDs::skin_source_shop},            // Shop
    {4, WordIDs::skin_source_rampage},          // Rampage
    {5, WordIDs::skin_source_invasion},         // Invasion
};
const Source& Of(SkinAcquisitionSourceType type) {
  return kSources[size_t(type) < std::size(kSources) ? size_t(type) : 0];
}

}  // namespace

std::string SkinAcquisitionSourceTextProvider::GetText(SkinAcquisitionSourceType type, int requiredLevel) {
  const WordIDs word = Of(type).word;
  if (word == core::kEmptyWord) return {};
  return type == SkinAcquisitionSourceType::ProfileLevel ? core::Ln::Get(word, requiredLevel)
                                                         : core::Ln::Get(word);
}

std::string SkinAcquisitionSourceTextProvider::GetText(const SkinCatalogEntryData* entry) {
  const SkinAcquisitionSourceData* primary = nullptr;
  int lowest = INT_MAX;
  for (size_t i = 0; entry && i < entry->acquisitionSources.size(); ++i) {
    const SkinAcquisitionSourceData& source = entry->acquisitionSources[i];
    if (Of(source.type).priority < lowest) primary = &source, lowest = Of(source.type).priority;
  }
  return primary ? GetText(primary->type, primary->requiredLevel) : std::string();
}

std::string SkinAcquisitionSourceTextProvider::GetText(const SkinKitState& state) {
  return state.AcquisitionEntry ? GetText(state.AcquisitionEntry) : GetText(state.AcquisitionSourceType, 0);
}

}  // namespace skins
