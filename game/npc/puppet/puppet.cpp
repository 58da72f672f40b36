/*
 * Switches a body between its animated pose and a limp ragdoll. What strikes the limbs is gathered
 * in _knock and taken at the next fixed step, where it raises OnFlinch or fells him through
 * SetBehaviour, the one place that changes _behaviour. WatchFall then waits until he rests,
 * PlaceToStand finds him a spot, and StandUp records the lying pose that Blend eases out of in the
 * late update. RefreshPresence has to follow a change of mode, state or limpness, because it
 * decides whether the limbs are present and keeps the shared count of standing puppets.
 */
#include "game/npc/puppet/puppet.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/nav/navigation.h"
#include "engine/physics/contact.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/model/npc_animator.h"
#include "game/npc/swim/npc_ai_swim_extension.h"
#include "game/scene/markers/virtual_velocity.h"
#include "game/scene/water/water_level.h"

namespace npc {

using core::TagsLayers;
using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kSlowestFall = 2.2f, kFastestThrow = 14;  // m/s that blows give a body
constexpr float kFlight = 6;                              // m/s: such a blow makes him fly
constexpr float kLimbJolt = 4;                            // m/s more for the limb that was hit, at most
constexpr float kRestingSpeed = 0.6f;                     // m/s
constexpr float kPlainGetUp = 1;                          // s, for a body without a motion for it
constexpr float kQuickBlend = 0.25f;                      // s, when he is simply put back on his feet
constexpr float kMeshReach = 4;                           // m

// Shared by all puppets. TakeTurn divides the limb updates of a step by it, so a missed decrement
// would slow down everybody's limbs.
int standingPuppets = 0;  // with limbs

}  // namespace

// --- what strikes a limb ---

void Muscle::Hit(float unpin, Vec3 force, Vec3 point) {
  // Leaves room for rounding in a scaled direction: at a knockOutForce of 1000 N, 999 N is enough.
  constexpr float kRounding = 0.999f;
  if (!force.IsFinite()) return;
  Puppet::Knock& knock = _puppet._knock ? *_puppet._knock : _puppet._knock.emplace(Puppet::Knock());
  // Each hit is measured by itself. Two of 600 N add up their impulses but do not fell him at 1000
  // N.
  knock.fells |= unpin > 0 && force.Length() >= _puppet.knockOutForce * kRounding;
  // Turns newtons into N s: with a step of 0.02 s, 1000 N become 20 N s.
  knock.impulse += force * engine::TheClock().FixedDeltaTime();
  knock.muscle = this, knock.point = point;
}

// A standing limb stops nothing, so whatever is heavy and fast enough has to throw him by itself.
void Muscle::OnContactEnter(const engine::Contact& contact) {
  constexpr float kSlowest = 1;         // m/s
  constexpr float kVehicleMass = 1000;  // kg; the copy that meets people does not know the real one
  constexpr float kImpactTime = 0.25f;  // s in which a body gives off its momentum
  constexpr float kFastest = 26;        // m/s
  constexpr float kFast = 9, kAside = 0.2f, kMostAside = 5;  // m/s, of its speed, m/s
  static const int bumper = TagsLayers::LayerIndex(TagsLayers::VehiclesRagdollDamage);
  engine::RigidBody* other = contact.other.body;
  if (!other) return;
  auto* speaker = other->GetNode().GetComponent<scene::IVirtualVelocity>();
  // Taken relative to the deck he lies on, so a vehicle that rides along on it does not count as
  // driving against him.
  Vec3 velocity = (speaker ? speaker->Velocity() : other->Velocity()) - _puppet.platformVelocity;
  bool isVehicle = contact.other.layer == bumper;
  if (_puppet._ragdoll.IsLimp()) {
    if (isVehicle && velocity.Length() > kSlowest / 2) _puppet.BePushed(other->Position(), velocity);
    return;
  }
  if (!isVehicle && other->IsKinematic()) return;  // a door, a lift
  float speed = velocity.Length(), mass = isVehicle ? std::max(other->Mass(), kVehicleMass) : other->Mass();
  // The force is momentum over impact time: 50 kg at 5 m/s give 50 * 5 / 0.25 = 1000 N, just
  // enough for the default knockOutForce.
  if (speed < kSlowest || mass * speed / kImpactTime < _puppet.knockOutForce) return;
  // The heavier the other body, the more of its speed he takes. 1500 kg against 75 kg give 1.15 *
  // 1500 / 1575, about 1.1 times its speed, so he flies ahead of it.
  Vec3 thrown = velocity * (1.15f * mass / (mass + _puppet._ragdoll.Mass()));
  // Past the car that hits him, or it would catch him up and push him along.
  if (isVehicle && speed > kFast)
    thrown += _puppet.WayPast(other->Position(), velocity) * std::min(speed * kAside, kMostAside);
  thrown.y += std::min(0.3f * thrown.Length(), 5.0f);
  _puppet.Throw(Vec3::ClampLength(thrown, kFastest));
}

// --- the puppet ---

Puppet::Puppet(Ragdoll& ragdoll, NpcAnimator& animator)
    : groundLayers(engine::LayerMask(TagsLayers::WorldLayers)), _ragdoll(ragdoll), _animator(animator) {
  ragdoll.Build();
  for (size_t i = 0; i < ragdoll.Limbs().size(); ++i) {
    const Ragdoll::Limb& limb = ragdoll.Limbs()[i];
    // Limbs and plan share one index, and _muscles keeps that order, because Chest and Head look
    // themselves up by the plan's numbers.
    _muscles.push_back(&limb.body->GetNode().AddComponent<Muscle>(*this, limb, ragdoll.Plan().limbs[i].area));
  }
}

// Whoever is destroyed while he is counted takes himself off the count.
Puppet::~Puppet() { standingPuppets -= _isCounted; }

Node& Puppet::TargetRoot() const { return _animator.GetNode(); }

void Puppet::OnEnabled() { RefreshPresence(); }

void Puppet::OnDisabled() {
  // A blow from before he was disabled must not fell him when he is enabled again.
  _knock.reset();
  RefreshPresence();
}

void Puppet::OnStarted() {
  _isInitialized = true;
  OnInitialized();
}

void Puppet::SetSolverIterations(int iterations) {
  constexpr int kOfTheWorld = 10;  // with fewer, the joints stretch like rubber
  int own = iterations > kOfTheWorld ? iterations : 0;
  for (Muscle* muscle : _muscles) {
    if (muscle->Body().SolverIterations() != own) muscle->Body().SetSolverIterations(own);
  }
}

void Puppet::RefreshPresence() {
  bool isWanted = _mode != PuppetMode::Disabled && _state != PuppetState::Frozen;
  // A limp body that has not settled stays present even if it is Disabled or Frozen, so a change
  // of mode in mid-fall does not take it out of the air.
  _ragdoll.SetPresent(IsEnabled() && (isWanted || (_ragdoll.IsLimp() && !_hasSettled)));
  bool stands = HasActiveMuscles() && !_ragdoll.IsLimp();
  // The exchange yields the old value, so the count moves by 1, 0 or -1 and repeated calls do not
  // count him twice.
  standingPuppets += int(stands) - int(std::exchange(_isCounted, stands));
}

void Puppet::SetMode(PuppetMode mode) {
  _mode = mode;
  RefreshPresence();
}

void Puppet::DisableImmediately() {
  _knock.reset();
  _mode = PuppetMode::Disabled;
  // Has to come before SetBehaviour, which turns Normal into Fallen for whoever is not Alive.
  _state = PuppetState::Alive;
  SetBehaviour(PuppetBehaviour::Normal);
  // Leaving Fallen has just started a quick blend; it is dropped, so he is in his pose at once.
  _blendLeft = 0;
  platformVelocity = {};
  RefreshPresence();
}

void Puppet::SetState(PuppetState state) {
  _state = state;
  _hasSettled = false;
  // Back to Alive does not raise him by itself: he stays Fallen until WatchFall or a caller gets
  // him up.
  if (state != PuppetState::Alive) SetBehaviour(PuppetBehaviour::Fallen);
  RefreshPresence();
}

void Puppet::SetBehaviour(PuppetBehaviour behaviour) {
  if (_state != PuppetState::Alive) behaviour = PuppetBehaviour::Fallen;
  if (behaviour == _behaviour) return;
  if (behaviour == PuppetBehaviour::GetUp && _behaviour == PuppetBehaviour::Normal) return;
  PuppetBehaviour before = std::exchange(_behaviour, behaviour);
  if (behaviour == PuppetBehaviour::Fallen) {
    GoLimp();
    // Who is felled again while getting up has not regained his balance yet, so no second event
    // goes out.
    if (before == PuppetBehaviour::Normal) OnLoseBalance();
  } else if (behaviour == PuppetBehaviour::GetUp) {
    engine::Pose place = PlaceToStand();
    // The model moves before StandUp, so the local pose recorded there belongs to the new place.
    TargetRoot().SetPose(place.position, place.rotation);
    const engine::Motion* motion = _animator.GetUp(_ragdoll.IsFrontUp());
    _getUpLeft = motion ? motion->length : kPlainGetUp;
    StandUp(getUpBlendTime);
  } else {
    // After GetUp he is no longer limp, and a second StandUp would start the blend anew.
    if (before == PuppetBehaviour::Fallen) StandUp(kQuickBlend);
    _animator.LeaveFall(kQuickBlend);
    OnRegainBalance();
  }
}

void Puppet::GoLimp() {
  const NpcAnimator::Parameters& going = _animator.parameters;
  _restTime = _blendLeft = 0;
  _hasSettled = false;
  _ragdoll.SetLimp(true);
  RefreshPresence();
  // The animator's velocity is in the model's own axes; turned into the world's, it lets him fall
  // on at the pace he had.
  _ragdoll.SetVelocity(TargetRoot().Rotation() * Vec3(going.VelocityX, 0, going.VelocityZ));
  _animator.Fall();
}

void Puppet::StandUp(float blendTime) {
  // Ends a push while he still lies, or limbs that were let through a bumper would keep passing
  // through it once he stands.
  EndPush();
  _ragdoll.PoseBones();
  _lyingTurns.clear();
  for (const auto& bone : _ragdoll.Plan().bones) _lyingTurns.push_back(bone->LocalRotation());
  _lyingTrunk = _ragdoll.Limbs()[0].bone->LocalPosition();
  _blendLeft = _blendTime = blendTime;
  _ragdoll.SetLimp(false);
  RefreshPresence();
}

namespace {

// Who lies where a car has stopped gets up beside it, not inside.
Vec3 BesideVehicles(Vec3 feet) {
  // The capsule reaches from 0.5 - 0.3 = 0.2 m to 1.8 m above the feet, so a low kerb does not
  // block a place. Places are tried at 0.35 m to the right, 0.35 to the left, then 0.7 and so on.
  constexpr float kStep = 0.35f, kFarthest = 3.5f, kRadius = 0.3f, kAnkles = 0.5f, kHead = 1.5f;  // m
  auto find = [&](Vec3 at, engine::LayerMask mask) {
    return engine::ThePhysics().OverlapCapsule(at + Vec3(0, kAnkles, 0), at + Vec3(0, kHead, 0), kRadius,
                                               mask);
  };
  const engine::LayerMask vehicles(TagsLayers::GetVehiclesLayer());
  const auto found = find(feet, vehicles);
  if (found.empty()) return feet;
  const Vec3 aside = found.front().node->Right().Flat().Normalized();
  for (float way = kStep; way <= kFarthest; way += kStep) {
    for (float side : {way, -way}) {
      const Vec3 place = feet + aside * side;
      if (find(place, vehicles | engine::LayerMask(TagsLayers::WorldLayers)).empty()) return place;
    }
  }
  return feet;
}

}  // namespace

// Starts below the pelvis and improves on that step by step: the ground under him, a spot beside a
// vehicle, then the nearest point of the navigation mesh. Each return leaves him with the best
// place found so far.
engine::Pose Puppet::PlaceToStand() const {
  constexpr float kProbe = 1.5f;  // m
  const Node& pelvis = _ragdoll.Pelvis().GetNode();
  engine::Pose place{pelvis.Position() - Vec3(0, _ragdoll.LyingHeight(), 0),
                     Quat::LookRotation(_ragdoll.Facing())};
  engine::Hit ground;
  if (!engine::ThePhysics().Raycast(pelvis.Position(), -Vec3::Up(), kProbe + _ragdoll.LyingHeight(),
                                    groundLayers, &ground)) {
    return place;  // in the water, or on a deck
  }
  // ground.point moves along, since the tests for water and mesh below have to start from the new
  // spot.
  place.position = ground.point = BesideVehicles(ground.point);
  if (scene::WaterLevel::IsKnown() && ground.point.y < scene::WaterLevel::SurfaceHeight() &&
      TargetRoot().GetComponent<NpcAiSwimExtension>()) {
    return place;  // from there he wades ashore
  }
  engine::Navigation& ways = engine::TheNavigation();
  engine::NavHit nearest;
  if (ways.FindNearest(ground.point, kMeshReach, 0, ~ways.MaskOf({"Water"}), &nearest)) {
    // The mesh is coarser than the ground: where he lies on it, the ground knows the height better.
    if ((nearest.position - ground.point).Flat().SqrLength() > 0.01f) place.position = nearest.position;
  }
  return place;
}

void Puppet::Teleport(Vec3 position, const Quat& rotation) {
  Node& root = TargetRoot();
  if (!_ragdoll.IsLimp()) {
    root.SetPose(position, rotation);
    return _ragdoll.SnapToBones();
  }
  // All limbs shift by the same vector, which keeps the way he lies and brings the pelvis to
  // LyingHeight above the new position.
  Vec3 shift = position + Vec3(0, _ragdoll.LyingHeight(), 0) - _ragdoll.Pelvis().GetNode().Position();
  for (Muscle* muscle : _muscles) muscle->GetNode().SetPosition(muscle->GetNode().Position() + shift);
  _ragdoll.SetVelocity({});
  root.SetPose(position, rotation);
}

void Puppet::Throw(Vec3 velocity) {
  Knock& knock = _knock ? *_knock : _knock.emplace(Knock());
  knock.fells = true;
  knock.thrown = velocity;
}

void Puppet::TakeKnock() {
  // Emptied before any event runs, so a blow struck by a listener is kept for the next step.
  Knock knock = *std::exchange(_knock, std::nullopt);
  bool stood = !_ragdoll.IsLimp();
  if (stood && !knock.fells) return OnFlinch();
  // Written without RefreshPresence, because the fall in the next line calls it through GoLimp.
  if (stood) _mode = PuppetMode::Active;
  SetBehaviour(PuppetBehaviour::Fallen);
  // A throw replaces the impulse entirely. It must return before the code below, as a knock that
  // came from Throw alone has no muscle.
  if (knock.thrown) {
    _ragdoll.SetVelocity(*knock.thrown);
    // It takes his legs first, so he tumbles.
    for (Muscle* muscle : _muscles) {
      float height = muscle->Body().WorldCenterOfMass().y - _ragdoll.Pelvis().Position().y;
      // Thrown at 10 m/s, a foot 0.8 m below the pelvis gets 10 + 2 * 0.8 = 11.6 m/s and a head
      // 0.7 m above it 8.6.
      muscle->Body().SetVelocity(*knock.thrown - Vec3::ClampLength(knock.thrown->Flat() * 0.2f, 3) * height);
    }
    return;
  }
  Vec3 change = Vec3::ClampLength(knock.impulse / _ragdoll.Mass(), kFastestThrow);
  // 20 N s on 75 kg would be a mere 0.27 m/s, so a standing man gets at least 2.2. One who lies
  // keeps the small value and is not tossed about.
  if (stood && change.Length() < kSlowestFall) change = change.Normalized() * kSlowestFall;
  _ragdoll.AddVelocity(change);
  if (stood) _ragdoll.Topple(change.Flat().Normalized() * kSlowestFall);
  if (stood && change.Length() > kFlight) _ragdoll.Flail();
  engine::RigidBody& limb = knock.muscle->Body();
  Vec3 point = knock.muscle->GetCollider().ClosestPoint(knock.point);
  limb.AddForceAtPosition(Vec3::ClampLength(knock.impulse, kLimbJolt * limb.Mass()), point,
                          engine::ForceMode::Impulse);
  // A felling blow starts his rest anew; a weaker one does not by itself.
  if (knock.fells) _restTime = 0;
}

// The shorter way out of a vehicle's way.
Vec3 Puppet::WayPast(Vec3 vehicle, Vec3 velocity) const {
  // For a vehicle along +x this points to -z. If it drives at z = 0.2 and he lies at 0, the dot
  // product is 0.2 and he goes to -z.
  const Vec3 right = Vec3::Cross(Vec3::Up(), velocity).Normalized();
  return Vec3::Dot(_ragdoll.Pelvis().Position() - vehicle, right) > 0 ? right : -right;
}

void Puppet::BePushed(Vec3 vehicle, Vec3 velocity) {
  const float now = engine::TheClock().Time();
  // The side is chosen at the first contact and then kept, so he is not pushed to and fro; later
  // contacts renew the time and speed.
  if (!_push) _push = {WayPast(vehicle, velocity), now, now};
  _push->last = now;
  _push->speed = velocity.Flat().Length();
}

// A car would carry him before its bonnet for as long as it drives, or drag him along by a leg. A fast one flings him
// off at once.
void Puppet::RollAside() {
  constexpr float kForgotten = 0.3f, kReach = 0.9f;              // s, m
  constexpr float kFast = 8, kOfItsSpeed = 0.25f, kFastest = 6;  // m/s, a share, m/s
  static const engine::LayerMask bumpers(TagsLayers::MaskOf({TagsLayers::VehiclesRagdollDamage}));
  if (!_push) return;
  const float now = engine::TheClock().Time();
  engine::Found bumper;
  // Limbs that were let go touch no bumper any more, so silence proves nothing then, and the
  // sphere has to find the place empty too.
  if (now - _push->last > kForgotten &&
      (!_push->isLetGo ||
       !engine::ThePhysics().OverlapSphere(_ragdoll.Pelvis().Position(), kReach, bumpers, {&bumper, 1})))
    return EndPush();
  const bool isFast = _push->speed > kFast;
  // A slow vehicle gets 0.35 s before he is moved at 2.6 m/s, and passes through him after 0.8 s.
  // One at 20 m/s moves him after 0.06 s at 20 * 0.25 = 5 m/s.
  const float patience = isFast ? 0.06f : 0.35f, letGo = isFast ? 0.25f : 0.8f;  // s
  const float speed = isFast ? std::min(_push->speed * kOfItsSpeed, kFastest) : 2.6f;
  if (_push->isLetGo || now - _push->first < patience) return;
  _push->isLetGo = now - _push->first > letGo;
  for (Muscle* muscle : _muscles) {
    engine::RigidBody& limb = muscle->Body();
    if (_push->isLetGo) limb.SetExcludedLayers(bumpers);
    // Adds just what is missing: a limb at 1 m/s of 2.6 gets 1.6, a faster one nothing, so
    // repeated steps do not pile up speed.
    const float missing = speed - Vec3::Dot(limb.Velocity(), _push->aside);
    if (missing > 0) limb.SetVelocity(limb.Velocity() + _push->aside * missing);
  }
}

void Puppet::EndPush() {
  if (_push && _push->isLetGo) {
    for (Muscle* muscle : _muscles) muscle->Body().SetExcludedLayers({});
  }
  _push.reset();
}

void Puppet::WatchFall(float delta) {
  RollAside();
  // Concerns the dead and frozen alone. For Frozen the refresh then takes the limbs out of the
  // world.
  if (_ragdoll.IsPresent() && _ragdoll.IsAsleep() && _state != PuppetState::Alive && !_hasSettled) {
    _hasSettled = true;
    RefreshPresence();
  }
  // Measured against the platform, so lying still on a moving deck counts as rest.
  bool rests = (_ragdoll.Pelvis().Velocity() - platformVelocity).Length() < kRestingSpeed;
  _restTime = rests ? _restTime + delta : 0;
  if (_restTime >= restBeforeGetUp && canGetUp && _state == PuppetState::Alive)
    SetBehaviour(PuppetBehaviour::GetUp);
}

void Puppet::TakeTurn() {
  // With 30 standing each step earns 12 / 30 = 0.4, so the limbs follow at the third step, at 1.2,
  // and 0.2 is carried over. Up to 12 puppets follow at every step.
  _turnCredit += std::min(1.0f, float(KinematicPuppetsPerFrame) / float(std::max(standingPuppets, 1)));
  _ragdoll.followsPose = _turnCredit >= 1;
  if (_ragdoll.followsPose) _turnCredit -= 1;
}

void Puppet::OnFixedUpdate() {
  float delta = engine::TheClock().DeltaTime();
  // Taken first, so a fall takes effect in this very step.
  if (_knock) TakeKnock();
  if (_behaviour == PuppetBehaviour::Fallen) return WatchFall(delta);
  if (_behaviour == PuppetBehaviour::GetUp && (_getUpLeft -= delta) <= 0)
    SetBehaviour(PuppetBehaviour::Normal);
  TakeTurn();
}

void Puppet::Blend(float delta) {
  _blendLeft -= delta;
  // With 0.3 s of 0.6 left, t is 0.5 and the pose halfway. OnLateUpdate calls this only while
  // _blendLeft is above 0, which also keeps _blendTime from being 0 here.
  float t = engine::Clamp01(1 - _blendLeft / _blendTime), share = engine::SmoothStep(t);
  const auto& bones = _ragdoll.Plan().bones;
  for (size_t i = 0; i < bones.size(); ++i) {
    bones[i]->SetLocalRotation(Quat::Slerp(_lyingTurns[i], bones[i]->LocalRotation(), share));
  }
  Node& trunk = *_ragdoll.Limbs()[0].bone;
  // Of the trunk the position is blended too; the other bones hang on their parents, and their
  // turns are enough.
  trunk.SetLocalPosition(Vec3::Lerp(_lyingTrunk, trunk.LocalPosition(), share));
}

void Puppet::OnLateUpdate() {
  float delta = engine::TheClock().DeltaTime();
  if (_ragdoll.IsLimp()) {
    if (!_ragdoll.IsAsleep())
      TargetRoot().SetPosition(_ragdoll.Pelvis().GetNode().Position() - Vec3(0, _ragdoll.LyingHeight(), 0));
  } else if (_blendLeft > 0 && delta > 0) {
    Blend(delta);
  }
}

}  // namespace npc
