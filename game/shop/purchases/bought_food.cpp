#include "game/shop/purchases/bought_food.h"

#include "game/core/base/enums.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/player_record/player_provider.h"

namespace shop {

BoughtFood::BoughtFood(state::EventMachine& events, state::PlayerProvider& player) : _player(player) {
  events.OnHealthPurchased.Add(this, &BoughtFood::Eat);
}

void BoughtFood::Eat(int hitPoints) {
  auto* game = scene::GamePlayHandler::Instance;
  if (game && game->PlayerHandler) return game->PlayerHandler->Heal(hitPoints, core::EffectName::ActionEat);
  _player.SetHealth(_player.GetHealth() + hitPoints);  // what is too much goes when he wakes up
}

}  // namespace shop
