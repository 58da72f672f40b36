/*
 * Runs a job vehicle while it is in the scene: the signs above it, its menu, and an ambulance's
 * doors and patient. Once enabled, the base class listens to the seats and the damage system, and
 * switches the signs as the driver comes and goes or the car is wrecked. Boarding and unboarding
 * both go through TurnDoors, whose tween writes each angle through SetDoors.
 */
#include "game/minigames/jobs/vehicles/job_vehicles.h"

#include "engine/engine.h"
#include "game/core/assets/instantiate.h"
#include "game/core/config/config_provider.h"
#include "game/minigames/jobs/job_facts.h"
#include "game/player/finder/detector_views.h"
#include "game/player/rigs/rig_universal.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/pool_handler.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/world/interactables/entries/job_entries.h"
#include "game/world/interactables/i_menu_interactable.h"

namespace minigames {

using engine::Vec3;

void AbstractSpecializedVehicle::OnCreated() {
  const core::Config* config = core::ConfigProvider::Config;
  // Only a starting value: MiniGameUnlocker overwrites it with the job's own lock when the player
  // tries to start the job.
  IsLocked = config && config->MiniGameConfig.isUnlockerEnabled;
}

void AbstractSpecializedVehicle::OnEnabled() {
  auto* enterable = GetNode().GetComponent<vehicles::IEnterableVehicle>();
  if (!enterable) return;
  scene::IDamage* damage = enterable->GetDamageSystem();
  ShowSigns(!enterable->HasDriver());
  // Must follow ShowSigns, which may just have switched the arrow on. A car nobody has left yet
  // shows its badge but no arrow.
  hint->SetCanShow(false);
  _listening.Add(enterable->OnEnter, [this] { ShowSigns(false); });
  // A wreck keeps its signs off after the driver gets out. A vehicle without a damage system
  // counts as intact.
  _listening.Add(enterable->OnExit, [this, damage] { ShowSigns(!damage || !damage->IsDead()); });
  if (damage) {
    _listening.Add(damage->OnDead, [this] { ShowSigns(false); });
    _listening.Add(damage->OnReset, [this, enterable] { hint->SetCanShow(!enterable->HasDriver()); });
  }
  AddMenu();
}

void AbstractSpecializedVehicle::ShowSigns(bool shown) {
  hint->SetCanShow(shown);
  for (const engine::Ref<engine::Node>& sign : extraHints) sign->SetActive(shown);
  SetActiveRewardIcon(shown && IsLocked);
}

void AbstractSpecializedVehicle::SetActiveRewardIcon(bool active) {
  // Made when first needed and then kept, so a vehicle that is never locked never has one.
  if (active && !_rewardIcon) {
    _rewardIcon = core::Instantiate(scene::ObjectPool::TemplateOf(RewardIconPath));
    _rewardIcon->SetParent(&GetNode());
    _rewardIcon->SetPosition(hint->GetNode().Position() + Vec3::Up() * OffsetFromHint);
  }
  if (_rewardIcon) _rewardIcon->SetActive(active);
}

void AbstractSpecializedVehicle::AddMenu() {
  scene::GamePlayHandler* game = scene::GamePlayHandler::Instance;
  engine::Node& node = GetNode();
  // A pooled vehicle is enabled many times but keeps its components, so this test stops a second
  // menu from being added.
  if (!game || node.GetComponent<world::InteractiveMenu>()) return;
  node.AddComponent<world::InteractiveMenu>(core::MenuType::MiniGameInteraction, GetMenuEventId());
  auto& facts = node.AddComponent<JobFacts>(*game->MiniGameHandler, *game->MiniGameMachine);
  node.AddComponent<world::MiniGameInteraction>(facts, GetMenuMiniGameType());
}

// --- the ambulance ---

void AmbulanceVehicle::PrepareBoarding(Callback onComplete) {
  TurnDoors(rearDoorDeltaAngle, rearDoorsOpenDuration, rearDoorsOpenEasing, std::move(onComplete));
}

void AmbulanceVehicle::PrepareUnboarding(Callback onComplete) {
  TurnDoors(0, rearDoorsCloseDuration, rearDoorsCloseEasing, std::move(onComplete));
}

void AmbulanceVehicle::TurnDoors(float angle, float duration, core::EasingName easing, Callback onComplete) {
  // _doorAngle follows the tween, so a move that is cut short goes on from where the doors stand:
  // closing from 60 degrees starts at 60 and still takes the full closing time.
  _turning.Stop();
  // With no doors, or doors already at the angle, there is no effect and the callback runs before
  // this method returns.
  if (!rearDoorLeft || angle == _doorAngle) return onComplete ? onComplete() : void();
  if (auto* game = scene::GamePlayHandler::Instance) {
    using enum core::EffectName;
    game->EffectsHandler->PlayEffect(angle == 0 ? MetallicDoorClose : MetallicDoorOpen, GetExitPosition());
  }
  _turning = engine::TheTweens().Float(this, _doorAngle, angle, [this](float now) { SetDoors(now); },
                                       {.duration = duration,
                                        .ease = core::EasingMap::GetEasing(easing),
                                        .onComplete = std::move(onComplete)});
}

void AmbulanceVehicle::SetDoors(float angle) {
  _doorAngle = angle;
  if (!rearDoorLeft || !rearDoorRight) return;
  rearDoorLeft->SetLocalRotation(engine::Quat::Yaw(angle));
  // The leaves are hinged on opposite sides, so they need opposite turns: 110 degrees gives +110
  // and -110.
  rearDoorRight->SetLocalRotation(engine::Quat::Yaw(-angle));
}

bool AmbulanceVehicle::EnterPatient(vehicles::IVehiclePassenger& patient) {
  if (_patient) return false;
  _patient = patient;
  patient.OnEnterVehicle(*patientRig);
  return true;
}

void AmbulanceVehicle::ExitPatient(vehicles::IVehiclePassenger& patient) {
  // Cleared first, so the ambulance already counts as empty while OnExitVehicle runs.
  _patient.Clear();
  patient.OnExitVehicle();
}

// It goes back to its pool with closed doors.
void AmbulanceVehicle::OnDisabled() {
  AbstractSpecializedVehicle::OnDisabled();
  // The tween has to stop before the doors are set, or its next step would open them again.
  _turning.Stop();
  SetDoors(0);
}

}  // namespace minigames
