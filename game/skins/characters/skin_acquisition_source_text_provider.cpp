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

std::string SkinAcquisitionSourceTextProvider::GetText(const SkinAcquisitionSourceData& source) {
  const WordIDs word = Of(source.type).word;
  if (word == core::kEmptyWord) return {};
  return source.type == SkinAcquisitionSourceType::ProfileLevel ? core::Ln::Get(word, source.requiredLevel)
                                                                : core::Ln::Get(word);
}

SkinAcquisitionSourceData SkinAcquisitionSourceTextProvider::GetPrimarySource(
    const SkinCatalogEntryData* entry) {
  SkinAcquisitionSourceData primary;
  if (!entry) return primary;
  for (const SkinAcquisitionSourceData& source : entry->acquisitionSources) {
    if (Of(source.type).priority < Of(primary.type).priority) primary = source;
  }
  return primary;
}

SkinAcquisitionSourceData SkinAcquisitionSourceTextProvider::GetPrimarySource(const SkinKitState& state) {
  return state.AcquisitionEntry ? GetPrimarySource(state.AcquisitionEntry)
                                : SkinAcquisitionSourceData{.type = state.AcquisitionSourceType};
}

}  // namespace skins
