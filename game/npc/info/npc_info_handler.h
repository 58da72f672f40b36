#pragma once
// Gives a panel with nickname, flag and health to those who are to have one, from their spawn to their release.

#include <map>
#include <memory>

#include "engine/base/event.h"
#include "game/npc/info/npc_info_view.h"
#include "game/scene/objects/pool_handler.h"

namespace scene {
class IDamage;
}

namespace npc {

class HumanBotUnit;
struct NpcRemoteConfig;
template <class T>
class UnitManager;

// Keeps one panel in step with a health.
class NpcInfoPresenter : public engine::Tracked {
 public:
  NpcInfoPresenter(scene::PooledItem<NpcInfoView>& item, const NpcInfoData& data, scene::IDamage& damage);
  void Dispose();  // gives the panel back to its pool; delete it afterwards

 private:
  void OnResetHealth();
  void OnUpdateHealth();

  engine::Ref<scene::PooledItem<NpcInfoView>> _item;
  engine::Ref<scene::IDamage> _damage;
};

class NpcInfoHandler : public engine::Tracked {
 public:
  static constexpr float HumanBotOffset = 2.5f;  // m above his feet

  explicit NpcInfoHandler(NpcInfoProvider& provider) : _provider(provider) {}
  void Init(UnitManager<HumanBotUnit>& units, const NpcRemoteConfig& config,
            engine::Event<>& onConfigUpdated);
  void AddListeners();
  void RemoveListeners();

 private:
  bool IsNpcInfoVisible(const HumanBotUnit& unit) const;
  void OnUnitSpawned(HumanBotUnit& unit);
  std::unique_ptr<NpcInfoPresenter> CreatePresenter(HumanBotUnit& unit);
  void UnregisterUnit(HumanBotUnit& unit);
  void OnUnitReleaseLockStateChanged(HumanBotUnit& unit);
  void OnRemoteConfigUpdated();

  NpcInfoProvider& _provider;
  UnitManager<HumanBotUnit>* _units = nullptr;
  const NpcRemoteConfig* _config = nullptr;
  engine::Event<>* _onConfigUpdated = nullptr;
  scene::PoolHandler<NpcInfoView> _pool;
  std::map<int, std::unique_ptr<NpcInfoPresenter>> _unitsPresenters;  // by the unit's ID
};

}  // namespace npc
