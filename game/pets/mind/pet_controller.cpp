#include "game/pets/mind/pet_controller.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/render/cameras/camera.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/provider_container.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/traffic/path_handler.h"
#include "game/pets/body/pet_bot_unit.h"
#include "game/pets/body/pet_charge_attack.h"
#include "game/pets/body/pet_view.h"
#include "game/pets/pets_settings.h"
#include "game/player/health/player_health.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/inventory_state.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/state/saved_game/save_machine.h"
#include "game/vehicles/features/weapons/vehicle_weapon_view.h"
#include "game/weapons/targeting/weapon_follower.h"
#include "game/world/interactables/entries/feature_entries.h"

namespace pets {

using engine::Node;
using engine::Ref;
using engine::Vec3;

namespace {

constexpr float kSpawnLift = 0.05f;  // m

float Now() { return engine::TheClock().Time(); }

}  // namespace

Node* PetAttackerProvider::GetAttacker() const { return _pets.GetAttacker(); }
bool PetAttackerProvider::IsAttacker(const Node* node) const { return _pets.IsPetDamageable(node); }

PetController::PetController(const Links& links)
    : _links(links),
      _poopSpawner(links.playerHandler, links.settings.PoopConfig),
      _vitals(links.settings, links.storage),
      _behaviour(links.playerHandler, links.settings, _poopSpawner,
                 [this] { return _hasPetSpawned && !_isInRaces && LifeState() == PetLifeState::Alive; }),
      _bank({links.coinsHandler, links.playerHandler, links.storage, links.inventoryMachine,
             links.saveMachine, links.effectsHandler, _behaviour},
            links.settings,
            {[this] { return Unit(); }, [this] { return LifeState(); }, [this] { return _behaviourMode; }}),
      _rewards(links.playerHandler, links.mapper, links.giftsController),
      _actions(
          {links.inventoryMachine, links.saveMachine, links.eventMachine, links.inventoryStorage,
           links.storage, _rewards, _vitals, _behaviour},
          links.settings,
          {[this] { return Unit(); }, [this] { return _petType; }, [this] { return _behaviourMode; },
           [this](PetBehaviourMode mode) { _behaviourMode = mode; }, [this] { return _bank.Withdraw(); }}),
      _rides(links.playerHandler, links.playerMachine) {
  Relay();
}

void PetController::Relay() {
  _vitals.OnDamaged.Add(this, &PetController::OnPetDamaged);
  _vitals.OnHpUpdated.Add(this, [this] { OnHpUpdatedEvent(); });
  _vitals.OnDead.Add(this, &PetController::OnPetDead);
  _vitals.OnSatietyDecreased.Add(this, [this] { OnUnitSatietyDecreasedEvent(); });
  _vitals.OnSatietyReset.Add(this, [this] { OnUnitSatietyResetEvent(); });
  _vitals.OnStateChanged.Add(this, [this] { OnStateChangedEvent(); });
  _vitals.OnHungryEntered.Add(this, &PetController::EnterHungryState);
  _vitals.OnHungryExited.Add(this, &PetController::ExitHungryState);
  _bank.OnBankChanged.Add(this, [this] { OnStateChangedEvent(); });
  _rides.OnRideEndedEvent.Add(this, &PetController::OnRideEnded);
}

// --- life ---

void PetController::Init() {
  _input = _links.playerHandler.GetPlayerInputManager();
  for (auto* entry : scene::GameObjects::GetSceneObjects<world::ProgressionEntryInteraction>()) {
    if (entry->Type() == core::ProgressionTypes::Pet) _petShopEntries.emplace_back(*entry);
  }
}

void PetController::AddListeners() {
  _playerHealth = _links.playerHandler.GetHealthManager();
  if (_playerHealth) _listening.Add(_playerHealth->OnDamage, this, &PetController::OnPlayerDamaged);
  if (_input) _listening.Add(_input->onFireInputDown, this, &PetController::OnPlayerAttacked);
  _listening.Add(_links.playerHandler.OnPlayerTeleportedEvent, this, &PetController::OnPlayerTeleported);
  _listening.Add(_links.playerHandler.OnPlayerVehicleEnterEvent, this, &PetController::OnPlayerVehicleEnter);
  _listening.Add(_links.playerHandler.OnPlayerVehicleExitEvent,
                 [this](state::VehicleExitReason) { OnPlayerVehicleExit(); });
  _listening.Add(_links.playerHandler.OnPlayerDeadEvent, this, &PetController::OnPlayerDead);
  _listening.Add(_links.eventMachine.OnMyItemInInventorySelected, this,
                 &PetController::OnMyItemInInventorySelected);
  _listening.Add(_links.inventoryState.OnCreatedEvent, this, &PetController::OnInventoryItemCreated);
  _listening.Add(_links.eventMachine.OnRacesEntered, this, &PetController::OnRaceEntered);
  _listening.Add(_links.eventMachine.OnRacesExited, this, &PetController::OnRaceExited);
  _isInRaces = _links.eventMachine.IsInRaces();
  if (_isInRaces) OnRaceEntered();
}

void PetController::RemoveListeners() { _listening.Clear(); }

void PetController::Starting() {
  if (!_links.isEnabled) return;
  _hasStarted = true;
  if (!TryGetCurrentPet()) return;
  _isActive = true;
  StartSpawn();
}

void PetController::Dispose() {
  _isActive = false;
  _spawnToken.Cancel();
  ReleaseCurrent();
  _behaviour.Release();
  _poopSpawner.Dispose();
}

void PetController::UpdateFrame() {
  _poopSpawner.UpdateFrame();
  if (!IsOut()) return;
  if (!IsUnitDead()) {
    _vitals.UpdateSatiety();
    _vitals.CheckSatietyState();
  }
  if (_isTeleporting || _rides.IsRiding() || _isInRaces) return;
  RecoverAgent();
  _petUnit->KeepClearOfWalls(engine::TheClock().DeltaTime());
  if (_behaviour.IsWandering()) return;
  _behaviour.UpdateFrame(_behaviourMode);
  _bank.UpdateFrame();
}

// --- which pet ---

bool PetController::TryGetCurrentPet() {
  const int wanted = _links.storage.GetData().currentPetId;
  if (wanted == 0 || !_links.settings.Catalog) return false;
  for (core::UnitSettings* unit : _links.settings.Catalog->list) {
    const state::ItemObject* item = unit ? _links.mapper.GetItemObjectByUnitSettings(unit) : nullptr;
    if (!item || item->id != wanted) continue;
    _currentPet = unit;
    _currentItemId = item->id;
    return unit->Template().IsValid();  // else he wants to be alone
  }
  return false;
}

void PetController::OnMyItemInInventorySelected(state::ItemObject* item) {
  if (auto* pet = dynamic_cast<state::PetObject*>(item)) SetCurrentPet(*pet);
}

void PetController::OnInventoryItemCreated(state::InventorySlot& slot) {
  auto* pet = dynamic_cast<state::PetObject*>(slot.Item);
  if (slot.IsTemporary() || !pet || pet == _links.settings.WithoutPet) return;
  PetsStorage& record = _links.storage.GetData();
  if (!std::exchange(record.isFirstPetReceived, true)) {
    if (_links.settings.WithoutPet) _links.inventoryMachine.AddItem(_links.settings.WithoutPet, 1);
    _links.inventoryStorage.Flush();
    _links.storage.Flush();
  }
  SetCurrentPet(*pet);  // a new one always comes along
}

void PetController::SetCurrentPet(state::ItemObject& item) {
  if (!_links.isEnabled) return;
  core::UnitSettings* unit = _links.mapper.GetUnitSettingsByItemObject(&item);
  if (!unit) return;
  if (_currentPet && unit->id == _currentPet->id) return RetrySpawn();
  ReleaseCurrent();
  _currentPet = unit;
  _links.storage.GetData().currentPetId = _currentItemId = item.id;
  _links.storage.Flush();
  if (!unit->Template().IsValid()) return;
  _isActive = true;
  if (_spawnToken.IsCancelled()) _spawnToken.Renew();
  if (_hasStarted) StartSpawn();
}

void PetController::ReleaseCurrent() {
  _rides.Release();
  _isActive = false;
  ++_deathVersion;
  _spawnToken.Renew();
  _actions.Release();
  const Ref<PetBotUnit> unit = std::exchange(_petUnit, {});
  _hasPetSpawned = false;
  _behaviourMode = PetBehaviourMode::Defend;
  _petType = pets::PetType::None;
  if (!unit) return;
  _vitals.Detach();
  _bank.Release();
  _behaviour.Release();
  _links.petManager.Release(unit.Get());
  OnUnitReleasedEvent();
}

// --- where it comes ---

void PetController::StartSpawn() {
  _spawnToken.Renew();
  _spawning = SpawnAroundPlayer(this, _currentPet, _spawnToken.Token());
  npc::SpawnTasks::Observe(_spawning);
}

// One that found no place, because he flew or sailed, tries anew.
void PetController::RetrySpawn() {
  if (_isActive && !_hasPetSpawned && _spawning.IsDone() && _hasStarted) StartSpawn();
}

engine::Task<> PetController::SpawnAroundPlayer(Ref<PetController> self, core::UnitSettings* pet,
                                                engine::CancellationToken token) {
  auto isValid = [&] { return self && self->_isActive && !token.IsCancelled() && pet == self->_currentPet; };
  if (!isValid()) co_return;
  const std::optional<Vec3> place =
      co_await TryGetValidSpawnPosition(self, self->_links.playerHandler.GetGroundPosition(), token);
  if (!isValid() || !place) co_return;
  PetBotUnit* unit = co_await self->_links.petManager.PoolAsync(pet, *place, {}, token);
  if (!isValid()) {
    if (self) self->_links.petManager.Release(unit);
    co_return;
  }
  self->SetUp(*unit);
}

engine::Task<std::optional<Vec3>> PetController::TryGetValidSpawnPosition(Ref<PetController> self,
                                                                          Vec3 center,
                                                                          engine::CancellationToken token) {
  const PetsSettings& settings = self->_links.settings;
  Vec3 tried = self->PointOnCircle(center);
  for (int attempt = 0; attempt < settings.MaxSpawnAttempts; ++attempt) {
    token.ThrowIfCancelled();
    Vec3 ground;
    if (self->_links.pathHandler.GetNearestGroundPedestrianPosition(tried, ground,
                                                                    settings.MaxSpawnErrorDistance) &&
        !self->IsAtPetShop(ground))
      co_return ground + Vec3::Up() * kSpawnLift;
    if (attempt + 1 >= settings.MaxSpawnAttempts) break;
    co_await engine::Delay(settings.SpawnInterval, engine::TimeKind::Scaled, token);
    if (!self) break;
    tried = self->PointOnCircle(self->_links.playerHandler.GetPosition());
  }
  co_return std::nullopt;
}

Vec3 PetController::PointOnCircle(Vec3 center) const {
  const float angle = engine::TheRandom().Range(0.0f, 2 * engine::kPi);
  return center + Vec3(std::cos(angle), 0, std::sin(angle)) * _links.settings.SpawnRadius;
}

bool PetController::IsAtPetShop(Vec3 position) const {
  return std::ranges::any_of(_petShopEntries, [&](const auto& entry) {
    return entry && Vec3::Distance(entry->GetNode().Position(), position) < PetShopRadius;
  });
}

void PetController::SetUp(PetBotUnit& unit) {
  _petUnit = unit;
  PetView& view = *unit.View();
  view.InitializeDamageOwner(_links.playerHandler.GetAttacker());
  view.InitializeVehicleCollision(_links.settings.VehicleCollision);
  view.InitializeInteractiveMenu(_links.settings.InteractiveMenuPrefab);
  _petType = view.Type;
  _vitals.Attach(unit, _petType);
  _vitals.ApplyInitialState();
  _behaviourMode = PetBehaviourMode::Defend;
  _behaviour.Initialize(unit);
  _actions.Initialize(unit);
  vehicles::VehicleWeaponView* gun = view.WeaponFollower ? view.WeaponView.Get() : nullptr;
  if (gun) {
    gun->Init(_links.damageHandler, &_attackerProvider, _links.effectsHandler);
    gun->Charge();
  }
  _behaviour.SetWeapon(gun ? view.WeaponFollower.Get() : nullptr, gun);
  _hasPetSpawned = true;
  if (_isInRaces && LifeState() == PetLifeState::Alive) {
    _behaviour.WanderCurrentPosition();
  } else {
    _behaviour.Apply(_behaviourMode);
  }
  OnSpawnedEvent(unit);
}

// --- keeping with him ---

void PetController::RecoverAgent() {
  const PetView& view = *_petUnit->View();
  const bool isCharging = view.ChargeAttack && view.ChargeAttack->IsCharging();
  if (_petUnit->IsAgentActive() || _petUnit->IsDead() || view.IsKnockedBack() || isCharging) {
    _agentLostSince = 0;
  } else if (_agentLostSince == 0) {
    _agentLostSince = Now();
  } else if (Now() - _agentLostSince >= AgentRecoveryDelay) {
    _agentLostSince = 0;
    if (_petUnit->TryRestoreAgent(AgentRecoveryRadius)) {
      _behaviour.Apply(_behaviourMode);
    } else {
      StartTeleport(_links.playerHandler.GetPosition());
    }
  }
}

void PetController::OnPlayerTeleported(Vec3 position) {
  if (_isInRaces) return;
  _behaviour.SetOwnerAvailable(true);
  if (_isActive && !_hasPetSpawned && _hasStarted) return StartSpawn();  // to the new place
  if (!IsOut()) return;
  _rides.Release(true);
  if (_links.playerHandler.IsActorScenario && !_links.teleportsWithScenarios) {
    _behaviour.WanderCurrentPosition();
  } else {
    StartTeleport(position);
  }
}

void PetController::StartTeleport(Vec3 position) {
  npc::SpawnTasks::Observe(Teleport(this, position, ++_teleportVersion));
}

engine::Task<> PetController::Teleport(Ref<PetController> self, Vec3 position, int version) {
  self->_isTeleporting = true;
  self->_bank.CancelSeek();
  auto isLatest = [&] { return self && version == self->_teleportVersion; };
  try {
    const auto place = co_await TryGetValidSpawnPosition(self, position, self->_spawnToken.Token());
    if (isLatest() && !self->_isInRaces && place && self->IsOut()) {
      self->_petUnit->Teleport(*place, {});
      if (!self->IsUnitDead()) self->_behaviour.Apply(self->_behaviourMode);
    }
  } catch (...) {
    if (isLatest()) self->_isTeleporting = false;
    throw;
  }
  if (isLatest()) self->_isTeleporting = false;
}

void PetController::OnPlayerVehicleEnter() {
  if (!IsOut() || _rides.IsRiding() || _isInRaces || !_petUnit->IsAgentActive()) return;
  _behaviour.WanderCurrentPosition();  // it does not run after the car
}

void PetController::OnPlayerVehicleExit() {
  if (_isInRaces) return;
  RetrySpawn();
  if (!IsOut() || _rides.IsRiding()) return;
  _behaviour.EndWandering();  // also of one that lies there: it may be revived
  if (_petUnit->IsAgentActive()) ComeBack();
}

void PetController::ComeBack() {
  const Vec3 player = _links.playerHandler.GetPosition();
  if (Vec3::Distance(_petUnit->Position(), player) >= _links.settings.TeleportDistance) {
    StartTeleport(player);
  } else {
    _behaviour.Apply(_behaviourMode);
  }
}

void PetController::OnRaceEntered() {
  ++_teleportVersion;
  _isTeleporting = false;
  _isInRaces = true;
  _bank.CancelSeek();
  if (IsOut() && LifeState() == PetLifeState::Alive) _behaviour.WanderCurrentPosition();
}

void PetController::OnRaceExited() {
  _isInRaces = false;
  if (!_links.playerHandler.IsDriver()) OnPlayerVehicleExit();
}

// --- his fights ---

bool PetController::CanRespondToCombat() const {
  return IsOut() && !_isInRaces && !_rides.IsRiding() && LifeState() == PetLifeState::Alive;
}

void PetController::OnPlayerAttacked() {
  const engine::Camera* camera = _links.playerHandler.GetCurrentCamera();
  if (!CanRespondToCombat() || !camera) return;
  engine::Hit hit;
  if (engine::ThePhysics().Raycast(camera->GetNode().Position(), camera->GetNode().Forward(),
                                   _links.settings.RadiusFollowingPlayer,
                                   engine::LayerMask(_links.settings.LayersTarget.mask), &hit))
    _behaviour.AttackPlayerTarget(hit.node);
}

void PetController::OnPlayerDamaged() {
  const bool defends =
      _behaviourMode == PetBehaviourMode::Defend || _behaviourMode == PetBehaviourMode::Aggressive;
  if (defends && CanRespondToCombat()) _behaviour.DefendOwner(_playerHealth->LastAttacker());
}

void PetController::OnPlayerDead() {
  _behaviour.SetOwnerAvailable(false);
  _behaviour.Suspend();
}

// --- its condition ---

void PetController::OnPetDead() {
  ++_deathVersion;
  _deathStartedAt = Now();
  _behaviour.Suspend();
  OnUnitDeadEvent();
}

void PetController::OnPetDamaged() {
  if (_vitals.IsHungry()) _behaviour.SuppressAggression();
  OnUnitDamagedEvent();
}

void PetController::EnterHungryState() {
  if (_rides.IsRiding() || !_petUnit) return;
  const bool loops = _petType == pets::PetType::Dog || _petType == pets::PetType::Verity;
  npc::BrainShow& show = _petUnit->Brain()->show;
  loops ? show.LoopEmoteAnimation(HungryEmoteId, true) : show.PlayEmoteAnimation(HungryEmoteId);
  _behaviour.Suspend();
}

void PetController::ExitHungryState() {
  if (_rides.IsRiding() || !_petUnit) return;
  if (_petType == pets::PetType::Dog || _petType == pets::PetType::Verity)
    _petUnit->Brain()->show.StopLoopEmoteAnimation(true);
  _behaviour.Apply(_behaviourMode);
}

bool PetController::Revive() {
  if (!_actions.Revive()) return false;
  const float remaining = _deathStartedAt + float(_petUnit->Brain()->shutDownDelay) - Now();
  _behaviour.EndWandering();
  _behaviour.Apply(_behaviourMode);
  if (remaining >= 0)
    npc::SpawnTasks::Observe(RestoreAfterPendingDeathAnimation(this, _deathVersion, remaining));
  OnUnitRevivedEvent(*_petUnit);
  return true;
}

// The brain would still switch itself off after the death.
engine::Task<> PetController::RestoreAfterPendingDeathAnimation(Ref<PetController> self, int version,
                                                                float remaining) {
  const Ref<PetBotUnit> unit = self->_petUnit;
  co_await engine::Delay(remaining, engine::TimeKind::Scaled, self->_spawnToken.Token());
  co_await engine::NextFrame();
  co_await engine::NextFrame();
  if (!self || version != self->_deathVersion || !unit || unit.Get() != self->_petUnit.Get() ||
      !self->IsOut() || self->LifeState() != PetLifeState::Alive)
    co_return;
  if (unit->Brain()->IsEnabled()) co_return;
  self->_vitals.RestoreAIState();
  self->_behaviour.Apply(self->_behaviourMode);
}

// --- riding and commands ---

Node* PetController::GetAttacker() const {
  return _hasPetSpawned && _petUnit ? _petUnit->Transform() : nullptr;
}
bool PetController::CanRide() const { return Unit() && Unit()->View()->CanRide(); }

bool PetController::Ride() {
  if (!CanStartRide() || !_rides.TryRide(*_petUnit)) return false;
  OnRideStateChangedEvent(true);
  return true;
}

void PetController::OnRideEnded() {
  OnRideStateChangedEvent(false);
  if (!IsOut() || IsUnitDead()) return;
  _behaviour.EndWandering();
  if (_vitals.IsHungry()) return EnterHungryState();
  ComeBack();
}

bool PetController::Perform(PetAction action) {
  const PetBehaviourMode before = _behaviourMode;
  bool isDone = false, isOrder = true;
  switch (action) {
    case PetAction::Revive:
      return Revive();
    case PetAction::WithdrawBank:
      return _actions.WithdrawBank();
    case PetAction::Hold:
      isDone = _actions.SetBehaviourMode(action, PetBehaviourMode::Hold);
      break;
    case PetAction::Follow:
      isDone = _actions.SetBehaviourMode(action, PetBehaviourMode::Follow);
      break;
    case PetAction::Defend:
      isDone = _actions.SetBehaviourMode(action, PetBehaviourMode::Defend);
      break;
    case PetAction::AttackAll:
      isDone = _actions.SetBehaviourMode(action, PetBehaviourMode::Aggressive);
      break;
    default:
      isOrder = false;
      isDone = action == PetAction::Feed   ? _actions.Feed()
               : action == PetAction::Pet  ? _actions.Stroke()
               : action == PetAction::Poop ? _actions.Poop()
                                           : _actions.Dig();
  }
  // Any command ends the standing order.
  if (isDone && (isOrder || before != PetBehaviourMode::Defend)) OnBehaviourChangedEvent();
  return isDone;
}

static const scene::SceneObject<PetController> row(
    "PetController",
    [](scene::GamePlayHandler& game) {
      core::ProviderContainer& services = *game.ProviderContainer;
      const PetsRemoteConfig& config = core::ConfigProvider::Config->PetsRemoteConfig;
      return std::make_unique<PetController>(PetController::Links{
          game.Find<npc::SpawnManager>()->Pet, *game.PlayerHandler, *game.CoinsHandler,
          *services.Data->PetsSettings, *game.Find<npc::PathHandler>(), game.DamageHandler,
          game.EffectsHandler, *services.InventoryMapperProvider, *game.SaveMachine->PetsStorage,
          *game.InventoryMachine, *game.SaveMachine, *game.SaveMachine->InventoryStorage, *game.EventMachine,
          game.InventoryMachine->State, *game.GiftsController, *game.PlayerMachine, config.enabled,
          config.enabledTeleportInHospitalAndPrison});
    },
    [](scene::GamePlayHandler&, PetController& self) { self.Init(); });

}  // namespace pets
