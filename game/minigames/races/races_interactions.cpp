/*
 * Wraps the permission callbacks of both shops, the settings, the gifts and the phone, so that
 * they refuse while the gate is blocked and otherwise ask their former rule. The constructor puts
 * the guards in and Dispose takes them out; no destructor does it. CanEnter is independent of the
 * gate.
 */
#include "game/minigames/races/races_interactions.h"

#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/time_scale_provider.h"
#include "game/minigames/mini_game_machine.h"
#include "game/player/player_handler.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/shop/gifts/gifts_controller.h"
#include "game/ui/phone/smartphone_module.h"

namespace minigames {

RacesInteractions::RacesInteractions(const Links& links, RaceInteractionGate& gate)
    : _links(links),
      _guarded{&links.providers.UniteShopProvider->CanShow, &links.providers.ShopProvider->CanShow,
               &links.providers.SettingsProvider->CanShow, &links.gifts.CanShow, &links.phone.CanOpen} {
  // The old rule is copied into the guard before the assignment replaces it. An empty one counts
  // as permission.
  for (Permission* permission : _guarded) *permission = CallbackGuard{gate, *permission};
}

bool RacesInteractions::HasWindow() const {
  const core::ProviderContainer& providers = _links.providers;
  return providers.UniteShopProvider->HasScreen() || providers.ShopProvider->HasScreen() ||
         providers.SettingsProvider->HasScreen() || _links.gifts.IsScreenOpen();
}

bool RacesInteractions::CanEnter() const {
  return !HasWindow() && _links.player.IsExplorer() && !_links.player.IsPaused() &&
         !_links.providers.TimeScaleProvider->Paused() && _links.miniGames.CanStartRace();
}

void RacesInteractions::ClosePhone() {
  if (_links.phone.IsOpen()) _links.phone.Close();
}

void RacesInteractions::Dispose() {
  // The list is emptied first, so a second call does nothing. The former rule is copied out, as
  // the guard holding it dies in the assignment.
  for (Permission* permission : std::exchange(_guarded, {})) {
    // A rule that somebody else has put there since is his.
    if (auto* guard = permission->target<CallbackGuard>()) *permission = Permission(guard->previous);
  }
}

}  // namespace minigames
