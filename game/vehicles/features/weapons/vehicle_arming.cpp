// What a vehicle with an armament gets: its weapons, a sight that finds targets for the player, and what a
// driver of the police needs to fire them.

#include "engine/feedback/feedback.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"
#include "game/vehicles/features/weapons/armament.h"
#include "game/vehicles/physics/vehicle_part.h"
#include "game/weapons/targeting/laser_line.h"
#include "game/weapons/targeting/object_highlighter.h"
#include "game/weapons/targeting/target_finder.h"
#include "game/weapons/targeting/weapon_follower.h"

namespace vehicles {
namespace {

using engine::Node;
using engine::Vec3;
using weapons::TargetFinder;
using weapons::WeaponFollower;

// Its nodes and components stay with the vehicle, but the Armourer itself is a temporary that is
// gone once Arm returns. Callbacks set here must therefore capture components or copies, never
// this object.
class Armourer {
 public:
  // _aim is made by AddTo, which already uses _build and _carrier, so the members have to stay
  // declared in this order.
  Armourer(VehicleBuild& build, const Armament& armament)
      : _build(build),
        _armament(armament),
        _carrier(build.model.Turret() ? *build.model.Turret() : build.ground),
        _aim(AddTo(_carrier, "Aim", armament.restAim)),
        _follower(build.root.AddComponent<WeaponFollower>()) {}

  // The weapons come first: AddSight copies the list of them into its callback, and AddGunner
  // takes the front one.
  void Arm() {
    _follower.target = _aim;
    if (IsTurning()) _follower.weapon = _build.model.Turret();
    _follower.aimVertically = _armament.turret == TurretMotion::Free;
    _follower.rotationSpeed = _armament.rotationSpeed;
    for (const WeaponMount& mount : _armament.mounts) AddWeapon(mount);
    AddSight();
    AddGunner();
  }

 private:
  bool IsTurning() const { return _armament.turret != TurretMotion::None; }

  // The position is not relative to the parent. A mount at z = 1 with a barrel of 0.9 has its
  // muzzle given as z = 1.9, although that node hangs below the weapon's.
  Node& AddTo(Node& parent, const char* name, Vec3 inShape) const {
    Node& node = _build.Add(name, inShape);
    node.SetParent(&parent);
    return node;
  }

  void AddWeapon(const WeaponMount& mount) {
    Node& node = AddTo(_carrier, "Weapon", mount.position);
    Node& muzzle = AddTo(node, "Muzzle", mount.position + Vec3::Forward() * mount.barrel);
    auto& weapon = node.AddComponent<VehicleWeaponView>(mount.weapon, _aim, muzzle);
    _weapons.push_back(&weapon);
    if (!mount.feedback) return;
    auto& feedback = muzzle.AddComponent<engine::FeedbackPlayer>(mount.feedback);
    weapon.onFireStart.Add(&feedback, [&feedback] { feedback.PlayFeedbacks(); });
  }

  // On a turret that it turns itself, it would wander off from target to target.
  void AddSight() {
    const Sight& sight = _armament.sight;
    Node& node = AddTo(IsTurning() ? _build.ground : _carrier, "Sight", sight.position);
    node.SetLocalRotation(engine::Quat::FromEuler(sight.pitch, 0, 0));
    auto& finder = node.AddComponent<TargetFinder>();
    finder.targetLayer = engine::LayerMask(sight.targets.mask);
    finder.obstacleLayer = engine::LayerMask(sight.obstacles.mask);
    finder.detectionRange = sight.range;
    finder.frontDistance = sight.frontDistance;
    finder.detectionSize = sight.size;
    finder.followCrosshair = sight.followCrosshair;
    finder.findTargetDelay = sight.findTargetDelay;
    finder.weapons = {_follower};

    auto& highlighter = node.AddComponent<weapons::ObjectHighlighter>();
    // The list is copied into the callback, so a weapon added after this point would never hear of
    // a target.
    auto lockOn = [&highlighter, guns = _weapons](Node* target) {
      target ? highlighter.Highlight(target) : highlighter.HighlightOff();
      for (VehicleWeaponView* gun : guns) gun->SetTarget(target);
    };
    finder.onTargetFound.Add(&highlighter, lockOn);
    // A lost target goes through the same handler as null, which ends the highlight and clears the
    // target of each gun, so homing shots go to the aim node again.
    finder.onTargetLost.Add(&highlighter, [lockOn](Node*) { lockOn(nullptr); });

    auto& seat = _build.root.Require<VehicleEnterableView>();
    // Who drives is asked anew at each entry, so the finder follows a change from an AI driver to
    // the player and back.
    seat.OnEnter.Add(&finder, [&finder, &seat] { finder.SetActivated(!seat.IsDrivenByAI()); });
    seat.OnExit.Add(&finder, [&finder] { finder.SetActivated(false); });
  }

  void AddGunner() {
    // Taken before the kind of gunner is looked at, so every armament needs at least one mount.
    // Further weapons are not handed to the gunner.
    VehicleWeaponView& gun = *_weapons.front();
    if (_armament.gunner == AiGunner::Tank) {
      _build.root.AddComponent<TankTurret>(_armament.tank, gun, _follower);
    } else if (_armament.gunner == AiGunner::Helicopter) {
      auto& laser = Node::Create("Laser", &gun.Muzzle()).AddComponent<weapons::LaserLine>();
      _build.root.AddComponent<PoliceHelicopter>(_armament.helicopter, gun, _follower, laser);
    }
  }

  VehicleBuild& _build;
  const Armament& _armament;
  Node& _carrier;  // of the mounts
  Node& _aim;
  WeaponFollower& _follower;
  std::vector<VehicleWeaponView*> _weapons;
};

// A vehicle whose data names no armament passes through unchanged.
const VehiclePart part("Weapons", [](VehicleBuild& build) {
  if (const Armament* armament = build.data.armament) Armourer(build, *armament).Arm();
});

}  // namespace
}  // namespace vehicles
