/*
 * Carries an actor from a person's place to a seat, or back, in phases that a coroutine plays
 * frame by frame. RigAnimator closes the actor's former hop, makes a new RigAnimation and hands
 * its routine to the coroutine handler; the list and the routine share ownership of it. Between
 * phases the routine asks TryContinue before it touches actor, seat or person again, since they
 * may have gone while it waited. On the way in, the person's copied pose fades out and the seat's
 * rig fades in; on the way out, the rig is dropped first and the person's pose fades in last.
 */
#include "game/player/rigs/rig_animator.h"

#include "engine/anim/ease.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/movement/player_settings.h"
#include "game/player/rigs/rig_universal.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace player {

using engine::Node;
using engine::Pose;
using engine::Quat;
using engine::Ref;
using engine::Routine;
using engine::Vec3;
using engine::Wait;
using npc::HumanActorUnit;
using npc::HumanBotUnit;
using Callback = RigAnimator::Callback;

// One hop. Once it is closed, nothing of it acts again.
class RigAnimation : public engine::Tracked {
 public:
  using Self = std::shared_ptr<RigAnimation>;  // keeps it alive for its routine

  // Listens for the actor's release, so that the hop ends at that moment and not at its next
  // frame. Close takes the listener off again.
  RigAnimation(RigAnimator& owner, HumanActorUnit& actor, Callback onCanceled)
      : _owner(owner), _actor(actor), _transform(actor.Transform()), _onCanceled(std::move(onCanceled)) {
    actor.OnReleaseEvent.Add(this, &RigAnimation::OnActorReleased);
  }

  bool Moves(const HumanActorUnit& actor) const { return _actor == &actor; }
  bool IsActive() const { return _isActive; }
  void Close(bool restorePose);

  static Routine Board(Self self, Ref<HumanBotUnit> bot, Ref<RigUniversal> seat, Callback onStartRigging,
                       Callback onComplete);
  static Routine Leave(Self self, Ref<HumanBotUnit> bot, Pose finish, Callback onComplete);

 private:
  // Null once the person has despawned or has no brain, so a caller has to test it before use.
  static Node* BodyOf(const Ref<HumanBotUnit>& bot) {
    return bot && bot->IsSpawned() && bot->Brain() ? &bot->Brain()->GetNode() : nullptr;
  }
  bool IsActorThere() const;
  bool TryContinue();
  void Cancel();
  void Complete(const Callback& callback);
  void OnActorReleased(HumanActorUnit&) { Close(true); }
  // Calls `step` each frame with the eased share of the time, as long as the hop goes on.
  Routine Over(float seconds, engine::Ease ease, std::function<void(float)> step);
  Routine Fall(Vec3 to, float seconds);
  Routine SlipIn(Vec3 door, Vec3 seat, float seconds);
  void Rise(const Pose& from, float height, const Quat& turn, float share);

  Ref<RigAnimator> _owner;
  Ref<HumanActorUnit> _actor;
  Ref<Node> _transform;
  Callback _onCanceled;
  // The routines replace this from phase to phase, because a hop depends on different things as it
  // goes on.
  std::function<bool()> _needs = [] { return true; };  // what must stay for it to go on
  bool _isActive = true;
};

// The node is compared as well, since an actor that has meanwhile been given another one is no
// longer the figure this hop moves.
bool RigAnimation::IsActorThere() const {
  return _owner && !_owner->_isDisposed && _actor && _transform && _transform == _actor->Transform() &&
         _transform->IsActive();
}

// The order decides who hears of it: a lost actor closes the hop silently, and just a hop whose
// actor is still there can go on to Cancel and its callback.
bool RigAnimation::TryContinue() {
  if (_isActive && (!IsActorThere() || !_actor->IsSpawned())) Close(true);
  if (_isActive && !_needs()) Cancel();
  return _isActive;
}

// The first call wins and later ones do nothing, so release, disposal and cancelling may overlap.
// With restorePose the actor drops the copied pose and plays his own animation again.
void RigAnimation::Close(bool restorePose) {
  if (!std::exchange(_isActive, false)) return;
  if (_actor) _actor->OnReleaseEvent.Remove(this, &RigAnimation::OnActorReleased);
  if (!restorePose || !IsActorThere()) return;
  _actor->SetPoseWeight(0);
  _actor->Play();
}

void RigAnimation::Cancel() {
  if (!_isActive) return;
  // Closed before the callback runs, so that a new hop started from there finds this one finished
  // and isn't disturbed by it.
  Close(true);
  _actor->UnsetRig();
  if (_onCanceled) _onCanceled();
}

void RigAnimation::Complete(const Callback& callback) {
  if (!TryContinue()) return;
  // The pose is left as it is: after Leave the actor has to stay in the person's pose at full
  // weight when the callback takes over.
  Close(false);
  if (callback) callback();
}

// The first step comes before the first wait, and the last one gets exactly 1. With 0.25 s and
// frames of 0.1 s, the shares before easing are 0, 0.4 and 0.8, and then 1. A duration of zero
// gives a single step with 1 and no wait.
Routine RigAnimation::Over(float seconds, engine::Ease ease, std::function<void(float)> step) {
  for (float time = 0; TryContinue(); time += engine::TheClock().DeltaTime()) {
    step(time < seconds ? ease(time / seconds) : 1);
    if (time >= seconds) break;
    co_yield Wait::Frame();
  }
}

void RigAnimation::Rise(const Pose& from, float height, const Quat& turn, float share) {
  _transform->SetPose(from.position + Vec3::Up() * (height * share), Quat::Slerp(from.rotation, turn, share));
}

Routine RigAnimation::Fall(Vec3 to, float seconds) {
  Vec3 top = _transform->Position();
  _owner->PlayRiseEffect(top);
  // Copies top and to, because Fall has returned long before the later steps run.
  return Over(seconds, engine::ease::InOut,
              [=, this](float share) { _transform->SetPosition(Vec3::Lerp(top, to, share)); });
}

// Round the corner or over the bonnet if need be, down beside the door, and in.
Routine RigAnimation::SlipIn(Vec3 door, Vec3 seat, float seconds) {
  constexpr float kToTheDoor = 0.6f;  // of the time
  // Splits the way to the door into the part that leads away from the seat and the rest, so that
  // each can have its own pace.
  const Vec3 top = _transform->Position(), way = door - top, outwards = Vec3::Project(way, door - seat);
  _owner->PlayRiseEffect(top);
  return Over(seconds, engine::ease::InOut, [=, this](float share) {
    // The outward part starts fast and the rest starts slowly, which bends the path round the
    // vehicle. At s = 0.5 he has done 0.75 of the first and 0.25 of the second; at s = 1 both are
    // complete and he is at the door. From there a share of 0.8 is halfway to the seat.
    const float s = share / kToTheDoor;
    _transform->SetPosition(s < 1 ? top + outwards * (s * (2 - s)) + (way - outwards) * (s * s)
                                  : Vec3::Lerp(door, seat, (share - kToTheDoor) / (1 - kToTheDoor)));
  });
}

// Refs and callbacks come by value, since the routine outlives the call that started it.
Routine RigAnimation::Board(Self self, Ref<HumanBotUnit> bot, Ref<RigUniversal> seat, Callback onStartRigging,
                            Callback onComplete) {
  RigAnimation& hop = *self;
  const RigAnimatorSettings& settings = hop._owner->_settings;
  Ref<Node> poseRoot = BodyOf(bot);
  auto hasSeat = [seat] { return seat && seat->pivot && seat->GetNode().IsActive(); };
  // While he rises, his pose is still copied from the person's body, so both that and the seat
  // must stay. A missing seat or body cancels the hop here, before either is dereferenced.
  hop._needs = [=] { return hasSeat() && poseRoot; };
  if (!hop.TryContinue()) co_return;
  HumanActorUnit& actor = *hop._actor;
  const Pose start{poseRoot->Position(), poseRoot->Rotation()};
  actor.UnsetRig();
  actor.Stop();
  // A door at zero means there is none, and he comes down from above.
  const bool hasDoor = seat->door != Vec3();
  hasDoor ? actor.SetDrivingLoop() : actor.SetFallingLoop();
  actor.SetPose(*poseRoot);
  co_yield Wait::Frame();

  if (!hop.TryContinue()) co_return;
  actor.Play();
  const Pose finish{seat->pivot->Position(), seat->pivot->Rotation()};
  hop._owner->PlayRiseEffect(start.position);
  // Capturing by reference works because these locals live in this routine, which waits here until
  // Over has ended. The copied pose fades as he rises and is gone at the top.
  co_yield hop.Over(settings.boardingRiseUpDuration, engine::ease::InOut, [&](float share) {
    actor.SetPoseWeight(1 - share);
    hop.Rise(start, settings.boardingHeightOffset, finish.rotation, share);
  });

  // The copied pose has no weight any more, so from here on the person may vanish without
  // cancelling the hop.
  hop._needs = hasSeat;
  if (!hop.TryContinue()) co_return;
  co_yield hasDoor
      ? hop.SlipIn(seat->pivot->ToWorld(seat->door), finish.position, settings.boardingFallDownDuration)
      : hop.Fall(finish.position, settings.boardingFallDownDuration);

  if (!hop.TryContinue()) co_return;
  if (onStartRigging) onStartRigging();
  // The callback may have closed the hop or removed the seat, so this is asked again before the
  // seat is used.
  if (!hop.TryContinue()) co_return;
  actor.SetRig(*seat);
  hop._owner->PlaySeatEffect(finish.position);
  co_yield hop.Over(settings.boardingRigDuration, engine::ease::Out,
                    [&](float share) { actor.SetRigWeight(share); });
  hop.Complete(onComplete);
}

// Until the landing this needs nothing but the actor, so neither a vanished seat nor a vanished
// person stops him in mid-air.
Routine RigAnimation::Leave(Self self, Ref<HumanBotUnit> bot, Pose finish, Callback onComplete) {
  RigAnimation& hop = *self;
  if (!hop.TryContinue()) co_return;
  const RigAnimatorSettings& settings = hop._owner->_settings;
  HumanActorUnit& actor = *hop._actor;
  const Pose start{actor.Position(), actor.Rotation()};
  hop._owner->PlayRiseEffect(start.position);
  // Off the seat at once: it would hold him down while he rises.
  const bool hasDoor = actor.Rig() && actor.Rig()->door != Vec3();
  // The door had to be read before this, because afterwards the actor has no rig to ask.
  actor.UnsetRig();
  hasDoor ? actor.SetDrivingLoop() : actor.SetFallingLoop();
  // On whichever side he lands: half of his way is outside.
  const Vec3 outside =
      Vec3::Lerp(start.position, {finish.position.x, start.position.y, finish.position.z}, 0.6f);
  // With a door he first slides out level: from a seat at (0, 0.6, 0) to a finish at (2, 0, 0),
  // the first phase ends at (1.2, 0.6, 0). Without one he goes straight up, and Fall covers the
  // whole level distance.
  co_yield hop.Over(settings.unBoardingRiseUpDuration, engine::ease::InOut, [&](float share) {
    if (!hasDoor) return hop.Rise(start, settings.unBoardingHeightOffset, finish.rotation, share);
    hop._transform->SetPose(Vec3::Lerp(start.position, outside, share),
                            Quat::Slerp(start.rotation, finish.rotation, share));
  });

  if (!hop.TryContinue()) co_return;
  actor.SetFallingLoop();
  co_yield hop.Fall(finish.position, settings.unBoardingFallDownDuration);

  // Now the person's body is needed, to land in its pose. It is looked up afresh at each check, so
  // a despawned person counts as gone too.
  hop._needs = [bot] { return BodyOf(bot) != nullptr; };
  if (!hop.TryContinue()) co_return;
  // Starts at weight 0, so that he eases out of the falling loop into the person's pose.
  actor.SetPose(*BodyOf(bot), 0);
  hop._owner->PlaySeatEffect(finish.position);
  co_yield hop.Over(settings.unBoardingRigDuration, engine::ease::Out,
                    [&](float share) { actor.SetPoseWeight(share); });
  hop.Complete(onComplete);
}

RigAnimator::RigAnimator(core::ICoroutineHandler& coroutines, const RigAnimatorSettings& settings)
    : _coroutines(coroutines), _settings(settings) {}
RigAnimator::~RigAnimator() = default;

void RigAnimator::Init(scene::EffectsHandler* effectsHandler) { _effectsHandler = effectsHandler; }

void RigAnimator::Dispose() {
  // The hops are closed before _isDisposed is set: after that IsActorThere says no, and Close
  // would leave the actors in their half-blended poses.
  for (auto& animation : std::exchange(_animations, {})) animation->Close(true);
  _isDisposed = true;
}

// A hop that is replaced closes without its cancel callback. Finished hops stay listed until the
// next start or Dispose; dropping one here doesn't cut off its routine, which holds its own share.
std::shared_ptr<RigAnimation> RigAnimator::StartAnimation(HumanActorUnit& actor, Callback onCanceled) {
  for (auto& running : _animations) {
    if (running->Moves(actor)) running->Close(true);
  }
  std::erase_if(_animations, [](auto& animation) { return !animation->IsActive(); });
  return _animations.emplace_back(std::make_shared<RigAnimation>(*this, actor, std::move(onCanceled)));
}

void RigAnimator::VehicleBoarding(HumanBotUnit& bot, HumanActorUnit& actor, RigUniversal* seatRig,
                                  Callback onStartRigging, Callback onCompleteRigging,
                                  Callback onCanceledRigging) {
  _coroutines.StartCoroutine(RigAnimation::Board(StartAnimation(actor, std::move(onCanceledRigging)), bot,
                                                 seatRig, std::move(onStartRigging),
                                                 std::move(onCompleteRigging)));
}

void RigAnimator::VehicleUnBoarding(HumanBotUnit& npc, HumanActorUnit& actor, Vec3 finishPosition,
                                    const Quat& finishRotation, Callback onPosingComplete) {
  // There is no cancel callback on the way out, so if the person vanishes, onPosingComplete just
  // doesn't come.
  _coroutines.StartCoroutine(RigAnimation::Leave(
      StartAnimation(actor, nullptr), npc, {finishPosition, finishRotation}, std::move(onPosingComplete)));
}

void RigAnimator::PlayRiseEffect(Vec3 position) {
  // Without an effects handler, as before Init, the hops run without effects.
  if (_effectsHandler) _effectsHandler->PlayEffect(_settings.riseEffect, position);
}

void RigAnimator::PlaySeatEffect(Vec3 position) {
  if (_effectsHandler) _effectsHandler->PlayEffect(_settings.popEffect, position);
}

static const scene::SceneObject<RigAnimator> row(
    "RigAnimator",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<RigAnimator>(game, *game.Data->rigAnimatorSettings);
    },
    [](scene::GamePlayHandler& game, RigAnimator& self) { self.Init(game.EffectsHandler); });

}  // namespace player
