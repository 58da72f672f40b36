/*
 * Turns two events of the street into progress in the book: a victim that was detected and a
 * vehicle that was entered. It works out which unit or item is meant and leaves the counting to
 * the provider. It keeps nothing from one event to the next, and hears them only between
 * AddListeners and RemoveListeners.
 */
#include "game/profile/collections/collections_handler.h"

#include "game/core/catalogues/unit_settings.h"
#include "game/core/start/provider_container.h"
#include "game/npc/roles/victim_roles.h"
#include "game/npc/units/i_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/profile/collections_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/victims/victims_handler.h"
#include "game/state/inventory/items.h"

namespace profile {

void CollectionsHandler::AddListeners() {
  _listening.Add(_victims.OnVictimDetectedEvent, [this](npc::IRoleVictim& victim) { OnVictim(victim); });
  _listening.Add(_player.OnPlayerVehicleEnter, [this](vehicles::IEnterableVehicle*) { OnVehicle(); });
}
void CollectionsHandler::RemoveListeners() { _listening.Clear(); }

void CollectionsHandler::OnVictim(const npc::IRoleVictim& victim) {
  const npc::IUnit* unit = victim.GetUnit();
  // Only victims whose last attacker relates to the player count. A unit without a template is
  // passed over, as progress is kept by template.
  if (unit && unit->Template() && _player.IsRelatesToPlayer(victim.GetLastAttacker()))
    _collections.IncreaseUnitProgression(*unit->Template());
}

void CollectionsHandler::OnVehicle() {
  // The vehicle in the event isn't used: the player's current vehicle data decides, and without it
  // or its settings nothing counts.
  const npc::UnitData* vehicle = _player.GetCurrentVehicleData();
  const core::UnitSettings* kind = vehicle ? vehicle->settings : nullptr;
  if (!kind) return;
  // The unit's own item goes first, and the chains are asked only when it has none: the second
  // unit of a chain then counts for the chain's second item.
  const state::ItemObject* item =
      kind->ItemObject ? kind->ItemObject : _collections.Catalogue().TryBridgeUnitToItem(*kind);
  if (item) _collections.IncreaseItemObjectProgression(*item, ProgressReasonVehicleEnter);
}

static const scene::SceneObject<CollectionsHandler> row("CollectionsHandler",
                                                        [](scene::GamePlayHandler& game) {
                                                          return std::make_unique<CollectionsHandler>(
                                                              *game.Find<scene::VictimsHandler>(),
                                                              *game.PlayerHandler,
                                                              *game.ProviderContainer->CollectionsProvider);
                                                        });

}  // namespace profile
