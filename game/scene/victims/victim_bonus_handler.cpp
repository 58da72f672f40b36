#include "game/scene/victims/victim_bonus_handler.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/npc/roles/victim_roles.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/coins_handler.h"
#include "game/scene/victims/victim_bonus_manager_data.h"
#include "game/scene/victims/victims_handler.h"

namespace scene {

void VictimBonusHandler::Init(VictimsHandler& victimsHandler, CoinsHandler& coinsHandler) {
  _victimsHandler = &victimsHandler;
  _coinsHandler = &coinsHandler;
}

void VictimBonusHandler::AddListeners() {
  if (_victimsHandler)
    _victimsHandler->OnVictimDetectedEvent.Add(this, &VictimBonusHandler::OnVictimDetected);
}

void VictimBonusHandler::RemoveListeners() {
  if (_victimsHandler)
    _victimsHandler->OnVictimDetectedEvent.Remove(this, &VictimBonusHandler::OnVictimDetected);
}

void VictimBonusHandler::OnVictimDetected(npc::IRoleVictim& victim) {
  npc::IUnit* unit = victim.GetUnit();
  if (!unit || victim.GetUnitCategory() != core::UnitCategory::Human) return;
  core::UnitType type = victim.GetUnitType();
  if (type == core::UnitType::Police || type == core::UnitType::Military) return;
  if (auto* human = dynamic_cast<npc::HumanBotUnit*>(unit); human && human->StunCount() > 1) return;
  if (!HasStartBonuses() && engine::TheRandom().Value() > _data.chance) return;
  ++_bonusesCount;
  SpawnBonus(unit->Position() + engine::Vec3::Up() * _data.spawnVerticalOffset);
}

void VictimBonusHandler::SpawnBonus(engine::Vec3 position) {
  engine::Rng& random = engine::TheRandom();
  bool isBig = random.Value() < _data.bigBonusChance || HasStartBonuses();  // this one is counted already
  const std::vector<Bonus>& list = isBig ? _data.bigBonuses : _data.bonuses;
  if (list.empty()) return;
  _coinsHandler->SpawnCoinsWithExplosion(position, list[size_t(random.Range(0, int(list.size())))].values);
}

static const SceneObject<VictimBonusHandler> row(
    "VictimBonusHandler",
    [](GamePlayHandler& game) {
      return std::make_unique<VictimBonusHandler>(*game.Data->victimBonusManagerData);
    },
    [](GamePlayHandler& game, VictimBonusHandler& self) {
      self.Init(*game.Find<VictimsHandler>(), *game.CoinsHandler);
    });

}  // namespace scene
