#include "game/world/interactables/entries/fast_travel_interaction.h"

#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"

namespace world {

using scene::GamePlayHandler;

void FastTravelInteraction::OnCreated() {
  if (!GamePlayHandler::Instance) return;
  GamePlayHandler::Instance->PlayerHandler->OnPlayerTeleportedEvent.Add(this, [this](engine::Vec3 position) {
    if (IsDestination(position)) SetEnabled(true);
  });
}

void FastTravelInteraction::SetFastTravelDestination(engine::Vec3 position, const engine::Quat& rotation,
                                                     std::string placement) {
  if (IsDestination(position)) return;
  _position = position;
  _rotation = rotation;
  _placement = std::move(placement);
  SetEnabled(true);
}

void FastTravelInteraction::SetVisible(bool visible) {
  if (!IsEnabled() || GetNode().IsActiveSelf() == visible) return;
  GetNode().SetActive(visible);
  if (visible && GamePlayHandler::Instance)
    GamePlayHandler::Instance->EventMachine->FirePlayerFastTravelVisible(_placement);
}

bool FastTravelInteraction::IsVisible() const { return GetNode().IsActiveSelf() && IsEnabled(); }

std::string FastTravelInteraction::GetTitle() const {
  return core::Ln::Get(core::WordIDs::fast_travel_title);
}
std::string FastTravelInteraction::GetText() const { return core::Ln::Get(core::WordIDs::fast_travel_text); }

void FastTravelInteraction::Interact() {
  if (auto* game = GamePlayHandler::Instance)
    game->EventMachine->FirePlayerFastTravel(_position, _rotation, _placement);
  GetNode().SetActive(false);
  SetEnabled(false);
}

}  // namespace world
