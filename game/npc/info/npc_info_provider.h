#pragma once
// Makes up the nickname and the flag that somebody wears over his head.

#include <memory>
#include <string>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/object.h"

namespace engine {
class Sprite;
}
namespace core {
template <class T>
class LocalAssetReferenceLoader;
}

namespace npc {

class NpcInfoServiceData;

struct NpcInfoData {
  std::string PlayerName, CountryName;
  const engine::Sprite* CountryIcon = nullptr;
};

class NpcInfoProvider : public engine::Tracked {
 public:
  static constexpr size_t MaxFlags = 10;  // in one run

  explicit NpcInfoProvider(NpcInfoServiceData* data);
  ~NpcInfoProvider();
  // Loads some flags, drawn at random. Until it is done everybody has the default one.
  engine::Task<> Initialize();
  void Dispose();

  NpcInfoData GetNpcInfoData() const;
  const NpcInfoServiceData& GetData() const { return _data; }

 private:
  const NpcInfoServiceData& _data;
  std::vector<std::unique_ptr<core::LocalAssetReferenceLoader<engine::Sprite>>> _countriesFlags;
  bool _flagsLoaded = false;
};

}  // namespace npc
