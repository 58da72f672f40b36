#include "game/pets/upgrades/progression_handler.h"

#include <algorithm>

#include "game/core/assets/play_sound.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/start/provider_container.h"
#include "game/map/mini_map_module.h"
#include "game/npc/units/car_unit.h"
#include "game/pets/upgrades/preview.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/scene/objects/scene_object.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/world/interactables/entries/feature_entries.h"
#include "game/world/interactables/entries/job_entries.h"

namespace pets {

using core::ProgressionTypes;
using Self = ProgressionHandler;

ProgressionBindings ProgressionBindings::Find() {
  ProgressionBindings found;
  for (auto* entry : scene::GameObjects::GetSceneObjects<world::ProgressionEntryInteraction>()) {
    engine::Node* platform = entry->GetNode().Find("Platform");
    if (entry->Type() == ProgressionTypes::Robot) found.RobotConstructor = platform;
    if (entry->Type() == ProgressionTypes::Vehicle) found.VehicleConstructor = platform;
  }
  for (auto* board : scene::GameObjects::GetSceneObjects<world::VacanciesInteraction>())
    found.Vacancies.emplace_back(board);
  return found;
}

Self::ProgressionHandler(ProgressionProvider& provider) : _provider(provider) {}
Self::~ProgressionHandler() = default;

void Self::Init(const ProgressionBindings& bindings, state::InventoryMapperProvider& mapper,
                vehicles::ManualSpawnerController& spawner, map::MiniMapModule& map,
                state::CountersProvider& counters) {
  _mapper = &mapper;
  _spawner = &spawner;
  _map = &map;
  _previews[ProgressionTypes::Robot] = std::make_unique<Preview>(bindings.RobotConstructor, 0);
  _previews[ProgressionTypes::Vehicle] = std::make_unique<Preview>(bindings.VehicleConstructor, 0);
  _tokens.Init(_provider.GetInventoryMachine().Settings(), _provider, counters);
}

void Self::AddListeners() {
  _listening.Add(_provider.OnProgressionUpdatedEvent, this, &Self::OnProgressionUpdated);
}

void Self::Dispose() {
  _previews.clear();
  _tokens.Dispose();
}

void Self::Starting() { ShowAll(this).Forget(); }

engine::Task<> Self::ShowAll(engine::Ref<ProgressionHandler> self) {
  for (ProgressionTypes type : {ProgressionTypes::Robot, ProgressionTypes::Vehicle}) {
    if (!self || !self->_previews.contains(type)) co_return;
    if (!self->_provider.GetProgressionData(type)) continue;
    const VariantEntry entry = self->_provider.GetCurrentVariant(type);
    co_await self->_previews[type]->Update(entry.StepUnlocked, entry.GetCurrentStep(), false, false);
  }
}

void Self::OnProgressionUpdated(const VariantEntry& entry) {
  const StepData step = entry.GetCurrentStep();
  if (auto preview = _previews.find(entry.Type); preview != _previews.end()) {
    if (engine::Node* built = preview->second->GetInstance())
      core::PlaySoundAt("sounds/constructor arm", built->Position());
    preview->second->Update(entry.StepUnlocked, step, false, false).Forget();
  }
  if (!step.UnlockedItemObject) return;
  core::UnitSettings* unit = _mapper->GetUnitSettingsByItemObject(step.UnlockedItemObject);
  using enum core::UnitCategory;
  const auto kinds = {Car, Motorcycle, OtherGroundVehicle, Robot};
  if (unit && std::ranges::find(kinds, unit->unitCategory) != kinds.end()) Bring(this, unit).Forget();
}

engine::Task<> Self::Bring(engine::Ref<ProgressionHandler> self, core::UnitSettings* unit) {
  engine::Task<npc::CarUnit*> spawning = self->_spawner->TrySpawnVehicle(unit);
  npc::CarUnit* vehicle = co_await spawning;
  if (self && vehicle) self->_map->SetMarker(vehicle->Position());
}

static const scene::SceneObject<ProgressionHandler> row(
    "ProgressionHandler",
    [](scene::GamePlayHandler& game) -> std::unique_ptr<ProgressionHandler> {
      if (!game.MiniMapModule) return nullptr;
      return std::make_unique<ProgressionHandler>(*game.ProviderContainer->ProgressionProvider);
    },
    [](scene::GamePlayHandler& game, ProgressionHandler& self) {
      self.Init(ProgressionBindings::Find(), *game.ProviderContainer->InventoryMapperProvider,
                *game.Find<vehicles::ManualSpawnerController>(), *game.MiniMapModule,
                *game.ProviderContainer->CountersProvider);
    },
    &scene::GamePlayHandler::ProgressionHandler);

}  // namespace pets
