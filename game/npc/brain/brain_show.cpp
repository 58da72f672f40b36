/*
 * Turns the state of a brain into what its body shows: idles, emotes, flinches, stance, voice and
 * the things in its hands. Other code asks for an emote or an item at any time; Update then
 * decides each frame what may be seen, mostly by writing the animator's parameters. Idle and
 * stance come first there, because the choice of item reads what UpdateIdle has just written.
 * Emotes and flinches run on timers of their own, set to the motion's length.
 */
#include "game/npc/brain/brain_show.h"

#include "engine/audio/audio.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/npc_animator.h"

namespace npc {

using engine::Node;
using engine::Vec3;

namespace {
constexpr float kStanding = 0.25f;  // m/s
}

void BrainShow::Reset(const ShowSettings& settings) {
  static_cast<ShowSettings&>(*this) = settings;
  _idleOverride = 0;
  _flinchLeft = 0;
  lookAtTarget.Clear();
  StopEmotes();
  PutEverythingAway();
}

int BrainShow::IdleAnimationCount() const {
  int all = _brain.Animator().IdleCount();
  // Capped by what the body has: 5 wanted of 3 gives 3.
  return idleCount > 0 ? std::min(idleCount, all) : all;
}

// An id above 0 stays until this is called again, as UpdateIdle then draws no other. With 0 the
// present idle goes on until the next draw.
void BrainShow::OverrideIdleAnimation(int id) {
  _idleOverride = id;
  if (id > 0) _brain.Animator().parameters.IdleIndex = id;
}

// --- things in its hands ---

void BrainShow::ShowItem(int id) {
  if (id == _shownItem) return;
  _shownItem = id;
  // Switches on the one item with this id and the rest off, so 0 serves as empty hands.
  for (auto& [own, item] : items) {
    if (item) item->SetActive(own == id);
  }
}

bool BrainShow::EnableItem(int id) {
  if (!items.contains(id)) return false;
  // Remembered as well as shown: Update hides it while the hands are busy and brings it back
  // afterwards. An unknown id leaves the present item alone.
  ShowItem(_enabledItem = id);
  return true;
}

void BrainShow::DisableAllItems() { ShowItem(_enabledItem = 0); }

void BrainShow::ShowWeapon(bool shown) {
  const BrainCombat& combat = _brain.combat;
  bool shoots = combat.Weapon() == WeaponType::Ranged;
  // Both are set each time, so a change of weapon also hides the other one.
  if (combat.meleeWeapon) combat.meleeWeapon->SetActive(shown && !shoots);
  if (combat.rangedWeapon) combat.rangedWeapon->SetActive(shown && shoots);
}

void BrainShow::PutEverythingAway() {
  DisableAllItems();
  ShowWeapon(false);
}

// --- emotes and flinches ---

void BrainShow::PlayEmoteAnimation(int id) {
  if (_brain.IsDead()) return;
  if (const engine::Motion* motion = _brain.Animator().Emote(id)) _emoteLeft = motion->length;
}

// A forced loop shuts out unforced ones until it is stopped by force. It also cuts off a single
// emote and plays on the move or in a fight, where an unforced one waits until the body is still.
// UpdateIdle passes the choice to the animator.
void BrainShow::LoopEmoteAnimation(int id, bool forced) {
  if (_isLoopForced && !forced) return;
  _loopEmote = id, _isLoopForced = forced;
  if (forced) StopEmote();
}

void BrainShow::StopLoopEmoteAnimation(bool forced) {
  if (_isLoopForced && !forced) return;
  _loopEmote = _brain.Animator().parameters.LoopEmote = -1;
  _isLoopForced = false;
}

void BrainShow::StopEmote() {
  _emoteLeft = 0;
  _brain.Animator().StopEmote();
}

void BrainShow::StopEmotes() {
  StopEmote();
  StopLoopEmoteAnimation(true);
}

void BrainShow::PlayHitAnimation() {
  NpcAnimator& animator = _brain.Animator();
  HitKind kind = HitKind::Plain;
  if (_brain.IsInCombat() && _brain.confidence != Confidence::Coward) {
    kind = _brain.combat.Weapon() == WeaponType::Ranged ? HitKind::Ranged : HitKind::Combat;
  }
  // Kind and index go in before HitExtended, which starts the motion they choose. With 4 hits of
  // that kind the index is 1 to 4.
  animator.parameters.hitKind = kind;
  animator.parameters.HitIndexExtended = engine::TheRandom().Range(1, animator.HitCount(kind) + 1);
  if (const engine::Motion* motion = animator.HitExtended()) _flinchLeft = motion->length;
}

void BrainShow::Flinch() {
  // A hit during a flinch does not start it over.
  if (usesHitAnimations && !IsBeingHit()) PlayHitAnimation();
}

// --- look and voice ---

Node* BrainShow::LookTarget() const { return lookAtTarget ? lookAtTarget.Get() : _brain.CurrentTarget(); }

float BrainShow::HeadLookAngle() const {
  const Node &own = _brain.GetNode(), *target = LookTarget();
  // Without a target the answer is 180, as if it were straight behind.
  return target ? Vec3::Angle(own.Forward(), (target->Position() - own.Position()).Flat()) : 180;
}

void BrainShow::PlaySoundClip(const engine::AudioClip* clip) {
  if (!voice || !clip) return;
  voice->Stop();  // one mouth
  voice->PlayOneShot(clip);
}

// --- each frame ---

void BrainShow::UpdateIdle(float delta) {
  NpcAnimator& animator = _brain.Animator();
  BrainWalk& walk = _brain.walk;
  bool isStill = !_brain.IsInCombat() && (!walk.isMoving || walk.IsStopped()) && animator.Speed() < kStanding;
  animator.parameters.IdleActive = isStill;
  animator.parameters.LoopEmote = isStill || _isLoopForced ? _loopEmote : -1;
  if (!isStill) return;
  // Counts standing time alone, and goes on during an override, so a new idle may follow soon
  // after that ends.
  walk.stationaryIdleTimer += delta;
  if (_idleOverride > 0 || walk.stationaryIdleTimer < walk.stationaryIdleSeconds) return;
  walk.stationaryIdleTimer = 0;
  walk.stationaryIdleSeconds = engine::TheRandom().Range(minIdleTime, maxIdleTime);
  animator.parameters.IdleIndex = engine::TheRandom().Range(1, IdleAnimationCount() + 1);
}

void BrainShow::UpdateStance() {
  const BrainCombat& combat = _brain.combat;
  const std::string* name = nullptr;
  // Flight is asked first, so its stance wins over that of the weapon.
  if (_brain.IsFleeing()) {
    name = &combat.fleeStance;
  } else if (_brain.IsInCombat()) {
    name = combat.Weapon() == WeaponType::Ranged ? &combat.rangedStance : &combat.meleeStance;
  }
  // A reference, so the assignment below reaches the animator. The motion is looked up by name
  // just when the wanted one differs.
  const engine::Motion*& stance = _brain.Animator().parameters.Stance;
  if (!name || !stance || stance->name != *name) stance = name ? _brain.Animator().Find(*name) : nullptr;
}

void BrainShow::Update(float delta) {
  _emoteLeft = std::max(0.0f, _emoteLeft - delta);
  _flinchLeft = std::max(0.0f, _flinchLeft - delta);
  UpdateIdle(delta);
  UpdateStance();
  const NpcAnimator::Parameters& shown = _brain.Animator().parameters;
  bool hasHandsFree = !_brain.IsInCombat() && !_brain.IsHelpless() && !_brain.IsControlledByEffect() &&
                      !IsEmoting() && shown.LoopEmote < 0 && !shown.Swimming;
  // Busy hands hold nothing; otherwise an enabled item goes before the one whose id equals the
  // idle's index. With item 2 enabled, an emote empties the hands and 2 returns after it.
  ShowItem(!hasHandsFree ? 0 : _enabledItem > 0 ? _enabledItem : shown.IdleActive ? shown.IdleIndex : 0);
  ShowWeapon(_brain.IsFighting() || _brain.IsWarning());
}

}  // namespace npc
