#include "game/weapons/special/crowd/npc_area_effects.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "game/npc/units/human_bot_unit.h"

namespace weapons {

using npc::HumanBotUnit;

namespace {

constexpr float kStanding = 0.1f;  // squared m/s

constexpr int kSickEmote = 17, kFartingEmote = 18;

engine::Task<> PoseOnceHeStands(engine::Ref<HumanBotUnit> unit, int emote, engine::CancellationToken token) {
  auto stands = [unit] {
    return !unit || !unit->Agent() || unit->Agent()->Velocity().SqrLength() < kStanding;
  };
  co_await engine::WaitUntil(stands, token);
  if (unit) unit->PlayEmoteLoopAnimation(emote, true);
}

}  // namespace

void DancingWeaponsHandler::StartEffect(HumanBotUnit& unit, engine::CancellationToken token) {
  int dance = engine::TheRandom().Range(0, int(DancingEmoteIDs.size()));
  PoseOnceHeStands(unit, DancingEmoteIDs[size_t(dance)], std::move(token)).Forget();
}
void DancingWeaponsHandler::StopEffect(HumanBotUnit& unit) { unit.StopEmoteLoopAnimation(true); }

void FartWeaponsHandler::StartEffect(HumanBotUnit& unit, engine::CancellationToken token) {
  unit.StartFart();
  PoseOnceHeStands(unit, kFartingEmote, std::move(token)).Forget();
}
void FartWeaponsHandler::StopEffect(HumanBotUnit& unit) {
  unit.StopFart();
  unit.StopEmoteLoopAnimation(true);
}

void VomitWeaponsHandler::StartEffect(HumanBotUnit& unit, engine::CancellationToken token) {
  unit.StartVomiting();
  PoseOnceHeStands(unit, kSickEmote, std::move(token)).Forget();
}
void VomitWeaponsHandler::StopEffect(HumanBotUnit& unit) {
  unit.StopVomiting();
  unit.StopEmoteLoopAnimation(true);
}

}  // namespace weapons
