/*
 * Bakes a walkable deck from the boat's box colliders and looks after the one officer who fights
 * on it. TryOpenDeck has to succeed before SetDeckCrew takes effect, and CloseDeck undoes both. In
 * between, OnUpdate decides whether he may shoot and when he is called back, while OnLateUpdate
 * carries mesh and man along with the boat. A deck may be open without a crew, but _crew is set
 * only on an open deck and is dropped together with it.
 */
#include "game/vehicles/physics/boats/police_boat.h"

#include "engine/base/clock.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/damage/i_damage.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"
#include "game/vehicles/physics/boats/boat_driver_hitbox.h"
#include "game/vehicles/physics/boats/boat_ejection.h"
#include "game/vehicles/physics/cars/vehicle_npc_damage_collider.h"

namespace vehicles {

using engine::Collider;
using engine::NavAgent;
using engine::Node;
using engine::Vec3;

namespace {

constexpr int kHumanoidAgentTypeId = 0;
constexpr float kMinDeckUpright = 0.9f;
constexpr float kDeckCell = 0.1f, kDeckTile = 8;  // m: the town's mesh is too coarse for a deck

// A mask has one bit per area, at the area's index: index 3 would give 1 << 3 = 8.
engine::AreaMask DeckMask() { return engine::AreaMask(1) << PoliceBoat::DeckArea(); }

}  // namespace

void PoliceBoatCombatSettings::Fields(engine::Archive& a) {
  a("disembarkDistance", disembarkDistance)("disembarkSpeed", disembarkSpeed)("turnThrottle", turnThrottle);
  a("fullSteerAngle", fullSteerAngle)("maxTurnTime", maxTurnTime);
  a("deckSpotSearchRadius", deckSpotSearchRadius)("lineOfFireHeight", lineOfFireHeight);
  a("reboardDistance", reboardDistance)("reboardDelay", reboardDelay)("deckLayerMask", deckLayerMask);
}

int PoliceBoat::DeckArea() { return engine::TheNavigation().FindArea("Deck"); }

void PoliceBoat::OnCreated() {
  if (auto* seat = GetNode().GetFirstBelow<VehicleEnterableView>(true)) {
    seat->OnEnter.Add(this, [this, seat] {
      if (!seat->IsDrivenByAI()) OnTakenByPlayer();
    });
  }
  // Gathered once. These colliders both block the line of fire and supply the deck's boxes, so
  // triggers and the driver's hitbox must stay out.
  for (Collider* collider : GetNode().GetBelow<Collider>(true)) {
    if (!collider->IsTrigger() && !collider->GetNode().GetComponent<BoatDriverHitbox>())
      _colliders.push_back(collider);
  }
}

// --- the deck ---

engine::Pose PoliceBoat::BoatPose() const { return {GetNode().Position(), GetNode().Rotation()}; }

// On failure the position is zero and the boat is as before: CloseDeck drops the new mesh and
// switches the obstacle on again. It can do so because _deck is already set by then.
bool PoliceBoat::TryOpenDeck(Vec3& position) {
  position = {};
  const auto* damage = GetNode().GetComponent<scene::IDamage>();
  if (IsDeckOpen() || (damage && damage->IsDead()) || GetNode().Up().y < kMinDeckUpright) return false;
  if (view.obstacle) view.obstacle->SetEnabled(false);
  _deck = BuildDeck();
  const std::optional<Vec3> spot = NearestOnDeck(view.deckSpot->Position());
  if (!spot) CloseDeck();
  position = spot.value_or(Vec3());
  return spot.has_value();
}

// The mesh is built in the boat's frame, so it stays valid while the boat moves; only the pose
// handed to UseMesh changes.
std::shared_ptr<const engine::Navigation> PoliceBoat::BuildDeck() const {
  const Node& boat = GetNode();
  engine::NavSource source;
  for (const auto& collider : _colliders) {
    auto* box = dynamic_cast<const engine::BoxCollider*>(collider.Get());
    if (!box || !box->IsActive() || !combat.deckLayerMask.Contains(box->GetNode().layer)) continue;
    const Node& node = box->GetNode();
    source.AddBox({boat.ToLocal(node.ToWorld(box->Center())), boat.Rotation().Inverse() * node.Rotation()},
                  box->Size() * node.Scale(), DeckArea());
  }
  // Starts as a single point at the boat's origin and grows to hold each box corner.
  engine::Bounds bounds = engine::Bounds::FromCenter({}, {});
  for (Vec3 corner : source.Corners()) bounds.Add(corner);

  // Works on a copy of the town's settings, cut down to the humanoid agent, so the finer cells and
  // smaller tiles stay with this mesh.
  engine::NavSettings settings = engine::TheNavigation().Settings();
  settings.agents.resize(kHumanoidAgentTypeId + 1);
  settings.agents.back().cell = kDeckCell;
  settings.tileSize = kDeckTile;
  auto deck = std::make_shared<engine::Navigation>(settings);
  deck->BuildNow(source, bounds);
  return deck;
}

// Takes and returns world points, though the search runs in the boat's frame. Needs an open deck;
// gives nothing if no deck lies within deckSpotSearchRadius.
std::optional<Vec3> PoliceBoat::NearestOnDeck(Vec3 point) const {
  engine::NavHit hit;
  if (!_deck->FindNearest(GetNode().ToLocal(point), combat.deckSpotSearchRadius, kHumanoidAgentTypeId,
                          DeckMask(), &hit)) {
    return std::nullopt;
  }
  return GetNode().ToWorld(hit.position);
}

// Harmless to call twice. The crew is released first, while _crew still holds the settings he gets
// back.
void PoliceBoat::CloseDeck() {
  if (!IsDeckOpen()) return;
  if (_crew && _crew->Unit) ReleaseCrew();
  _crew.reset();
  _deck.reset();
  if (view.obstacle) view.obstacle->SetEnabled(true);
}

bool PoliceBoat::HasLineOfFire(Vec3 target) const {
  return !IsBlockedByBoat(view.deckSpot->Position(), target);
}

// Both ends are raised by the same height, as only the start is shifted and the way stays the
// same. With 1.2 m, a shot from y 4.6 to y 5 is tested from 5.8 to 6.2.
bool PoliceBoat::IsBlockedByBoat(Vec3 from, Vec3 to) const {
  const Vec3 start = from + Vec3::Up() * combat.lineOfFireHeight, way = to - from;
  return std::ranges::any_of(_colliders, [&](const auto& collider) {
    return collider && collider->IsActive() && collider->Raycast(start, way, way.Length());
  });
}

// --- the crew ---

bool PoliceBoat::HasDeckCrew(const npc::HumanBotUnit* unit) const {
  return unit && _crew && _crew->Unit.Get() == unit;
}

// Needs a _crew, but its unit may be gone by now: the null reference then counts as off the deck,
// and OnUpdate closes it.
bool PoliceBoat::IsCrewOnDeck() const {
  const npc::HumanBotUnit* crew = _crew->Unit.Get();
  return crew && crew->IsSpawned() && crew->Agent() && !crew->IsDead() && !crew->IsSwimming();
}

void PoliceBoat::SetDeckCrew(npc::HumanBotUnit& crew, std::function<bool()> isPlayerSeen,
                             std::function<engine::Task<>()> returnToWheel) {
  if (!IsDeckOpen() || !crew.Agent()) return;
  NavAgent& agent = *crew.Agent();
  // His own area mask is saved here, before it is overwritten below; ReleaseCrew puts it back.
  _crew = DeckCrew{.Unit = crew,
                   .IsPlayerSeen = std::move(isPlayerSeen),
                   .ReturnToWheel = std::move(returnToWheel),
                   .AreaMask = agent.areaMask};
  crew.SetWaterChase(false, false);
  if (npc::Puppet* puppet = crew.Puppet()) {  // so that he can get up on it
    _crew->GroundLayers = puppet->groundLayers;
    puppet->groundLayers |= engine::LayerMask(combat.deckLayerMask.mask);
  }
  agent.areaMask = DeckMask();
  agent.UseMesh(_deck, BoatPose());
  // The boat has drifted while he was fetched, and the town's mesh may have drawn him down to the water.
  if (auto spot = NearestOnDeck(view.deckSpot->Position())) agent.Warp(*spot);
  SetStanding(true);
}

// While he stands, what the boat knocks others over with leaves him alone. Once he has fallen he lies on it.
void PoliceBoat::SetStanding(bool standing) {
  _crew->IsStanding = standing;
  const npc::Puppet* puppet = _crew->Unit->Puppet();
  const auto* hull = GetNode().GetComponent<VehicleNpcDamageCollider>();
  if (!puppet || !hull) return;
  for (const auto& collider : hull->GetDamageColliders()) {
    if (!collider) continue;
    collider->SetMaterial({});  // not as slippery as the hull, or he would slide overboard
    // Each muscle is paired with each hull collider, and the same call with false restores the
    // contact.
    for (const npc::Muscle* muscle : puppet->Muscles()) {
      engine::ThePhysics().IgnoreCollision(muscle->GetCollider(), *collider, standing);
    }
  }
}

// Runs while _crew is still set. SetStanding(false) comes in only if he stands, to end the ignored
// collisions, which would otherwise outlast his stay.
void PoliceBoat::ReleaseCrew() {
  NavAgent* agent = _crew->Unit->Agent();
  if (!agent) return;
  agent->areaMask = _crew->AreaMask;
  agent->UseMesh(nullptr);
  if (_crew->IsStanding) SetStanding(false);
  if (npc::Puppet* puppet = _crew->Unit->Puppet()) {
    puppet->platformVelocity = {};
    puppet->groundLayers = _crew->GroundLayers;
  }
}

void PoliceBoat::OnTakenByPlayer() {
  if (!_crew) return;
  // Copied, because CloseDeck clears _crew. He must be off the deck's mesh before he is thrown.
  const engine::Ref<npc::HumanBotUnit> crew = _crew->Unit;
  CloseDeck();
  if (crew && crew->IsSpawned() && !crew->IsDead()) BoatEjection::ThrowOverboard(crew.Get(), &GetNode());
}

void PoliceBoat::OnUpdate() {
  if (!_crew) return;
  if (!IsCrewOnDeck()) return CloseDeck();
  ControlFire();
  WatchPlayer();
}

// With the boat in the way he runs on round it instead of shooting.
void PoliceBoat::ControlFire() {
  npc::NpcBrain& brain = *_crew->Unit->Brain();
  NavAgent& agent = brain.Agent();
  const Node* target = brain.CurrentTarget();
  if (!target || !IsBlockedByBoat(brain.GetNode().Position(), target->Position())) {
    agent.stoppingDistance = brain.combat.attackDistance;
    return;
  }
  // Otherwise he would halt at his attack distance with the boat still between them.
  agent.stoppingDistance = 0;
  if (agent.IsPathPending() && agent.speed <= 0) agent.speed = brain.walk.runSpeed;
  brain.combat.attackTimer = 0;
}

bool PoliceBoat::IsPlayerLost() const {
  const npc::NpcBrain& brain = *_crew->Unit->Brain();
  const Node* target = brain.CurrentTarget();
  if (!target || !_crew->IsPlayerSeen()) return true;
  // Something other than the boat hides the player, so he is lost. Behind the boat itself he is
  // not, since the officer can walk round it.
  if (brain.senses.IsTargetObstructed() && !IsBlockedByBoat(brain.GetNode().Position(), target->Position()))
    return true;
  const float distance = (target->Position() - GetNode().Position()).Flat().Length();
  // The shorter reach decides: with an attack distance of 20 and a reboardDistance of 35, the
  // player is lost beyond 20 m. Height does not count.
  return distance > std::min(combat.reboardDistance, brain.combat.attackDistance);
}

// Only an unbroken loss counts, as one update with the player in view, or with the officer knocked
// down, sets the time back to 0. While an errand is under way no second one starts.
void PoliceBoat::WatchPlayer() {
  if (_crew->Returning && !_crew->Returning->IsDone()) return;
  const bool isLost = !_crew->Unit->IsKnockedDown() && IsPlayerLost();
  _crew->LostTime = isLost ? _crew->LostTime + engine::TheClock().DeltaTime() : 0;
  if (!isLost || _crew->LostTime < combat.reboardDelay) return;
  _crew->LostTime = 0;
  // It may close the deck before it comes back, so it runs from a copy; that lives as long as its task needs it.
  auto returning = [](std::function<engine::Task<>()> errand) -> engine::Task<> {
    co_await errand();
  }(_crew->ReturnToWheel);
  // The errand may already have closed the deck, and then there is no crew left to keep the task
  // in.
  if (_crew) _crew->Returning = std::move(returning);
}

void PoliceBoat::OnLateUpdate() {
  if (!_crew || !IsCrewOnDeck()) return;
  npc::HumanBotUnit& crew = *_crew->Unit;
  NavAgent& agent = *crew.Agent();
  // Read before the mesh moves, so that the difference at the end is what the boat, or the warp
  // below, added to his place.
  const Vec3 before = agent.NextPosition();
  agent.UseMesh(_deck, BoatPose());
  if (npc::Puppet* puppet = crew.Puppet()) {
    // Taken at his feet rather than at the boat's centre, so a turning boat also carries him
    // sideways.
    puppet->platformVelocity = GetNode().Require<engine::RigidBody>().PointVelocity(before);
  }

  const bool standing = !crew.IsKnockedDown() && agent.IsEnabled();
  // He has just got up, perhaps away from where his agent was. The agent is brought to the deck
  // beside him before he counts as standing; with no deck in reach, the deck closes.
  if (standing && !_crew->IsStanding) {
    const std::optional<Vec3> footing = NearestOnDeck(crew.Position());
    if (!footing) return CloseDeck();
    agent.Warp(*footing);
  }
  if (standing != _crew->IsStanding) SetStanding(standing);
  // Being carried along is not walking.
  if (standing) crew.Brain()->walk.DiscountCarriage(agent.NextPosition() - before);
}

}  // namespace vehicles
