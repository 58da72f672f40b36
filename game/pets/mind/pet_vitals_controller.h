#pragma once
// Keeps the health, hunger and death of the pet that is out in step with the save, where each kind has its own.

#include "engine/base/event.h"
#include "game/pets/care/pet_info_config.h"
#include "game/pets/pets_storage.h"
#include "game/state/storage/storage.h"

namespace pets {

class PetBotUnit;
class PetsSettings;
struct PetUnitData;

class PetVitalsController : public engine::Tracked {
 public:
  static constexpr float MaxSatietyPercent = 100;

  PetVitalsController(const PetsSettings& settings, state::Storage<PetsStorage>& storage)
      : _settings(settings), _storage(storage) {}

  // Each of the first five is followed by OnStateChanged.
  engine::Event<> OnDamaged, OnHpUpdated, OnDead, OnSatietyDecreased, OnSatietyReset, OnStateChanged;
  engine::Event<> OnHungryEntered, OnHungryExited;

  void Attach(PetBotUnit& unit, PetType type);
  void Detach();
  void ApplyInitialState();  // what the save says, death included
  void UpdateSatiety();      // every frame while a living pet is out
  void CheckSatietyState();
  void Feed();
  void Revive();

  PetBotUnit* Unit() const { return _petUnit.Get(); }
  bool IsHungry() const { return _isHungry; }
  PetLifeState LifeState() const { return GetLifeState(_petType); }
  PetLifeState GetLifeState(PetType type) const;  // without a record: dead
  PetStatus GetStatus(bool hasPrey) const;

 private:
  PetVitalsData& GetOrCreateVitals(PetType type);
  PetUnitData CreateUnitData(PetType type);
  bool NormalizeVitals(PetVitalsData& vitals) const;  // true when it had to mend something
  void SaveVitals(bool isDead, bool flushImmediately);
  void ApplyQuietly(const std::function<void()>& change);
  void HandleDamaged();
  void HandleResetHp();
  void HandleDead();

  const PetsSettings& _settings;
  state::Storage<PetsStorage>& _storage;
  engine::Ref<PetBotUnit> _petUnit;
  PetType _petType = PetType::None;
  float _satietyTimer = 0;  // s
  bool _isApplyingState = false, _isHungry = false;
};

}  // namespace pets
