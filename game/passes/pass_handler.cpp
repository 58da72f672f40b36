#include "game/passes/pass_handler.h"

#include <algorithm>
#include <cctype>

#include "game/core/start/provider_container.h"
#include "game/minigames/mini_game_machine.h"
#include "game/npc/brain/body_area.h"
#include "game/passes/bp_provider.h"
#include "game/passes/pass_service_data.h"
#include "game/passes/sbp_provider.h"
#include "game/player/health/player_ai_target.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/state/events/event_machine.h"
#include "game/ui/screens/fade_screen.h"

namespace passes {

// The way back to the city is covered: the window waits until he sees where he is.
static engine::Routine ShowAfterFade(engine::Ref<PassProvider> pass, engine::Ref<ui::FadeScreen> fade) {
  co_yield engine::Wait::Until([fade] { return !fade || !fade->IsFaded(); });
  if (pass && fade) pass->ShowQuests(PassHandler::CollectorAutoShow);
}

void PassHandler::AddListeners() {
  _listening.Add(_game.MiniGameMachine->CollectorState.OnExitStateEvent, [this] {
    _game.StartCoroutine(ShowAfterFade(_pass, *_game.UIGameHandler->Get<ui::FadeScreen>()));
  });
}

void SbpHandler::AddListeners() {
  PassHandler::AddListeners();
  _listening.Add(_game.EventMachine->OnLocationAreaDamaged, this, &SbpHandler::OnHit);
}

// Nudges that do no harm would earn points for ever.
void SbpHandler::OnHit(const npc::LocationAreaDamage& hit) {
  const player::PlayerHandler& player = *_game.PlayerHandler;
  if (hit.targetType != npc::TargetType::Player || !hit.attacker || hit.amount <= 0 ||
      hit.damageMultiplier == 0 || !player.IsRelatesToPlayer(hit.attacker))
    return;
  const SbpPlayerActionsData& points = _pass.AsStarterPass()->GetData().playerActionsData;
  const auto* target = hit.attacker->GetComponent<player::PlayerAITarget>();
  const bool isByVehicle =
      player.IsPlayerVehicle(hit.attacker) || (target && player.IsPlayerVehicle(target->GetTarget()));
  std::string area = hit.name;
  std::ranges::transform(area, area.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  auto isOn = [&area](const char* part) { return area.find(part) != std::string::npos; };
  _pass.IncrementXp(isByVehicle                                     ? points.VehicleHitNpcXp
                    : isOn("head")                                  ? points.HeadHitXp
                    : isOn("hips") || isOn("body") || isOn("spine") ? points.UpperBodyHitXp
                                                                    : points.LowerBodyHitXp);
}

namespace {

const scene::SceneObject<SbpHandler> starter("SbpHandler", [](scene::GamePlayHandler& game) {
  return std::make_unique<SbpHandler>(game, *game.ProviderContainer->SbpProvider);
});
const scene::SceneObject<BpHandler> seasonal("BpHandler", [](scene::GamePlayHandler& game) {
  BpProvider* pass = game.ProviderContainer->BattlePassProvider;
  return pass ? std::make_unique<BpHandler>(game, *pass) : nullptr;
});

}  // namespace
}  // namespace passes
