/*
 * Takes a person out of the hands of his navigation agent while he is in water and gives him back
 * on land. Each update decides between the two states, starting or stopping the swim, then settles
 * whether he swims, wades or floats and whether he heads for a target or a shore. The late update
 * moves a swimmer accordingly, while physics carries a ragdoll, with buoyancy added in the fixed
 * update. Going in and coming out have different thresholds, so that he does not flicker between
 * them at the water's edge.
 */
#include "game/npc/swim/npc_ai_swim_extension.h"

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/npc_animator.h"
#include "game/npc/puppet/puppet.h"
#include "game/scene/water/swim_splash.h"
#include "game/scene/water/water_configs.h"
#include "game/scene/water/water_level.h"

namespace npc {

using engine::Node;
using engine::Vec3;

namespace {

// Without a skeleton the brain's own node stands in, so the references to hips and head can be
// bound in either case.
Node& BoneOf(const NpcBrain& brain, Bone bone) {
  auto* skeleton = brain.GetNode().GetFirstBelow<Skeleton>(true);
  return skeleton ? skeleton->Get(bone) : brain.GetNode();
}

}  // namespace

// The settings are declared ahead of the waters and the chase, and so are ready when these receive
// them.
NpcAiSwimExtension::NpcAiSwimExtension(NpcBrain& brain, Puppet* puppet)
    : _ai(brain),
      _puppet(puppet),
      _hips(BoneOf(brain, Bone::Hips)),
      _head(BoneOf(brain, Bone::Head)),
      _waters(settings, brain.Agent().agentType,
              puppet ? puppet->groundLayers : engine::LayerMask(core::TagsLayers::WorldLayers)),
      _chase(brain, _waters, settings) {}

// Defined here because the header only declares SwimSplash, and the unique_ptr needs the full type
// to delete it.
NpcAiSwimExtension::~NpcAiSwimExtension() = default;

void NpcAiSwimExtension::SetWaterChase(bool allowed, bool always) {
  _chase.isAllowed = allowed, _chase.isAlways = always;
  _chase.Forget(0);
}

void NpcAiSwimExtension::SetEffects(const scene::WaterEffectsConfig* config) {
  // The first config stays: a person who is given effects again gets no second splash or sound.
  if (!config || _splash) return;
  _splash = std::make_unique<scene::SwimSplash>(GetNode(), config->SwimSplash);
  _swimSound = config->AddSwimSound(GetNode());
}

// Puts back everything a swim may have changed, whatever state he was in, and tells the listeners
// even if he was dry. The chase returns to allowed but not forced, so other wishes must be set
// after this.
void NpcAiSwimExtension::ResetSwimState() {
  engine::NavAgent& agent = _ai.Agent();
  _ai.Animator().parameters.Swimming = false;
  _ai.Animator().SetEnabled(true);
  _isSwimming = _isUnderwater = _isRagdoll = _isStandingOnWater = _isWading = false;
  _shoreSearch.Restart();
  _swimTarget.Clear();
  agent.updatesPosition = agent.updatesRotation = true;
  if (agent.IsActive()) agent.Warp(GetNode().Position());
  if (_puppet) _puppet->GetRagdoll().SetUsesGravity(true);
  _chase.EndApproach();
  SetWaterChase(true, false);
  _enterWaterTimer = 0;
  OnSwimStateChanged(false);
}

// --- how he stands ---

bool NpcAiSwimExtension::IsRagdoll() const {
  return _ai.IsDead() || (_puppet && _puppet->GetBehaviour() == PuppetBehaviour::Fallen);
}

bool NpcAiSwimExtension::AreFeetInWater() const {
  return GetNode().Position().y < Waters::Surface() + settings.feetInWaterMargin;
}

bool NpcAiSwimExtension::IsAdrift() const {
  float height = _hips.Position().y - Waters::Surface();
  // The probe reaches a little under the surface: with the hips 1 m above it, it goes 1.2 m down.
  // A floor found there means that he stands on something rather than hangs over water.
  return !_ai.Agent().IsOnMesh() && !IsRagdoll() && height < settings.waterEnterHeight &&
         !_waters.HasSolidBelow(_hips.Position(), height + settings.enterMargin);
}

// Where a swimmer's feet would touch the bottom.
bool NpcAiSwimExtension::CanStand() const {
  // With hips 1 m above his soles and 0.15 m under water, his feet are 1.15 m below the surface; a
  // floor at that height or above carries him.
  float legs = RestPosition(Bone::Hips).y * _hips.Scale().y;
  return _waters.FloorHeight(_hips.Position(), Waters::Surface() - settings.swimHipsDepth - legs).has_value();
}

// He stands where the ground's mesh has ended, and it is too shallow to swim: blows land people there.
bool NpcAiSwimExtension::IsStranded() const {
  const engine::NavAgent& agent = _ai.Agent();
  return agent.IsActive() && !agent.IsOnMesh() && !IsRagdoll() &&
         GetNode().Position().y < Waters::Surface() + settings.enterMargin && CanStand();
}

// Tries the ways out from the best to the last resort: the shore he was heading for, climbable
// ground nearby, a shallow floor, and land below him if he is high above the water. One who chases
// a target skips the first two, or every bank he passed would pull him out; so does a ragdoll.
std::optional<Vec3> NpcAiSwimExtension::FindExit() const {
  constexpr float kLastStep = 0.6f;  // m, of one who wades
  Vec3 hips = _hips.Position();
  float surface = Waters::Surface(), reach = _isWading ? kLastStep : settings.standUpReach;
  bool seeksLand = !IsRagdoll() && !_swimTarget;
  const std::optional<Vec3>& shore = _shoreSearch.Shore();
  if (seeksLand && shore && (*shore - hips).Flat().Length() <= reach) return shore;
  // A wader gets no further tries: he walks on until the mesh is within 0.6 m, instead of being
  // moved over a longer gap.
  if (_isWading) return _waters.NearestGround(GetNode().Position(), reach);
  if (seeksLand) {
    std::optional<Vec3> ground = _waters.NearestGround(hips, reach);
    if (ground && _waters.IsReachableShore(*ground, hips, settings.shoreMaxClimbHeight)) return ground;
  }
  if (auto floor = _waters.FloorHeight({hips.x, surface, hips.z}, surface - settings.wadeDepth)) {
    if (auto ground = _waters.NearestGround({hips.x, *floor, hips.z}, settings.standUpReach)) return ground;
  }
  if (hips.y > surface + settings.exitMargin) return _waters.NearestGround(hips, settings.shoreSearchStep);
  return std::nullopt;
}

bool NpcAiSwimExtension::ShouldSwim() const {
  // Once in, he stays in while he is still entering, or while he is low enough or a ragdoll and
  // there is no way out.
  if (_isSwimming) return _enterWaterTimer > 0 || ((IsRagdoll() || AreFeetInWater()) && !FindExit());
  // One who lies in the shallows would come out again in the next frame.
  if (_hips.Position().y < Waters::Surface() - settings.enterMargin) return !IsRagdoll() || !FindExit();
  bool isInAnyway = AreFeetInWater() && (_isStandingOnWater || IsAdrift() || IsStranded());
  return isInAnyway || _chase.CanSwimOnFromShallows() || _chase.CanStepOff();
}

// --- in and out ---

void NpcAiSwimExtension::StartSwimming() {
  engine::NavAgent& agent = _ai.Agent();
  _isSwimming = true;
  // Swim sets the pose itself, and the agent would pull him back onto its mesh.
  agent.updatesPosition = agent.updatesRotation = false;
  OnSwimStateChanged(true);
  _chase.EndApproach();
  bool isShallow = _waters.FloorHeight(_hips.Position(), Waters::Surface() - settings.wadeDepth).has_value();
  // The entry is for one who goes in of his own will, and ends when he is afloat.
  _enterWaterTimer =
      isShallow && _chase.Decision() == WaterChaseDecision::Chase ? settings.waterEnterTimeout : 0;
  _shoreSearch.Restart();
  // Sets _isRagdoll too, so that it agrees with his real state from the first frame on.
  SetFloating(IsRagdoll());
}

void NpcAiSwimExtension::StopSwimming() {
  engine::NavAgent& agent = _ai.Agent();
  // Must come before the resets below, since FindExit reads the wading flag, the target and the
  // shore.
  Vec3 exit = FindExit().value_or(_hips.Position());
  _isSwimming = _isUnderwater = _isStandingOnWater = _isWading = false;
  _enterWaterTimer = 0;
  _shoreSearch.Restart();
  _swimTarget.Clear();
  _ai.Animator().parameters.Swimming = false;
  if (_puppet) _puppet->GetRagdoll().SetUsesGravity(true);
  // Only one who swam or waded is set down on the exit and made to stand; a ragdoll is left lying
  // as it is.
  if (!std::exchange(_isRagdoll, false)) {
    GetNode().SetPosition(exit);
    if (_puppet) _puppet->SetBehaviour(PuppetBehaviour::Normal);
  }
  agent.updatesPosition = agent.updatesRotation = true;
  OnSwimStateChanged(false);
  if (agent.IsEnabled()) agent.Warp(exit);
  // He strolls round the place where he came out, and not back across the water to his old one.
  _ai.walk.startingPosition = _ai.walk.wanderCenter = exit;
}

// Changes between stroke and ragdoll, and is also used to set up either when a swim begins. A
// swimmer's puppet must be kinematic to follow the animation, and a dead one active to drift. One
// who is merely knocked out has already fallen, so for him only gravity is switched off.
void NpcAiSwimExtension::SetFloating(bool floats) {
  NpcAnimator& animator = _ai.Animator();
  if (std::exchange(_isRagdoll, floats) && !floats) {
    // The model has followed his hips; from now on they are a leg's length above it.
    GetNode().SetPosition(_hips.Position() - RestPosition(Bone::Hips) * _hips.Scale().y);
  }
  animator.parameters.Swimming = !floats;
  animator.parameters.SwimBlend = _swimBlend = 0;
  _swimVelocity = {};
  animator.SetEnabled(!_ai.IsDead());
  if (!_puppet) return;
  _puppet->GetRagdoll().SetUsesGravity(!floats);
  if (!floats) {
    _puppet->SetBehaviour(PuppetBehaviour::Normal);
    _puppet->SwitchToKinematicMode();
  } else if (_ai.IsDead()) {
    _puppet->SwitchToActiveMode();
    _puppet->SetState(PuppetState::Dead);
  }
}

// Ends the entry as soon as he is afloat or has lost his target. While the timer runs, ShouldSwim
// keeps him in the swimming state even on the beach.
void NpcAiSwimExtension::CheckEntry(float delta) {
  if (_enterWaterTimer <= 0) return;
  std::optional<float> floor = _waters.FloorHeight(_hips.Position(), Waters::Surface() - settings.wadeDepth);
  // Off a quay he is over deep water before he is in it, and would count as out again.
  bool isIn = !floor && _hips.Position().y <= Waters::Surface() + settings.exitMargin;
  if (isIn || !_swimTarget) {
    _enterWaterTimer = 0;
  } else if (floor && *floor >= Waters::Surface() && (_enterWaterTimer -= delta) <= 0) {
    // The time runs only while the floor is at or above the surface, so wading through shallows
    // costs none. After 5 s on dry ground he gives up this chase.
    _chase.Forget(settings.waterEnterTimeout);
  }
}

void NpcAiSwimExtension::ChooseWay(float delta) {
  Node* target = _ai.IsFighting() ? _ai.CurrentTarget() : nullptr;
  // A target on land is none for a swimmer: he makes for the shore first, and can go on by foot
  // from there.
  _swimTarget = target && _waters.IsOverWater(target->Position()) ? target : nullptr;
  if (_swimTarget) {
    _shoreSearch.Restart();
  } else if (!_ai.IsDead()) {
    _shoreSearch.Continue(_waters, settings, _hips.Position(), delta);
  }
}

void NpcAiSwimExtension::OnUpdate() {
  float delta = engine::TheClock().DeltaTime();
  // With the clock stopped nothing may be decided, as the timers would not move either.
  if (!scene::WaterLevel::IsKnown() || delta <= 0) return;
  if (_isSwimming) {
    CheckEntry(delta);
  } else if (_chase.Update(delta)) {
    _isStandingOnWater =
        AreFeetInWater() && _ai.Agent().IsOnMesh() && _waters.IsOnWater(GetNode().Position());
  }
  if (bool swims = ShouldSwim(); swims != _isSwimming) swims ? StartSwimming() : StopSwimming();
  if (!_isSwimming && _ai.IsInitialized() && IsAdrift()) {
    if (!_puppet) {
      StartSwimming();
    } else if (_puppet->GetBehaviour() == PuppetBehaviour::Normal) {
      // He hangs over the water but is still too high to swim, so he drops as a ragdoll. As such
      // he no longer counts as adrift, and this is not repeated.
      _puppet->SwitchToActiveMode();
      _puppet->SetBehaviour(PuppetBehaviour::Fallen);
    }
  }
  if (!_isSwimming) return;
  // Has to come before the wading check, which relies on the new state. FindExit uses the wading
  // flag in the next frame.
  if (IsRagdoll() != _isRagdoll) SetFloating(!_isRagdoll);
  _isWading = !_isRagdoll && CanStand();
  _ai.Animator().parameters.Swimming = !_isRagdoll && !_isWading;
  float head = _head.Position().y - Waters::Surface();
  // With the head 0.1 m above the surface he keeps the state he had: he goes under below 0 and
  // comes up only above 0.3 m.
  _isUnderwater = _isUnderwater ? head <= settings.headExitMargin : head < 0;
  ChooseWay(delta);
}

void NpcAiSwimExtension::OnFixedUpdate() {
  if (!_isSwimming || !_isRagdoll || !_puppet) return;
  for (Muscle* muscle : _puppet->Muscles()) {
    scene::RagdollBuoyancy::Apply(muscle->Body(), settings.ragdollBuoyancy, engine::TheClock().DeltaTime());
  }
}

void NpcAiSwimExtension::OnLateUpdate() {
  float delta = engine::TheClock().DeltaTime();
  if (!_isSwimming || _isRagdoll) return Silence();
  // While the clock stands still he does not move, but the splash is still kept up.
  if (delta > 0) Swim(delta);
  ShowSplash();
}

}  // namespace npc
