#include "game/skins/characters/skin_catalog_visibility_provider.h"

#include <algorithm>

#include "game/skins/characters/skin_provider.h"
#include "game/skins/characters/skin_service_data.h"

namespace skins {

bool SkinCatalogVisibilityProvider::IsOwned(const engine::Asset* content) const {
  if (auto* kit = dynamic_cast<const SkinKit*>(content)) return GetKitState(kit).IsOwned;
  auto* element = dynamic_cast<const ISkinData*>(content);
  return element && _skinProvider.IsUnlocked(element->ID());
}

bool SkinCatalogVisibilityProvider::IsVisible(const SkinCatalogEntryData* entry) const {
  if (!entry || !entry->content) return false;
  switch (entry->visibilityPolicy) {
    case SkinVisibilityPolicy::Always:
      return true;
    case SkinVisibilityPolicy::OnlyWhenOwned:
    case SkinVisibilityPolicy::Hidden:
      return IsOwned(entry->content);
    case SkinVisibilityPolicy::OnlyWhenSourceAvailableOrOwned:
      return IsOwned(entry->content) ||
             std::ranges::any_of(entry->acquisitionSources,
                                 [&](const auto& source) { return IsSourceAvailable(source); });
  }
  return false;
}

bool SkinCatalogVisibilityProvider::IsSourceAvailable(const SkinAcquisitionSourceData& source) const {
  const bool isSeason = source.type == SkinAcquisitionSourceType::BattlePass;
  if (!isSeason && source.type != SkinAcquisitionSourceType::LimitedOffer) return true;
  const engine::Asset* active = isSeason ? _season() : _offerGroup();
  return active && (!source.source || source.source == active);
}

SkinKitState SkinCatalogVisibilityProvider::GetKitState(const SkinKit* kit) const {
  if (!kit || kit->elements.empty()) return {};
  SkinKitState state{.IsOwned = true, .IsVisible = true};
  for (const SkinElement* element : kit->elements) {
    if (!element) return {};
    if (_skinProvider.IsUnlocked(element->ID())) continue;
    const SkinCatalogEntryData* entry = _skinProvider.GetCatalogEntry(element);
    auto source = SkinAcquisitionSourceType::None;
    state.IsVisible &= entry ? IsVisible(entry) : _skinProvider.TryGetShopSource(element, source);
    if (!state.IsOwned) continue;
    state.IsOwned = false;
    state.FirstMissingElement = element;
    state.AcquisitionEntry = entry;
    state.AcquisitionSourceType = source;
  }
  return state;
}

}  // namespace skins
