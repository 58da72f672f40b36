/*
 * Spares registered people from death: lethal damage reaches OnLethalDamage, which stuns them
 * instead, either sitting in an animation or lying as a ragdoll. A routine runs the stun and ends
 * in EndStun, which undoes what StartStun changed; release and Stop get there early. Apart from
 * this, spawned people are watched so that stars appear over those who do die, until their
 * release. Both ways draw their stars from one stock of views that are hidden and used again.
 */
#include "game/npc/stun/pedestrian_stun_handler.h"

#include <unordered_map>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/nav/nav_agent.h"
#include "game/core/base/tags_layers.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/provider_container.h"
#include "game/npc/ai/npc_ai_simple_damage_extension.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/stun/stun_stars_view.h"
#include "game/npc/traffic/pedestrians_manager_data.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/victims/victims_handler.h"

namespace npc {

using engine::Node;
using engine::Vec3;
using engine::Wait;

namespace {

// Shared by all handlers. Those who lie as ragdolls are not entered.
std::unordered_map<const Puppet*, int> stunnedPuppets;  // those who sit, with the frame in which they began

// Rises from 0 to 1 over the length: 0.1 of 0.4 seconds gives 0.25. The lower bound keeps a length
// of zero from dividing by zero.
float Ramp(float time, float length) { return engine::Clamp01(time / std::max(length, 0.01f)); }

}  // namespace

PedestrianStunHandler::PedestrianStunHandler(const PedestrianStunConfig* config) : _config(config) {
  // The keys are addresses, and one left from an earlier handler could match a new puppet.
  stunnedPuppets.clear();
}

void PedestrianStunHandler::Init(scene::VictimsHandler* victimsHandler,
                                 UnitManager<HumanBotUnit>* npcManager) {
  _victimsHandler = victimsHandler;
  _npcManager = npcManager;
  // The watch does nothing but show stars, so without a prefab it isn't set up. The stun itself
  // works without it.
  if (!npcManager || !_config || !_config->starsPrefab.IsValid()) return;
  npcManager->OnSpawnedEvent.Add(this, &PedestrianStunHandler::WatchForDeath);
  npcManager->OnReleasedEvent.Add(this, &PedestrianStunHandler::EndDeathWatch);
}

void PedestrianStunHandler::Stop() {
  if (_npcManager) {
    _npcManager->OnSpawnedEvent.Remove(this, &PedestrianStunHandler::WatchForDeath);
    _npcManager->OnReleasedEvent.Remove(this, &PedestrianStunHandler::EndDeathWatch);
  }
  // Walks over a copy, here and below, because EndDeathWatch and Unregister erase from the map
  // itself. The listeners are removed first so that no new watch begins meanwhile.
  for (const auto& [id, watch] : std::map(_deathWatches)) {
    if (watch.unit) EndDeathWatch(*watch.unit);
  }
  for (const auto& [id, entry] : std::map(_units)) {
    if (entry.unit) Unregister(*entry.unit);
  }
  engine::TheRoutines().StopAll(*this);
  _deathWatches.clear();
  _units.clear();
  stunnedPuppets.clear();
}

bool PedestrianStunHandler::IsEnabled() const {
  // The victims handler is part of the condition because ReportDefeat uses it without asking.
  return _config && !_config->sitClip.empty() && !_config->getUpClip.empty() && _victimsHandler;
}

bool PedestrianStunHandler::IsStunned(const Puppet* puppet) {
  auto found = stunnedPuppets.find(puppet);
  // Not yet true in the frame in which the stun began: one begun in frame 100 shows from frame
  // 101.
  return found != stunnedPuppets.end() && found->second != engine::TheClock().FrameCount();
}

// --- who is spared ---

void PedestrianStunHandler::Register(HumanBotUnit& unit, bool peacefulOnly, StunPose pose) {
  NpcBrain* brain = unit.Brain();
  if (!IsEnabled() || !unit.Puppet() || !brain || (peacefulOnly && brain->confidence != Confidence::Coward))
    return;
  // A second registration changes nothing, not even the pose, so the override and the listener are
  // attached once.
  if (!_units.try_emplace(unit.ID(), Registered{unit, pose, {}}).second) return;
  // The brain may call this after the handler or the unit has gone, so both are held by Ref and
  // the answer is then false.
  brain->lethalDamageOverride = [self = engine::Ref(this), unit = engine::Ref(unit)](NpcBrain&) {
    return self && unit && self->OnLethalDamage(*unit);
  };
  unit.OnReleaseEvent.Add(this, &PedestrianStunHandler::Unregister);
}

void PedestrianStunHandler::Unregister(HumanBotUnit& unit) {
  auto found = _units.find(unit.ID());
  if (found == _units.end()) return;
  unit.OnReleaseEvent.Remove(this, &PedestrianStunHandler::Unregister);
  // Before the erase, since EndStun works on the entry. Stopping the routine there also matters,
  // as it holds a reference to the same entry.
  EndStun(found->second);
  if (unit.Brain()) unit.Brain()->lethalDamageOverride = nullptr;
  _units.erase(unit.ID());
}

bool PedestrianStunHandler::OnLethalDamage(HumanBotUnit& unit) {
  auto found = _units.find(unit.ID());
  if (found == _units.end() || !unit.IsSpawned()) return false;
  unit.Brain()->currentHealth = 0;
  // Already stunned: the hit is swallowed and no second stun or report follows.
  if (found->second.stun) return true;
  // When something else controls the unit there is no stun, but he is spared all the same, with
  // his health restored.
  if (!unit.BeginEffectControl()) {
    unit.RestoreHealth();
    return true;
  }
  // The stun is in place before the defeat is reported, so a listener that releases him ends it
  // properly.
  StartStun(found->second);
  unit.MarkStunned();
  ReportDefeat(unit);
  return true;
}

void PedestrianStunHandler::ReportDefeat(HumanBotUnit& unit) {
  _victimsHandler->ReportDefeat(unit);
  if (auto* damage = dynamic_cast<NpcAiSimpleDamageExtension*>(unit.Damage())) damage->ReportDefeat();
}

// --- the stun ---

void PedestrianStunHandler::StartStun(Registered& entry) {
  HumanBotUnit& unit = *entry.unit;
  NpcBrain& brain = *unit.Brain();
  // Map entries keep their address while others come and go, so the routine can hold on to this
  // one.
  Stun& stun = entry.stun.emplace(Stun());
  brain.ignoresDamage = true;
  if (entry.pose == StunPose::Ragdoll) {
    unit.KnockDown();
    stun.Stars = ShowBodyStars(*unit.Puppet());
    stun.routine = engine::TheRoutines().Start(Lie(entry), this);
    return;
  }
  // Remembered so that EndStun switches the look back on only for those who had it.
  stun.HadLookAt = brain.show.useHeadLook;
  if (stun.HadLookAt) unit.SetLookAtState(false);
  PutOnGround(unit);
  unit.LockPuppetToAnimation(true);
  stunnedPuppets[unit.Puppet()] = engine::TheClock().FrameCount();
  stun.Stars = ShowStars(unit.Head(), _config->starsHeight);
  stun.routine = engine::TheRoutines().Start(Sit(entry), this);
}

void PedestrianStunHandler::PutOnGround(HumanBotUnit& unit) {
  // The ground under a swimmer is the bottom of the sea.
  if (unit.IsSwimming() || (unit.Agent()->IsEnabled() && !unit.IsKnockedDown())) return;
  // A ragdoll may lie far from its root, so the search starts at the pelvis.
  Vec3 place = unit.Puppet()->GetRagdoll().Pelvis().Position();
  engine::Hit ground;
  auto groundLayers = engine::LayerMask(core::TagsLayers::GetGroundLayers());
  // If the ray finds nothing, the pelvis itself is the place to look around for walkable ground,
  // and if there is none either, the place stays as it is.
  if (engine::ThePhysics().Raycast(place, -Vec3::Up(), GroundRayDistance, groundLayers, &ground))
    place = ground.point;
  engine::NavHit nearest;
  if (engine::TheNavigation().FindNearest(place, GroundSnapDistance, unit.Agent()->agentType,
                                          engine::kAllAreas, &nearest)) {
    place = nearest.position;
  }
  unit.Model()->SetPosition(place);
  unit.Agent()->SetEnabled(true);
  // Only the turn about the upright axis is kept, so that he doesn't sit tilted.
  unit.Teleport(place, engine::Quat::Yaw(unit.Rotation().Euler().y));
}

// With a duration of 5 and a getting up from 0.5 to 2 in its clip, this is 6.5. The 0.1 leaves a
// moment for rising even if the two clip times are equal or swapped.
float PedestrianStunHandler::SittingTime() const {
  return _config->duration + std::max(_config->getUpEndTime - _config->getUpStartTime, 0.1f);
}

void PedestrianStunHandler::ShowSitting(Registered& entry, float time) {
  const PedestrianStunConfig& config = *_config;
  NpcAnimator& animator = entry.unit->Brain()->Animator();
  // With a duration of 5, at 5.5 seconds rising is 0.5, and the second clip plays half a second
  // past its start. Before 5 it is 0, so the mix shows the sitting clip alone. The weight grows
  // during the fall and shrinks in the last returnBlendTime seconds, which wins where the two
  // would meet.
  float left = SittingTime() - time, rising = std::max(time - config.duration, 0.0f);
  animator.overlay = {
      .first = {animator.Find(config.sitClip),
                config.sitPoseTime + config.sitSwayAmplitude * std::sin(config.sitSwaySpeed * time)},
      .second = {animator.Find(config.getUpClip), config.getUpStartTime + rising},
      .mix = Ramp(rising, config.getUpBlendTime),
      .weight = engine::SmoothStep(left < config.returnBlendTime ? Ramp(left, config.returnBlendTime)
                                                                 : Ramp(time, config.fallTime))};
  // From here on this runs in every frame of the rising; hiding empty stars and healing a second
  // time do nothing.
  if (time < config.duration) return;
  HideStars(entry.stun->Stars);
  Heal(entry);
}

// An entry outlives its routine: whoever ends the one stops the other first.
engine::Routine PedestrianStunHandler::Sit(Registered& entry) {
  for (float time = 0; time < SittingTime() && entry.unit->IsValid();
       time += engine::TheClock().DeltaTime()) {
    ShowSitting(entry, time);
    co_yield Wait::Frame();
  }
  // Cleared first, because EndStun stops the routine it finds in the entry, and that would be this
  // one.
  entry.stun->routine = {};
  EndStun(entry);
}

engine::Routine PedestrianStunHandler::Lie(Registered& entry) {
  co_yield Wait::Seconds(_config->duration);
  entry.unit->AllowGetUp();
  HideStars(entry.stun->Stars);
  // He gets RagdollGetUpWait seconds to rise by himself, is then forced, and after
  // RagdollStandWait more the stun ends even if he still lies.
  for (float waited = 0; entry.unit->IsKnockedDown() && waited < RagdollGetUpWait + RagdollStandWait;
       waited += engine::TheClock().DeltaTime()) {
    if (waited >= RagdollGetUpWait) entry.unit->ForceGetUp();
    // Healed as soon as he begins to rise, not when he stands.
    if (entry.unit->IsGettingUp()) Heal(entry);
    co_yield Wait::Frame();
  }
  entry.stun->routine = {};
  EndStun(entry);
}

void PedestrianStunHandler::Heal(Registered& entry) {
  // The flag is set even for the dead, so there is one attempt in a stun.
  if (!std::exchange(entry.stun->Healed, true) && !entry.unit->IsDead()) entry.unit->RestoreHealth();
}

void PedestrianStunHandler::EndStun(Registered& entry) {
  if (!entry.stun) return;
  // Taken out of the entry before anything is undone, so a call that leads back here finds no stun
  // and returns.
  Stun stun = *std::exchange(entry.stun, std::nullopt);
  engine::TheRoutines().Stop(stun.routine);
  HideStars(stun.Stars);
  HumanBotUnit& unit = *entry.unit;
  NpcBrain* brain = unit.Brain();
  if (!brain) return;
  stunnedPuppets.erase(unit.Puppet());
  brain->Animator().overlay = {};
  brain->ignoresDamage = false;
  entry.pose == StunPose::Ragdoll ? unit.EndKnockDown() : unit.LockPuppetToAnimation(false);
  // Also heals when the stun was cut short before Heal, with health still at 0.
  if (!unit.IsDead()) unit.RestoreHealth();
  // A released unit is left as it is.
  if (stun.HadLookAt && unit.IsSpawned()) unit.SetLookAtState(true);
  unit.EndEffectControl();
}

// --- stars ---

StunStarsView* PedestrianStunHandler::ShowStars(Node* anchor, float height) {
  // Views may have been destroyed while they lay in stock; their empty Refs are thrown out before
  // one is taken.
  std::erase_if(_freeStars, [](const auto& view) { return !view; });
  StunStarsView* view = nullptr;
  if (!_freeStars.empty()) {
    view = _freeStars.back().Get();
    _freeStars.pop_back();
  } else if (auto* source =
                 _config ? engine::TheContent().Find<engine::Template>(_config->starsPrefab.key) : nullptr) {
    view = &Node::Build("Stun Stars", nullptr, source->build).Require<StunStarsView>();
  }
  if (view) view->Show(anchor, height);
  return view;
}

void PedestrianStunHandler::HideStars(engine::Ref<StunStarsView>& stars) {
  // Empties the caller's Ref first, so the same view cannot enter the stock twice and later serve
  // two people.
  ReleaseBodyStars(std::exchange(stars, nullptr).Get());
}

StunStarsView* PedestrianStunHandler::ShowBodyStars(const Puppet& puppet) {
  return _config ? ShowStars(&puppet.Head().GetNode(), _config->ragdollStarsHeight) : nullptr;
}

void PedestrianStunHandler::ReleaseBodyStars(StunStarsView* view) {
  if (!view) return;
  view->Hide();
  _freeStars.emplace_back(view);
}

void PedestrianStunHandler::WatchForDeath(HumanBotUnit& unit) {
  // A unit already watched is skipped, or it would get a second listener of which the map knows
  // nothing.
  if (!unit.Brain() || !unit.Puppet() || _deathWatches.contains(unit.ID())) return;
  int listener = unit.Brain()->OnDeath.Add(this, [this, id = unit.ID()] {
    auto found = _deathWatches.find(id);  // an earlier listener may have released him
    // Stars that are there already are kept; replacing them would lose the view, which would then
    // stay visible.
    if (found != _deathWatches.end() && !found->second.stars)
      found->second.stars = ShowBodyStars(*found->second.unit->Puppet());
  });
  _deathWatches[unit.ID()] = {unit, listener, {}};
}

void PedestrianStunHandler::EndDeathWatch(HumanBotUnit& unit) {
  // Taken out of the map at once, while the handle keeps the stars and the listener at hand for
  // the cleaning up.
  auto watch = _deathWatches.extract(unit.ID());
  if (!watch) return;
  HideStars(watch.mapped().stars);
  if (unit.Brain()) unit.Brain()->OnDeath.Remove(watch.mapped().listener);
}

static const scene::SceneObject<PedestrianStunHandler> row(
    "PedestrianStunHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<PedestrianStunHandler>(
          game.ProviderContainer->Data->pedestriansManagerData->stunConfig);
    },
    [](scene::GamePlayHandler& game, PedestrianStunHandler& self) {
      auto* pools = game.Find<SpawnManager>();
      // Without a spawn manager the handler gets null, and both Init and Stop then leave the
      // events alone.
      self.Init(game.Find<scene::VictimsHandler>(), pools ? &pools->Npc : nullptr);
    },
    &scene::GamePlayHandler::PedestrianStunHandler);

}  // namespace npc
