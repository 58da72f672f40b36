#include "game/weapons/special/mines/mine_weapons_handler.h"

#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/scene/damage/damage_handler.h"
#include "game/weapons/special/fun_guns_manager_data.h"

namespace weapons {

MineWeaponsHandler::MineWeaponsHandler(const SpecialLinks& links)
    : _links(links),
      _detector(
          links.playerHandler,
          [](const engine::Collider& collider, const npc::UnitData&) {
            return !scene::DamageHandler::IsRelatedToImmortal(collider);
          },
          [this](const npc::UnitData& unit) {
            const npc::HumanBotUnit* person =
                _links.spawnManager.Npc.GetInstanceById(unit.GetNode().ObjectId());
            return !person || !person->IsDead();
          }) {}

void MineWeaponsHandler::Explode(engine::Vec3 position, engine::Node* attacker) {
  _links.damageHandler.TryDamageByExplosion(position, attacker, scene::ExplosionType::Mine);
}

float MineWeaponsHandler::GetAutoMineFiredScale() const { return _links.data.AutoMineFiredScale; }

}  // namespace weapons
