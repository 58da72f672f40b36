#pragma once
// The player's one pet that is out: which it is, where it comes, how it keeps with him through drives, races and
// scenes, and what his fights mean to it. Its parts have their own files.

#include <optional>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/pets/body/pet_ride_controller.h"
#include "game/pets/care/pet_poop_spawner.h"
#include "game/pets/care/pet_rewards_facade.h"
#include "game/pets/mind/pet_action_controller.h"
#include "game/pets/mind/pet_behaviour_controller.h"
#include "game/pets/mind/pet_currency_controller.h"
#include "game/pets/mind/pet_vitals_controller.h"
#include "game/scene/damage/i_attacker_provider.h"
#include "game/scene/objects/updatable.h"

namespace engine {
class Camera;
}
namespace npc {
class PathHandler;
template <class T>
class UnitManager;
}  // namespace npc
namespace player {
class HealthManager;
class InputManager;
}  // namespace player
namespace scene {
class DamageHandler;
}
namespace state {
struct InventoryData;
class InventorySlot;
class InventoryState;
}  // namespace state
namespace world {
class ProgressionEntryInteraction;
}

namespace pets {

class PetController;

// Who stands behind the pet's gun.
class PetAttackerProvider : public engine::Tracked, public scene::IAttackerProvider {
 public:
  explicit PetAttackerProvider(const PetController& pets) : _pets(pets) {}
  engine::Node* GetAttacker() const override;
  bool IsAttacker(const engine::Node* node) const override;

 private:
  const PetController& _pets;
};

class PetController : public engine::Tracked, public scene::IUpdatable {
 public:
  static constexpr float PetShopRadius = 4;                                // m
  static constexpr float AgentRecoveryDelay = 1, AgentRecoveryRadius = 5;  // s, m
  static constexpr int HungryEmoteId = 1;

  struct Links {
    npc::UnitManager<PetBotUnit>& petManager;
    player::PlayerHandler& playerHandler;
    scene::CoinsHandler& coinsHandler;
    const PetsSettings& settings;
    const npc::PathHandler& pathHandler;
    scene::DamageHandler* damageHandler;
    scene::EffectsHandler* effectsHandler;
    const state::InventoryMapperProvider& mapper;
    state::Storage<PetsStorage>& storage;
    state::InventoryMachine& inventoryMachine;
    state::SaveMachine& saveMachine;
    state::AnyStorage& inventoryStorage;
    state::EventMachine& eventMachine;
    state::InventoryState& inventoryState;
    shop::GiftsController& giftsController;
    state::PlayerMachine& playerMachine;
    bool isEnabled, teleportsWithScenarios;  // as the configuration says
  };
  explicit PetController(const Links& links);

  engine::Event<PetBotUnit&> OnSpawnedEvent, OnUnitRevivedEvent;
  engine::Event<> OnUnitReleasedEvent, OnUnitDamagedEvent, OnHpUpdatedEvent, OnUnitDeadEvent;
  engine::Event<> OnUnitSatietyDecreasedEvent, OnUnitSatietyResetEvent;
  engine::Event<> OnStateChangedEvent;      // its condition or its bank
  engine::Event<> OnBehaviourChangedEvent;  // by a command
  engine::Event<bool> OnRideStateChangedEvent;

  // --- life, as the scene calls it ---
  void Init();
  void AddListeners();
  void RemoveListeners();
  void Starting();
  void UpdateFrame() override;
  void Dispose();

  // --- how it is ---
  int CurrentItemId() const { return _currentItemId; }  // 0: none was ever chosen
  pets::PetType PetType() const { return _petType; }    // None while none is out
  PetBotUnit* Unit() const { return _hasPetSpawned ? _petUnit.Get() : nullptr; }
  engine::Node* GetAttacker() const;
  bool IsPetDamageable(const engine::Node* target) const { return target && target == GetAttacker(); }
  int CollectedMoney() const { return _links.storage.GetData().collectedMoney; }
  int CollectedTokens() const { return _links.storage.GetData().collectedTokens; }
  bool HasPrey() const { return CollectedMoney() >= 1 || CollectedTokens() > 0; }
  bool IsUnitDead() const { return _hasPetSpawned && LifeState() == PetLifeState::Dead; }
  bool IsUnitHungry() const { return _hasPetSpawned && LifeState() == PetLifeState::Hungry; }
  PetLifeState LifeState() const { return _vitals.GetLifeState(_petType); }
  PetBehaviourMode BehaviourMode() const { return _behaviourMode; }
  PetStatus Status() const { return _vitals.GetStatus(HasPrey()); }
  bool CanRide() const;
  bool CanStartRide() const { return CanRide() && !IsUnitDead() && !IsUnitHungry(); }
  const PetsSettings& Settings() const { return _links.settings; }

  // --- commands; true when it was done ---
  bool Perform(PetAction action);
  bool Ride();
  bool CanPerform(PetAction action) const { return _actions.CanPerform(action); }
  bool IsOnCooldown(PetAction action) const { return _actions.IsOnCooldown(action); }
  float GetCooldownProgress(PetAction action) const { return _actions.GetCooldownProgress(action); }

 private:
  using Vec3 = engine::Vec3;

  void Relay();
  // which pet
  bool TryGetCurrentPet();
  void OnMyItemInInventorySelected(state::ItemObject* item);
  void OnInventoryItemCreated(state::InventorySlot& slot);
  void SetCurrentPet(state::ItemObject& item);
  void ReleaseCurrent();
  // where it comes
  void StartSpawn();
  static engine::Task<> SpawnAroundPlayer(engine::Ref<PetController> self, core::UnitSettings* pet,
                                          engine::CancellationToken token);
  static engine::Task<std::optional<Vec3>> TryGetValidSpawnPosition(engine::Ref<PetController> self,
                                                                    Vec3 center,
                                                                    engine::CancellationToken token);
  Vec3 PointOnCircle(Vec3 center) const;
  bool IsAtPetShop(Vec3 position) const;
  void SetUp(PetBotUnit& unit);
  void RetrySpawn();
  // keeping with him
  void RecoverAgent();
  void OnPlayerTeleported(Vec3 position);
  void StartTeleport(Vec3 position);
  static engine::Task<> Teleport(engine::Ref<PetController> self, Vec3 position, int version);
  void OnPlayerVehicleEnter();
  void OnPlayerVehicleExit();
  void ComeBack();
  void OnRaceEntered();
  void OnRaceExited();
  // his fights
  bool CanRespondToCombat() const;
  void OnPlayerAttacked();
  void OnPlayerDamaged();
  void OnPlayerDead();
  // its condition
  void OnPetDead();
  void OnPetDamaged();
  void EnterHungryState();
  void ExitHungryState();
  void OnRideEnded();
  bool Revive();
  static engine::Task<> RestoreAfterPendingDeathAnimation(engine::Ref<PetController> self, int version,
                                                          float remaining);
  bool IsOut() const { return _isActive && _hasPetSpawned && _petUnit; }

  const Links _links;
  PetAttackerProvider _attackerProvider{*this};
  PetPoopSpawner _poopSpawner;
  PetVitalsController _vitals;
  PetBehaviourController _behaviour;
  PetCurrencyController _bank;
  PetRewardsFacade _rewards;
  PetActionController _actions;
  PetRideController _rides;

  engine::Ref<player::InputManager> _input;
  engine::Ref<player::HealthManager> _playerHealth;
  std::vector<engine::Ref<world::ProgressionEntryInteraction>> _petShopEntries;
  core::UnitSettings* _currentPet = nullptr;
  int _currentItemId = 0;
  engine::Ref<PetBotUnit> _petUnit;
  pets::PetType _petType = pets::PetType::None;
  PetBehaviourMode _behaviourMode = PetBehaviourMode::Defend;
  engine::CancellationSource _spawnToken;  // of the pending spawn and of all that waits
  engine::Task<> _spawning;                // the last that was begun
  bool _isActive = false, _hasPetSpawned = false, _hasStarted = false;
  bool _isTeleporting = false, _isInRaces = false;
  int _teleportVersion = 0, _deathVersion = 0;
  float _agentLostSince = 0, _deathStartedAt = 0;  // game time
  core::Subscriptions _listening;
};

}  // namespace pets
