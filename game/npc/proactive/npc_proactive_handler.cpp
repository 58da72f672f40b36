/*
 * Matches the crowd round the player to the counts in the config. A change of config or of the
 * bots' switch clears everybody and starts anew, while the frame update lets one controller think,
 * drops the dead and the distant and asks for replacements. People are made by a routine that
 * pauses between them; _creation holds its handle, its version and whether it runs, and the
 * version tells work that ends late that its result is no longer wanted. Init must come first,
 * since the listeners and Starting use the links and the blackboard it makes.
 */
#include "game/npc/proactive/npc_proactive_handler.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/base/any_of.h"
#include "game/core/config/config_provider.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/time/registration_provider.h"
#include "game/npc/proactive/npc_proactive_provider.h"
#include "game/npc/proactive/npc_proactive_service_data.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/stun/pedestrian_stun_handler.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/skins/characters/skin_provider.h"
#include "game/skins/characters/skin_service_data.h"

namespace npc {

using engine::Routine;
using engine::TheClock;
using engine::TheRandom;
using engine::Vec3;
using engine::Wait;

namespace {

template <class T>
scene::PooledItem<T>& TakeHidden(scene::PoolHandler<T>& pool, const engine::Template& source) {
  scene::PooledItem<T>& item = pool.Pool(source);
  item.Hide();
  return item;
}

// Called from the constructor's initialiser list, so that missing data throws before the reference
// _data is bound.
const NpcProactiveServiceData& DataOf(const NpcProactiveProvider& provider) {
  if (!provider.GetData()) throw engine::NullReference("The proactive people have no data.");
  return *provider.GetData();
}

}  // namespace

// --- life ---

NpcProactiveHandler::NpcProactiveHandler(const NpcProactiveProvider& provider,
                                         const NpcProactiveBindings& bindings)
    : _skinProvider(*provider.GetSkinProvider()),
      _data(DataOf(provider)),
      _serviceData(*provider.GetServiceData()) {
  for (const auto& point : bindings.spawnsParent->Children()) _spawnPoints.push_back(point->Position());
  for (const auto& point : bindings.playerSpawnPoints) _playerPoints.push_back(point->Position());
}

void NpcProactiveHandler::Init(const Links& links) {
  _links.emplace(links);
  _blackboard = std::make_unique<Blackboard>(links.world);
}

void NpcProactiveHandler::AddListeners() {
  _links->configProvider.OnConfigUpdatedEvent.Add(this, &NpcProactiveHandler::OnConfigUpdated);
  _links->settingsProvider.OnBotsStateChanged.Add(this, &NpcProactiveHandler::OnBotsStateChanged);
  _links->world.playerHandler.OnPlayerTeleportedEvent.Add(this, &NpcProactiveHandler::OnPlayerTeleported);
  _links->npcManager.OnReleasedEvent.Add(this, &NpcProactiveHandler::OnNpcReleased);
}

void NpcProactiveHandler::RemoveListeners() {
  _links->configProvider.OnConfigUpdatedEvent.Remove(this, &NpcProactiveHandler::OnConfigUpdated);
  _links->settingsProvider.OnBotsStateChanged.Remove(this, &NpcProactiveHandler::OnBotsStateChanged);
  _links->world.playerHandler.OnPlayerTeleportedEvent.Remove(this, &NpcProactiveHandler::OnPlayerTeleported);
  _links->npcManager.OnReleasedEvent.Remove(this, &NpcProactiveHandler::OnNpcReleased);
  // Cleared before the teardown, so that OnConfigUpdated and OnPlayerTeleported do nothing until
  // Starting is called again.
  _started = false;
  StopCreationRoutine();
  // The listener for released units is gone by now, so these releases no longer come back to
  // OnNpcReleased.
  UninitializeAi();
}

void NpcProactiveHandler::Starting() {
  _started = true;
  // Config events that came earlier were ignored for want of _started, so the present config is
  // applied here.
  OnConfigUpdated();
}

void NpcProactiveHandler::OnConfigUpdated() {
  if (!_started) return;
  TryStartBrains();
  ApplyConfigs();
}

// Does its work only while the blackboard is not started, so a later config leaves the waits as
// they were drawn. The config gives the range of the respawn waits, the constants that of the
// pauses between two people.
void NpcProactiveHandler::TryStartBrains() {
  if (_blackboard->IsStarted()) return;
  const NpcRemoteConfig& config = Blackboard::Config();
  for (float& wait : _spawnWaiters)
    wait = TheRandom().Range(config.minRespawnCooldown, config.maxRespawnCooldown);
  for (float& wait : _spawnDelayers) wait = TheRandom().Range(MinSpawnDelay, MaxSpawnDelay);
  const float now = TheClock().Time();
  _blackboard->Starting(now);
  Blackboard::SetTime(now);
  _blackboard->SetSafeZones(_playerPoints);
  _nextRegularReleaseTime = now + RegularReleaseTime;
}

void NpcProactiveHandler::ApplyConfigs() {
  StopCreationRoutine();
  ReleaseAllControllers();
  RefreshNpcTypes();
  const int total = GetRequiredTotalNpcCount();
  // This also keeps a total of zero out of the division below.
  if (total < 1) return UninitializeAi();
  InitializeAi();
  // Think serves one controller per interval: with 8 people it is 2 / 8 = 0.25 s, and each has his
  // turn about every 2 s.
  _aiUpdateInterval = AIUpdateTime / float(total);
  // The origin is reckoned from the player, so without him nobody is made; UpdateFrame fills the
  // places once he is there.
  if (_blackboard->Player()) RestoreControllers(GetPlayersOrigin(), false);
}

// With the bots switched off the map stays empty, the total is 0 and ApplyConfigs shuts the AI
// down. Entries of one type add up: counts of 2 and 3 give 5.
void NpcProactiveHandler::RefreshNpcTypes() {
  _types.clear();
  if (!_links->settingsProvider.GetBotsState()) return;
  for (const NpcRemoteSpawn& spawn : Blackboard::Config().spawnCounts)
    _types[spawn.GetBehaviorType()] += spawn.count;
}

int NpcProactiveHandler::GetRequiredTotalNpcCount() const {
  int total = 0;
  for (auto [type, count] : _types) total += count;
  return total;
}

void NpcProactiveHandler::InitializeAi() {
  if (std::exchange(_aiInitialized, true)) return;
  Blackboard::SetTime(TheClock().Time());  // it has stood still while nobody was there
  _links->world.gamePlayHandler.RegisterUpdater(*this);
}

void NpcProactiveHandler::UninitializeAi() {
  // The flag drops at once, so a second call finds nothing to do and the updater is unregistered
  // once for each registration.
  if (!std::exchange(_aiInitialized, false)) return;
  _links->world.gamePlayHandler.UnregisterUpdater(*this);
  StopCreationRoutine();
  ReleaseAllControllers();
}

// --- each frame ---

void NpcProactiveHandler::UpdateFrame() {
  if (!_aiInitialized || !_blackboard->Player()) return;
  Blackboard::SetTime(TheClock().Time());
  Think();

  _releaseCheckDuration += TheClock().DeltaTime();
  if (_releaseCheckDuration < ReleaseCheckRate) return;
  _releaseCheckDuration = 0;
  ReleaseDeadControllers(Blackboard::Time);
  RegularReleaseFarControllers();
  // Fills places left by a unit that was released elsewhere or by a run that broke off. While a
  // run is in progress RestoreControllers returns at once.
  if (int(_controllers.size()) < GetRequiredTotalNpcCount()) RestoreControllers(GetPlayersOrigin(), true);
}

// One of them at a time.
void NpcProactiveHandler::Think() {
  _aiUpdateTimer += TheClock().DeltaTime();
  if (_aiUpdateTimer < _aiUpdateInterval) return;
  _aiUpdateTimer = 0;
  if (_controllers.empty()) return;
  // People may have left since the last turn, so the index is brought back into range: 5 with 4
  // people left becomes 1. The check for an empty list keeps the modulo from dividing by zero.
  _aiIndex %= _controllers.size();
  _controllers[_aiIndex++]->Update(Blackboard::Time);
}

const engine::BehaviorTree* NpcProactiveHandler::GetBehaviorTree(size_t index) const {
  return index < _controllers.size() ? &_controllers[index]->GetBehaviorTree() : nullptr;
}

// --- where they appear ---

bool NpcProactiveHandler::IsCloseToSpawn(Vec3 point) const {
  return std::ranges::any_of(
      _playerPoints, [&](Vec3 own) { return Vec3::Distance(own, point) <= _serviceData.closeSpawnDistance; });
}

// Picks the spawn point nearest to the source by squared distance, which orders points as the true
// distance does. For a player with few sessions, points close to his own spawns are passed over:
// if the one 30 m away is too close to them, the one 50 m away wins. When no point is left, the
// source itself comes back.
Vec3 NpcProactiveHandler::GetSpawnOrigin(Vec3 source) const {
  const bool isNewPlayer =
      _links->world.registrationProvider.GetSessions() <= Blackboard::Config().disableCloseSpawnSessions;
  Vec3 origin = source;
  float least = std::numeric_limits<float>::max();
  for (Vec3 point : _spawnPoints) {
    const float distance = (point - source).SqrLength();
    if (distance > least || (isNewPlayer && IsCloseToSpawn(point))) continue;
    least = distance, origin = point;
  }
  return origin;
}

// Scatters people on the ground plane, hence the circle's y goes into z. The spot is moved onto
// the navigation mesh before it is raised, so the lift is kept.
Vec3 NpcProactiveHandler::GetSpawnPosition(Vec3 origin) const {
  const engine::Vec2 offset = TheRandom().InsideCircle() * SpawnRadius;
  return _blackboard->GetNavMeshPosition(origin + Vec3(offset.x, 0, offset.y)) +
         Vec3::Up() * SpawnVerticalOffset;
}

// --- making them ---

void NpcProactiveHandler::RestoreControllers(Vec3 position, bool useSpawnWaiter) {
  if (_creation.InProgress) return;
  // Counts down on a copy: 3 wanted and 1 present leave 2 to make. A type that is no longer wanted
  // falls below zero, and the loop in CreateControllers skips it.
  Counts missing = _types;
  for (const auto& controller : _controllers) --missing[controller->GetBehaviorType()];
  _creation.Routine = _blackboard->StartWork(CreateControllers(position, std::move(missing), useSpawnWaiter));
}

Routine NpcProactiveHandler::CreateControllers(Vec3 position, Counts missing, bool useSpawnWaiter) {
  // However the run ends, the next may begin; unless one has taken its place already.
  const struct Run {
    engine::Ref<NpcProactiveHandler> handler;
    int version;
    ~Run() {
      if (handler && handler->_creation.Version == version) handler->_creation = {.Version = version};
    }
  } run{this, _creation.Version};
  _creation.InProgress = true;

  // A replacement comes after a random wait; a new crowd, or one that follows the player to
  // another place, begins at once.
  if (useSpawnWaiter) co_yield Wait::Seconds(core::AnyOf(_spawnWaiters));
  for (auto [type, count] : missing) {
    for (int i = 0; i < count; ++i) {
      // The origin stays the same for the whole run, but each person gets a random spot of his own
      // round it.
      engine::Task<> task = CreateController(type, GetSpawnPosition(position), run.version);
      co_yield SpawnTasks::Wait(task);
      // A failure ends the whole run. Run then clears InProgress, so a later check in UpdateFrame
      // can start another for those still missing.
      if (!task.IsSucceeded()) co_return;
      co_yield Wait::Seconds(core::AnyOf(_spawnDelayers));
    }
  }
}

engine::Task<> NpcProactiveHandler::CreateController(BehaviorType type, Vec3 position, int version) {
  // The handler may be destroyed during the wait for the pool, so no member may be touched after
  // it until this reference has been checked.
  engine::Ref self(this);
  HumanBotUnit* unit = co_await _links->npcManager.PoolAsync(_data.characterTemplate.npc, position, {});
  if (!self) co_return;  // without the handler there is no pool either
  // The run may have been stopped, or the player may have gone, during the wait. The unit has no
  // controller yet, so it goes straight back.
  if (version != _creation.Version || !_blackboard->Player()) co_return _links->npcManager.Release(unit);

  // C++ leaves the order of arguments open; a statement of its own makes the melee weapons come
  // before the ranged ones in the random draws.
  Proactive::MeleeWeapons melee = GetMeleeWeapons();
  auto role =
      std::make_unique<Proactive>(*unit, _links->world.playerHandler, std::move(melee), GetRangedWeapons());
  auto controller = std::make_unique<BehaviorController>(std::move(role), *_blackboard, type);
  controller->GetNpc().SetHealth(Blackboard::Config().health);
  _links->stunHandler.Register(*unit, false, StunPose::Ragdoll);
  if (unit->HasSkinConfiguration()) UpdateSkin(*unit->SkinConfiguration());
  // Nothing waits between these two steps, so no other code on this thread sees a unit on the
  // blackboard without its controller in the list.
  _blackboard->RegisterUnit(controller->GetNpc());
  _controllers.push_back(std::move(controller));
}

// The version goes up before the routine is stopped. If it goes from 3 to 4, the old run's
// destructor sees the difference and leaves the new state alone, and a CreateController still
// waiting gives its unit back. The handle is copied out first because the reset wipes it.
void NpcProactiveHandler::StopCreationRoutine() {
  const engine::RoutineHandle routine = _creation.Routine;
  _creation = {.Version = _creation.Version + 1};
  _blackboard->StopWork(routine);
}

// The default weapon always comes first; a random one follows if the list has any.
Proactive::MeleeWeapons NpcProactiveHandler::GetMeleeWeapons() {
  Proactive::MeleeWeapons weapons;
  weapons.emplace_back(TakeHidden(_meleeWeaponsPool, *_data.meleeDefaultWeapon));
  if (!_data.meleeWeapons.empty())
    weapons.emplace_back(TakeHidden(_meleeWeaponsPool, *core::AnyOf(_data.meleeWeapons)));
  return weapons;
}

Proactive::RangedWeapons NpcProactiveHandler::GetRangedWeapons() {
  Proactive::RangedWeapons weapons;
  if (!_data.rangedWeapons.empty())
    weapons.emplace_back(TakeHidden(_rangedWeaponsPool, *core::AnyOf(_data.rangedWeapons)));
  return weapons;
}

void NpcProactiveHandler::UpdateSkin(skins::SkinConfiguration& configuration) {
  for (const skins::SkinElement* element : _data.DrawOutfit()) _skinProvider.Attach(configuration, *element);
}

// --- letting them go ---

void NpcProactiveHandler::ReleaseDeadControllers(float time) {
  if (_creation.InProgress) return;
  auto isGone = [&](const Proactive& one) {
    // A dead man stays for 5 s, but one who is no longer available goes at the first check.
    return !one.IsAvailable() || (one.IsDead() && time - one.GetDeadTime() >= ReleaseDeadTime);
  };
  if (ReleaseControllers(isGone)) RestoreControllers(GetPlayersOrigin(), true);
}

void NpcProactiveHandler::RegularReleaseFarControllers() {
  if (_creation.InProgress || Blackboard::Time < _nextRegularReleaseTime) return;
  const Vec3 origin = GetPlayersOrigin();
  // The next time is not moved on here, so once the 5 s are over a new origin is noticed at the
  // next check, about a second later.
  if (origin == _lastSpawnOrigin) return;
  _nextRegularReleaseTime = Blackboard::Time + RegularReleaseTime;
  ReleaseFarControllers(origin);
}

void NpcProactiveHandler::OnPlayerTeleported(Vec3 position) {
  if (_started && _aiInitialized) ReleaseFarControllers(GetSpawnOrigin(position));
}

void NpcProactiveHandler::ReleaseFarControllers(Vec3 origin) {
  const engine::Node* player = _blackboard->Player();
  if (!player) return;
  _lastSpawnOrigin = origin;
  auto isLeftBehind = [&](const Proactive& one) {
    // He must be far from both places: somebody 130 m from the player but 20 m from the new origin
    // stays, as he is already where the player's people belong.
    return !one.IsAvailable() ||
           (one.Distance(player->Position()) >= ReleaseDistance && one.Distance(origin) >= ReleaseDistance);
  };
  if (!ReleaseControllers(isLeftBehind)) return;
  // Without this a run in progress would make RestoreControllers return, and people would go on
  // appearing at the old origin.
  StopCreationRoutine();
  RestoreControllers(origin, false);
}

void NpcProactiveHandler::OnNpcReleased(HumanBotUnit& unit) {
  // The unit is already on its way back, so it must not be released a second time. The empty place
  // is filled by the check in UpdateFrame.
  ReleaseControllers([&](const Proactive& one) { return one.GetUnit() == &unit; }, false);
}

void NpcProactiveHandler::ReleaseAllControllers() {
  ReleaseControllers([](const Proactive&) { return true; });
}

// They leave the list first: a unit's release comes back here. False when nobody was due.
bool NpcProactiveHandler::ReleaseControllers(const std::function<bool(const Proactive&)>& isDue,
                                             bool releaseUnits) {
  std::vector<std::unique_ptr<BehaviorController>> due;
  for (auto& controller : _controllers) {
    if (isDue(controller->GetNpc())) due.push_back(std::move(controller));
  }
  // Moving out leaves null pointers behind. They must go before any unit is released, because the
  // nested call would look through them for its unit.
  std::erase(_controllers, nullptr);
  for (auto& controller : due) {
    Proactive& role = controller->GetNpc();
    _blackboard->UnRegisterUnit(role);
    controller->Dispose();
    role.Dispose();
    if (releaseUnits) _links->npcManager.Release(role.GetUnit());
  }
  return !due.empty();
}

}  // namespace npc
