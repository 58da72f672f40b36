/*
 * Holds back the start of a job until its advert has been watched. The machine raises
 * OnTryEnterMiniGame just before it reads the job's lock, so the handler asks for the advert while
 * that attempt fails. The reward then clears the lock and has the machine try again.
 */
#include "game/minigames/jobs/vehicles/mini_game_unlocker.h"

#include "game/core/config/config_provider.h"
#include "game/core/start/provider_container.h"
#include "game/minigames/jobs/vehicles/job_vehicles.h"
#include "game/minigames/mini_game_machine.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/services/adverts/adverts_provider.h"

namespace minigames {

MiniGameUnlocker::MiniGameUnlocker(Links links) : _links(std::move(links)) { ApplyLock(); }

void MiniGameUnlocker::AddListeners() {
  _listening.Add(_links.configUpdated, this, &MiniGameUnlocker::ApplyLock);
  _listening.Add(_links.machine.OnTryEnterMiniGame, this, &MiniGameUnlocker::OnTryEnterMiniGame);
}

void MiniGameUnlocker::ApplyLock() {
  // This also runs on each configuration update, so with the setting on, a job that was already
  // unlocked is locked again.
  for (IMiniGameState* job : _links.machine.MiniGameStates) job->IsLocked = _links.isEnabled;
}

void MiniGameUnlocker::OnTryEnterMiniGame(IMiniGameState& job) {
  if (!_links.isEnabled) return;
  engine::Ref vehicle(_links.currentVehicle());
  // The car copies the job's lock, because ShowSigns reads the car's own flag to decide on the
  // advert icon.
  if (vehicle) vehicle->IsLocked = job.IsLocked;
  if (!job.IsLocked) return;
  // The advert may end long after this call, so the unlocker and the car are held as references
  // that are tested before use.
  auto unlock = [self = engine::Ref(this), &job, vehicle] {
    if (!self) return;
    job.IsLocked = false;
    if (vehicle) vehicle->IsLocked = false;
    // This raises OnTryEnterMiniGame once more, but the job is now unlocked, so no second advert
    // follows.
    self->_links.machine.TryEnterMiniGame();
  };
  _links.showRewarded(services::AdvertsPlacements::MiniGameRewardUnlocker(job.MiniGameType()), unlock);
}

static const scene::SceneObject<MiniGameUnlocker> row("MiniGameUnlocker", [](scene::GamePlayHandler& game) {
  core::ProviderContainer& services = *game.ProviderContainer;
  auto showRewarded = [&services](const std::string& placement, std::function<void()> onReward) {
    services.AdvertsProvider->ShowRewarded(placement, std::move(onReward));
  };
  auto currentVehicle = [&game] {
    vehicles::IEnterableVehicle* vehicle = game.PlayerHandler->GetCurrentVehicle();
    return vehicle ? vehicle->GetVehicleGo()->GetComponent<AbstractSpecializedVehicle>() : nullptr;
  };
  return std::make_unique<MiniGameUnlocker>(MiniGameUnlocker::Links{
      *game.MiniGameMachine, core::ConfigProvider::Config->MiniGameConfig.isUnlockerEnabled,
      services.ConfigProvider->OnConfigUpdatedEvent, showRewarded, currentVehicle});
});

}  // namespace minigames
