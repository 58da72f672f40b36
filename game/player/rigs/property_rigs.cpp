// The two scenes of a property only hand themselves to the player's machine.

#include "game/player/rigs/property_present_rig.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/state/modes/property_overview_rig.h"

void player::PropertyPresentRig::Present() {
  if (auto* game = scene::GamePlayHandler::Instance) game->PlayerMachine->StartPresentProperty(this);
}

void state::PropertyOverviewRig::Overview() {
  if (auto* game = scene::GamePlayHandler::Instance) game->PlayerMachine->StartOverviewProperty(this);
}
