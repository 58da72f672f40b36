#pragma once
// Help against the police: each new star brings an offer of a vehicle, a weapon or health for an advert. One that he
// lets pass waits in a list until he has shaken them off.

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/core/time/worker.h"
#include "game/shop/rent/rent_service_data.h"

namespace npc {
class CarUnit;
template <class T>
class UnitManager;
}  // namespace npc
namespace player {
class PlayerHandler;
}
namespace vehicles {
class ManualSpawnerController;
}

namespace shop {

class RentProvider;

class RentSpawnProvider : public engine::Tracked {
 public:
  using Item = RentSpawnCollectionItem;
  using OnAccepted = std::function<void(const Item&)>;
  struct Links {
    state::GameMachine& gameMachine;
    state::InventoryMachine& inventory;
    vehicles::ManualSpawnerController& spawner;
    state::InventoryMapperProvider& mapper;
    player::PlayerHandler& playerHandler;
    npc::UnitManager<npc::CarUnit>& cars;
    services::AdvertsProvider& adverts;
    state::EventMachine& events;
    core::WordIDs noRoom;  // what he is told when there is no place for a vehicle
  };

  RentSpawnProvider(core::ICoroutineHandler& coroutines, RentProvider& rent, const RentServiceData& data,
                    state::PlayerMachine& playerMachine);
  ~RentSpawnProvider();
  void Init(const Links& links);
  void AddListeners();
  void RemoveListeners();

  engine::Event<const Item*> OnOfferStartEvent;  // may be null
  engine::Event<const Item&> OnOfferStackEvent;  // he has let it pass
  engine::Event<> OnOffersClearEvent;
  engine::Event<state::ItemObject*> OnItemAddedEvent;  // he holds it now
  engine::Event<> OnOfferStopEvent;
  engine::Event<float> OnTimerChangedEvent;  // seconds left

  std::vector<RentSpawnCollection> GetCollections() const;
  std::optional<Item> GetOfferItem(int level) const;
  bool HasOffer(int level) const { return GetOfferItem(level).has_value(); }
  bool CanUse(const state::ItemObject* item) const;
  core::UnitSettings* GetVehicleUnitSettings(const state::ItemObject* item) const;  // null: it is no vehicle
  bool HasVehicleInRadius(const core::UnitSettings* unit) const;
  bool CanSpawnVehicle(const core::UnitSettings* unit) const;
  std::string GetOfferName(const Item& item) const;
  int GetHeal(const Item& item) const;  // hit points

  void StartOffer(int level);
  void StopOffer();
  void StackOffer();
  void ClearOffers() { OnOffersClearEvent(); }
  // For an advert. Without room for a vehicle he is told before he watches it.
  void AcceptOfferWidget(const Item& item, OnAccepted onAccepted = {});
  void AcceptOfferList(const Item& item, OnAccepted onAccepted = {});
  void GiveOffer(const Item& item);
  void SpawnVehicleAndEnter(core::UnitSettings* unit, bool rent, std::function<void()> onSpawned = {});

 private:
  static engine::Task<> SpawnAndEnter(engine::Ref<RentSpawnProvider> self, core::UnitSettings* unit,
                                      bool rent, std::function<void()> onSpawned);
  void AcceptOffer(const std::string& placement, const Item& item, OnAccepted onAccepted);
  void OnLevelUpdated(int level);
  void OnWantedEnd();
  void OnSlot(state::InventorySlot& slot);
  engine::Routine Tick();
  void Process();
  float Duration() const;
  float Delay() const;

  RentProvider& _rent;
  const RentServiceData& _data;
  state::PlayerMachine& _playerMachine;
  core::Worker _worker;
  std::unique_ptr<Links> _links;
  std::deque<int> _levelsQueue;
  int _currentLevel = 0;
  std::optional<Item> _lastOffer;
  float _startTime = 0, _receivedTime = 0;
};

}  // namespace shop
