/*
 * Holds what the proactive units of a scene share and answers their questions from it. Roles are
 * entered in lists by what they do, and the permission checks compare the length of a list with
 * its maximum before one more may join. Claimed nodes sit in `_observables`, which the searches
 * consult when asked to leave out observed ones. Chests and weapons are gathered once in
 * `Starting`, so searches for them find nothing before it, while coins, vehicles and characters
 * are looked up at each call. Cooldowns and the quiet period at the start are measured against the
 * static `Time`.
 */
#include "game/npc/proactive/behavior/blackboard.h"

#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "game/core/base/tags_layers.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/time/registration_provider.h"
#include "game/npc/proactive/proactive.h"
#include "game/npc/traffic/path_handler.h"
#include "game/player/player_handler.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/gameplay/current_job.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/coins_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/world/interactables/pickups/gift_pickups.h"
#include "game/world/interactables/pickups/interactive_weapon_temp_pickup.h"

namespace npc {

using engine::Node;
using engine::Ref;
using engine::Vec3;

namespace {

constexpr size_t kOverlaps = 5;

// Keeps the nodes instead of the components, so that chests and weapons can go through the same
// `GetNearestObject`.
template <class T>
std::vector<Ref<Node>> NodesWith() {
  std::vector<Ref<Node>> nodes;
  for (T* component : scene::GameObjects::GetSceneObjects<T>()) nodes.emplace_back(component->GetNode());
  return nodes;
}

// A role that enters twice is held once, so the length of a list is the number of different people
// in it.
void AddOnce(std::vector<Proactive*>& roles, Proactive& role) {
  if (std::ranges::count(roles, &role) == 0) roles.push_back(&role);
}

// The first test keeps 0 as "never": at `Time` 10 with a cooldown of 30, 10 - 0 < 30 would hold
// although nothing had happened yet. A stamp of 120 with 30 seconds counts as recent until just
// before 150.
bool IsRecent(float time, float seconds) { return time > 0 && Blackboard::Time - time < seconds; }

}  // namespace

const NpcRemoteConfig& Blackboard::Config() { return core::ConfigProvider::Config->AdvancedNpcConfig; }

void Blackboard::Starting(float startTime) {
  _isStarted = true;
  // The period of `IsIgnorePlayer` runs from here.
  _startTime = startTime;
  // A snapshot: a pickup that appears later is not found until this runs again, and one that has
  // gone is skipped by the null test in `GetNearestObject`.
  _chests = NodesWith<world::InteractiveGiftPickup>();
  _weapons = NodesWith<world::InteractiveWeaponTempPickup>();
}

// --- who does what ---

void Blackboard::RegisterUnit(Proactive& role) { AddOnce(_allUnits, role); }

void Blackboard::UnRegisterUnit(Proactive& role) {
  // A role that is not registered leaves lists and claims untouched.
  if (std::erase(_allUnits, &role) == 0) return;
  // The lists hold bare pointers, so a role has to leave them all before it is destroyed.
  for (auto& [list, roles] : _lists) std::erase(roles, &role);
  // Frees only the claim on the role itself; what he has claimed elsewhere is not released here.
  RemoveObservable(role.GetTransform());
}

void Blackboard::AddNpcToList(List list, Proactive& role) { AddOnce(_lists[list], role); }
void Blackboard::RemoveNpcFromList(List list, Proactive& role) { std::erase(_lists[list], &role); }

int Blackboard::GetCountInList(List list) const {
  // `find` leaves the map as it is, where `operator[]` would insert an empty list and could not be
  // used in a const method.
  auto found = _lists.find(list);
  return found == _lists.end() ? 0 : int(found->second.size());
}

// A node is claimed at most once, with neither owner nor count, so a single `RemoveObservable`
// frees it, whoever claimed it.
void Blackboard::AddObservable(Node* node) {
  if (node && CanObserve(*node)) _observables.emplace_back(node);
}

void Blackboard::RemoveObservable(const Node* node) {
  // Empty references go in the same pass, so claims on vanished nodes don't pile up.
  std::erase_if(_observables, [&](const Ref<Node>& claimed) { return !claimed || claimed == node; });
}

bool Blackboard::CanObserve(const Node& node) const {
  return std::ranges::none_of(_observables, [&](const Ref<Node>& claimed) { return claimed == &node; });
}

// --- what may be begun ---

bool Blackboard::CanAttackPlayer() const {
  const core::RegistrationProvider& registration = _links.registrationProvider;
  // Both limits are lower bounds; a player who just reaches them may be attacked.
  if (registration.GetSessions() < Config().minAttackSession) return false;
  if (registration.GetPlayTimeMinutes() < Config().minAttackPlaytimeMinutes) return false;
  if (IsPlayerSafe() || IsIgnorePlayer() || IsAttackCooldownActive()) return false;
  // A wanted player is left alone on foot but not in a vehicle. An important activity protects him
  // in both cases.
  if ((IsPlayerWanted() && !IsPlayerDriver()) || HasImportantActivity()) return false;
  // Strictly less, as the asker is not in the list yet: with a maximum of 2, the third is turned
  // away.
  return GetCountInList(List::Attackers) < MaxPlayerAttackers;
}

bool Blackboard::CanTreasureHunt() const {
  return GetCountInList(List::TreasureHunters) < MaxTreasureHunters && _links.coinsHandler.HasCoins();
}

// Unlike an attack, following is not held back by safe zones or by the player being wanted.
bool Blackboard::CanFollowPlayer() const {
  return !IsIgnorePlayer() && !IsFollowCooldownActive() && !HasImportantActivity() &&
         GetCountInList(List::Followers) < MaxPlayerFollowers;
}

bool Blackboard::CanWanderNearPlayer() const {
  return !IsIgnorePlayer() && GetCountInList(List::WanderersNearPlayer) < MaxWanderersNearPlayer;
}

// --- the player ---

Node* Blackboard::Player() const { return _links.playerHandler.GetAttacker(); }
int Blackboard::GetPlayerHealth() const { return _links.playerHandler.GetHealth(); }
bool Blackboard::IsPlayerWanted() const { return _links.gameMachine.WantedState.IsActive(); }
bool Blackboard::IsPlayerDriver() const { return _links.playerHandler.IsDriver(); }
// With a start at 40 and 60 seconds to ignore, the player is left alone until `Time` reaches 100.
bool Blackboard::IsIgnorePlayer() const { return Time - _startTime < float(Config().ignoreStartSeconds); }
bool Blackboard::IsAttackCooldownActive() const { return IsRecent(_lastAttackTime, Config().attackCooldown); }
bool Blackboard::IsFollowCooldownActive() const { return IsRecent(_lastFollowTime, Config().followCooldown); }

// Needs a player node, since it is dereferenced at once. The rim of a zone still counts as inside,
// and without zones he is never safe.
bool Blackboard::IsPlayerSafe() const {
  const Vec3 player = Player()->Position();
  return std::ranges::any_of(
      _safeZones, [&](Vec3 zone) { return Vec3::Distance(zone, player) <= Config().safeZoneRadius; });
}

bool Blackboard::HasImportantActivity() const {
  using enum scene::Job;
  const scene::Job job = scene::CurrentJob(_links.gamePlayHandler);
  return job == Hunter || job == Rampage || job == Kitchen || job == Taxi;
}

// --- searches ---

template <class Range>
Node* Blackboard::GetNearestObject(const Range& nodes, Vec3 position, float radius,
                                   bool excludeObserved) const {
  Node* nearest = nullptr;
  // Squared lengths are compared, which spares the root. Starting from the squared radius makes
  // one test serve as both limit and minimum: with radius 10 it begins at 100, a node 6 away
  // lowers it to 36, and one 8 away (64) is then passed over.
  float least = radius * radius;
  for (const auto& node : nodes) {
    if (!node || !node->IsActive() || (excludeObserved && !CanObserve(*node))) continue;
    const float distance = (node->Position() - position).SqrLength();
    // With `<=` a node exactly on the radius still counts, and of two equally far the later one
    // wins.
    if (distance <= least) least = distance, nearest = &*node;
  }
  return nearest;
}

// The physics query picks colliders that touch the sphere, but `GetNearestObject` then measures to
// the node's position. A large body that reaches into the sphere while its position lies outside
// is therefore dropped.
Node* Blackboard::GetNearestCollider(uint32_t layers, Vec3 position, float radius,
                                     bool excludeObserved) const {
  std::array<engine::Found, kOverlaps> overlaps;
  engine::ThePhysics().OverlapSphere(position, radius, layers, overlaps, engine::Triggers::Include);
  std::array<Node*, kOverlaps> nodes;
  // All slots are handed on, not just the hits, so unfilled ones must fall to the null test in
  // `GetNearestObject`.
  std::ranges::transform(overlaps, nodes.begin(), &engine::Found::node);
  return GetNearestObject(nodes, position, radius, excludeObserved);
}

Node* Blackboard::GetNearestWeapon(Vec3 position, float radius, bool excludeObserved) const {
  return GetNearestObject(_weapons, position, radius, excludeObserved);
}

Node* Blackboard::GetNearestChest(Vec3 position, float radius, bool excludeObserved) const {
  return GetNearestObject(_chests, position, radius, excludeObserved);
}

Node* Blackboard::GetNearestTreasure(Vec3 position, float radius, bool excludeObserved) const {
  // The list of coins is a temporary that lives for this call; the result points at the node
  // itself, not into the list.
  return GetNearestObject(GetCoins(), position, radius, excludeObserved);
}

Node* Blackboard::GetNearestVehicle(Vec3 position, float radius, bool excludeObserved) const {
  return GetNearestCollider(uint32_t(core::TagsLayers::GetVehiclesLayer()), position, radius,
                            excludeObserved);
}

Node* Blackboard::GetNearestNpc(Vec3 position, float radius, bool excludeObserved) const {
  return GetNearestCollider(uint32_t(core::TagsLayers::GetAICharacterLayer()), position, radius,
                            excludeObserved);
}

std::vector<Node*> Blackboard::GetCoins() const { return _links.coinsHandler.GetCoins(); }

Vec3 Blackboard::GetNavMeshPosition(Vec3 position) const {
  Vec3 onMesh;
  return GetNavMeshPosition(position, onMesh) ? onMesh : position;
}

bool Blackboard::GetNavMeshPosition(Vec3 position, Vec3& onMesh) const {
  return _links.pathHandler.GetNearestPedestrianPosition(position, onMesh, MaxPositionError);
}

// --- services ---

void Blackboard::PlayEffect(const scene::EffectEvent& effect) const {
  _links.effectsHandler.PlayEffect(effect);
}

engine::RoutineHandle Blackboard::StartWork(engine::Routine routine) const {
  scene::GamePlayHandler& root = _links.gamePlayHandler;
  // An inactive root gets no coroutine, and the caller receives an empty handle, which `StopWork`
  // accepts and ignores.
  return root.GetNode().IsActive() ? root.StartCoroutine(std::move(routine)) : engine::RoutineHandle();
}

void Blackboard::StopWork(engine::RoutineHandle handle) const {
  if (handle) _links.gamePlayHandler.StopCoroutine(handle);
}

}  // namespace npc
