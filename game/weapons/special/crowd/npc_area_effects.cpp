#include "game/weapons/special/crowd/npc_area_effects.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "game/npc/units/human_bot_unit.h"

namespace weapons {

using npc::HumanBotUnit;

namespace {

constexpr float kStanding = 0.1f;  // squared m/s

engine::Task<> DanceOnceHeStands(engine::Ref<HumanBotUnit> unit, engine::CancellationToken token) {
  auto stands = [unit] {
    return !unit || !unit->Agent() || unit->Agent()->Velocity().SqrLength() < kStanding;
  };
  co_await engine::WaitUntil(stands, token);
  const auto& dances = DancingWeaponsHandler::DancingEmoteIDs;
  if (unit)
    unit->PlayEmoteLoopAnimation(dances[size_t(engine::TheRandom().Range(0, int(dances.size())))], true);
}

}  // namespace

void DancingWeaponsHandler::StartEffect(HumanBotUnit& unit, engine::CancellationToken token) {
  DanceOnceHeStands(unit, std::move(token)).Forget();
}
void DancingWeaponsHandler::StopEffect(HumanBotUnit& unit) { unit.StopEmoteLoopAnimation(true); }

void FartWeaponsHandler::StartEffect(HumanBotUnit& unit, engine::CancellationToken) { unit.StartFart(); }
void FartWeaponsHandler::StopEffect(HumanBotUnit& unit) { unit.StopFart(); }

void VomitWeaponsHandler::StartEffect(HumanBotUnit& unit, engine::CancellationToken) { unit.StartVomiting(); }
void VomitWeaponsHandler::StopEffect(HumanBotUnit& unit) { unit.StopVomiting(); }

}  // namespace weapons
