/*
 * Leads the player to an egg and tells him what to do with it. PetEggHint follows the keeper as he
 * spawns and is released, hangs a sign on him, and opens a card when it is pressed; the egg chosen
 * then is remembered in _hintedEgg and marked on the map if he agrees. PetEggStealHint reads that
 * egg, the carrier and the map each frame to pick one line for the display.
 */
#include "game/adventures/pet_eggs/pet_egg_hint.h"

#include "engine/scene/node.h"
#include "game/adventures/pet_eggs/pet_egg_carrier.h"
#include "game/adventures/pet_eggs/pet_egg_steal_hint_view.h"
#include "game/adventures/pet_eggs/pet_egg_view.h"
#include "game/adventures/pet_eggs/pet_eggs_config.h"
#include "game/adventures/pet_eggs/pet_eggs_provider.h"
#include "game/core/screens/windows/talk_card.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/map/mini_map_module.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/ui/world/world_sign.h"

namespace adventures {

using core::Ln;
using core::WordIDs;
using engine::Vec3;
using npc::HumanBotUnit;

// --- the keeper ---

void PetEggHint::Starting() {
  _listening.Add(_links.npcManager.OnSpawnedEvent, this, &PetEggHint::OnNpcSpawned);
  _listening.Add(_links.npcManager.OnReleasedEvent, [this](HumanBotUnit& unit) {
    if (_npc == &unit) _npc.Clear();
  });
  _listening.Add(_links.provider.OnEggsChangedEvent, this, &PetEggHint::Refresh);
  // The keeper may have been spawned before the listening began, so those already there pass
  // through the same handler. Refresh comes after, because it may have to release the one just
  // found.
  for (HumanBotUnit* unit : _links.npcManager.Spawned()) OnNpcSpawned(*unit);
  Refresh();
}

void PetEggHint::OnNpcSpawned(HumanBotUnit& unit) {
  if (!_links.settings.npc || unit.Template() != _links.settings.npc) return;
  _npc = unit;
  // The old sign belongs to an earlier spawn of the keeper; without this there could be two.
  if (_marker) _marker->GetNode().Destroy();
  _marker = ui::WorldSign::Make(
      *unit.Model(), {.icon = "egg", .text = Ln::Get(WordIDs::steal_egg_hint_short), .isPressed = true});
  _marker->OnPressed.Add(this, &PetEggHint::ShowPopup);
}

void PetEggHint::Refresh() {
  // Two separate questions: with no next egg to hint at only the sign goes, while with no eggs
  // left at all the keeper and his group go too.
  _hasHint = _links.getNextEgg() != nullptr;
  bool hasEggsLeft = _links.provider.HasEggsLeft();
  if (_links.npcGroup && _links.npcGroup->IsActiveSelf() != hasEggsLeft)
    _links.npcGroup->SetActive(hasEggsLeft);
  if (!hasEggsLeft && _npc) _links.npcManager.Release(_npc.Get());
}

void PetEggHint::UpdateFrame() {
  bool isShown = _npc && !_npc->IsDead() && _hasHint;
  if (_marker && _marker->GetNode().IsActiveSelf() != isShown) _marker->GetNode().SetActive(isShown);
}

PetEggView* PetEggHint::HintedEgg() const {
  // The remembered egg counts only while it is active and free. It isn't forgotten here, so an egg
  // that becomes free again is hinted at again.
  return _hintedEgg && _hintedEgg->GetNode().IsActive() && _hintedEgg->IsFree() ? _hintedEgg.Get() : nullptr;
}

void PetEggHint::ShowPopup() {
  // Chosen anew at each press, and kept so that the card, the reports and the marker all speak of
  // the same egg.
  _hintedEgg = _links.getNextEgg();
  if (!_hintedEgg) return;
  core::TalkCard::Open({.portrait = "cast/egg_keeper",
                        .name = Ln::Get(WordIDs::steal_egg_hint_button),
                        .text = Ln::Get(WordIDs::steal_egg_hint_description),
                        .yes = Ln::Get(WordIDs::goal_show_way),
                        .no = {},
                        .onYes =
                            [self = engine::Ref(this)] {
                              // The card may be answered after this object is gone.
                              if (self) self->PointTheWay();
                            },
                        .holds = core::WindowNeeds{.player = state::PlayerPauseType::PetEggHint}});
  _links.report(PetEggStage::QuestOpened, _hintedEgg->Egg());
}

void PetEggHint::PointTheWay() {
  // The egg may have vanished while the card was open.
  if (!_hintedEgg) return;
  _links.report(PetEggStage::GpsClicked, _hintedEgg->Egg());
  _links.map.SetMarker(_hintedEgg->GetNode());
}

// --- the line on the display ---

void PetEggStealHint::UpdateFrame() {
  state::PlayerMachine& player = _links.playerMachine;
  bool isInStreet = _links.playerHandler.IsExplorer() && !player.ExplorationState.IsPause();
  // Message is asked only in the street and out of a pause, so a hint can't be cleared by it
  // elsewhere.
  WordIDs message = isInStreet ? Message() : core::kEmptyWord;
  message == core::kEmptyWord ? _links.view.Hide() : _links.view.Show(message);
}

WordIDs PetEggStealHint::Message() const {
  Vec3 player = _links.playerHandler.GetMovingTransform()->Position();
  // An egg in his hands goes before any hint: near the base he is told to place it, farther off to
  // bring it.
  if (_links.carrier.Held()) {
    bool isNear = Vec3::Distance(player, _links.base.Position()) <= _links.config.Hint.nearBaseDistance;
    return isNear ? WordIDs::steal_egg_hint_place : WordIDs::steal_egg_hint_bring;
  }
  const PetEggView* egg = _links.hint.HintedEgg();
  // The line depends on the map still leading to this egg; once the destination is another, it
  // disappears.
  if (!egg || !_links.map.IsGpsDestination(egg->GetNode().Position())) return core::kEmptyWord;
  if (Vec3::Distance(player, egg->GetNode().Position()) > _links.config.DiscoverDistance)
    return WordIDs::steal_egg_hint_short;
  // Within DiscoverDistance the hint has done its work. Clearing it keeps the line from coming
  // back when he walks away.
  _links.hint.ClearHint();  // he is there
  return core::kEmptyWord;
}

}  // namespace adventures
