#include "game/world/interactables/entries/job_entries.h"

#include <fmt/core.h>

#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/map/mini_map_module.h"
#include "game/minigames/jobs/collector/collector_handler.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/mini_game_service_data.h"
#include "game/passes/daily_quests_controller.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/world/interactables/entries/feature_entries.h"

namespace world {

using core::Ln;
using core::MiniGameType;
using core::ProviderContainer;
using core::WordIDs;
using scene::GamePlayHandler;

// --- one job ---

std::string MiniGameInteraction::GetTitle() const {
  return Ln::Get(WordIDs::mini_game_menu_title, Ln::Get(_jobs->GetData(_miniGameType).title),
                 GetCurrentLevel().Level);
}

bool MiniGameInteraction::IsOffered() const {
  auto* vehicle = GetNode().GetComponent<vehicles::IEnterableVehicle>();
  if (vehicle && (!vehicle->CanEnter() || vehicle->HasDriver())) return false;
  return GetMiniGameConfig().menu && !_jobs->IsJobActive(_miniGameType);
}

bool MiniGameInteraction::IsFreeVehicleFor(MiniGameType type) const {
  auto* vehicle = GetNode().GetComponent<vehicles::IEnterableVehicle>();
  return type == _miniGameType && IsActive() && vehicle && vehicle->CanEnter() && !vehicle->HasDriver();
}

void MiniGameInteraction::ReportClick() const {
  if (auto* game = GamePlayHandler::Instance)
    game->EventMachine->FireButtonClick(fmt::format("mini_interact_{}", engine::NameOf(_miniGameType)));
}

void MiniGameInteraction::Interact() {
  ReportClick();
  auto* vehicle = GetNode().GetComponent<vehicles::IEnterableVehicle>();
  if (!vehicle)
    throw engine::InvalidOperation(
        fmt::format("MiniGameType {0} is not supported", engine::NameOf(_miniGameType)));
  if (auto* game = GamePlayHandler::Instance) game->PlayerMachine->TryEnterVehicle(vehicle);
}

float MiniGameInteraction::GetCurrentLevelProgress() const {
  return _jobs->GetLevelProgress(_miniGameType, GetCurrentLevelSumXp());
}
core::IconSource MiniGameInteraction::GetIcon() const { return _jobs->GetData(_miniGameType).icon; }
core::IconSource MiniGameInteraction::GetMascotImage() const {
  return _jobs->GetData(_miniGameType).mascotImage;
}

// --- the board ---

void VacanciesInteraction::OnEnabled() {
  if (!ProviderContainer::Instance) return;
  ProviderContainer::Instance->ConfigProvider->OnConfigUpdatedEvent.Add(this,
                                                                        &VacanciesInteraction::CheckConfig);
  CheckConfig();
}

void VacanciesInteraction::OnDisabled() {
  if (!ProviderContainer::Instance) return;
  ProviderContainer::Instance->ConfigProvider->OnConfigUpdatedEvent.Remove(
      this, &VacanciesInteraction::CheckConfig);
}

void VacanciesInteraction::CheckConfig() {
  if (!core::ConfigProvider::Config->ShowJobBoard) GetNode().Destroy();
}

void VacanciesInteraction::ShowWardrobe() {
  if (wardrobe) wardrobe->RunInteraction();
}

// A car that waits nearer than the usual place, often his own beside him, saves him the way.
void VacanciesInteraction::LeadTo(MiniGameType job) {
  GamePlayHandler* game = GamePlayHandler::Instance;
  const engine::Node* player = game ? game->PlayerHandler->GetMovingTransform() : nullptr;
  const engine::Node* start = GetTransformByType(job);
  for (const MiniGameInteraction* work : scene::GameObjects::GetSceneObjects<MiniGameInteraction>()) {
    if (!player || !work->IsFreeVehicleFor(job)) continue;
    const engine::Vec3 from = player->Position(), car = work->GetNode().Position();
    if (engine::Vec3::Distance(from, car) < engine::Vec3::Distance(from, start->Position()))
      start = &work->GetNode();
  }
  SetMarker(*start);
  if (game && !game->MiniMapModule->IsAtGpsDestination())
    game->EventMachine->FireSuccessNotify(WordIDs::job_board_follow_line);
}

void VacanciesInteraction::SetMarker(const engine::Node& target) {
  GamePlayHandler* game = GamePlayHandler::Instance;
  if (game && game->MiniMapModule) game->MiniMapModule->SetMarker(target);
}

engine::Node* VacanciesInteraction::GetTransformByType(MiniGameType type) const {
  switch (type) {
    case MiniGameType::Kitchen:
      return kitchen.Get();
    case MiniGameType::Taxi:
      return taxi.Get();
    case MiniGameType::Ambulance:
      return ambulance.Get();
    case MiniGameType::Hunter:
      return police.Get();
    default:
      return nullptr;
  }
}

// --- the event ---

std::string EventActionInteraction::GetTitle() const { return Ln::Get(WordIDs::bp_ny25_event_action_title); }
std::string EventActionInteraction::GetText() const { return Ln::Get(WordIDs::bp_ny25_event_action_text); }
std::string EventActionInteraction::GetRecord() const {
  GamePlayHandler* game = GamePlayHandler::Instance;
  return Ln::Get(WordIDs::minigame_best_score, game ? game->CollectorHandler->GetRecord() : 0);
}

bool EventActionInteraction::IsEventActive() const {
  return GamePlayHandler::Instance && GamePlayHandler::Instance->DailyQuestsController->IsEventActionActive();
}

core::TimeSpan EventActionInteraction::GetRefreshTime() const {
  GamePlayHandler* game = GamePlayHandler::Instance;
  return game ? game->DailyQuestsController->GetRemainingTime() : core::TimeSpan();
}

void EventActionInteraction::Interact() {
  if (auto* game = GamePlayHandler::Instance) game->MiniGameMachine->TryEnterCollectorState();
}

}  // namespace world
