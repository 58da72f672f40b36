#include "game/npc/info/npc_info_provider.h"

#include "engine/base/rng.h"
#include "engine/ui/pictures/sprite.h"
#include "game/core/assets/local_asset_reference_loader.h"
#include "game/core/base/any_of.h"
#include "game/core/text/strings.h"
#include "game/npc/proactive/npc_service_data.h"

namespace npc {

NpcInfoProvider::NpcInfoProvider(NpcInfoServiceData* data) : _data(*data) {}
NpcInfoProvider::~NpcInfoProvider() = default;

engine::Task<> NpcInfoProvider::Initialize() {
  engine::Ref<NpcInfoProvider> self = this;
  std::vector<core::SpriteReference> left = _data.countriesReferences;
  std::vector<engine::Task<engine::Sprite*>> loads;
  while (!left.empty() && loads.size() < MaxFlags) {
    auto drawn = left.begin() + engine::TheRandom().Range(0, int(left.size()));
    _countriesFlags.push_back(std::make_unique<core::LocalAssetReferenceLoader<engine::Sprite>>(*drawn));
    loads.push_back(_countriesFlags.back()->LoadAsync());
    left.erase(drawn);
  }
  for (auto& load : loads) co_await load;
  if (self) _flagsLoaded = true;
}

void NpcInfoProvider::Dispose() {
  _flagsLoaded = false;
  for (auto& loader : _countriesFlags) loader->Release();
  _countriesFlags.clear();
}

NpcInfoData NpcInfoProvider::GetNpcInfoData() const {
  NpcInfoData info;
  info.CountryIcon = _flagsLoaded && !_countriesFlags.empty()
                         ? core::AnyOf(_countriesFlags)->GetResource()
                         : engine::TheContent().Find<engine::Sprite>(_data.defaultFlag.Text());
  if (info.CountryIcon) info.CountryName = info.CountryIcon->Name();
  std::erase_if(info.CountryName, [](char c) { return !(c >= 'a' && c <= 'z') && !(c >= 'A' && c <= 'Z'); });
  info.CountryName = core::Strings::CapitalizeFirstLetter(info.CountryName);
  info.PlayerName = core::AnyOf(_data.names);
  return info;
}

}  // namespace npc
