#include "game/wanted/zones/zones_handler.h"

#include "game/core/assets/instantiate.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/time_scale_provider.h"
#include "game/map/mini_map_module.h"
#include "game/npc/proactive/npc_proactive_handler.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/wanted/zones/jet/zone_jet_chase.h"
#include "game/wanted/zones/zones_pay_wall.h"
#include "game/wanted/zones/zones_settings.h"
#include "game/world/interactables/pickups/interactive_weapon_temp_pickup.h"
#include "game/world/interactables/pickups/weapon_pickups.h"

namespace wanted {

ZonesHandler::ZonesHandler(const ZonesBindings& bindings, const ZonesSettings& settings)
    : _gpsMap(bindings.Map), _settings(settings) {}

ZonesHandler::~ZonesHandler() = default;

void ZonesHandler::Init(Links links) {
  _links = std::make_unique<Links>(std::move(links));
  const ZoneWorld& world = _links->world;
  _jetChase = std::make_unique<ZoneJetChase>(_settings.Jet, _links->cars, world.damage, _links->timeScale,
                                             world.player);

  const std::vector<ZoneView*> views = _gpsMap->GetNode().GetBelow<ZoneView>();
  for (ZoneType type : {ZoneType::MilitaryBase, ZoneType::Airport}) {
    auto found = std::ranges::find(views, type, &ZoneView::Type);
    if (found == views.end()) continue;
    ZoneView& view = **found;
    engine::Node& payWalls = *view.untilOwned.emplace_back(engine::Node::Create("PayWalls", &view.GetNode()));
    ZonesPayWallSpawner(_settings.PayWallsSettings).SpawnVehiclesPayWalls(view.MapVehicles, payWalls);
    _zoneModels.push_back(std::make_unique<ZoneModel>(view, _settings, world));
  }
  LockZoneItems();
}

void ZonesHandler::AddListeners() {
  for (const auto& zone : _zoneModels) {
    zone->AddListeners();
    zone->OnVehicleStolen.Add(_jetChase.get(), &ZoneJetChase::Add);
    zone->OnPurchased.Add(_jetChase.get(), &ZoneJetChase::CallOff);
    zone->OnPurchased.Add(this, &ZonesHandler::UnlockZoneItems);
    zone->OnStepEvent.Add(this, &ZonesHandler::Relay);
  }
  _jetChase->OnStepEvent.Add(this, &ZonesHandler::Relay);
  _links->game.RegisterUpdater(*this);
  _links->timeScale.OnPlayEvent.Add(_jetChase.get(), &ZoneJetChase::OnResumed);
  _links->events.OnShopNavigationButtonClicked.Add(this, &ZonesHandler::OnShopNavigation);
}

void ZonesHandler::RemoveListeners() {
  if (!_links) return;
  for (const auto& zone : _zoneModels) {
    zone->RemoveListeners();
    zone->OnVehicleStolen.Remove(_jetChase.get(), &ZoneJetChase::Add);
    zone->OnPurchased.Remove(_jetChase.get(), &ZoneJetChase::CallOff);
    zone->OnPurchased.Remove(this, &ZonesHandler::UnlockZoneItems);
    zone->OnStepEvent.Remove(this, &ZonesHandler::Relay);
  }
  _jetChase->OnStepEvent.Remove(this, &ZonesHandler::Relay);
  _links->game.UnregisterUpdater(*this);
  _links->timeScale.OnPlayEvent.Remove(_jetChase.get(), &ZoneJetChase::OnResumed);
  _links->events.OnShopNavigationButtonClicked.Remove(this, &ZonesHandler::OnShopNavigation);
  _jetChase->Dispose();
}

void ZonesHandler::UpdateFrame() {
  for (const auto& zone : _zoneModels) zone->UpdateFrame();
  _jetChase->UpdateFrame(engine::TheClock().DeltaTime());
}

bool ZonesHandler::IsVehicleLocked(const core::UnitSettings* vehicle) const {
  return std::ranges::any_of(_zoneModels, [&](const auto& zone) { return zone->IsVehicleLocked(vehicle); });
}

const ZoneModel* ZonesHandler::Find(ZoneType type) const {
  auto found = std::ranges::find(_zoneModels, type, &ZoneModel::Type);
  return found == _zoneModels.end() ? nullptr : found->get();
}

// --- weapons under lock ---

void ZonesHandler::LockZoneItems() {
  for (auto* stand : scene::GameObjects::GetSceneObjects<world::InteractiveWeaponTempPickup>()) {
    auto unlock = [stand = engine::Ref(stand)] {
      if (stand) stand->SetLocked(false);
    };
    if (TryClaim(stand->GetNode(), stand->ItemPosition(), unlock)) stand->SetLocked(true);
  }
  for (auto* display : scene::GameObjects::GetSceneObjects<world::InteractiveWeaponPreview>()) {
    engine::Node& node = display->GetNode();
    const engine::Node* holder = node.FindBelow("ItemHolder");
    TryClaim(node, holder ? holder->Position() : node.Position() + engine::Vec3::Up(), nullptr);
  }
}

bool ZonesHandler::TryClaim(engine::Node& item, engine::Vec3 markerPosition, std::function<void()> unlock) {
  auto keeps = [&](const auto& zone) { return !zone->IsOwned() && zone->Contains(item.Position()); };
  auto zone = std::ranges::find_if(_zoneModels, keeps);
  if (zone == _zoneModels.end()) return false;
  LockedItem& locked = _lockedItems[zone->get()].emplace_back(LockedItem{std::move(unlock), {}});
  if (_settings.ItemLock.IsValid()) {
    locked.marker = core::Instantiate(scene::ObjectPool::TemplateOf(_settings.ItemLock.key),
                                      {.parent = &item, .pose = {markerPosition, {}}, .inWorldSpace = true});
  }
  return true;
}

void ZonesHandler::UnlockZoneItems(ZoneModel& zone) {
  for (const LockedItem& item : std::exchange(_lockedItems[&zone], {})) {
    if (item.marker) item.marker->Destroy();
    if (item.unlock) item.unlock();
  }
}

void ZonesHandler::OnShopNavigation(state::ItemObject* item) {
  auto entry = std::ranges::find(_gpsMap->PositionsMap, item, &ZonesGpsMap::ZoneData::zoneObject);
  if (entry == _gpsMap->PositionsMap.end()) return;
  _links->map.SetMarker(*entry->destination);
  _links->events.FireShopClose();
}

static const scene::SceneObject<ZonesHandler> row(
    "ZonesHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<ZonesHandler>(game.Bindings<ZonesBindings>(),
                                            *game.ProviderContainer->Data->ZonesSettings());
    },
    [](scene::GamePlayHandler& game, ZonesHandler& self) {
      core::ProviderContainer& services = *game.ProviderContainer;
      npc::SpawnManager& pools = *game.Find<npc::SpawnManager>();
      auto getBots = [&game] {
        ZoneSoldiers::Bots bots;
        for (const npc::Proactive* one : game.NpcProactiveHandler->Units()) {
          if (one->IsAvailable() && one->IsAlive()) bots.push_back(one->GetTransform());
        }
        return bots;
      };
      const ZoneWorld world{game,
                            *game.PlayerHandler,
                            *game.DamageHandler,
                            *game.InventoryMachine->Settings().inventory,
                            *services.InventoryMapperProvider,
                            pools.Npc,
                            getBots};
      self.Init(
          {game, world, pools.Car, *game.EventMachine, *game.MiniMapModule, *services.TimeScaleProvider});
    });

}  // namespace wanted
