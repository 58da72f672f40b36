#include "game/map/navigation/free_vehicles.h"

#include <algorithm>

#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/groups/city_groups.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/vehicles/features/garage/vehicle_promo_view.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/world/city/city.h"
#include "game/world/interactables/entries/job_entries.h"

namespace map {
namespace {

using engine::Vec3;
using npc::SpawnerKind;
using scene::GamePlayHandler;

bool IsPlainCar(const core::UnitSettings* unit) {
  return unit && core::UnitCategoryExtensions::IsCarGroup(unit->UnitCategory()) &&
         unit->UnitType() == core::UnitType::Civilian && !unit->IsSpecializedVehicle();
}

// A parked one is switched off while nobody is near it.
bool IsFree(const npc::CarUnit& car) {
  vehicles::IEnterableVehicle* seats = car.EnterableVehicle();
  if (!seats || car.IsDead()) return false;
  return !car.Transform()->IsActive() || (seats->CanEnter() && !seats->HasDriver());
}

// Somebody will stand there as soon as he comes near.
bool IsKeptForCars(const npc::IGroup& group) {
  const std::optional<npc::DynamicGroupSettings> rules = group.GetSettings();
  if (!rules) {
    const std::vector<npc::UnitData*> spots = group.GetUnits();
    return std::ranges::any_of(spots, [](npc::UnitData* spot) { return IsPlainCar(spot->Settings()); });
  }
  return rules->MaxCount > 0 && rules->SpawnChance >= 1 && !rules->Variants.empty() &&
         std::ranges::all_of(rules->Variants, IsPlainCar);
}

// The groups that will fill as soon as he comes near. What he is near to stands there already, or has been driven away.
template <class Fits>
void AddSleeping(SpawnerKind kind, Fits fits, std::vector<SoughtTargets::Place>& places) {
  constexpr float kAppear = 130;  // metres
  const GamePlayHandler& game = *GamePlayHandler::Instance;
  const Vec3 player = game.PlayerHandler->GetMovingTransform()->Position();
  for (const auto& node : game.Bindings<npc::CityGroups>().Container(kind).Children()) {
    const auto* group = node->GetComponent<npc::IGroup>();
    if (group && group->IsGroupActive() && Vec3::Distance(player, node->Position()) > kAppear && fits(*group))
      places.push_back({node->Position()});
  }
}

}  // namespace

std::vector<SoughtTargets::Place> FindFreeCars() {
  std::vector<SoughtTargets::Place> places;
  for (npc::CarUnit* car : GamePlayHandler::Instance->Find<npc::SpawnManager>()->Car.Spawned()) {
    if (IsPlainCar(car->Template()) && IsFree(*car)) places.push_back({car->Position(), car->Transform()});
  }
  for (SpawnerKind kind : {SpawnerKind::Vehicles, SpawnerKind::Garages})
    AddSleeping(kind, &IsKeptForCars, places);
  return places;
}

std::vector<SoughtTargets::Place> FindJobVehicles(core::MiniGameType job, const world::City& city) {
  constexpr float kInSight = 60;  // metres; who is nearer sees whether any are left
  using world::MiniGameInteraction;
  std::vector<SoughtTargets::Place> places;
  for (engine::Node* vehicle : MiniGameInteraction::FreeVehiclesFor(job))
    places.push_back({vehicle->Position(), vehicle});
  const Vec3 player = GamePlayHandler::Instance->PlayerHandler->GetMovingTransform()->Position();
  for (const world::Place* rank : city.FindAll(world::PlaceKind::ParkedVehicles)) {
    if (rank->what == MiniGameInteraction::VehicleOf(job) &&
        Vec3::Distance(player, rank->position) > kInSight)
      places.push_back({rank->position});
  }
  return places;
}

std::vector<SoughtTargets::Place> FindVehiclesOnOffer() {
  const GamePlayHandler& game = *GamePlayHandler::Instance;
  std::vector<SoughtTargets::Place> places;
  for (npc::CarUnit* car : game.Find<npc::SpawnManager>()->Car.Spawned()) {
    const auto* offer = car->Transform()->GetComponent<vehicles::VehiclePromoView>();
    if (offer && offer->IsPromo()) places.push_back({car->Position(), car->Transform()});
  }
  auto willOffer = [&](const npc::IGroup& group) {
    const std::vector<npc::UnitData*> spots = group.GetUnits();
    return vehicles::IsPromoSpot(group.GetName()) && std::ranges::any_of(spots, [&](npc::UnitData* spot) {
             state::ItemObject* item = spot->Settings()->ItemObject;
             return item && !game.InventoryMachine->HasAnyItem(item);
           });
  };
  AddSleeping(SpawnerKind::Vehicles, willOffer, places);
  return places;
}

}  // namespace map
