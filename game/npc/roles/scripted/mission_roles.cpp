/*
 * Lets a mission watch people and vehicles and mark them on screen. AddListeners subscribes to the
 * unit's parts, the callbacks update the bar or the icon and then raise the role's own events, and
 * RemoveListeners gives the bar or icon back and unsubscribes. Giving back comes first there,
 * because it must also happen when the unit has already gone. Most other calls go straight to the
 * unit and need it to be present.
 */
#include "game/npc/roles/scripted/mission_roles.h"

#include "game/npc/brain/body_area.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/skeleton.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/damage/i_damage.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace npc {

using engine::Node;
using engine::Vec3;

namespace {

// An item that has been destroyed or has already been despawned is not released again. The
// reference is cleared in either case, so a second call does nothing.
template <class Item>
void GiveBack(engine::Ref<Item>& item) {
  if (item && item->IsAlive() && item->IsSpawned()) item->Release();
  item.Clear();
}

void Hang(FollowerIcon& icon, Node* target, float offset) {
  icon.Show();
  icon.GetItem().SetTarget(target);
  icon.GetItem().SetOffset(offset);
}

}  // namespace

// --- people ---

WatchedPerson::WatchedPerson(int id, HumanBotUnit& unit, HealthBar* bar) : ID(id), _unit(unit), _bar(bar) {
  // The bar hangs on the head if the model has a skeleton, and otherwise on the model's root.
  auto* skeleton = unit.Model()->GetFirstBelow<Skeleton>(true);
  // The first health value is read from the brain, so a unit that comes with a bar must already
  // have its brain here.
  if (bar) bar->GetItem().Init(skeleton ? &skeleton->Get(Bone::Head) : unit.Model(), HealthFraction());
}

void WatchedPerson::AddListeners() {
  _unit->Brain()->OnDamage.Add(this, &WatchedPerson::OnDamaged);
  _unit->Brain()->OnDeath.Add(this, &WatchedPerson::OnDead);
  // The mark is set and taken back together with the subscriptions, so keep the two methods
  // paired.
  Quarry::Mark(*_unit->Brain(), true);
}

void WatchedPerson::RemoveListeners() {
  // Stands before the test for the brain; after it, a bar would be kept whenever the unit or its
  // brain had gone.
  GiveBack(_bar);
  NpcBrain* brain = _unit ? _unit->Brain() : nullptr;
  if (!brain) return;
  brain->OnDamage.Remove(this, &WatchedPerson::OnDamaged);
  brain->OnDeath.Remove(this, &WatchedPerson::OnDead);
  Quarry::Mark(*brain, false);
}

// The amount of damage is ignored, since the bar is set from the brain's current health. That
// happens before the event, so listeners find the bar up to date.
void WatchedPerson::OnDamaged(int) {
  auto keep = weak_from_this().lock();  // a listener may take him off its list
  if (HasBar()) _bar->GetItem().SetHealth(HealthFraction());
  RaiseDamaged();
}

void WatchedPerson::OnDead() {
  auto keep = weak_from_this().lock();
  RaiseDead();
}

float WatchedPerson::HealthFraction() const {
  const NpcBrain& brain = *_unit->Brain();
  // The share of the starting health that is left: 30 of 120 gives 0.25.
  return engine::InverseLerp(0, float(brain.startingHealth), float(brain.currentHealth));
}

// A unit that has lost its brain counts as gone too, so a false answer means that the brain can be
// used.
bool WatchedPerson::IsDeadOrGone() const { return !_unit || !_unit->Brain() || _unit->IsDead(); }
int WatchedPerson::GetUnitID() const { return _unit ? _unit->ID() : kNoUnit; }
IUnit* WatchedPerson::GetUnit() const { return _unit.Get(); }
float WatchedPerson::GetLifeTime() const { return _unit->Lifetime(); }
Vec3 WatchedPerson::GetPosition() const { return _unit->Position(); }
bool WatchedPerson::CanMove() const { return _unit->CanMove(); }
void WatchedPerson::ShowOnMap() { _unit->ShowOnMap(); }
void WatchedPerson::HideOnMap() { _unit->HideOnMap(); }

HumanBotUnit* Prisoner::HumanBotUnit() const { return _unit.Get(); }
HumanBotUnit* MissionEnemy::ConcreteUnit() const { return _unit.Get(); }

// Sends the enemy to the place and, for the Waypoints type only, lays a route through the place's
// children in their order. With three children he gets three waypoints; the place itself is where
// he heads first but is not added as one. Old waypoints are cleared for every type, so a repeated
// call doesn't pile them up.
void MissionEnemy::Init(const Node& place, WanderType wanderType, WaypointType waypointType) {
  _unit->ClearWaypoints();
  _unit->SetWanderType(wanderType);
  _unit->Follow(place.Position());
  if (wanderType != WanderType::Waypoints) return;
  _unit->SetWaypointsType(waypointType);
  for (const auto& child : place.Children()) _unit->AddWaypoint(child->Position());
}

void MissionEnemy::SetBehavior(Behaviour behaviour) { _unit->SetBehaviour(behaviour); }
void MissionEnemy::SetConfidence(Confidence confidence) { _unit->SetConfidence(confidence); }
void MissionEnemy::SetStartingHealth(int health) { _unit->SetStartingHealth(health); }

void MissionEnemy::SetIcon(FollowerIcon& icon, float offset) {
  // Remembered so that UnsetIcon can give it back later.
  _icon = icon;
  Hang(icon, _head.Get(), offset);
}

void MissionEnemy::UnsetIcon() { GiveBack(_icon); }

// The icon is unknown to the base class, whose version may also return early, so it is given back
// here first.
void MissionEnemy::RemoveListeners() {
  UnsetIcon();
  WatchedPerson::RemoveListeners();
}

// --- vehicles ---

MissionVehicle::MissionVehicle(int id, CarUnit& car) : ID(id), _car(car) {}

// The car needs both its damage part and its enterable vehicle by now, as neither is tested.
void MissionVehicle::AddListeners() {
  _car->Damage()->OnDamaged.Add(this, &MissionVehicle::OnUnitDamaged);
  _car->Damage()->OnDead.Add(this, &MissionVehicle::OnUnitDead);
  _car->EnterableVehicle()->OnEnter.Add(this, &MissionVehicle::OnEnterVehicle);
  _car->EnterableVehicle()->OnExit.Add(this, &MissionVehicle::OnExitVehicle);
}

void MissionVehicle::RemoveListeners() {
  UnsetIcon();
  // A car that has lost its game object is left alone, as its parts are not asked for any more.
  // The icon has been given back by then.
  if (!_car || !_car->GetGameObject()) return;
  _car->Damage()->OnDamaged.Remove(this, &MissionVehicle::OnUnitDamaged);
  _car->Damage()->OnDead.Remove(this, &MissionVehicle::OnUnitDead);
  _car->EnterableVehicle()->OnEnter.Remove(this, &MissionVehicle::OnEnterVehicle);
  _car->EnterableVehicle()->OnExit.Remove(this, &MissionVehicle::OnExitVehicle);
}

// A listener may drop the last other reference to this role while the event is still running, so a
// local one holds it until the event returns.
void MissionVehicle::Raise(engine::Event<MissionVehicle&>& event) {
  auto keep = weak_from_this().lock();
  event(*this);
}

void MissionVehicle::OnEnterVehicle() {
  // Hidden, not given back: the icon stays with the role so that OnExitVehicle can show the same
  // one again.
  HideIcon();
  Raise(OnEnterVehicleEvent);
}

void MissionVehicle::OnExitVehicle() {
  // If the icon was unset during the ride, there is nothing to show. Listeners run afterwards and
  // can still hide it.
  if (_icon) _icon->Show();
  Raise(OnExitVehicleEvent);
}

void MissionVehicle::SetIcon(FollowerIcon& icon, float offset) {
  _icon = icon;
  // The offset is counted from the roof, so tall and low cars get the same gap: a roof at 1.5 and
  // an offset of 0.5 put the icon at 2.
  Hang(icon, _car->Transform(), _car->GetRoofOffset() + offset);
}

void MissionVehicle::HideIcon() {
  if (_icon) _icon->Hide();
}

void MissionVehicle::UnsetIcon() { GiveBack(_icon); }
void MissionVehicle::LockDoors() { _car->EnterableVehicle()->Lock(); }
void MissionVehicle::UnlockDoors() { _car->EnterableVehicle()->Unlock(); }
CarUnit* MissionVehicle::ConcreteUnit() const { return _car.Get(); }
int MissionVehicle::GetUnitID() const { return _car ? _car->ID() : kNoUnit; }
IUnit* MissionVehicle::GetUnit() const { return _car.Get(); }
float MissionVehicle::GetLifeTime() const { return _car->Lifetime(); }
Vec3 MissionVehicle::GetPosition() const { return _car->Position(); }
// Tells only that the car is there and not wrecked; whether somebody sits in it or the doors are
// locked plays no part.
bool MissionVehicle::CanMove() const { return _car->IsSpawned() && !_car->IsDead(); }
void MissionVehicle::ShowOnMap() { _car->ShowOnMap(); }
void MissionVehicle::HideOnMap() { _car->HideOnMap(); }

}  // namespace npc
