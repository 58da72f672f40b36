#include "game/adventures/guide/adventure_guide.h"

#include "engine/scene/node.h"
#include "game/adventures/adventure_handler.h"
#include "game/adventures/adventures_config.h"
#include "game/core/screens/windows/talk_card.h"
#include "game/core/text/ln.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/state/modes/player_states.h"
#include "game/ui/world/world_sign.h"

namespace adventures {

namespace {

// "atlases/cast#morel" is the look's "cast/morel".
std::string NameOf(const core::SpriteReference& sprite) {
  return sprite.IsValid() ? sprite.key.substr(sprite.key.find('/') + 1) + '/' + sprite.part : std::string();
}

}  // namespace

using core::Ln;
using npc::HumanBotUnit;

AdventureGuide::AdventureGuide(BiomeRoot& biome, AdventureHandler& handler, const AdventuresConfig& config,
                               npc::UnitManager<HumanBotUnit>& npcManager)
    : _biome(biome), _handler(handler), _config(config), _npcManager(npcManager) {}

AdventureGuide::~AdventureGuide() { Dispose(); }

void AdventureGuide::Starting() {
  _listening.Add(_npcManager.OnSpawnedEvent, this, &AdventureGuide::OnSpawned);
  _listening.Add(_npcManager.OnReleasedEvent, this, &AdventureGuide::OnReleased);
  for (HumanBotUnit* unit : _npcManager.Spawned()) OnSpawned(*unit);
}

void AdventureGuide::Dispose() {
  _listening.Clear();
  _npcListening.Clear();
  if (_talk) _talk->Close();
}

void AdventureGuide::OnSpawned(HumanBotUnit& unit) {
  const core::UnitSettings* own = _biome.Settings->Guide.unit;
  if (!own || unit.Template() != own) return;
  _npc = unit;
  _isHit = false;
  unit.SetInvulnerable(true);
  _npcListening.Clear();
  _npcListening.Add(unit.Brain()->OnDamage, [this](int) { _isHit = true; });
  if (_marker) _marker->GetNode().Destroy();
  _marker = ui::WorldSign::Make(
      *unit.Model(), {.icon = "chat", .text = Ln::Get(_biome.Settings->Guide.name), .isPressed = true});
  _marker->OnPressed.Add(this, &AdventureGuide::Talk);
}

void AdventureGuide::OnReleased(HumanBotUnit& unit) {
  if (_npc != &unit) return;
  _npcListening.Clear();
  unit.SetInvulnerable(false);
  _npc.Clear();
  if (_marker) _marker->GetNode().Destroy();
  _marker.Clear();
}

void AdventureGuide::UpdateFrame() {
  if (std::exchange(_isHit, false)) Calm();
  ShowMarker();
}

void AdventureGuide::Calm() {
  if (!_npc || _npc->IsDead()) return;
  _npc->DeactivateCombatState();
  _npc->ClearTarget();
  _npc->SetBehaviour(npc::Behaviour::Passive);
  _npc->SetPlayerRelation(npc::Relation::Friendly);
  _npc->SetWanderStationary();
}

void AdventureGuide::ShowMarker() {
  if (!_marker) return;
  bool isNeeded = _handler.GetStage(_biome) != AdventureStage::Won || _handler.IsEggWaiting(_biome);
  bool isShown = _npc && !_npc->IsDead() && isNeeded;
  if (_marker->GetNode().IsActiveSelf() != isShown) _marker->GetNode().SetActive(isShown);
}

void AdventureGuide::Talk() {
  const BiomeGuideSettings& guide = _biome.Settings->Guide;
  bool isActive = _handler.Active() == &_biome;
  std::string line, primary = Ln::Get(_config.CloseButton), secondary;
  if (_handler.GetStage(_biome) == AdventureStage::Won) {
    line = Ln::Get(guide.winLine);
  } else if (isActive) {
    line = _handler.CurrentGoalText();
    secondary = Ln::Get(_config.ExitBiomeButton);
  } else {
    bool isStarted = _handler.IsStarted(_biome);
    line = Ln::Get(isStarted ? guide.continueLine : guide.intro);
    primary = Ln::Get(isStarted ? _config.ContinueButton : _config.StartButton);
  }
  _talk = core::TalkCard::Open({.portrait = NameOf(guide.portrait),
                                .name = Ln::Get(guide.name),
                                .text = line,
                                .yes = primary,
                                .no = secondary,
                                .onYes = [this] { Answer(); },
                                .onNo = [this] { _handler.Exit(AdventureExitReason::Guide); },
                                .holds = core::WindowNeeds{.player = state::PlayerPauseType::PetEggHint}});
}

void AdventureGuide::Answer() {
  if (_handler.Active() != &_biome && _handler.GetStage(_biome) != AdventureStage::Won)
    _handler.Start(_biome);
}

}  // namespace adventures
