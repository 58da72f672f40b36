#include "game/shop/rent/police/rent_spawn_provider.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/first_minutes.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/shop/rent/rent_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/features/garage/manual_spawner_manager_data.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace shop {

using services::AdvertsPlacements;

static float Now() { return engine::TheClock().Time(); }

RentSpawnProvider::RentSpawnProvider(core::ICoroutineHandler& coroutines, RentProvider& rent,
                                     const RentServiceData& data, state::PlayerMachine& playerMachine)
    : _rent(rent), _data(data), _playerMachine(playerMachine), _worker(&coroutines, data.worker) {}
RentSpawnProvider::~RentSpawnProvider() = default;

void RentSpawnProvider::Init(const Links& links) {
  _links = std::make_unique<Links>(links);
  _worker.SetProcessCallback([this] { return Tick(); });
}
void RentSpawnProvider::AddListeners() {
  _links->inventory.State.OnCreatedEvent.Add(this, &RentSpawnProvider::OnSlot);
  _links->inventory.State.OnLoadedEvent.Add(this, &RentSpawnProvider::OnSlot);
  _links->gameMachine.WantedState.OnLevelUpdated.Add(this, &RentSpawnProvider::OnLevelUpdated);
  _links->gameMachine.WantedState.OnExitStateEvent.Add(this, &RentSpawnProvider::OnWantedEnd);
}
void RentSpawnProvider::RemoveListeners() {
  _links->inventory.State.OnCreatedEvent.Remove(this, &RentSpawnProvider::OnSlot);
  _links->inventory.State.OnLoadedEvent.Remove(this, &RentSpawnProvider::OnSlot);
  _links->gameMachine.WantedState.OnLevelUpdated.Remove(this, &RentSpawnProvider::OnLevelUpdated);
  _links->gameMachine.WantedState.OnExitStateEvent.Remove(this, &RentSpawnProvider::OnWantedEnd);
}
void RentSpawnProvider::OnSlot(state::InventorySlot& slot) { OnItemAddedEvent(slot.Item); }

// --- what is offered ---

float RentSpawnProvider::Duration() const {
  return core::ConfigProvider::Config->RentConfig.spawnOfferDuration;
}
float RentSpawnProvider::Delay() const { return core::ConfigProvider::Config->RentConfig.spawnOfferDelay; }

std::vector<RentSpawnCollection> RentSpawnProvider::GetCollections() const {
  std::vector<RentSpawnCollection> collections;
  for (const RentSpawnRemoteCollection& remote : core::ConfigProvider::Config->RentConfig.spawnCollections) {
    RentSpawnCollection& collection = collections.emplace_back(RentSpawnCollection{remote.level, {}});
    for (const RentSpawnRemoteCollectionItem& entry : remote.items) {
      state::ItemObject* item = _links->inventory.Settings().GetById(entry.id);
      if (!item) return _data.spawnCollections;
      collection.items.push_back({item, entry.count, {}});
    }
  }
  return collections.empty() ? _data.spawnCollections : collections;
}

std::optional<RentSpawnCollectionItem> RentSpawnProvider::GetOfferItem(int level) const {
  if (level <= 0) return std::nullopt;
  const std::vector<RentSpawnCollection> collections = GetCollections();
  auto collection = std::ranges::find(collections, level, &RentSpawnCollection::level);
  if (collection == collections.end()) return std::nullopt;
  auto item =
      std::ranges::find_if(collection->items, [this](const Item& entry) { return CanUse(entry.item); });
  return item == collection->items.end() ? std::nullopt : std::optional(*item);
}

bool RentSpawnProvider::CanUse(const state::ItemObject* item) const {
  if (!item || _links->inventory.HasAnyItem(item)) return false;
  const core::UnitSettings* unit = GetVehicleUnitSettings(item);
  return !unit || (CanSpawnVehicle(unit) && !HasVehicleInRadius(unit));
}
core::UnitSettings* RentSpawnProvider::GetVehicleUnitSettings(const state::ItemObject* item) const {
  auto* thing = dynamic_cast<const state::NonConsumableObject*>(item);
  return thing && thing->nonConsumableType == state::NonConsumableType::Vehicle
             ? _links->mapper.GetUnitSettingsByItemObject(item)
             : nullptr;
}
bool RentSpawnProvider::HasVehicleInRadius(const core::UnitSettings* unit) const {
  const engine::Node* camera = _links->playerHandler.GetCameraTransform();
  return camera && std::ranges::any_of(_links->cars.Spawned(), [&](const npc::CarUnit* car) {
           return car->Template() == unit &&
                  engine::Vec3::Distance(car->Position(), camera->Position()) <= _data.spawnSearchRadius;
         });
}
bool RentSpawnProvider::CanSpawnVehicle(const core::UnitSettings* unit) const {
  return _links->spawner.CanSpawnVehicle(unit);
}
std::string RentSpawnProvider::GetOfferName(const Item& item) const {
  const core::UnitSettings* unit = GetVehicleUnitSettings(item.item);
  return unit ? unit->Key() : item.item->Key();
}
int RentSpawnProvider::GetHeal(const Item& item) const {
  return item.count * _links->playerHandler.GetHealthManager()->maxHealth / 100;
}

// --- when ---

void RentSpawnProvider::OnLevelUpdated(int level) {
  if (level == 0 || core::IsInFirstMinutes()) return;
  _levelsQueue.push_back(level);
  _worker.Start();
}
void RentSpawnProvider::OnWantedEnd() {
  _worker.Stop();
  _levelsQueue.clear();
  StopOffer();
  ClearOffers();
}

engine::Routine RentSpawnProvider::Tick() {
  Process();
  return {};
}
void RentSpawnProvider::Process() {
  if (_levelsQueue.empty()) return _worker.Stop();
  const int level = _levelsQueue.front();
  const float now = Now();
  // He may have picked up what is on offer.
  if (_lastOffer && _links->inventory.HasAnyItem(_lastOffer->item)) return StopOffer();
  if (!_lastOffer && !HasOffer(level)) return _levelsQueue.pop_front();
  if (level != _currentLevel) {
    _currentLevel = level;
    _receivedTime = now;
  } else if (_startTime <= _receivedTime) {
    if (now <= _receivedTime + Delay()) return;
    _startTime = now;
    StartOffer(_currentLevel);
  } else {
    const float left = std::max(Duration() - (now - _startTime), 0.0f);
    OnTimerChangedEvent(left);
    if (left > 0) return;
    StackOffer();
    StopOffer();
  }
}

void RentSpawnProvider::StartOffer(int level) {
  _lastOffer = GetOfferItem(level);
  OnTimerChangedEvent(Duration());
  OnOfferStartEvent(_lastOffer ? &*_lastOffer : nullptr);
}
void RentSpawnProvider::StopOffer() {
  if (!_levelsQueue.empty()) _levelsQueue.pop_front();
  OnOfferStopEvent();
  _lastOffer.reset();
  _currentLevel = 0;
}
void RentSpawnProvider::StackOffer() {
  if (_lastOffer) OnOfferStackEvent(*_lastOffer);
}

// --- taking it ---

void RentSpawnProvider::AcceptOfferWidget(const Item& item, OnAccepted onAccepted) {
  AcceptOffer(AdvertsPlacements::SpawnWidgetPlacement(GetOfferName(item)), item, std::move(onAccepted));
}
void RentSpawnProvider::AcceptOfferList(const Item& item, OnAccepted onAccepted) {
  AcceptOffer(AdvertsPlacements::SpawnListPlacement(GetOfferName(item)), item, std::move(onAccepted));
}
void RentSpawnProvider::AcceptOffer(const std::string& placement, const Item& item, OnAccepted onAccepted) {
  const core::UnitSettings* unit = GetVehicleUnitSettings(item.item);
  if (unit && !CanSpawnVehicle(unit)) return _links->events.FireFailNotify(_links->noRoom);
  _links->adverts.ShowRewarded(placement,
                               [self = engine::Ref(*this), item, onAccepted = std::move(onAccepted)] {
                                 if (!self) return;
                                 self->StopOffer();
                                 self->GiveOffer(item);
                                 if (onAccepted) onAccepted(item);
                               });
}

void RentSpawnProvider::GiveOffer(const Item& item) {
  auto* consumable = dynamic_cast<state::ConsumableObject*>(item.item);
  if (consumable && consumable->consumableType == state::ConsumableType::Health)
    return _links->playerHandler.Heal(GetHeal(item), core::EffectName::None);
  if (auto* weapon = dynamic_cast<state::WeaponObject*>(item.item)) {
    _rent.RentWeapon(*weapon, item.count, false);
  } else if (core::UnitSettings* unit = GetVehicleUnitSettings(item.item)) {
    SpawnVehicleAndEnter(unit, true);
  }
}

void RentSpawnProvider::SpawnVehicleAndEnter(core::UnitSettings* unit, bool rent,
                                             std::function<void()> onSpawned) {
  SpawnAndEnter(this, unit, rent, std::move(onSpawned)).Forget();
}
engine::Task<> RentSpawnProvider::SpawnAndEnter(engine::Ref<RentSpawnProvider> self, core::UnitSettings* unit,
                                                bool rent, std::function<void()> onSpawned) {
  engine::Task<npc::CarUnit*> coming =
      rent ? self->_rent.SendVehicle(unit) : self->_links->spawner.TrySpawnVehicle(unit);
  npc::CarUnit* car = co_await coming;
  if (!self || !car) co_return;
  if (self->_links->playerHandler.GetCurrentVehicle())
    self->_playerMachine.TryLeaveVehicle(state::VehicleExitReason::AutoTransfer);
  self->_playerMachine.TryEnterVehicle(car->EnterableVehicle());
  if (onSpawned) onSpawned();
}

static const scene::SceneObject<RentSpawnProvider> row(
    "RentSpawnProvider",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<RentSpawnProvider>(
          game, *game.RentProvider, *game.ProviderContainer->Data->rentServiceData, *game.PlayerMachine);
    },
    [](scene::GamePlayHandler& game, RentSpawnProvider& self) {
      self.Init({*game.Machine, *game.InventoryMachine, *game.ManualSpawnerController,
                 *game.ProviderContainer->InventoryMapperProvider, *game.PlayerHandler,
                 game.Find<npc::SpawnManager>()->Car, *game.ProviderContainer->AdvertsProvider,
                 *game.EventMachine, game.Data->manualSpawnerManagerData->messageErrorSpawnImpossible});
    });

}  // namespace shop
