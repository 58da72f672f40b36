/*
 * Answers which vehicles may enter a race and, if none may, why. A caller asks GetAvailable for
 * the whole choice or Check for a single model, and GetPreferred then suggests one of the list.
 * The class keeps no results: each question is answered from the inventory, mapper and config as
 * they are at that moment.
 */
#pragma once
// With which vehicles the player may race.

#include <span>
#include <vector>

#include "game/core/base/forward.h"
#include "game/minigames/races/racing_meeting_transport.h"

namespace minigames {

class RacesParticipantsConfig;

ENGINE_ENUM(RaceVehicleAvailability, Available, NotOwned, Unavailable, UnsupportedTransport);

class RaceVehicles {
 public:
  using Models = std::vector<core::UnitSettings*>;
  struct Choice {
    Models models;  // his own first, then those that everybody may borrow
    // Available whenever models has an entry; otherwise the reason why it is empty.
    RaceVehicleAvailability availability = RaceVehicleAvailability::NotOwned;
  };

  RaceVehicles(const state::InventoryMachine& inventory, const state::InventoryMapperProvider& mapper,
               const RacesParticipantsConfig& config)
      : _inventory(inventory), _mapper(mapper), _config(config) {}

  RaceVehicleAvailability Check(const core::UnitSettings* model, RacingMeetingTransport transport) const;
  // For callers that do not need the reason.
  bool IsAvailable(const core::UnitSettings* model, RacingMeetingTransport transport) const {
    return Check(model, transport) == RaceVehicleAvailability::Available;
  }
  Choice GetAvailable(RacingMeetingTransport transport) const;
  // The one that he came in, else the one that he last raced, else the first.
  static core::UnitSettings* GetPreferred(const Models& models, const core::UnitSettings* arrival,
                                          int lastId);

  state::ItemObject* GetItem(const core::UnitSettings* model) const;
  // An item that the mapper does not find counts as not owned.
  bool IsOwned(const core::UnitSettings* model) const { return IsOwnedVehicle(GetItem(model)); }
  bool IsDefaultCar(const core::UnitSettings* model) const;
  static bool HasVehicleTemplate(const core::UnitSettings& model);

 private:
  bool IsOwnedVehicle(const state::ItemObject* item) const;
  bool CanRace(const core::UnitSettings* model) const;

  // Held by reference, so all three must outlive this object.
  const state::InventoryMachine& _inventory;
  const state::InventoryMapperProvider& _mapper;
  const RacesParticipantsConfig& _config;
};

}  // namespace minigames
