/*
 * Decides with which vehicles the player may race by joining three sources: the items in his
 * inventory, the mapper between items and vehicle models, and the participants config with its
 * raceable and borrowable vehicles. Check judges one model and gives the first reason against it,
 * GetAvailable gathers all that pass, and GetPreferred picks from such a list the one to show
 * first.
 */
#include "game/minigames/races/race_vehicles.h"

#include "game/core/catalogues/catalogues.h"
#include "game/minigames/races/ai/races_participants_config.h"
#include "game/minigames/races/races_settings.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"

namespace minigames {

using core::UnitSettings;
using Availability = RaceVehicleAvailability;

namespace {

bool IsKnown(RacingMeetingTransport transport) {
  return transport == RacingMeetingTransport::Cars || transport == RacingMeetingTransport::Air;
}

}  // namespace

Availability RaceVehicles::Check(const UnitSettings* model, RacingMeetingTransport transport) const {
  if (!IsKnown(transport)) return Availability::UnsupportedTransport;
  if (!RacingMeetingTransportExtensions::Supports(transport, model)) return Availability::Unavailable;
  // A default car need not be owned, but like the others it needs an item in the inventory
  // mapping.
  if (!GetItem(model) || !(IsOwned(model) || IsDefaultCar(model))) return Availability::NotOwned;
  return CanRace(model) ? Availability::Available : Availability::Unavailable;
}

RaceVehicles::Choice RaceVehicles::GetAvailable(RacingMeetingTransport transport) const {
  if (!IsKnown(transport)) return {{}, Availability::UnsupportedTransport};
  Choice choice;
  auto add = [&](UnitSettings* model) {
    // A default car that he also owns is listed once, in its place among his own.
    if (std::ranges::count(choice.models, model) == 0) choice.models.push_back(model);
  };
  for (const state::ItemObject* item : _inventory.Settings().allItems) {
    if (!IsOwnedVehicle(item)) continue;
    UnitSettings* model = _mapper.GetUnitSettingsByItemObject(item);
    // An owned item without a model gets past this line on purpose of the null test; CanRace then
    // turns it down, and it counts as unavailable, not as missing.
    if (model && !RacingMeetingTransportExtensions::Supports(transport, model)) continue;
    if (CanRace(model)) {
      add(model);
    } else {
      // Tells "you own one, but it cannot race" from the initial NotOwned. One usable vehicle
      // overrides both below.
      choice.availability = Availability::Unavailable;
    }
  }
  for (UnitSettings* model : _config.DefaultCars) {
    // Only cars are lent, so for aircraft he depends on his own.
    if (transport == RacingMeetingTransport::Cars && IsAvailable(model, transport)) add(model);
  }
  if (!choice.models.empty()) choice.availability = Availability::Available;
  return choice;
}

UnitSettings* RaceVehicles::GetPreferred(const Models& models, const UnitSettings* arrival, int lastId) {
  auto found = std::ranges::find(models, arrival);
  // Reads the id through each pointer, so the list must hold no nulls; GetAvailable adds none.
  if (found == models.end()) found = std::ranges::find(models, lastId, &UnitSettings::id);
  if (found == models.end()) found = models.begin();
  // For an empty list found is the end and must not be dereferenced.
  return models.empty() ? nullptr : *found;
}

state::ItemObject* RaceVehicles::GetItem(const UnitSettings* model) const {
  return model ? _mapper.GetItemObjectByUnitSettings(model) : nullptr;
}

bool RaceVehicles::IsDefaultCar(const UnitSettings* model) const {
  return model && model->IsAutomobile() && std::ranges::count(_config.DefaultCars, model) > 0;
}

bool RaceVehicles::HasVehicleTemplate(const UnitSettings& model) {
  return model.Template().IsValid() || model.TemplateRef().IsValid();
}

bool RaceVehicles::IsOwnedVehicle(const state::ItemObject* item) const {
  auto* owned = dynamic_cast<const state::NonConsumableObject*>(item);
  // The cast of a null item gives null, so IsOwned may pass on what GetItem did not find.
  return owned && owned->nonConsumableType == state::NonConsumableType::Vehicle &&
         _inventory.HasPersistentItem(item);
}

bool RaceVehicles::CanRace(const UnitSettings* model) const {
  return model && std::ranges::count(_config.AllVehicles->list, model) > 0 && HasVehicleTemplate(*model);
}

}  // namespace minigames
