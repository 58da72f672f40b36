/*
 * Carries out the entries of one button: cinematics, effects, healing, switches and weapons to
 * pick up. They reach the player, inventory and events through GamePlayHandler::Instance. Healing
 * and weapon entries switch their own node off when used, and the IsActive test at their start
 * then turns away a second press.
 */
#include "game/world/interactables/entries/simple_entries.h"

#include "engine/feedback/feedback.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/world/interactables/surroundings.h"

namespace world {

using scene::GamePlayHandler;

std::string TitledInteraction::GetButtonText() const { return core::Ln::Get(_title); }

void CinematicInteraction::Interact() {
  if (auto* game = GamePlayHandler::Instance) game->PlayerMachine->StartCinematic(_cinematic);
}

void EffectInteraction::Interact() {
  if (!IsActive()) return;
  PlayEffect(_effect, GetNode().Position());
  onUsed();
}

// Needs a GamePlayHandler; HealInteraction makes sure of one before it calls.
void HealPlayer(int health, engine::Vec3 place, core::EffectName effect) {
  GamePlayHandler& game = *GamePlayHandler::Instance;
  const int before = game.PlayerHandler->GetHealth();
  game.PlayerHandler->Heal(health, place, effect);
  // The message tells the real change, not the amount asked for: if health goes from 90 to 100 it
  // says 10, even for a heal of 30. Without a gain there is no message.
  if (const int gained = game.PlayerHandler->GetHealth() - before; gained > 0) {
    game.EventMachine->FireQuickMessageWithIcon(core::Ln::Get(core::WordIDs::food_restore, gained),
                                                core::SpriteReference{"atlases/icons", "heart"});
  }
}

void HealInteraction::Interact() {
  GamePlayHandler* game = GamePlayHandler::Instance;
  if (!game || !IsActive()) return;  // its menu may outlast it by a moment
  RequestGiftInterstitial("heal_interaction");
  HealPlayer(_health, GetNode().Position(), _effect);
  GetNode().SetActive(false);
}

// The state turns first, so a default of false makes the first press raise turnOnEvent.
void SwitcherEventInteraction::Interact() {
  _state = !_state;
  _state ? turnOnEvent() : turnOffEvent();
}

std::string WeaponInteraction::GetButtonText() const {
  return core::Ln::Get(_isLocked ? lockedText : interactText);
}

void WeaponInteraction::Interact() {
  if (_isLocked) {
    if (lockedFeedback) lockedFeedback->PlayFeedbacks();
    return;
  }
  GamePlayHandler* game = GamePlayHandler::Instance;
  if (!game || !IsActive()) return;
  GetNode().SetActive(false);
  state::InventoryMachine& inventory = *game->InventoryMachine;
  state::ItemObject* ammunition = _weapon.ammunitionType;
  // Asked before AddItem, since afterwards the new weapon would count as owned already; the last
  // line needs the answer too. Only a new weapon brings ammunition, so its owner gets none from
  // another.
  bool isNew = !inventory.HasPersistentItem(&_weapon);
  if (isNew) {
    inventory.AddItem(&_weapon, 1);
    if (ammunition) inventory.AddItem(ammunition, ammoCount);
    game->SaveMachine->InventoryStorage->Flush();
  }
  inventory.ShowItem(&_weapon);
  game->EventMachine->FireZoneWeaponPicked(&_weapon, 1);
  if (isNew && ammunition && ammoCount >= 1) game->EventMachine->FireZoneWeaponPicked(ammunition, ammoCount);
}

}  // namespace world
