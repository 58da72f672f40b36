#pragma once
// Runs one spawn group: decides on every pass which free spots get a unit and which units go. Unit is the units'
// class and Role the IRoleStatic that each spot gives them; observer.cpp lists the pairs that exist.

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "engine/async/routine.h"
#include "game/npc/spawning/groups/group_rules.h"
#include "game/npc/spawning/unit_manager.h"

namespace npc {

class StaticSpawnerSettings;

// The last word of a spawner's owner; may be empty.
using CanSpawn = std::function<bool(IGroup&, core::UnitSettings*)>;

// What the observers of one spawner share.
template <class Unit>
struct SpawnerSetup {
  core::ICoroutineHandler& coroutines;
  UnitManager<Unit>& manager;
  const StaticSpawnerSettings& settings;
  bool ambient = false;  // its units keep out of reserved areas
  CanSpawn canSpawn = {};
  void (*dress)(Unit&) = nullptr;  // gives each new unit what only this spawner's have
  SpawnConditions conditions = {};
};

// One spot of a group and whoever stands on it.
template <class Unit, class Role>
struct Slot {
  engine::Pose pose;
  std::vector<engine::Ref<UnitBehaviour>> behaviours;
  core::UnitSettings* originalTemplate = nullptr;
  core::UnitSettings* currentTemplate = nullptr;
  Role role;
  bool busy = false;       // the role holds a unit
  bool locked = false;     // a spawn is under way
  float cooldownTime = 0;  // game time until which passes leave it alone
};

template <class Unit, class Role>
class Observer : public engine::Tracked {
 public:
  static constexpr float LockedSpawnTime = 15;  // seconds for which a new unit is not judged

  Observer(IGroup& group, const SpawnerSetup<Unit>& setup);
  void Init();
  void RefreshSettings();
  void Starting();
  void Dispose();  // its units stay

  IGroup* Group() const { return _group.Get(); }
  engine::Vec3 Position() const { return _position; }
  std::vector<Unit*> GetSpawnedUnits() const;

  // The passes, with where the player is and where he soon will be. They never throw.
  void Update(engine::Vec3 current, engine::Vec3 future);
  void OnPlayerTeleported(engine::Vec3 playerPosition);
  void OnDayPeriodChanged(engine::Vec3 current, engine::Vec3 future);
  // Judges the new units too, if they are random ones: nobody comes back for those.
  void ThinOut(engine::Vec3 current, engine::Vec3 future);

  void OnFeatureUnlocked(core::ProfileLevelingUnlockableFeature feature);
  // Units of the old kind go; new ones come with a later pass, or at once where the old ones were.
  void ReplaceTemplate(core::UnitSettings* old, core::UnitSettings* replacement);
  void ReplaceTemplateWithRespawn(core::UnitSettings* old, core::UnitSettings* replacement);

 private:
  using OwnSlot = Slot<Unit, Role>;
  // On an ordinary pass units appear only far off and ahead of the player; after a teleport nobody sees them come.
  enum class Checks { Standard, Teleport };
  struct Pending {
    OwnSlot* slot;
    core::UnitSettings* settings;
    bool operator==(const Pending&) const = default;
  };

  void Pass(engine::Vec3 current, engine::Vec3 future, Checks checks);
  void InternalUpdate(engine::Vec3 current, engine::Vec3 future, Checks checks);
  bool IsInReach(engine::Vec3 current, engine::Vec3 future, Checks checks) const;
  bool IsWrongPeriod() const;
  bool IsTaken(const engine::Pose& spot) const;  // by a vehicle that somebody has left there
  void UpdateBusySlot(OwnSlot& slot, engine::Vec3 current, engine::Vec3 future);
  void Fill(std::vector<OwnSlot*>& free, int count);

  void SpawnInPosition(OwnSlot& slot, core::UnitSettings* settings, const engine::Pose& pose);
  bool IsAllowed(core::UnitSettings* settings) const;
  engine::Task<> Spawn(OwnSlot& slot, core::UnitSettings* settings, engine::Pose pose);
  static engine::Routine SpawnInit(engine::Ref<Observer> self, OwnSlot& slot);
  void PrepareRole(OwnSlot& slot);
  void ReleaseSlot(OwnSlot& slot);
  void ClearSlot(OwnSlot& slot);
  void OnExternallyReleased(Unit& unit);
  void Replace(core::UnitSettings* old, core::UnitSettings* replacement, bool respawn);

  void ChooseNextUnused();
  void WatchUsage(Unit& unit, bool watch);
  void SaveCarUsage();
  void Trace(const char* what) const;

  engine::Ref<IGroup> _group;
  const SpawnerSetup<Unit>& _setup;
  const std::string _name;
  const engine::Vec3 _position;
  const std::string _unitUsedName;  // as it was saved when the scene began
  std::deque<OwnSlot> _slots;
  std::vector<Pending> _pendingUnits;  // they wait for a feature of the profile
  DynamicGroupSettings _rules;
  // Each variant as the settings name it, and what has replaced it since.
  struct Variant {
    core::UnitSettings *original, *current;
  };
  std::vector<Variant> _variants;
};

}  // namespace npc
